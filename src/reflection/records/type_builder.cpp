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
  draft_.type.fullName_ = fullName;
  draft_.type.kind_ = kind;
  if (kind == TypeKind::Array) {
    const Type& element = *draft_.type.Arguments()[0];
    std::string name = std::string(element.name_).append(fullName.substr(element.fullName_.size()));
    draft_.type.name_ = {RecordArena::Keep<char>(name).data(), name.size()};
  } else {
    const std::string_view name = draft_.type.DefinitionName();
    draft_.type.name_ = name.substr(name.find_last_of(".+") + 1);  // npos + 1 is 0
  }
  draft_.marks = &draft_.type.marks_;
  if (!base) return;
  draft_.type.base_ = base;
  draft_.type.interfaces_ = base->interfaces_;
}

void TypeBuilder::Finish(const Detail::TypeFacts& facts) {
  if (facts.objectOffset != 0) {  // offsets of fields count from the Object
    throw InvalidOperationError("Object must be the first base of " + draft_.type.fullName_);
  }
  draft_.type.abstract_ = draft_.type.abstract_ || facts.isAbstract || draft_.type.IsInterface();
  draft_.type.passesForBase_ = facts.passesForBase;
  draft_.type.text_ = facts.text;
  draft_.type.create_ = draft_.type.abstract_ ? nullptr : facts.create;
  if (facts.equals) Extras().equals = facts.equals;
  draft_.type.enumBytes_ = facts.enumBytes;
  draft_.type.enumSigned_ = facts.isSigned;
}

void TypeBuilder::Container(const Detail::ListCode& code, const Type* element) {
  const ListOps* list = Extras().list = RecordArena::Make<ListOps>(draft_.type, code, element);
  const Type* arguments[] = {&list->element()};
  Extras().arguments = RecordArena::Keep<const Type*>(arguments);
  Start(Detail::ContainerName({arguments[0]}, code.rank), code.rank > 0 ? TypeKind::Array : TypeKind::List,
        &TypeOf<Any>());
}

void TypeBuilder::Container(const Detail::MapCode& code, const Type* key, const Type* value) {
  const MapOps* map = Extras().map = RecordArena::Make<MapOps>(draft_.type, code, key, value);
  const Type* arguments[] = {&map->key(), &map->value()};
  Extras().arguments = RecordArena::Keep<const Type*>(arguments);
  Start(Detail::ContainerName({arguments[0], arguments[1]}, 0), TypeKind::Map, &TypeOf<Any>());
}

void TypeBuilder::Close() {
  if (draft_.check) {
    for (const FieldInfo& field : draft_.fields) draft_.check(*draft_.checker, field);
    for (const FieldInfo& field : draft_.privateFields) draft_.check(*draft_.checker, field);
  }
  draft_.type.fields_ = RecordArena::Keep<FieldInfo>(draft_.fields);
  if (!draft_.privateFields.empty()) Extras().privateFields = RecordArena::Keep<FieldInfo>(draft_.privateFields);
  if (!draft_.properties.empty()) Extras().properties = RecordArena::Keep<PropertyInfo>(draft_.properties);
  if (!draft_.methods.empty()) Extras().methods = RecordArena::Keep<MethodInfo>(draft_.methods);
  if (!draft_.constructors.empty()) Extras().constructors = RecordArena::Keep<ConstructorInfo>(draft_.constructors);
  if (!draft_.values.empty()) Extras().values = RecordArena::Keep<EnumValueInfo>(draft_.values);
}

Type::Extras& TypeBuilder::Extras() {
  if (!draft_.extras) draft_.type.extras_ = draft_.extras = RecordArena::Make<Type::Extras>();
  return *draft_.extras;
}

void TypeBuilder::AddAttribute(const Attribute* mark) {
  *draft_.marks = RecordArena::With(*draft_.marks, mark);
}

void TypeBuilder::AddInterface(const Type& type) {
  auto add = [this](const Type* interface) {
    if (std::ranges::find(draft_.type.interfaces_, interface) == draft_.type.interfaces_.end())
      draft_.type.interfaces_ = RecordArena::With(draft_.type.interfaces_, interface);
  };
  add(&type);
  for (const Type* inherited : type.interfaces_) add(inherited);
}

void TypeBuilder::AddField(std::string_view name, const SlotOps* slot, ptrdiff_t offset) {
  FieldInfo& field = Append(draft_.fields, name, draft_.type, draft_.marks);
  field.Slot = slot;
  field.Offset = offset;
}

void TypeBuilder::HideLastField() {
  draft_.privateFields.push_back(draft_.fields.back());
  draft_.fields.pop_back();
}

void TypeBuilder::AddStatic(std::string_view name, const SlotOps* slot, void* place, bool isConstant) {
  FieldInfo& field = Append(draft_.fields, name, draft_.type, draft_.marks);
  field.Slot = slot;
  field.StaticSlot = place;
  field.IsStatic = true;
  field.IsConstant = isConstant;
}

void TypeBuilder::AddProperty(std::string_view name, const Type& (*type)(), const Callable& getter, bool isStatic) {
  PropertyInfo& property = Append(draft_.properties, name, draft_.type, draft_.marks);
  property.Type_ = type;
  property.Getter = getter;
  property.IsStatic = isStatic;
}

void TypeBuilder::AddSetter(const Callable& setter) {
  draft_.properties.back().Setter = setter;
}

void TypeBuilder::AddMethod(std::string_view name, const Callable& invoke, bool isStatic, const Type& (*result)(),
                            std::initializer_list<const Type& (*)()> parameters) {
  MethodInfo& method = Append(draft_.methods, name, draft_.type, draft_.marks);
  method.Return = result;
  method.Parameters = parameters;
  method.Invoke = invoke;
  method.IsStatic = isStatic;
}

void TypeBuilder::AddConstructor(std::initializer_list<const SlotOps*> parameters, Any (*make)(std::span<const Any>)) {
  draft_.constructors.push_back({parameters, make});
}

void TypeBuilder::AddEnumValue(std::string_view name, int64_t value) {
  Append(draft_.values, name, draft_.type, draft_.marks).Value = value;
}

}  // namespace QuarnCore
