#include "reflection/any.h"

#include <cmath>

#include "core/date_time.h"
#include "core/decimal.h"
#include "reflection/type.h"

namespace QuarnCore {

bool Any::operator==(const Any& other) const {
  if (type_ != other.type_) return false;
  if (!type_) return true;
  if (type_->IsString()) return *static_cast<std::string*>(Address()) == *static_cast<std::string*>(other.Address());
  if (type_->equals_) return type_->equals_(Address(), other.Address());
  if (ref_ || other.ref_) return ref_ == other.ref_;
  // Equality of values: NaN is itself, and both zeros are one number.
  if (type_ == &TypeOf<double>()) {
    double a = As<double>(), b = other.As<double>();
    return a == b || (std::isnan(a) && std::isnan(b));
  }
  if (type_ == &TypeOf<float>()) {
    float a = As<float>(), b = other.As<float>();
    return a == b || (std::isnan(a) && std::isnan(b));
  }
  return bits_ == other.bits_;
}

size_t Any::Hash() const {
  if (!type_) return 0;
  if (type_->IsString()) return std::hash<std::string>()(*static_cast<std::string*>(Address()));
  if (type_->equals_) {
    if (type_ == &TypeOf<DateTime>()) return std::hash<int64_t>()(As<DateTime>().Ticks());
    if (type_ == &TypeOf<TimeSpan>()) return std::hash<int64_t>()(As<TimeSpan>().Ticks());
    if (type_ == &TypeOf<Decimal>()) return As<Decimal>().Hash();
    return std::hash<const void*>()(type_);  // other structures offer no hash of their own
  }
  if (ref_) return std::hash<const void*>()(Address());
  double number = 0;
  if (type_ == &TypeOf<double>()) {
    number = As<double>();
  } else if (type_ == &TypeOf<float>()) {
    number = As<float>();
  } else {
    return std::hash<uint64_t>()(bits_);
  }
  return std::isnan(number) ? 1 : std::hash<double>()(number);
}

void Any::ThrowInvalidCast(const Type& wanted) const {
  throw InvalidCastError("Unable to cast object of type '" + (type_ ? type_->FullName() : std::string("null")) +
                         "' to type '" + wanted.FullName() + "'.");
}

Any Detail::PutObject(std::shared_ptr<Object> object) {
  if (!object) throw InvalidCastError("The object has no description");
  const Type& type = object->RuntimeType();
  return Any(type, std::move(object));
}

namespace {

constexpr size_t kCountsRoom = 64;

size_t CountsPlace(size_t size) {
  constexpr size_t align = alignof(std::max_align_t);
  return (size + align - 1) / align * align;
}

// Gives the counts their place behind the object, and frees the block when the last of them is gone.
template <class T>
struct BlockAllocator {
  using value_type = T;
  void* block;
  size_t place;

  BlockAllocator(void* block, size_t place) : block(block), place(place) {}
  template <class U>
  BlockAllocator(const BlockAllocator<U>& other) : block(other.block), place(other.place) {}
  T* allocate(size_t) {
    static_assert(sizeof(T) <= kCountsRoom);
    return reinterpret_cast<T*>(static_cast<char*>(block) + place);
  }
  void deallocate(T*, size_t) { ::operator delete(block); }
};

}  // namespace

Ref<Object> Detail::OwnCounted(Object* object, size_t size) {
  return Ref<Object>(object, [](Object* object) { object->~Object(); },
                     BlockAllocator<Object>(object, CountsPlace(size)));
}

Object* Detail::HeldObject(const Any& any) {
  if (!any.GetType() || any.GetType()->Kind() != TypeKind::Class || !any.Address()) return nullptr;
  return static_cast<Object*>(any.Address());
}

}  // namespace QuarnCore

void* operator new(size_t size, QuarnCore::Detail::CountedBlock) {
  return ::operator new(QuarnCore::CountsPlace(size) + QuarnCore::kCountsRoom);
}

void operator delete(void* block, QuarnCore::Detail::CountedBlock) noexcept { ::operator delete(block); }
