/*
 * Turns dynamic values, maps and arrays into named archive entries and back. Each WriteMembers has
 * a reader that expects the same entry names, so the two must change together. A single value is
 * stored with a kind code, and reading converts the stored content to that kind. Maps and arrays
 * are both stored as a UnionValueArray, which ReadArray fetches and checks for them.
 */
#include "data/union_value/union_value_archive.h"

#include "core/time/date_time.h"
#include "data/union_value/union_value_serializer.h"

namespace QuarnCore {
namespace {

Ref<UnionValueArray> ReadArray(const KeyedArchive& archive, std::string_view name) {
  const auto array = UnionValue::Create(archive.Get(name)).Arr();
  // An absent entry and one that holds something else end in the same error.
  if (!array) throw InvalidDataError("The archive has no " + std::string(name));
  return array;
}

}  // namespace

void WriteMembers(const UnionValue& value, KeyedArchive& archive) {
  if (value.IsExternal()) return;
  const bool is_enum = value.IsEnum();
  // The numbers of InnerType are part of the stored format, so renumbering them would change the
  // meaning of existing archives.
  archive.Put("TypeCode", static_cast<int32_t>(value.InnerTypeCode()));
  // An enumeration value is stored by name, so reading it back depends on its member and type
  // names, not on its number.
  archive.Put("Value", is_enum ? Any(value.ToString()) : value.Value());
  archive.Put("Desc", is_enum ? Any(value.Value().GetType()->FullName()) : Any(value.Desc()));
}

void WriteMembers(const UnionValueMap& map, KeyedArchive& archive) {
  const auto entries = New<UnionValueArray>();
  for (const auto& entry : map) {
    const auto pair = New<UnionValueArray>();
    pair->Add(entry.Key);
    pair->Add(entry.Value);
    entries->Add(pair);
  }
  archive.Put("InnerMap", entries);
}

void WriteMembers(const UnionValueArray& array, KeyedArchive& archive) {
  const auto elements = New<UnionValueArray>(array.Count());
  // Copies the elements, so adding to the original later does not change the archive; nested maps
  // and arrays remain shared.
  for (const UnionValue& element : array) elements->Add(element);
  archive.Put("InnerArray", elements);
}

UnionValue ReadValueMembers(const KeyedArchive& archive) {
  const auto desc = archive.Get("Desc").As<Text>();
  // Carries the description because ToEnum needs the type name in it to resolve the member name.
  const UnionValue value(archive.Get("Value"), desc);
  const auto make = [&](Any content) { return UnionValue(std::move(content), desc); };
  // Wrapping the code accepts any integer width, and a missing code converts to 0, which is Null.
  // External and Invalid fall to the default branch.
  switch (static_cast<UnionValue::InnerType>(UnionValue::Create(archive.Get("TypeCode")).ToInt32())) {
    case UnionValue::InnerType::Null:
      return make(Any());
    case UnionValue::InnerType::Integer:
      // The code records no width: a 32-bit 5 comes back as a 64-bit 5, just as a 32-bit float
      // comes back as a 64-bit one.
      return make(value.ToInt64());
    case UnionValue::InnerType::Boolean:
      return make(value.ToBoolean());
    case UnionValue::InnerType::Float:
      return make(value.ToDouble());
    case UnionValue::InnerType::DateTime:
      return make(value.ToDateTime());
    case UnionValue::InnerType::TimeSpan:
      return make(value.ToTimeSpan());
    case UnionValue::InnerType::Enum:
      return make(value.ToEnum());
    case UnionValue::InnerType::Binary:
      return make(value.ToBinary());
    case UnionValue::InnerType::String:
      return make(value.ToString());
    case UnionValue::InnerType::UnionValueMap:
      return make(value.Map());
    case UnionValue::InnerType::UnionValueArray:
      return make(value.Arr());
    default:
      throw InvalidDataError("The archive holds a value of an unknown kind");
  }
}

Ref<UnionValueMap> ReadMapMembers(const KeyedArchive& archive) {
  auto map = New<UnionValueMap>();
  // Add rather than Put makes a repeated key fail instead of replacing the earlier entry.
  for (const UnionValue& entry : *ReadArray(archive, "InnerMap")) map->InnerMap->Add(entry[0], entry[1]);
  return map;
}

Ref<UnionValueArray> ReadArrayMembers(const KeyedArchive& archive) {
  // Builds a new store from the elements, so the result does not share its slots with the archive.
  return New<UnionValueArray>(New<Array<UnionValue>>(*ReadArray(archive, "InnerArray")));
}

}  // namespace QuarnCore
