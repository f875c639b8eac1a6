#pragma once

#include <string>
#include <utility>

#include "zone/trigger/bases/operands.h"

// The classes behind the entries of a Catalogue. Entries with operands of the same types share all but a thin last
// class, which keeps hundreds of them cheap to compile.
namespace QuarnCore::GameData::EventTrigger::Defined {

// A plain tuple whose elements have pointers to members, as descriptions need them.
template <size_t kIndex, class T>
struct Slot {
  T value;
};
template <class Indices, class... T>
struct Slots;
template <size_t... kIndex, class... T>
struct Slots<std::index_sequence<kIndex...>, T...> : Slot<kIndex, T>... {};
template <class... T>
using SlotsOf = Slots<std::index_sequence_for<T...>, T...>;
template <size_t kIndex, class T>
const T& At(const Slot<kIndex, T>& slot) {
  return slot.value;
}

struct Heading {
  std::string name;
  std::string menu;
  std::string category;
  std::string sentence;
  bool nested;

  Heading(const NodeTexts& texts, bool nested);
  ~Heading();
  void Describe(NodeBuilder& d) const;
};

// What a node gives when an object that it needs is missing.
template <class Result>
Result Missing() {
  if constexpr (std::is_same_v<Result, Vector3>) {
    return Vector3::NaN;
  } else {
    return Result();
  }
}

template <class Value, class Field>
Value Take(const ZoneScope& scope, const Field& field, bool& found) {
  if constexpr (std::is_same_v<Value, Field>) {
    return field;
  } else if constexpr (kIsRef<Value>) {
    Value object = scope.ValueAs<typename Value::element_type>(field);
    found = found && object;
    return object;
  } else {
    return scope.Value(field);
  }
}

template <class Field, class Value, class Mark, class Node>
void DescribeOperand(NodeBuilder& d, const Operand<Field, Value, Mark>& operand, Field Node::*member) {
  if constexpr (!std::is_same_v<Mark, NoMark>) {
    d.Field(operand.name, member, *operand.label, operand.mark);
  } else if (operand.label) {
    d.Field(operand.name, member, *operand.label);
  } else {
    d.Field(operand.name, member);
  }
}

// A node of class Kind with the fields of the operands.
template <class Kind, class R, class Indices, class... Operands>
struct Fields;
template <class Kind, class R, size_t... kIndex, class... Operands>
struct Fields<Kind, R, std::index_sequence<kIndex...>, Operands...> : Kind, Slot<kIndex, typename Operands::Field>... {
  struct Definition {
    Heading heading;
    SlotsOf<Operands...> operands;
    R (*function)(const ZoneScope&, const typename Operands::Value&...) = nullptr;
  };

  explicit Fields(const Definition& definition)
      : Slot<kIndex, typename Operands::Field>{At<kIndex>(definition.operands).initial()}..., definition_(definition) {}

  static void DescribeFields(NodeBuilder& d, const Definition& definition) {
    definition.heading.Describe(d);
    (DescribeOperand(d, At<kIndex>(definition.operands),
                     static_cast<typename Operands::Field Fields::*>(&Slot<kIndex, typename Operands::Field>::value)),
     ...);
  }

  template <class Function>
  static R Call(const ZoneScope& scope, const typename Operands::Value&... values) {
    return static_cast<R>(Function()(scope, values...));
  }

  R Run(const ZoneScope& scope) const {
    bool found = true;
    // Between braces, the operands are evaluated in their order.
    [[maybe_unused]] const SlotsOf<typename Operands::Value...> values{
        {Take<typename Operands::Value>(scope, At<kIndex>(*this), found)}...};
    return found ? definition_.function(scope, At<kIndex>(values)...) : Missing<R>();
  }

 private:
  const Definition& definition_;
};
template <class Kind, class R, class... Operands>
using FieldsOf = Fields<Kind, R, std::index_sequence_for<Operands...>, Operands...>;

template <class... Operands>
struct Action : FieldsOf<ZoneAbstractAction, void, Operands...> {
  using Action::Fields::Fields;
  void DoAction(const ZoneScope& scope) const override { this->Run(scope); }
};
template <class... Operands>
struct Trigger : FieldsOf<ZoneAbstractTrigger, void, Operands...> {
  using Trigger::Fields::Fields;
  void Listen(const ZoneScope& scope) const override { this->Run(scope); }
};
template <class Family, class... Operands>
struct Value : FieldsOf<Family, typename Family::Result, Operands...> {
  using Value::Fields::Fields;
  typename Family::Result GetValue(const ZoneScope& scope) const override { return this->Run(scope); }
};

// The type of an entry's function is what makes it a class of its own.
template <class Shape, class Function>
struct Node final : Shape {
  static inline const typename Shape::Definition* definition = nullptr;

  Node() : Shape(*definition) {}
  QUARN_NODE(Node) { Shape::DescribeFields(d, *definition); }
};

// An entry that still lacks its function.
template <class Shape>
class [[nodiscard]] Entry {
 public:
  Entry(Module& module, typename Shape::Definition* definition) : module_(module), definition_(definition) {}

  template <class Function>
  void Does(Function) {
    if (Node<Shape, Function>::definition) throw InvalidOperationError("Two nodes share one function");
    definition_->function = &Shape::template Call<Function>;
    Node<Shape, Function>::definition = definition_;
    AddNodes<Node<Shape, Function>>(module_);
  }
  template <class Function>
  void Gives(Function function) {
    Does(function);
  }

 private:
  Module& module_;
  typename Shape::Definition* definition_;  // lasts as long as the process
};

}  // namespace QuarnCore::GameData::EventTrigger::Defined
