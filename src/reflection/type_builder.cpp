#include "reflection/type_builder.h"

#include <algorithm>

#include "reflection/type_records.h"

namespace QuarnCore {
namespace {

template <class Info>
Info& Append(std::vector<Info>& members, std::string_view name, const Type& type, Attributes*& marks) {
  Info& member = members.emplace_back();
  member.Name = name;
  member.DeclaringType = &type;
  marks = &member.Marks;
  return member;
}

}  // namespace

void TypeBuilder::Start(std::string_view fullName, TypeKind kind, const Type* base) {
  type_.fullName_ = fullName;
  type_.kind_ = kind;
  if (kind == TypeKind::Array) {
    const Type& element = *type_.arguments_[0];
    type_.name_ = element.name_ + type_.fullName_.substr(element.fullName_.size());
  } else {
    const std::string_view name = type_.DefinitionName();
    type_.name_ = name.substr(name.find_last_of(".+") + 1);  // npos + 1 is 0
  }
  marks_ = &type_.marks_;
  if (!base) return;
  type_.base_ = base;
  type_.interfaces_ = base->interfaces_;
}

void TypeBuilder::Finish(const Detail::TypeFacts& facts) {
  if (facts.objectOffset != 0) {  // offsets of fields count from the Object
    throw InvalidOperationError("Object must be the first base of " + type_.fullName_);
  }
  type_.abstract_ = facts.isAbstract || type_.IsInterface();
  type_.create_ = type_.abstract_ ? nullptr : facts.create;
  type_.equals_ = facts.equals;
  type_.enumBytes_ = facts.enumBytes;
  type_.enumSigned_ = facts.isSigned;
}

void TypeBuilder::Container(const Detail::ListCode& code, const Type* element) {
  type_.list_ = std::make_unique<ListOps>(type_, code, element);
  type_.arguments_ = {&type_.list_->element()};
  Start(Detail::ContainerName({type_.arguments_[0]}, code.rank), code.rank > 0 ? TypeKind::Array : TypeKind::List,
        &TypeOf<Any>());
}

void TypeBuilder::Container(const Detail::MapCode& code, const Type* key, const Type* value) {
  type_.map_ = std::make_unique<MapOps>(type_, code, key, value);
  type_.arguments_ = {&type_.map_->key(), &type_.map_->value()};
  Start(Detail::ContainerName({type_.arguments_[0], type_.arguments_[1]}, 0), TypeKind::Map, &TypeOf<Any>());
}

void TypeBuilder::AddInterface(const Type& type) {
  auto add = [this](const Type* interface) {
    if (std::ranges::find(type_.interfaces_, interface) == type_.interfaces_.end())
      type_.interfaces_.push_back(interface);
  };
  add(&type);
  for (const Type* inherited : type.interfaces_) add(inherited);
}

void TypeBuilder::AddField(std::string_view name, const SlotOps* slot, ptrdiff_t offset) {
  FieldInfo& field = Append(type_.fields_, name, type_, marks_);
  field.Slot = slot;
  field.Offset = offset;
}

void TypeBuilder::AddStatic(std::string_view name, const SlotOps* slot, void* place, bool isConstant) {
  FieldInfo& field = Append(type_.fields_, name, type_, marks_);
  field.Slot = slot;
  field.StaticSlot = place;
  field.IsStatic = true;
  field.IsConstant = isConstant;
}

void TypeBuilder::AddProperty(std::string_view name, const Type& (*type)(), const Callable& getter, bool isStatic) {
  PropertyInfo& property = Append(type_.properties_, name, type_, marks_);
  property.Type_ = type;
  property.Getter = getter;
  property.IsStatic = isStatic;
}

void TypeBuilder::AddSetter(const Callable& setter) {
  type_.properties_.back().Setter = setter;
}

void TypeBuilder::AddMethod(std::string_view name, const Callable& invoke, bool isStatic, const Type& (*result)(),
                            std::initializer_list<const Type& (*)()> parameters) {
  MethodInfo& method = Append(type_.methods_, name, type_, marks_);
  method.Return = result;
  method.Parameters = parameters;
  method.Invoke = invoke;
  method.IsStatic = isStatic;
}

void TypeBuilder::AddConstructor(std::initializer_list<const SlotOps*> parameters, Any (*make)(std::span<const Any>)) {
  type_.constructors_.push_back({parameters, make});
}

void TypeBuilder::AddEnumValue(std::string_view name, int64_t value) {
  Append(type_.values_, name, type_, marks_).Value = value;
}

}  // namespace QuarnCore
