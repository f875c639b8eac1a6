#include "zone/data/messages/wire_forms.h"

#include <algorithm>

#include "io/tagged/tagged_values.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO::WireAs {

namespace {

void CheckCountBelow(int64_t count, int32_t limit) {
  if (count < 0) throw IOError("Collection count below zero : " + std::to_string(count));
  if (count > limit) throw IOError("Collection overflow : " + std::to_string(count) + " > " + std::to_string(limit));
}

// A structure without a tag arrives as none, which a container of such structures doesn't take.
bool HoldsUntagged(const Type& container) {
  return std::ranges::any_of(container.Arguments(), [](const Type* element) {
    return element->IsValueType() && DataTypeOf(*element) == DataType::NA;
  });
}

bool CanTravel(const Any& value, int32_t levels = kMostNested) {
  if (!value) return true;
  const Type& type = *value.GetType();
  std::string text;
  if (value.TryGet(text)) return IOutputStream::CanPutUTF(text);
  if (levels == 0 || !type.IsData() || HoldsUntagged(type)) return false;
  const bool isContainer = type.List() || type.Map();
  if (isContainer && !Reflection::ReflectionUtil::GetDataType(type.FullName(), nullptr)) return false;
  bool all = true;
  const auto check = [&](const Any& part) { all = all && CanTravel(part, levels - 1); };
  if (const MapOps* map = type.Map()) {
    map->ForEach(value.Address(), [&](const Any& key, const Any& item) { check(key), check(item); });
  } else if (const ListOps* list = type.List(); list && !list->element().IsValueType()) {
    for (int32_t i = 0; i < list->count(value.Address()); ++i) check(list->get(value.Address(), i));
  }
  return all;
}

}  // namespace

void DataOrNone::Put(IOutputStream& output, const Any& value) {
  output.PutData(CanTravel(value) ? value : Any());
}

void CheckCount(const IOStream& stream, int64_t count) {
  CheckCountBelow(count, stream.ARRAY_LIMIT);
}

void ByteCount::Put(IOutputStream& output, int32_t count) {
  CheckCountBelow(count, UINT8_MAX);
  output.PutU8(static_cast<uint8_t>(count));
}

}  // namespace QuarnCore::IO::WireAs
