#pragma once

#include <algorithm>
#include <vector>

#include "core/errors.h"
#include "data/union_value_containers.h"

namespace ClientLua {

// Watches over a walk down into tables and maps: one that contains itself has no end, and a very deep one no room.
class Nesting {
 public:
  class Level {
   public:
    Level(Nesting& nesting, const void* container) : containers_(nesting.containers_) {
      using QuarnCore::InvalidOperationError;
      if (containers_.size() >= QuarnCore::kMostNested) throw InvalidOperationError("Lua values nested too deeply");
      if (std::find(containers_.begin(), containers_.end(), container) != containers_.end()) {
        throw InvalidOperationError("A Lua value that contains itself");
      }
      containers_.push_back(container);
    }
    ~Level() { containers_.pop_back(); }
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;

   private:
    std::vector<const void*>& containers_;
  };

 private:
  std::vector<const void*> containers_;
};

}  // namespace ClientLua
