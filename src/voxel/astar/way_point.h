#pragma once

#include <utility>
#include <vector>

#include "core/values.h"
#include "reflection/any.h"

namespace QuarnCore::Astar {

// A point of a path, whatever its finder.
class IWayPoint {
 public:
  virtual ~IWayPoint() = default;
  virtual Ref<IWayPoint> NextPoint() const = 0;
};

template <class W>
class WayPointIterator {
 public:
  explicit WayPointIterator(W* root = nullptr) : current(root) {}
  W& operator*() const { return *current; }
  WayPointIterator& operator++() {
    current = current->Next().get();
    return *this;
  }
  bool operator==(const WayPointIterator&) const = default;

 private:
  W* current;
};

// A point of a path over nodes N; W is the class that derives from it. A point owns those that follow it, so a walker
// keeps only the first of what is left: `path = path->Next()`. Its node lives as long as the finder.
template <class N, class W>
class IWayPointOf : public IWayPoint {
 public:
  explicit IWayPointOf(N* node) : Node(node) {}
  IWayPointOf(const IWayPointOf&) = delete;
  IWayPointOf& operator=(const IWayPointOf&) = delete;
  // In a loop: a long path would exhaust the stack if each point released the next.
  ~IWayPointOf() override {
    Ref<W> rest = Detach();
    while (rest && rest.use_count() == 1) rest = rest->Detach();
  }

  Any Tag;  // free for the caller
  N* Node;

  // None at the end.
  const Ref<W>& Next() const { return next_; }
  Ref<IWayPoint> NextPoint() const override { return next_; }
  // None at the start, and once the point before is gone.
  W* Prev() const { return static_cast<W*>(prev_); }
  W& Tail() {
    W* tail = static_cast<W*>(this);
    while (tail->next_) tail = tail->next_.get();
    return *tail;
  }

  virtual bool PosEquals(const W* w) const = 0;
  bool PosEquals(const Ref<W>& w) const { return PosEquals(w.get()); }
  // For smoothing a finished path.
  virtual void Optimize() {}
  virtual void Dispose() {
    Node = nullptr;
    Detach();
  }

  // Replaces what follows.
  virtual void LinkNext(Ref<W> n) {
    Detach();
    next_ = std::move(n);
    if (next_) next_->prev_ = this;
  }
  // Puts a chain between this point and what follows.
  void InsertNext(const Ref<W>& n) {
    W& tail = n->Tail();
    Ref<W> rest = next_;
    LinkNext(n);
    if (rest) tail.LinkNext(std::move(rest));
  }

  // This point and all that follow.
  virtual WayPointIterator<W> begin() { return WayPointIterator<W>(static_cast<W*>(this)); }
  WayPointIterator<W> end() { return WayPointIterator<W>(); }
  std::vector<W*> ToArray() {
    std::vector<W*> points;
    for (W& point : *this) points.push_back(&point);
    return points;
  }

 private:
  Ref<W> Detach() {
    if (next_ && next_->prev_ == this) next_->prev_ = nullptr;
    return std::exchange(next_, nullptr);
  }

  Ref<W> next_;
  IWayPointOf* prev_ = nullptr;
};

}  // namespace QuarnCore::Astar
