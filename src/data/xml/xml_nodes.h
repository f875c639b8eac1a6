#pragma once

#include <concepts>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "core/function_ref.h"
#include "core/values.h"
#include "reflection/text/parser.h"

// Small helpers for nodes. They take changes to the tree during a walk: each level is walked as it stood when the walk
// reached it.
namespace QuarnCore::Xml::XmlUtil {

// ---- Attributes. An exact name comes first; with `NotNull`, an empty value counts as absent. ----

bool TryGetAttribute(const pugi::xml_node& e, std::string_view key, std::string& value, bool NotNull = true,
                     bool IgnoreCase = false);
Text GetAttribute(const pugi::xml_node& e, std::string_view key, bool NotNull = true, bool IgnoreCase = false);
// False, and the default of T, unless there is a value that reads as a T.
template <class T>
bool TryGetAttributeAs(const pugi::xml_node& e, std::string_view key, T& value, bool NotNull = true,
                       bool IgnoreCase = false) {
  value = T();
  const Text text = GetAttribute(e, key, NotNull, IgnoreCase);
  return text && !text->empty() && Parser::TryStringToObject(text, value);
}
template <class T>
T GetAttributeAs(const pugi::xml_node& e, std::string_view key, bool NotNull = true, bool IgnoreCase = false) {
  T value{};
  TryGetAttributeAs(e, key, value, NotNull, IgnoreCase);
  return value;
}

// ---- Texts ----

// The whole text below the node.
std::string GetXmlNodeText(const pugi::xml_node& e);
template <class T>
T GetXmlNodeTextAs(const pugi::xml_node& e) {
  return Parser::StringToObject<T>(GetXmlNodeText(e));
}
// Of the first child; none unless that is a text.
Text GetTextValue(const pugi::xml_node& e);

// ---- Children ----

std::vector<pugi::xml_node> ToList(const pugi::xml_node& parent);

// Which nodes a walk visits.
struct NodeFilter {
  pugi::xml_node_type Kind = pugi::node_null;  // null for every kind
  std::string_view Name = {};                  // only of the direct children; empty for every name
};

using NodePredicate = FunctionRef<bool(const pugi::xml_node&)>;
// Visits all children, then, when `deep`, what lies below each. True stops the walk, and is what it then gives.
bool VisitChilds(const pugi::xml_node& node, const NodeFilter& filter, NodePredicate visit, bool deep);

// The same for an action, or for a predicate that stops the walk.
template <std::invocable<const pugi::xml_node&> F>
bool ForEachChilds(const pugi::xml_node& node, const NodeFilter& filter, const F& visit, bool deep = false) {
  return VisitChilds(
      node, filter,
      [&](const pugi::xml_node& child) {
        if constexpr (std::is_void_v<std::invoke_result_t<const F&, const pugi::xml_node&>>) {
          visit(child);
          return false;
        } else {
          return visit(child);
        }
      },
      deep);
}
template <std::invocable<const pugi::xml_node&> F>
bool ForEachChilds(const pugi::xml_node& node, const F& visit, bool deep = false) {
  return ForEachChilds(node, {}, visit, deep);
}

// The first node that the walk meets, or null.
pugi::xml_node FindChild(const pugi::xml_node& e, NodePredicate condition, bool deep = false,
                         pugi::xml_node_type kind = pugi::node_element);
pugi::xml_node FindChild(const pugi::xml_node& e, std::string_view childName, bool deep = false,
                         pugi::xml_node_type kind = pugi::node_element);
template <class Criterion>
bool TryFindChild(const pugi::xml_node& e, const Criterion& criterion, pugi::xml_node& child, bool deep = false,
                  pugi::xml_node_type kind = pugi::node_element) {
  child = FindChild(e, criterion, deep, kind);
  return !child.empty();
}

}  // namespace QuarnCore::Xml::XmlUtil
