#pragma once

#include "trigger/nodes/operands.h"
#include "trigger/runtime/event_executor.h"

// The nodes that declare, set and read variables: one for each kind of value, store, and form of the name. `Name` is
// SharedText for a name that is typed in, or a node for the "SV" forms.
namespace QuarnCore::EventTrigger {

// ---- Kinds: the family of the values, the bases of the kind's nodes, and the words in their names and menus ----

template <class V>
struct CoreKind {
  using Value = V;
  using Reader = V;
  using Setter = AbstractAction;
  using Declaration = EventLocalVar;
  static Ref<V> Initial() { return NewLiteral<V>(); }
};
struct KindWords {
  std::string_view set;
  std::string_view get;
  std::string_view menu;
};

struct StringKind : CoreKind<StringValue> {
  static constexpr KindWords kWords{"String", "String", "设置字符串型"};
  static Ref<StringValue> Initial() { return Literal("text"); }
};
struct IntegerKind : CoreKind<IntegerValue> {
  static constexpr KindWords kWords{"Integer", "Integer", "设置整数型"};
};
struct RealKind : CoreKind<RealValue> {
  static constexpr KindWords kWords{"Real", "Real", "设置小数型"};
};
struct BooleanKind : CoreKind<BooleanValue> {
  static constexpr KindWords kWords{"Bool", "Boolean", "设置布尔型"};
};

// ---- Stores ----

// The variables that the scene declared. Reads never convert.
struct EnvironmentStore {
  using KeyMark = EnvironmentVarIDAttribute;
  static constexpr std::string_view kWord = "Environment";
  static constexpr std::string_view kMenu = "环境变量";

  static void Set(EventExecutor& api, std::string_view key, const Any& value) {
    api.API().SetEnvironmentVar(key, value);
  }
  template <class T>
  static T Get(EventExecutor& api, std::string_view key) {
    return api.API().GetEnvironmentVarAs<T>(key);
  }
};

// Those of one event. Reads convert.
struct LocalStore {
  using KeyMark = LocalVarIDAttribute;
  static constexpr std::string_view kWord = "Local";
  static constexpr std::string_view kMenu = "临时变量";

  static void Set(EventExecutor& api, std::string_view key, const Any& value) { api.SetLocalVar(key, value); }
  template <class T>
  static T Get(EventExecutor& api, std::string_view key) {
    return api.GetLocalVarAs<T>(key);
  }
};

// ---- Nodes ----

template <class Kind, class Store, class Node, class Name>
void DescribeVariableKey(NodeBuilder& d, Name Node::*key) {
  if constexpr (kIsRef<Name>) {
    d.Field("Key", key, "变量名");
  } else {
    d.Field("Key", key, "变量名", typename Store::KeyMark(&TypeOf<typename Kind::Value>));
  }
}

template <class Kind, class Store, class Name>
struct SetVariable final : Kind::Setter {
  Name Key = InitialOperand<Name>("VarName");
  Ref<typename Kind::Value> Value = Kind::Initial();

  QUARN_NODE(SetVariable) {
    d.Named(d.Join({"Set", Store::kWord, Kind::kWords.set, kIsRef<Name> ? "SV" : ""}));
    d.Node(d.Join({Kind::kWords.menu, kIsRef<Name> ? "(变量)" : ""}), d.Join({"设置 - ", Store::kMenu}),
           d.Join({"设置", Store::kMenu, "\"{Key}\"={Value}"}));
    DescribeVariableKey<Kind, Store>(d, &SetVariable::Key);
    QUARN_FIELD(Value, "变量值");
  }
  using Kind::Setter::DoAction;
  void DoAction(EventExecutor& api, const SharedArguments& args) const override {
    const Any value = Value->GetEnvValue(api, *args);
    Store::Set(api, Evaluate(Key, api, *args).View(), value);
  }
};

template <class Kind, class Store, class Name>
struct GetVariable final : Kind::Reader {
  using Result = typename Kind::Value::Result;
  Name Key = InitialOperand<Name>("VarName");

  QUARN_NODE(GetVariable) {
    d.Named(d.Join({"Get", Store::kWord, "As", Kind::kWords.get, kIsRef<Name> ? "SV" : ""}));
    d.Node(d.Join({Store::kMenu, kIsRef<Name> ? "(变量)" : ""}), Store::kMenu,
           d.Join({"获取", Store::kMenu, "\"{Key}\""}));
    DescribeVariableKey<Kind, Store>(d, &GetVariable::Key);
  }
  using Kind::Reader::GetValue;
  Result GetValue(EventExecutor& api, const IEventArguments& args) const override {
    return Store::template Get<Result>(api, Evaluate(Key, api, args).View());
  }
};

template <class Kind>
struct DeclareLocal final : Kind::Declaration {
  Ref<typename Kind::Value> Value = Kind::Initial();

  QUARN_NODE(DeclareLocal) {
    d.Named(d.Join({"LocalVar", Kind::kWords.set}));
    d.Node(Kind::kWords.menu, "临时变量", "<c color='{COLOR_KEYWORKD}'>VAR</c> {Key} = {Value}");
    QUARN_FIELD(Value, "变量值");
  }
  Ref<AbstractValue> GetAbstractValue() const override { return Value; }
};

template <template <class, class, class> class Node, class Store, class... Kinds>
void AddBothForms(Module& module) {
  AddNodes<Node<Kinds, Store, SharedText>..., Node<Kinds, Store, Ref<StringValue>>...>(module);
}

// All but the setters of local variables, which only the kinds of the core have.
template <class... Kinds>
void AddVariables(Module& module) {
  AddBothForms<SetVariable, EnvironmentStore, Kinds...>(module);
  AddBothForms<GetVariable, EnvironmentStore, Kinds...>(module);
  AddNodes<DeclareLocal<Kinds>...>(module);
  AddBothForms<GetVariable, LocalStore, Kinds...>(module);
}

}  // namespace QuarnCore::EventTrigger
