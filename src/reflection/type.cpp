#include "reflection/type.h"

#include <algorithm>
#include <cmath>

namespace QuarnCore {

Type::Type(void (*describe)(TypeBuilder&)) {
  TypeBuilder builder(*this);
  describe(builder);
}

std::string_view Type::DefinitionName() const {
  std::string_view name = fullName_;
  return arguments_.empty() || kind_ == TypeKind::Array ? name : name.substr(0, name.find('['));
}

std::string_view Type::Name() const {
  std::string_view name = DefinitionName();
  size_t cut = name.find_last_of(".+");
  return cut == std::string_view::npos ? name : name.substr(cut + 1);
}

std::string_view Type::Namespace() const {
  std::string_view name = DefinitionName();
  size_t cut = name.substr(0, name.find('+')).rfind('.');
  return cut == std::string_view::npos ? std::string_view() : name.substr(0, cut);
}

bool Type::Accepts(const Type& other) const {
  if (kind_ == TypeKind::Object) return other.kind_ != TypeKind::Void;
  for (const Type* type = &other; type; type = type->base_) {
    if (type == this) return true;
  }
  return IsInterface() && std::ranges::find(other.interfaces_, this) != other.interfaces_.end();
}

const EnumValueInfo* Type::FindEnumValue(int64_t value) const {
  auto found = std::ranges::find(values_, value, &EnumValueInfo::Value);
  return found == values_.end() ? nullptr : &*found;
}

Any Type::Create() const {
  if (!create_) throw InvalidOperationError("No parameterless constructor defined for " + fullName_);
  return create_();
}

void FieldInfo::SetValue(void* owner, const Any& value) const {
  if (IsConstant) throw InvalidOperationError("Cannot set a constant field : " + Name);
  Slot->set(Place(owner), value);
}

// ---- Any ------------------------------------------------------------------------------------------------------------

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

// ---- TypeBuilder ----------------------------------------------------------------------------------------------------

void TypeBuilder::Start(std::string_view fullName, TypeKind kind) {
  type_.fullName_ = fullName;
  type_.kind_ = kind;
}

void TypeBuilder::SetBase(const Type& base) {
  type_.base_ = &base;
  for (const Type* interface : base.interfaces_) AddInterface(*interface);
}

void TypeBuilder::AddInterface(const Type& type) {
  auto add = [this](const Type* interface) {
    if (std::ranges::find(type_.interfaces_, interface) == type_.interfaces_.end())
      type_.interfaces_.push_back(interface);
  };
  add(&type);
  for (const Type* inherited : type.interfaces_) add(inherited);
}

void TypeBuilder::SetEnumWidth(int bytes, bool isSigned) {
  type_.enumBytes_ = bytes;
  type_.enumSigned_ = isSigned;
}

FieldInfo& TypeBuilder::AddField(std::string_view name, const SlotOps* slot) {
  FieldInfo& field = type_.fields_.emplace_back();
  field.Name = name;
  field.DeclaringType = &type_;
  field.Slot = slot;
  return field;
}

PropertyInfo& TypeBuilder::AddProperty(std::string_view name, const Type& (*type)()) {
  PropertyInfo& property = type_.properties_.emplace_back();
  property.Name = name;
  property.DeclaringType = &type_;
  property.Type_ = type;
  return property;
}

MethodInfo& TypeBuilder::NewMethod(std::string_view name, bool isStatic) {
  MethodInfo& method = type_.methods_.emplace_back();
  method.Name = name;
  method.DeclaringType = &type_;
  method.IsStatic = isStatic;
  return method;
}

EnumValueInfo& TypeBuilder::AddEnumValue(std::string_view name, int64_t value) {
  EnumValueInfo& info = type_.values_.emplace_back();
  info.Name = name;
  info.DeclaringType = &type_;
  info.Value = value;
  return info;
}

void TypeBuilder::AddConstructor(std::vector<const Type& (*)()> parameters, Any (*make)(std::span<const Any>)) {
  type_.constructors_.push_back({std::move(parameters), make});
}

void TypeBuilder::CheckObjectFirst(const void* whole, const void* object) {
  if (whole != object) throw InvalidOperationError("Object must be the first base of " + type_.fullName_);
}

void TypeBuilder::Builtin(std::string_view fullName, TypeKind kind, Any (*create)()) {
  Start(fullName, kind);
  type_.create_ = create;
}

void TypeBuilder::Container(std::string_view definition, TypeKind kind,
                            std::initializer_list<const Type& (*)()> arguments, const ListOps* list, const MapOps* map,
                            Any (*create)()) {
  std::string name(definition);
  if (kind == TypeKind::Array) {
    name = (*arguments.begin())().FullName() + "[]";
  } else {
    char separator = '[';
    for (auto argument : arguments) {
      name.append(1, separator).append("[").append(argument().FullName()).append("]");
      separator = ',';
    }
    name.append("]");
  }
  Start(name, kind);
  type_.arguments_ = arguments;
  type_.base_ = &TypeOf<Any>();
  type_.rank_ = kind == TypeKind::Array;
  type_.list_ = list;
  type_.map_ = map;
  type_.create_ = create;
}

void TypeBuilder::MultiArray(const Type& (*element)(), int rank, const GridOps* grid, Any (*create)()) {
  Container("", TypeKind::Array, {element}, nullptr, nullptr, create);
  type_.fullName_.insert(type_.fullName_.size() - 1, static_cast<size_t>(rank - 1), ',');
  type_.rank_ = rank;
  type_.grid_ = grid;
}

}  // namespace QuarnCore
