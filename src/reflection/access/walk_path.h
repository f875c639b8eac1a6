#pragma once

#include <vector>

#include "reflection/type.h"

// For walks through graphs of objects.
namespace QuarnCore::Reflection {

// The way from the root of a walk to where it stands.
class WalkPath {
 public:
  // Runs `walk` inside the object, unless the way leads through it already or is too long. An error ends the whole
  // walk.
  template <class F>
  void Enter(const Any& object, F&& walk) {
    if (!MayEnter(object)) return;
    way_.push_back(object.Address());
    walk();
    way_.pop_back();
  }

 private:
  bool MayEnter(const Any& object);

  std::vector<const void*> way_;
  bool reported_ = false;
};

}  // namespace QuarnCore::Reflection
