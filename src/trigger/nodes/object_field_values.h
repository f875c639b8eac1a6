#pragma once

#include <concepts>

#include "trigger/nodes/operands.h"
#include "trigger/runtime/event_executor.h"
#include "trigger/runtime/value_name_space.h"

namespace QuarnCore::EventTrigger {

// How the family of a value is called in the names and menus of the nodes that read a member by its name.
struct FieldKindWords {
  std::string_view name;
  std::string_view menu;
};
template <class T>
inline constexpr FieldKindWords kFieldKindWords{"String", "(string)"};
template <>
inline constexpr FieldKindWords kFieldKindWords<int32_t>{"Integer", "(int)"};
template <>
inline constexpr FieldKindWords kFieldKindWords<float>{"Real", "(float)"};
template <>
inline constexpr FieldKindWords kFieldKindWords<bool>{"Bool", "(bool)"};

// The default of T without an owner, and for a member that the executor's namespace does not list as a T.
template <class T>
T ReadMember(const EventExecutor& api, const Any& owner, const Text& name) {
  return owner ? api.NameSpace().GetValueAs<T>(owner, ViewOf(name)) : T();
}

// Reads a member of whatever a node of family O gives. A game adds the closed classes that it wants to its own module.
template <class Value, class T, std::derived_from<AbstractValue> O>
struct ObjectFieldValue : Value {
  using Result = typename Value::Result;
  Text FieldName = "";
  Ref<O> Object;

  QUARN_NODE(ObjectFieldValue) {
    const auto name = d.Join({"ObjectField", kFieldKindWords<Result>.name, "Value"});
    d.Named(d.Join({ClosedTypeName(name, {&TypeOf<T>(), &TypeOf<O>()})})).Node("", "", "({Object}).{FieldName}");
    QUARN_FIELD(FieldName, "字段名");
    QUARN_FIELD(Object, "对象");
  }
  Result GetValue(EventExecutor& api, const IEventArguments& args) const override {
    return ReadMember<Result>(api, Object ? Object->GetEnvValue(api, args) : Any(), FieldName);
  }
};

template <class T, class O>
using ObjectFieldStringValue = ObjectFieldValue<StringValue, T, O>;
template <class T, class O>
using ObjectFieldIntegerValue = ObjectFieldValue<IntegerValue, T, O>;
template <class T, class V>
using ObjectFieldRealValue = ObjectFieldValue<RealValue, T, V>;
template <class T, class V>
using ObjectFieldBoolValue = ObjectFieldValue<BooleanValue, T, V>;

}  // namespace QuarnCore::EventTrigger
