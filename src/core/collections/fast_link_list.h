#pragma once

#include <cstddef>
#include <cstdint>

#include "core/errors.h"

namespace QuarnCore {

class FastLinkListBase;

// The base of elements that are their own list nodes. A node is in one list at most, and leaves it when it ends.
class FastLinkNode {
 public:
  FastLinkNode(const FastLinkNode&) = delete;
  FastLinkNode& operator=(const FastLinkNode&) = delete;

  FastLinkNode* Prev() const { return m_prev; }
  FastLinkNode* Next() const { return m_next; }

 protected:
  FastLinkNode() = default;
  ~FastLinkNode();

 private:
  friend class FastLinkListBase;
  FastLinkListBase* m_curList = nullptr;
  FastLinkNode* m_prev = nullptr;
  FastLinkNode* m_next = nullptr;
};

class FastLinkListBase {
 public:
  FastLinkListBase(const FastLinkListBase&) = delete;
  FastLinkListBase& operator=(const FastLinkListBase&) = delete;

  bool IsEmpty() const { return count == 0; }
  int32_t Count() const { return count; }
  static constexpr bool IsReadOnly() { return false; }
  // Unlinks every node.
  void Clear() {
    while (head) Unlink(*head);
  }

 protected:
  friend class FastLinkNode;
  FastLinkListBase() = default;
  ~FastLinkListBase() { Clear(); }

  bool Holds(const FastLinkNode& node) const { return node.m_curList == this; }
  void Link(FastLinkNode& node) {
    if (node.m_curList) throw Exception("Node is already in a List !");
    node.m_prev = last;
    (last ? last->m_next : head) = &node;
    last = &node;
    node.m_curList = this;
    ++count;
  }
  void Unlink(FastLinkNode& node) {
    (node.m_prev ? node.m_prev->m_next : head) = node.m_next;
    (node.m_next ? node.m_next->m_prev : last) = node.m_prev;
    node.m_prev = node.m_next = nullptr;
    node.m_curList = nullptr;
    --count;
  }

  FastLinkNode* head = nullptr;
  FastLinkNode* last = nullptr;
  int32_t count = 0;
};

inline FastLinkNode::~FastLinkNode() {
  if (m_curList) m_curList->Unlink(*this);
}

// A doubly linked list of nodes it does not own. Adding, removing and membership take constant time and allocate
// nothing. During a walk nodes may be added, and any may be removed; removing the current one ends the walk.
template <class T>
class FastLinkList : public FastLinkListBase {
 public:
  // Null when the list is empty.
  T* Head() const { return static_cast<T*>(head); }
  T* Last() const { return static_cast<T*>(last); }

  void Add(T& node) { Link(node); }
  bool Remove(T& node) {
    if (!Holds(node)) throw Exception("Node is not contains in this list !");
    Unlink(node);
    return true;
  }
  bool Contains(const T& item) const { return Holds(item); }
  // Writes pointers to the nodes from `arrayIndex` on, until the array's own range error stops it.
  template <class Target>
  void CopyTo(Target& array, int32_t arrayIndex) const {
    for (T& node : *this) array[arrayIndex++] = &node;
  }

  // Stands before the first node until it is advanced; advanced past the end it starts again.
  class Enumerator {
   public:
    explicit Enumerator(const FastLinkList& list) : list(&list) {}
    bool MoveNext() {
      current = current ? static_cast<T*>(current->Next()) : list->Head();
      return current != nullptr;
    }
    T* Current() const { return current; }
    void Reset() { current = nullptr; }

    T& operator*() const { return *current; }
    void operator++() { MoveNext(); }
    bool operator==(std::nullptr_t) const { return current == nullptr; }

   private:
    const FastLinkList* list;
    T* current = nullptr;
  };
  Enumerator GetEnumerator() const { return Enumerator(*this); }
  Enumerator begin() const {
    Enumerator first(*this);
    first.MoveNext();
    return first;
  }
  std::nullptr_t end() const { return nullptr; }
};

}  // namespace QuarnCore
