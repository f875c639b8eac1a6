#include "reflection/records/type_builder.h"

#include <algorithm>

#include "reflection/records/type_records.h"

namespace QuarnCore {
namespace {

using Detail::RecordArena;

template <class Info>
Info& Append(std::vector<Info>& members, std::string_view name, const Type& type, Attributes*& marks) {
  members.reserve(32);  // nearly all classes then pass through the same block of memory
  Info& member = members.emplace_back();
  member.Name = name;
  member.DeclaringType = &type;
  marks = &member.Marks;
  return member;
}

}  // namespace

Any Detail::CreateAsAny(Ref<Object> (*create)()) {
  return Any(create());
}

void TypeBuilder::Start(std::string_view fullName, TypeKind kind, const Type* base) {
  type_.fullName_ = fullName;
  type_.kind_ = kind;
  if (kind == TypeKind::Array) {
    const Type& element = *type_.Arguments()[0];
    std::string name = std::string(element.name_).append(fullName.substr(element.fullName_.size()));
    type_.name_ = {RecordArena::Keep<char>(name).data(), name.size()};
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
  type_.abstract_ = type_.abstract_ || facts.isAbstract || type_.IsInterface();
  type_.passesForBase_ = facts.passesForBase;
  type_.text_ = facts.text;
  type_.create_ = type_.abstract_ ? nullptr : facts.create;
  if (facts.equals) Extras().equals = facts.equals;
  type_.enumBytes_ = facts.enumBytes;
  type_.enumSigned_ = facts.isSigned;
}

void TypeBuilder::Container(const Detail::ListCode& code, const Type* element) {
  const ListOps* list = Extras().list = RecordArena::Make<ListOps>(type_, code, element);
  const Type* arguments[] = {&list->element()};
  Extras().arguments = RecordArena::Keep<const Type*>(arguments);
  Start(Detail::ContainerName({arguments[0]}, code.rank), code.rank > 0 ? TypeKind::Array : TypeKind::List,
        &TypeOf<Any>());
}

void TypeBuilder::Container(const Detail::MapCode& code, const Type* key, const Type* value) {
  const MapOps* map = Extras().map = RecordArena::Make<MapOps>(type_, code, key, value);
  const Type* arguments[] = {&map->key(), &map->value()};
  Extras().arguments = RecordArena::Keep<const Type*>(arguments);
  Start(Detail::ContainerName({arguments[0], arguments[1]}, 0), TypeKind::Map, &TypeOf<Any>());
}

void TypeBuilder::Close() {
  if (check_) {
    for (const FieldInfo& field : fields_) check_(*checker_, field);
    for (const FieldInfo& field : privateFields_) check_(*checker_, field);
  }
  type_.fields_ = RecordArena::Keep<FieldInfo>(fields_);
  if (!privateFields_.empty()) Extras().privateFields = RecordArena::Keep<FieldInfo>(privateFields_);
  if (!properties_.empty()) Extras().properties = RecordArena::Keep<PropertyInfo>(properties_);
  if (!methods_.empty()) Extras().methods = RecordArena::Keep<MethodInfo>(methods_);
  if (!constructors_.empty()) Extras().constructors = RecordArena::Keep<ConstructorInfo>(constructors_);
  if (!values_.empty()) Extras().values = RecordArena::Keep<EnumValueInfo>(values_);
}

Type::Extras& TypeBuilder::Extras() {
  if (!extras_) type_.extras_ = extras_ = RecordArena::Make<Type::Extras>();
  return *extras_;
}

void TypeBuilder::AddAttribute(const Attribute* mark) {
  *marks_ = RecordArena::With(*marks_, mark);
}

void TypeBuilder::AddInterface(const Type& type) {
  auto add = [this](const Type* interface) {
    if (std::ranges::find(type_.interfaces_, interface) == type_.interfaces_.end())
      type_.interfaces_ = RecordArena::With(type_.interfaces_, interface);
  };
  add(&type);
  for (const Type* inherited : type.interfaces_) add(inherited);
}

void TypeBuilder::AddField(std::string_view name, const SlotOps* slot, ptrdiff_t offset) {
  FieldInfo& field = Append(fields_, name, type_, marks_);
  field.Slot = slot;
  field.Offset = offset;
}

void TypeBuilder::HideLastField() {
  privateFields_.push_back(fields_.back());
  fields_.pop_back();
}

void TypeBuilder::AddStatic(std::string_view name, const SlotOps* slot, void* place, bool isConstant) {
  FieldInfo& field = Append(fields_, name, type_, marks_);
  field.Slot = slot;
  field.StaticSlot = place;
  field.IsStatic = true;
  field.IsConstant = isConstant;
}

void TypeBuilder::AddProperty(std::string_view name, const Type& (*type)(), const Callable& getter, bool isStatic) {
  PropertyInfo& property = Append(properties_, name, type_, marks_);
  property.Type_ = type;
  property.Getter = getter;
  property.IsStatic = isStatic;
}

void TypeBuilder::AddSetter(const Callable& setter) {
  properties_.back().Setter = setter;
}

void TypeBuilder::AddMethod(std::string_view name, const Callable& invoke, bool isStatic, const Type& (*result)(),
                            std::initializer_list<const Type& (*)()> parameters) {
  MethodInfo& method = Append(methods_, name, type_, marks_);
  method.Return = result;
  method.Parameters = parameters;
  method.Invoke = invoke;
  method.IsStatic = isStatic;
}

void TypeBuilder::AddConstructor(std::initializer_list<const SlotOps*> parameters, Any (*make)(std::span<const Any>)) {
  constructors_.push_back({parameters, make});
}

void TypeBuilder::AddEnumValue(std::string_view name, int64_t value) {
  Append(values_, name, type_, marks_).Value = value;
}

}  // namespace QuarnCore
