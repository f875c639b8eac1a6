/*
 * Wraps a parsed JSON object so that callers can read members by name and kind, and build and
 * write such objects. Text goes through ValueOfJson to From or ListFrom, which check the outer
 * shape; the kind of a member is checked only when it is read.
 */
#include "resources/assets/json_record.h"

#include "core/collections/array_list.h"
#include "core/numbers/numbers.h"
#include "core/text/encoding.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "io/json/mini_json.h"
#include "reflection/type.h"

namespace AssetMgr {

namespace {

using Hollen3D::MiniJSON::Json;

// Blank text skips the parser and gives the same empty value that "null" does.
Any ValueOfJson(std::string_view json) {
  return CUtils::Trim(json).empty() ? Any() : Json::Deserialize(CUtils::DecodeUTF8(json));
}

}  // namespace

std::optional<JsonRecord> JsonRecord::Parse(std::string_view json) {
  return From(ValueOfJson(json));
}

std::optional<JsonRecord::List> JsonRecord::ParseList(std::string_view json) {
  return ListFrom(ValueOfJson(json));
}

std::optional<JsonRecord> JsonRecord::From(const Any& value) {
  if (!value) return std::nullopt;
  JsonRecord record;
  if (!value.TryGet(record.members_)) throw FormatError("A JSON object was expected");
  return record;
}

std::optional<JsonRecord::List> JsonRecord::ListFrom(const Any& value) {
  if (!value) return std::nullopt;
  Ref<ArrayList<Any>> elements;
  if (!value.TryGet(elements)) throw FormatError("A JSON array was expected");
  List records;
  // A null element stays in the list as none, so positions match those in the array.
  for (const Any& element : *elements) records.push_back(From(element));
  return records;
}

// Goes through the members one by one, since a hash lookup would need the exact letter case. If
// "Size" and "size" are both there, the first in the map's order wins.
Any JsonRecord::Member(std::string_view name) const {
  for (const auto& member : *members_) {
    if (CUtils::StringEqualsIgnoreCase(std::string_view(member.Key), name)) return member.Value;
  }
  return {};
}

std::string JsonRecord::TextOf(std::string_view name) const {
  const Any value = Member(name);
  if (!value) return {};
  if (value.Is<std::string>()) return value.As<std::string>();
  // Numbers and booleans are given as their JSON text, so 3 reads "3" and true reads "true";
  // objects and arrays are refused.
  if (value.GetType()->IsPrimitive()) return Json::Serialize(value);
  throw FormatError("A text was expected : " + std::string(name));
}

// Scripts write whole numbers also as 5.0 and as "5".
int64_t JsonRecord::IntegerOf(std::string_view name) const {
  const Any value = Member(name);
  if (!value) return 0;
  if (value.Is<int64_t>()) return value.As<int64_t>();
  if (value.Is<std::string>()) return ParseNumber<int64_t>(value.As<std::string>());
  double real = 0;
  // Converting back shows whether anything was cut off: 5.0 becomes 5 and equals 5.0, but 5.5 also
  // becomes 5, differs and ends in the error below.
  if (value.TryGet(real) && static_cast<double>(TruncateToLong(real)) == real) return TruncateToLong(real);
  throw FormatError("An integer was expected : " + std::string(name));
}

JsonRecord& JsonRecord::Put(std::string name, Any value) {
  members_->Put(std::move(name), std::move(value));
  return *this;
}

std::string JsonRecord::ToString() const {
  return Json::Serialize(members_);
}

std::string JsonRecord::Write(const std::vector<JsonRecord>& records) {
  const auto elements = New<ArrayList<Any>>();
  for (const JsonRecord& record : records) elements->Add(record.members_);
  return Json::Serialize(elements);
}

}  // namespace AssetMgr
