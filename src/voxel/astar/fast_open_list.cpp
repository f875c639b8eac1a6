/*
 * Keeps a binary min-heap in a vector and marks membership by a pointer in each record, so
 * Contains needs no search. Cleanup must run before Clear, which drops the entries without
 * unmarking them.
 */
#include "voxel/astar/fast_open_list.h"

#include <utility>

namespace QuarnCore::Astar {

void FastTempMapNode::Dispose() {
  ITempMapNode::Dispose();
  list = nullptr;
}

void FastOpenList::Push(ITempMapNode& node) {
  auto& record = static_cast<FastTempMapNode&>(node);
  record.list = this;
  // Slot 0 is a filler, so that the parent of slot n is n / 2.
  if (mOpenList.empty()) mOpenList.push_back(&record);
  mOpenList.push_back(&record);
  size_t place = mOpenList.size() - 1;
  while (place != 1 && SwapIfGreater(place / 2, place)) place /= 2;
}

ITempMapNode* FastOpenList::Pop() {
  if (IsEmpty()) return nullptr;
  // With F 3, 5, 4 in slots 1 to 3, the 4 moves to the root, finds no smaller child, and the last
  // slot is dropped.
  FastTempMapNode* best = std::exchange(mOpenList[1], mOpenList.back());
  best->list = nullptr;
  const size_t last = mOpenList.size() - 1;
  for (size_t child = 2; child <= last; child *= 2) {
    const size_t parent = child / 2;
    const size_t right = child + 1;
    if (right > last || mOpenList[child]->F <= mOpenList[right]->F) {
      SwapIfGreater(parent, child);
    } else if (mOpenList[right]->F < mOpenList[child]->F && SwapIfGreater(parent, right)) {
      child = right;
    }
  }
  mOpenList.pop_back();
  return best;
}

bool FastOpenList::Contains(const ITempMapNode& temp) const {
  return static_cast<const FastTempMapNode&>(temp).list == this;
}

void FastOpenList::Cleanup() {
  for (FastTempMapNode* record : mOpenList) record->list = nullptr;
}

bool FastOpenList::SwapIfGreater(size_t parent, size_t child) {
  if (!(mOpenList[parent]->F > mOpenList[child]->F)) return false;
  std::swap(mOpenList[parent], mOpenList[child]);
  return true;
}

}  // namespace QuarnCore::Astar
