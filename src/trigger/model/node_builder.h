#pragma once

#include <concepts>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

#include "trigger/model/editor_marks.h"
#include "trigger/model/node_bases.h"

// For the source files of the catalogues. A node is its fields with their defaults, its description, and what it does:
//
//   struct MinFunction final : IntegerValue {
//     Ref<IntegerValue> Value1 = Literal(10);
//     Ref<IntegerValue> Value2 = Literal(10);
//
//     QUARN_NODE(MinFunction) {
//       d.Nested("函数-返回最小值", "数学", "取{Value1}和{Value2}最小值");  // menu text, category, sentence
//       QUARN_FIELD(Value1, "值1");                                       // in stored order, with label and marks
//       QUARN_FIELD(Value2, "值2");
//     }
//     int32_t GetValue(EventExecutor& api, const IEventArguments& args) const override;
//   };
//
// It stays private to its file, which hands it to the module with AddNodes; others make it by its name. Nodes that
// differ only in texts and a function are the rows of a table: see AddFamily.
#define QUARN_NODE(T)                                                                               \
  using DescribedSelf = T;                                                                          \
  const ::QuarnCore::Type& RuntimeType() const override {                                           \
    return ::QuarnCore::Detail::RecordOf<T>();                                                      \
  }                                                                                                 \
  static void Describe(::QuarnCore::TypeBuilder& builder) {                                         \
    ::QuarnCore::EventTrigger::NodeBuilder d(builder, ::QuarnCore::Base<typename T::NodeBase>, #T); \
    DescribeNode(d);                                                                                \
  }                                                                                                 \
  [[gnu::cold]] static void DescribeNode(::QuarnCore::EventTrigger::NodeBuilder& d)

namespace QuarnCore::EventTrigger {

class NodeBuilder {
 public:
  template <class B>
  NodeBuilder(TypeBuilder& builder, BaseTag<B>, std::string_view name)
      : builder_(builder), base_(TypeOf<B>()), begin_(&Begin<B>), name_(name) {}

  // For a node whose name is not that of its C++ class.
  NodeBuilder& Named(std::string_view name);
  // Begins a node in the namespace of its base, or one that is nested in its base. Without a sentence it prints itself.
  void Node(std::string_view menu, std::string_view category, std::string_view sentence = {});
  void Nested(std::string_view menu, std::string_view category, std::string_view sentence = {});

  // The class that declares the field is an Object, since such a base lies where the node begins.
  template <std::derived_from<Object> C, class F>
  void Field(std::string_view name, F C::*member) {
    builder_.Field(name, member);
  }
  template <std::derived_from<Object> C, class F, class... M>
  void Field(std::string_view name, F C::*member, const DescAttribute& label, const M&... marks) {
    builder_.Field(name, member, label, marks...);
  }
  template <std::derived_from<Object> C, class F, class... M>
  void Field(std::string_view name, F C::*member, const char* label, const M&... marks) {
    builder_.Field(name, member, DescAttribute(label), marks...);
  }
  // For what else a description can say.
  TypeBuilder& Record() { return builder_; }

  // The pieces as one text that lasts, as all texts of a description must.
  static std::string_view Join(std::initializer_list<std::string_view> pieces);

 private:
  template <class B>
  static void Begin(TypeBuilder& builder, std::string_view fullName, const DescAttribute& menu,
                    const SentenceAttribute& sentence) {
    builder.Class(fullName, Base<B>, menu, sentence);
  }

  TypeBuilder& builder_;
  const Type& base_;
  void (*begin_)(TypeBuilder&, std::string_view, const DescAttribute&, const SentenceAttribute&);
  std::string_view name_;
};

// A new node of class T for a field of class Field.
template <class Field, class T>
Ref<Field> NewNode() {
  return StaticCast<Field>(CreateObject<T>());
}
template <class Node>
NodeList<Node> NewList() {
  return New<ArrayList<Ref<Node>>>();
}

void AddTypes(Module& module, std::initializer_list<const Type& (*)()> types);
template <class... T>
void AddNodes(Module& module) {
  AddTypes(module, {&TypeOf<T>...});
}

// How a row of a family's table begins.
struct NodeTexts {
  std::string_view name;
  std::string_view menu;
  std::string_view category;
  std::string_view sentence;

  void Node(NodeBuilder& d) const { d.Named(name).Node(menu, category, sentence); }
  void Nested(NodeBuilder& d) const { d.Named(name).Nested(menu, category, sentence); }
};

// The base of a family: one class with the fields and the behaviour, which looks at its `row`, and a
// `static void DescribeRow(NodeBuilder& d, const Row& row)`.
template <class Kind, class R>
struct Family : Kind {
  using Row = R;
  const Row* row = nullptr;
};

template <class F, const auto& kRows, size_t kIndex>
struct RowNode final : F {
  RowNode() { this->row = &kRows[kIndex]; }
  QUARN_NODE(RowNode) { F::DescribeRow(d, kRows[kIndex]); }
};

// One node class for each row.
template <class F, const auto& kRows>
void AddFamily(Module& module) {
  [&]<size_t... kIndex>(std::index_sequence<kIndex...>) {
    AddNodes<RowNode<F, kRows, kIndex>...>(module);
  }
  (std::make_index_sequence<std::size(kRows)>());
}

}  // namespace QuarnCore::EventTrigger
