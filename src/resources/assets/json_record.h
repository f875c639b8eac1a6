#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "reflection/any.h"
#include "resources/assets/names.h"

namespace AssetMgr {

// A JSON object as the layer's small files and lists hold them. Members are found in any letter case, missing ones are
// empty or 0, and one of another kind is a FormatError, as is a text that is no JSON.
class JsonRecord {
 public:
  // None stands for "null".
  using List = std::vector<std::optional<JsonRecord>>;

  // None for "null" and for no text.
  static std::optional<JsonRecord> Parse(std::string_view json);
  static std::optional<List> ParseList(std::string_view json);
  // Without white space, members in the order they were put.
  static std::string Write(const std::vector<JsonRecord>& records);

  std::string TextOf(std::string_view name) const;
  int64_t IntegerOf(std::string_view name) const;
  std::optional<List> ListOf(std::string_view name) const { return ListFrom(Member(name)); }

  JsonRecord& Put(std::string name, Any value);
  std::string ToString() const;

 private:
  using Members = HashMap<std::string, Any>;

  static std::optional<JsonRecord> From(const Any& value);
  static std::optional<List> ListFrom(const Any& value);
  Any Member(std::string_view name) const;

  Ref<Members> members_ = New<Members>();
};

}  // namespace AssetMgr
