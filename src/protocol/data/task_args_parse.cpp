/*
 * Splits a task's argument text into pairs once, at construction, and keeps them both as a map and
 * as a list. The getters look a key up in the map and parse its text on each call, resetting their
 * output first.
 */
#include "protocol/data/task_args_parse.h"

#include <utility>

#include "core/text/parser.h"
#include "core/text/text_utils.h"

namespace Tabrine::Core::Data {

using QuarnCore::CUtils::Split;

namespace {

bool TryParse(std::string_view text, int32_t& value) {
  int64_t number = 0;
  // The number is read as 64 bits and then range-checked, so 3000000000 is refused instead of
  // wrapping.
  const bool fits = QuarnCore::TryParseInteger(text, number) && std::in_range<int32_t>(number);
  value = fits ? static_cast<int32_t>(number) : 0;
  return fits;
}

}  // namespace

TaskArgsParse::TaskArgsParse(std::string_view arg) {
  for (const std::string_view piece : Split(arg, ',')) {
    const auto parts = Split(piece, '=');
    // "a=b=c" splits into three parts and is skipped as a whole.
    if (parts.size() != 2) continue;
    DictArgs.Add(std::string(parts[0]), std::string(parts[1]));
    ListArgs.Add({std::string(parts[0]), std::string(parts[1])});
  }
}

bool TaskArgsParse::GetInt(std::string_view key, int32_t& i) const {
  i = 0;
  const std::string* value = DictArgs.Find(key);
  return value && TryParse(*value, i);
}

bool TaskArgsParse::GetIntList(std::string_view key, QuarnCore::ArrayList<int32_t>& ll) const {
  ll.Clear();
  const std::string* value = DictArgs.Find(key);
  if (!value) return false;
  for (const std::string_view piece : Split(*value, '|')) {
    int32_t number = 0;
    // For "1|x|3" the list ends as just 1 and the result is false.
    if (!TryParse(piece, number)) return false;
    ll.Add(number);
  }
  return true;
}

bool TaskArgsParse::GetStringList(std::string_view key, QuarnCore::ArrayList<std::string>& ll) const {
  ll.Clear();
  const std::string* value = DictArgs.Find(key);
  if (!value) return false;
  for (const std::string_view piece : Split(*value, '|')) ll.Add(std::string(piece));
  return true;
}

bool TaskArgsParse::GetKeyValue(std::string_view strkey, int32_t& key, int32_t& value) {
  key = value = 0;
  const auto pieces = Split(strkey, ':');
  // Pieces after the second are ignored: "5:7:9" reads as 5 and 7.
  return TryParse(pieces[0], key) && (pieces.size() == 1 || TryParse(pieces[1], value));
}

}  // namespace Tabrine::Core::Data
