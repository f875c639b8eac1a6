#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <type_traits>
#include <utility>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/errors.h"

namespace QuarnCore::Space {

// How visits of a space division treat the callables they are given. Objects are visited by kind: one that is not a T
// is passed over. A visitor is called as `void(T& obj, bool& cancel)` and stops the walk by setting cancel, a predicate
// as `bool(T& obj)` and stops it by answering true.
namespace Visits {

template <class T, class Indexer>
inline constexpr bool kIsVisitor = std::invocable<Indexer&, T&, bool&>;

template <class T, class TAG>
T* As(TAG* obj) {
  if constexpr (std::derived_from<TAG, T>) {
    return obj;
  } else {
    return dynamic_cast<T*>(obj);
  }
}

template <class T, class Indexer>
bool Stops(Indexer& indexer, T& obj) {
  if constexpr (kIsVisitor<T, Indexer>) {
    bool cancel = false;
    indexer(obj, cancel);
    return cancel;
  } else {
    return indexer(obj);
  }
}

// What the walk answers: a visitor's whether it was cancelled, a predicate's the object it stopped at, or null.
template <class Indexer, class T>
auto Answer(T* stoppedAt) {
  if constexpr (kIsVisitor<T, Indexer>) {
    return stoppedAt != nullptr;
  } else {
    return stoppedAt;
  }
}

}  // namespace Visits

template <class TAG>
class SpaceCellNode;

// One object's handle in a space division. The object owns it, for its whole life; it leaves its cell when it ends.
template <class TAG>
class SpaceUserTag {
 public:
  explicit SpaceUserTag(TAG& object) : obj(&object) {}
  SpaceUserTag(const SpaceUserTag&) = delete;
  SpaceUserTag& operator=(const SpaceUserTag&) = delete;
  virtual ~SpaceUserTag() {
    if (cell) cell->Remove(*this, false);
  }

  TAG& UserTag() const { return *obj; }
  SpaceCellNode<TAG>* SpaceCell() const { return cell; }
  SpaceUserTag* Next() const { return next; }
  SpaceUserTag* Prev() const { return prev; }

  // The handle's own mark; the grid never clears it.
  bool IsPosDirty() const { return mPosDirty; }
  virtual void MarkPosDirty() { mPosDirty = true; }

  // The links of a cell's list; the cell keeps its ends and its count.
  void Add(SpaceCellNode<TAG>& space) { cell = &space; }
  void AddNext(SpaceUserTag& tag) {
    tag.prev = this;
    tag.next = next;
    if (next) next->prev = &tag;
    next = &tag;
  }
  void Remove() {
    if (next) next->prev = prev;
    if (prev) prev->next = next;
    next = prev = nullptr;
    cell = nullptr;
  }

  // From this handle on, until the visitor `void(SpaceUserTag&, bool& cancel)` cancels; true when it did.
  template <class Visitor>
  bool ForEach(Visitor&& visitor) {
    typename SpaceCellNode<TAG>::Walk walk(cell, this);
    while (SpaceUserTag* tag = walk.Take()) {
      if (Visits::Stops(visitor, *tag)) return true;
    }
    return false;
  }
  // The same with the objects that are a T.
  template <class T = TAG, class Indexer>
  auto ForEachUserObject(Indexer&& indexer) {
    T* stoppedAt = nullptr;
    ForEach([&](SpaceUserTag& tag, bool& cancel) {
      T* object = Visits::As<T>(tag.obj);
      cancel = object && Visits::Stops(indexer, *object);
      if (cancel) stoppedAt = object;
    });
    return Visits::Answer<Indexer>(stoppedAt);
  }

  // Steps over the objects from one handle on. Before the first step there is no current one.
  class Iterator {
   public:
    explicit Iterator(SpaceUserTag* begin) : mBegin(begin) {}

    bool MoveNext() {
      index = !mStart ? mBegin : index ? index->next : nullptr;
      mStart = true;
      return index != nullptr;
    }
    TAG* Current() const { return index ? index->obj : nullptr; }
    void Reset() {
      mStart = false;
      index = nullptr;
    }
    void Dispose() {}

   private:
    SpaceUserTag* mBegin;
    bool mStart = false;
    SpaceUserTag* index = nullptr;
  };

 private:
  SpaceCellNode<TAG>* cell = nullptr;
  TAG* obj;
  SpaceUserTag* next = nullptr;
  SpaceUserTag* prev = nullptr;
  bool mPosDirty = false;
};

// One cell: the handles in it, oldest first, and the cells around it. A visitor may take out or destroy any handle;
// one that has left is not offered any more.
template <class TAG>
class SpaceCellNode {
 public:
  using UserTag = SpaceUserTag<TAG>;

  // The place of a walk that is under way, which the cell moves on when that handle leaves.
  class Walk {
   public:
    Walk(SpaceCellNode* cell, UserTag* first) : cell_(cell), ahead_(first) {
      if (cell) outer_ = std::exchange(cell->mWalk, this);
    }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;
    ~Walk() {
      if (cell_) cell_->mWalk = outer_;
    }
    UserTag* Take() { return ahead_ ? std::exchange(ahead_, ahead_->Next()) : nullptr; }

   private:
    friend class SpaceCellNode;
    SpaceCellNode* const cell_;
    UserTag* ahead_;
    Walk* outer_ = nullptr;
  };

  SpaceCellNode(int32_t cx, int32_t cy) : six(cx), siy(cy) {}
  SpaceCellNode(const SpaceCellNode&) = delete;
  SpaceCellNode& operator=(const SpaceCellNode&) = delete;
  virtual ~SpaceCellNode() { Dispose(); }

  int32_t BX() const { return six; }
  int32_t BY() const { return siy; }
  int32_t Count() const { return mCount; }
  UserTag* Head() const { return mHead; }

  // Whether the membership changed since the mark was last cleared.
  bool IsPosDirty() const { return mPosDirty; }
  void MarkPosDirty() { mPosDirty = true; }
  void ClearPosDirty() { mPosDirty = false; }

  void Add(UserTag& tag, bool posDirty) {
    if (tag.SpaceCell()) throw Exception("SpaceUserTag cell already exist");
    if (tag.Next() || tag.Prev()) throw Exception("obj.mCurCellNode.Next != null || obj.mCurCellNode.Prev != null");
    if (posDirty) mPosDirty = true;
    if (mTail) {
      mTail->AddNext(tag);
    } else {
      mHead = &tag;
    }
    mTail = &tag;
    tag.Add(*this);
    ++mCount;
  }
  void Remove(UserTag& tag, bool posDirty) {
    if (tag.SpaceCell() != this) throw Exception("SpaceUserTag cell not exist");
    if (posDirty) mPosDirty = true;
    if (mHead == &tag) mHead = tag.Next();
    if (mTail == &tag) mTail = tag.Prev();
    for (Walk* walk = mWalk; walk; walk = walk->outer_) {
      if (walk->ahead_ == &tag) walk->ahead_ = tag.Next();
    }
    --mCount;
    tag.Remove();
  }

  // The neighbours from the last to the first, as `SpaceCellNode&`; or each as an SP*, null for one of another kind.
  template <class Action>
  void ForEachNears(Action&& action) const {
    for (int32_t i = nearCount; i-- > 0;) action(*nears[i]);
  }
  template <class SP, class Action>
  void ForEachNears(Action&& action) const {
    for (int32_t i = nearCount; i-- > 0;) action(dynamic_cast<SP*>(nears[i]));
  }
  // The first neighbour, in that order, for which the predicate answers true; or null.
  template <class Predicate>
  SpaceCellNode* FindNear(Predicate&& predicate) const {
    for (int32_t i = nearCount; i-- > 0;) {
      if (predicate(*nears[i])) return nears[i];
    }
    return nullptr;
  }

  template <class T = TAG, class Indexer>
  auto ForEachChild(Indexer&& indexer) const {
    if (mHead) return mHead->template ForEachUserObject<T>(indexer);
    return Visits::Answer<Indexer, T>(nullptr);
  }

  template <class T = TAG>
  Ref<ArrayList<T*>> AsChildList() const {
    auto list = New<ArrayList<T*>>(mCount);
    AsChildList<T>(*list);
    return list;
  }
  template <class T = TAG>
  void AsChildList(ArrayList<T*>& list) const {
    ForEachChild<T>([&](T& object, bool&) { list.Add(&object); });
  }
  void AsChildNodeList(ArrayList<UserTag*>& list) const {
    for (UserTag* tag = mHead; tag; tag = tag->Next()) list.Add(tag);
  }
  Array<UserTag*> ResultView() const {
    Array<UserTag*> view(mCount);
    int32_t index = 0;
    for (UserTag* tag = mHead; tag; tag = tag->Next()) view[index++] = tag;
    return view;
  }

  // Puts every handle out of the cell and forgets the neighbours.
  void Dispose() {
    while (mHead) Remove(*mHead, false);
    nearCount = 0;
  }

 private:
  template <class>
  friend class SpaceDivision;

  int32_t six;
  int32_t siy;
  int32_t mCount = 0;
  int32_t nearCount = 0;
  UserTag* mHead = nullptr;
  UserTag* mTail = nullptr;
  Walk* mWalk = nullptr;  // the innermost
  std::array<SpaceCellNode*, 8> nears{};
  bool mPosDirty = false;
};

}  // namespace QuarnCore::Space
