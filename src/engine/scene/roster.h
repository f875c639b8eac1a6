#pragma once

#include <algorithm>
#include <vector>

#include "engine/frame/per_engine.h"
#include "engine/scene/engine_object.h"

namespace QuarnCore::Engine {

// The running components of one kind, in the order of creation. They join in OnEnable and leave in OnDisable.
template <class T>
class Roster {
 public:
  static void Join(T* member) { Members().insert(After(member->Id()), member); }
  static void Leave(T* member) { std::erase(Members(), member); }
  static const std::vector<T*>& All() { return Members(); }

  // `visit` may make members join and leave; those that have left are passed by.
  template <class Visit>
  static void ForEach(Visit visit) {
    if (Members().empty()) return;
    const int32_t last = Members().back()->Id();
    for (auto next = Members().begin(); next != Members().end() && (*next)->Id() <= last;) {
      const Ref<T> member = RefTo(*next);
      visit(*member);
      next = After(member->Id());
    }
  }

 private:
  static std::vector<T*>& Members() { return PerEngine<Roster>().members_; }
  static auto After(int32_t id) {
    return std::partition_point(Members().begin(), Members().end(), [id](const T* it) { return it->Id() <= id; });
  }

  std::vector<T*> members_;
};

}  // namespace QuarnCore::Engine
