#pragma once

#include <string_view>
#include <utility>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"

namespace Tabrine::Core::Data {

// The arguments of a task, written "key=value,key=value"; a value may be a list with "|" between its pieces. Pieces
// that are no pair are passed over, a repeated key fails with a DuplicateKeyError, and nothing is trimmed.
class TaskArgsParse {
 public:
  using Pair = std::pair<std::string, std::string>;

  explicit TaskArgsParse(std::string_view arg);

  QuarnCore::HashMap<std::string, std::string> DictArgs;
  QuarnCore::ArrayList<Pair> ListArgs;  // in the order of the text

  int32_t Count() const { return DictArgs.Count(); }
  // These give false, and what was read until then, when the key is missing or a piece is no 32-bit number.
  bool GetInt(std::string_view key, int32_t& i) const;
  bool GetIntList(std::string_view key, QuarnCore::ArrayList<int32_t>& ll) const;
  bool GetStringList(std::string_view key, QuarnCore::ArrayList<std::string>& ll) const;

  // "5:7" is 5 and 7, "5" is 5 and 0.
  static bool GetKeyValue(std::string_view strkey, int32_t& key, int32_t& value);
};

}  // namespace Tabrine::Core::Data
