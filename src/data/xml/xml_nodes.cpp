/*
 * Finds attributes, texts and children of pugi nodes. TryGetAttribute and VisitChilds do the
 * searching, and the other lookups for attributes and children wrap them. Children are copied into
 * a list before they are visited, so a visitor may add or remove nodes. Nothing is kept between
 * calls.
 */
#include "data/xml/xml_nodes.h"

#include "core/text/text_utils.h"
#include "data/xml/walk.h"

namespace QuarnCore::Xml::XmlUtil {

bool TryGetAttribute(const pugi::xml_node& e, std::string_view key, std::string& value, bool NotNull, bool IgnoreCase) {
  value.clear();
  pugi::xml_attribute found;
  for (const pugi::xml_attribute attribute : e.attributes()) {
    if (attribute.name() == key) {
      found = attribute;
      break;
    }
    // Holds the first match that differs in case while the loop looks on for an exact one. For the
    // key "Type" among "TYPE", "type" and "Type", `found` is "TYPE" until the third replaces it.
    if (IgnoreCase && !found && CUtils::StringEqualsIgnoreCase(std::string_view(attribute.name()), key)) {
      found = attribute;
    }
  }
  if (!found || (NotNull && !*found.value())) return false;
  value = found.value();
  return true;
}

Text GetAttribute(const pugi::xml_node& e, std::string_view key, bool NotNull, bool IgnoreCase) {
  std::string value;
  return TryGetAttribute(e, key, value, NotNull, IgnoreCase) ? Text(std::move(value)) : std::nullopt;
}

std::string GetXmlNodeText(const pugi::xml_node& e) {
  const auto is_text = [](const pugi::xml_node& node) {
    return node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata;
  };
  if (is_text(e)) return e.value();
  const auto first = e.first_child();
  // A single text child, the plain case, needs no walk.
  if (is_text(first) && !first.next_sibling()) return first.value();
  std::string text;
  int32_t depth = 0;
  for (auto node = NextBelow(e, e, depth); node; node = NextBelow(node, e, depth)) {
    if (is_text(node)) text += node.value();
  }
  return text;
}

Text GetTextValue(const pugi::xml_node& e) {
  const auto first = e.first_child();
  // A CDATA section as first child gives none here, though GetXmlNodeText would read it.
  return first.type() == pugi::node_pcdata ? Text(first.value()) : std::nullopt;
}

std::vector<pugi::xml_node> ToList(const pugi::xml_node& parent) {
  return {parent.begin(), parent.end()};
}

// All children of a node come before anything deeper, but then one child's whole subtree comes
// before the next one's. If a holds b, b holds c, and d beside a holds e, the order is a, d, b, c,
// e.
bool VisitChilds(const pugi::xml_node& node, const NodeFilter& filter, NodePredicate visit, bool deep) {
  for (const pugi::xml_node& child : ToList(node)) {
    if (filter.Kind != pugi::node_null && child.type() != filter.Kind) continue;
    if (!filter.Name.empty() && child.name() != filter.Name) continue;
    if (visit(child)) return true;
  }
  if (!deep) return false;
  // Listed anew, so the descent follows what the visits have left. It also enters children that
  // the filter passed over.
  for (const pugi::xml_node& child : ToList(node)) {
    if (VisitChilds(child, {filter.Kind}, visit, true)) return true;
  }
  return false;
}

pugi::xml_node FindChild(const pugi::xml_node& e, NodePredicate condition, bool deep, pugi::xml_node_type kind) {
  pugi::xml_node found;
  VisitChilds(
      e, {kind},
      [&](const pugi::xml_node& child) {
        if (condition(child)) found = child;
        return !found.empty();
      },
      deep);
  return found;
}

pugi::xml_node FindChild(const pugi::xml_node& e, std::string_view childName, bool deep, pugi::xml_node_type kind) {
  return FindChild(
      e, [&](const pugi::xml_node& child) { return child.name() == childName; }, deep, kind);
}

}  // namespace QuarnCore::Xml::XmlUtil
