#pragma once

#include <algorithm>

#include "core/collections/array_list.h"

namespace QuarnCore::GameData::Helper {

// Key frames K (an IKeyFrame) that wait for their time. Each leaves once, the earliest first; those of one time leave
// in the order they were added. None among them, as a skill from a server may have, is left out. It keeps its room.
template <class K>
class PopupKeyFrames {
 public:
  int32_t Count() const { return list.Count(); }
  void Clear() { list.Clear(); }

  void AddRange(const ArrayList<Ref<K>>& frames) {
    for (const Ref<K>& frame : frames) {
      if (!frame) continue;
      const auto place = std::partition_point(list.begin(), list.end(),
                                              [&](const Ref<K>& held) { return Compare(*held, *frame) < 0; });
      list.Insert(static_cast<int32_t>(place - list.begin()), frame);
    }
  }
  void AddRange(const Ref<ArrayList<Ref<K>>>& frames) { AddRange(*frames); }

  // Removes those whose time is not behind `passTimeMS`, appends them to `ret` if there is one, and counts them.
  int32_t PopKeyFrames(int32_t passTimeMS, ArrayList<Ref<K>>* ret) {
    int32_t popped = 0;
    for (int32_t last = Count() - 1; last >= 0 && list[last]->GetFrameMS() <= passTimeMS; --last, ++popped) {
      if (ret) ret->Add(std::move(list[last]));
      list.RemoveAt(last);
    }
    return popped;
  }
  int32_t PopKeyFrames(int32_t passTimeMS, ArrayList<Ref<K>>& ret) { return PopKeyFrames(passTimeMS, &ret); }

  // The latest first.
  static int32_t Compare(const K& x, const K& y) {
    return (x.GetFrameMS() < y.GetFrameMS()) - (x.GetFrameMS() > y.GetFrameMS());
  }

 private:
  ArrayList<Ref<K>> list;  // the next one is the last
};

}  // namespace QuarnCore::GameData::Helper
