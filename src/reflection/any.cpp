#include "reflection/any.h"

#include <cmath>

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
  if (type_->equals_) return std::hash<const void*>()(type_);  // structures offer no hash of their own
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

Any Detail::PutNew(Object* object) {
  return PutObject(std::shared_ptr<Object>(object));
}

Object* Detail::HeldObject(const Any& any) {
  if (!any.GetType() || any.GetType()->Kind() != TypeKind::Class || !any.Address()) return nullptr;
  return static_cast<Object*>(any.Address());
}

}  // namespace QuarnCore
