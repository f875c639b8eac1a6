/*
 * Reads, writes and creates containers whose element types are known only at run time. A value is
 * checked against the narrowed type, if there is one, and against the slot before the container
 * changes, so a refused value leaves no default element or new key behind. The actual work goes
 * through the function tables ListCode and MapCode.
 */
#include "reflection/records/container_ops.h"

#include <algorithm>
#include <vector>

#include "core/collections/support/container_errors.h"
#include "reflection/type.h"

namespace QuarnCore {
namespace {

// Whether a place narrowed to `type` holds the value.
void CheckNarrow(const Type* type, const Any& value) {
  if (!type) return;
  // Null is refused only where the narrowed type is a value type; any other value is judged by its
  // run-time type.
  if (value.IsNull() ? type->IsValueType() : !type->Accepts(*value.GetType())) value.ThrowInvalidCast(*type);
}

}  // namespace

void ListOps::CheckFits(const Any& value) const {
  CheckNarrow(element_, value);
  code_.element->CheckFits(value);
}

void* ListOps::At(const void* list, int32_t index) const {
  auto cells = Cells(list);
  if (index < 0 || index >= cells.count) ContainerErrors::IndexOutOfRange();
  // The product is computed as ptrdiff_t: index 300000000 with cells of 8 bytes gives 2400000000,
  // more than an int32_t holds.
  return static_cast<char*>(cells.first) + ptrdiff_t{index} * code_.cellSize;
}

void ListOps::set(void* list, int32_t index, const Any& value) const {
  CheckFits(value);
  code_.element->Set(At(list, index), value);
}

void ListOps::add(void* list, const Any& value) const {
  if (!code_.grow) throw NotSupportedError("Collection was of a fixed size.");
  CheckFits(value);
  code_.element->Set(code_.grow(list), value);
}

int32_t ListOps::length(const void* list, int32_t dimension) const {
  // A list has rank 0 but still one dimension, so dimension 0 is valid for it.
  if (dimension < 0 || dimension >= std::max(rank(), 1)) ContainerErrors::IndexOutOfRange();
  return code_.lengths ? code_.lengths(list)[dimension] : count(list);
}

Any ListOps::create(std::span<const int32_t> lengths) const {
  const size_t dimensions = static_cast<size_t>(std::max(rank(), 1));
  if (lengths.size() > dimensions) ContainerErrors::WrongLength();
  std::vector<int32_t> all(lengths.begin(), lengths.end());
  // For three dimensions, lengths {4, 5} become {4, 5, 0}, an array without elements.
  all.resize(dimensions);
  // `drop` is stored with the pointer because a `void*` can't be deleted without its class.
  Any made(self_, std::shared_ptr<void>(code_.make(all.data()), code_.drop));
  // The container's own default cells may not fit the narrowed type, as null doesn't fit a value
  // type, so each cell gets a created value. An empty list skips the loop.
  if (element_ && element_->IsValueType()) {
    for (int32_t i = 0; i < count(made.Address()); ++i) set(made.Address(), i, element_->Create());
  }
  return made;
}

Any ListOps::createLike(const void* list) const {
  // For a list the count has no effect, as its `make` ignores the lengths.
  return code_.lengths ? create({code_.lengths(list), static_cast<size_t>(rank())}) : create(count(list));
}

void MapOps::CheckFits(const Any& key, const Any& value) const {
  CheckNarrow(key_, key);
  CheckNarrow(value_, value);
  code_.value->CheckFits(value);
}

Any MapOps::get(const void* map, const Any& key) const {
  const void* place = code_.find(map, key);
  // An absent key and a stored null look the same here; `contains` tells them apart.
  return place ? code_.value->Get(place) : Any();
}

Any MapOps::getOrDefault(const void* map, const Any& key) const {
  if (const void* place = code_.find(map, key)) return code_.value->Get(place);
  return code_.value->nullable || value().IsString() ? Any() : value().Create();
}

void MapOps::put(void* map, const Any& key, const Any& value) const {
  CheckFits(key, value);
  bool added = false;
  code_.value->Set(code_.place(map, key, added), value);
}

void MapOps::add(void* map, const Any& key, const Any& value) const {
  CheckFits(key, value);
  bool added = false;
  void* place = code_.place(map, key, added);
  // Must come before Set: for a present key `place` is the existing value, which would be
  // overwritten.
  if (!added) ContainerErrors::DuplicateKey();
  code_.value->Set(place, value);
}

Any MapOps::create(int32_t capacity) const {
  return Any(self_, std::shared_ptr<void>(code_.make(capacity), code_.drop));
}

}  // namespace QuarnCore
