#pragma once

#include <span>

#include "data/modeling/uml_nodes.h"

namespace QuarnCore::Reflection::Modeling::UmlUtils {

using NodeList = ArrayList<Ref<UmlNode>>;

// A node, then the subtree of each child. For a document, from its element on.
void ListElements(const Ref<UmlNode>& node, NodeList& list);
NodeList ListElements(const UmlDocument& root);
// Whether the nodes are pairwise of one kind and name, and reached by the same field or an equal index or key.
bool StructEquals(const NodeList& a, const NodeList& b);

// Makes two objects of one class alike in structure: what one of them lacks, an object or the last elements of a list
// or array, it gets as a deep copy from the other. Plain values and maps stay, and so does a pair of elements of which
// one is none. Each operation answers whether it changed anything.
struct UmlBalancer {
  static bool StructEquationBalancer(const Any& src, const Any& dst);
  // The shorter array, or one that is none, is replaced.
  static bool BalanceArray(Any& src, Any& dst);
  static bool BalanceList(const Any& src, const Any& dst);
  static bool BalanceMap(const Any&, const Any&) { return false; }
  // A new array of the longer one's dimensions: the elements of the shorter, then copies of the longer one's others.
  static Any FillArray(const Any& longer, const Any& shorter);
};

inline bool StructEquationBalancer(const Any& src, const Any& dst) {
  return UmlBalancer::StructEquationBalancer(src, dst);
}

struct UmlListSameElements {
  // Does nothing.
  static void ListSameElements(std::span<const UmlDocument* const>) {}
};

}  // namespace QuarnCore::Reflection::Modeling::UmlUtils
