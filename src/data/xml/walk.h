#pragma once

#include <pugixml.hpp>

namespace QuarnCore::Xml {

// The node behind `at` in document order, below `root`; null at the end. `depth` follows the way down and up.
inline pugi::xml_node NextBelow(pugi::xml_node at, pugi::xml_node root, int32_t& depth) {
  if (const auto child = at.first_child()) {
    ++depth;
    return child;
  }
  for (; at != root; at = at.parent(), --depth) {
    if (const auto next = at.next_sibling()) return next;
  }
  return {};
}

// Visits the children that there are now. The visitor may remove the one it gets and append others.
template <class F>
void ForEachPresent(const pugi::xml_node& parent, const F& visit) {
  const auto last = parent.last_child();
  for (auto child = parent.first_child(); child;) {
    const auto next = child == last ? pugi::xml_node() : child.next_sibling();
    visit(child);
    child = next;
  }
}

}  // namespace QuarnCore::Xml
