/*
 * Keeps records in a heap of entries, each with its own copy of the cost, so a record whose F
 * changes must be passed to ReSort. Push only appends; Pop first works the appended entries into
 * the heap, then takes the root. A record knows its list and place, so its entry is found without
 * a search.
 */
#include "voxel/astar/temp_map_node_list.h"

#include <limits>

#include "core/errors.h"

namespace QuarnCore::Astar {
namespace {

constexpr float kNeverPopped = std::numeric_limits<float>::max();

// NaN has no place in an order.
float HeapCost(const ITempMapNode& record) {
  // The comparison is false for NaN, so NaN and infinity both become the cost that is never
  // popped.
  return record.F < kNeverPopped ? record.F : kNeverPopped;
}

}  // namespace

void LinkTempMapNode::Dispose() {
  ITempMapNode::Dispose();
  m_curList = nullptr;
}

bool LinkTempMapNode::CheckNearly(const ITempMapNode& near) const {
  // Strictly less, so at equal cost the first father stays.
  return G + near.MapNode->GetFatherG(*MapNode) < near.G;
}

void TempMapNodeList::Push(ITempMapNode& node) {
  auto& record = static_cast<LinkTempMapNode&>(node);
  if (record.m_curList) throw Exception("Node is already in a List !");
  record.place_ = static_cast<uint32_t>(entries_.size());
  entries_.push_back({HeapCost(record), pushes_++, &record});
  record.m_curList = this;
}

ITempMapNode* TempMapNodeList::Pop() {
  for (; ordered_ < entries_.size(); ++ordered_) SiftUp(ordered_, entries_[ordered_]);
  // The root has the lowest cost, so if it can't be popped nothing can, even though entries
  // remain.
  if (entries_.empty() || entries_.front().cost == kNeverPopped) return nullptr;

  LinkTempMapNode* best = entries_.front().record;
  if (best->m_curList != this) throw Exception("Node is not contains in this list !");
  best->m_curList = nullptr;
  const Entry last = entries_.back();
  entries_.pop_back();
  // When nothing is left, the last entry was the root itself.
  if (--ordered_ > 0) SiftDown(0, last);
  return best;
}

void TempMapNodeList::ReSort(ITempMapNode& changed) {
  if (!Contains(changed)) return;
  const size_t place = static_cast<LinkTempMapNode&>(changed).place_;
  Entry& entry = entries_[place];
  const float before = std::exchange(entry.cost, HeapCost(changed));
  // An entry not yet in the heap needs only its new cost; the next Pop places it.
  if (place >= ordered_) return;
  if (entry.cost < before) {
    SiftUp(place, entry);
  } else {
    SiftDown(place, entry);
  }
}

void TempMapNodeList::Clear() {
  for (const Entry& entry : entries_) entry.record->m_curList = nullptr;
  entries_.clear();
  ordered_ = 0;
  pushes_ = 0;
}

void TempMapNodeList::Put(size_t place, const Entry& entry) {
  entries_[place] = entry;
  entry.record->place_ = static_cast<uint32_t>(place);
}

// The entry is taken by copy, as the first Put may overwrite its slot.
void TempMapNodeList::SiftUp(size_t place, Entry entry) {
  while (place > 0) {
    const size_t parent = (place - 1) / 2;
    if (!entry.Before(entries_[parent])) break;
    Put(place, entries_[parent]);
    place = parent;
  }
  Put(place, entry);
}

void TempMapNodeList::SiftDown(size_t place, Entry entry) {
  for (size_t child = 2 * place + 1; child < ordered_; child = 2 * place + 1) {
    if (child + 1 < ordered_ && entries_[child + 1].Before(entries_[child])) ++child;
    if (!entries_[child].Before(entry)) break;
    Put(place, entries_[child]);
    place = child;
  }
  Put(place, entry);
}

}  // namespace QuarnCore::Astar
