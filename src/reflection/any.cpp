#include "reflection/any.h"

#include <cmath>

#include "core/collections/support/key_comparer.h"
#include "core/numbers/decimal.h"
#include "core/text/text_arg.h"
#include "core/time/date_time.h"
#include "reflection/access/conversions.h"
#include "reflection/primitives.h"
#include "reflection/type.h"

namespace QuarnCore {

bool Any::operator==(const Any& other) const {
  if (type_ != other.type_) return false;
  if (!type_) return true;
  if (type_->IsString()) return *static_cast<std::string*>(Address()) == *static_cast<std::string*>(other.Address());
  if (type_->extras_->equals) return type_->extras_->equals(Address(), other.Address());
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
  if (type_->IsString()) return HashText(*static_cast<std::string*>(Address()));
  if (type_->extras_->equals) {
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

std::string Any::ToString(std::string_view format) const {
  if (!type_) return {};
  if (type_->IsString()) return As<std::string>();
  if (type_->IsEnum()) return CUtils::EnumToString(*this);
  if (type_ == &TypeOf<bool>()) return TextArg(As<bool>()).ToString();
  if (type_ == &TypeOf<char16_t>()) return TextArg(As<char16_t>()).ToString();
  if (type_ == &TypeOf<Decimal>()) return As<Decimal>().ToString();
  if (type_ == &TypeOf<DateTime>()) return As<DateTime>().ToString();
  if (type_ == &TypeOf<TimeSpan>()) return As<TimeSpan>().ToString();
  std::string text;
  if (VisitNumberType(*type_, [&]<class T>(std::type_identity<T>) { text = TextArg(As<T>()).ToString(format); }))
    return text;
  return type_->text_ ? type_->text_(Address()) : type_->FullName();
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

// The room that an object needs behind its counts, and where it was given.
struct Request {
  size_t size;
  void* place = nullptr;
};

template <class T>
struct RoomAllocator {
  using value_type = T;
  Request* request;  // gone once the block is allocated

  explicit RoomAllocator(Request* request) : request(request) {}
  template <class U>
  RoomAllocator(const RoomAllocator<U>& other) : request(other.request) {}
  T* allocate(size_t) {
    constexpr size_t align = alignof(std::max_align_t);
    constexpr size_t counts = (sizeof(T) + align - 1) / align * align;
    auto* block = static_cast<std::byte*>(::operator new(counts + request->size));
    request->place = block + counts;
    return reinterpret_cast<T*>(block);
  }
  void deallocate(T* block, size_t) { ::operator delete(block); }
};

struct Owner {
  Owner(const Request& request, Object* (*construct)(void*)) : object(construct(request.place)) {}
  ~Owner() { object->~Object(); }

  Object* const object;
};

}  // namespace

Ref<Object> Detail::CreateCounted(size_t size, Object* (*construct)(void* place)) {
  Request request{size};
  auto owner = std::allocate_shared<Owner>(RoomAllocator<Owner>(&request), request, construct);
  Object* object = owner->object;
  return {std::move(owner), object};
}

Object* Detail::HeldObject(const Any& any) {
  if (!any.GetType() || any.GetType()->Kind() != TypeKind::Class || !any.Address()) return nullptr;
  return static_cast<Object*>(any.Address());
}

}  // namespace QuarnCore
