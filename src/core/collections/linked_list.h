#pragma once

#include <cstdint>
#include <iterator>
#include <list>
#include <type_traits>
#include <utility>

#include "core/collections/support/container_errors.h"

// Ordered insertion into, and sorting of, doubly linked lists. Nodes are moved, never copied. A node that belongs to no
// list is a std::list of its own.
//
// A comparison gives a number: negative when the first value goes before the second.
namespace QuarnCore::CollectionsExt {

// Inserts into an ascending list and gives the node's place. Among equal values the new one comes first, but at the end
// of the list last. Either end costs at most two comparisons.
template <class T, class Compare>
typename std::list<T>::iterator SortedInsert(std::list<T>& list, std::list<T>&& insertNode, const Compare& compareTo) {
  if (insertNode.size() != 1) ContainerErrors::NotOneNode();
  const auto node = insertNode.begin();
  auto place = list.begin();
  if (!list.empty() && compareTo(*node, list.front()) > 0) {
    if (compareTo(*node, list.back()) >= 0) {
      place = list.end();
    } else {
      for (++place; place != list.end() && compareTo(*place, *node) < 0;) ++place;
    }
  }
  list.splice(place, insertNode);
  return node;
}
template <class T, class Compare>
typename std::list<T>::iterator SortedInsert(std::list<T>& list, std::type_identity_t<T> value,
                                             const Compare& compareTo) {
  std::list<T> node;
  node.push_back(std::move(value));
  return SortedInsert(list, std::move(node), compareTo);
}

// The element's own comparison: its `CompareTo`, or <.
struct OwnComparison {
  template <class T>
  int32_t operator()(const T& a, const T& b) const {
    if constexpr (requires { a.CompareTo(b); }) {
      return a.CompareTo(b);
    } else {
      return a < b ? -1 : b < a ? 1 : 0;
    }
  }
};
template <class T>
typename std::list<T>::iterator SortedInsert(std::list<T>& list, std::list<T>&& insertNode) {
  return SortedInsert(list, std::move(insertNode), OwnComparison());
}
template <class T>
typename std::list<T>::iterator SortedInsert(std::list<T>& list, std::type_identity_t<T> value) {
  return SortedInsert(list, std::move(value), OwnComparison());
}

// Sorts ascending; equal values keep their order. Moves at most one node a place and allocates nothing.
template <class T, class Compare>
void Sort(std::list<T>& list, const Compare& compareTo) {
  for (auto place = list.begin(); place != list.end();) {
    auto least = place;
    for (auto at = std::next(place); at != list.end(); ++at) {
      if (compareTo(*least, *at) > 0) least = at;
    }
    if (least == place) {
      ++place;
    } else {
      list.splice(place, list, least);
    }
  }
}

}  // namespace QuarnCore::CollectionsExt
