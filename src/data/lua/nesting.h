#pragma once

#include <algorithm>
#include <vector>

#include "core/errors.h"
#include "data/lua/lua_system.h"
#include "data/union_value/union_value_containers.h"
#include "lua/references.h"

namespace QuarnCore::Lua {

// Watches over a walk down into tables and maps: one that contains itself has no end, and a very deep one no room.
class Nesting {
 public:
  class Level {
   public:
    Level(Nesting& nesting, const void* container) : containers_(nesting.containers_) {
      CheckNesting<InvalidOperationError>(static_cast<int32_t>(containers_.size()));
      if (std::find(containers_.begin(), containers_.end(), container) != containers_.end()) {
        throw InvalidOperationError("A Lua value that contains itself");
      }
      containers_.push_back(container);
    }
    Level(Nesting& nesting, ILuaTable& table) : Level(nesting, IdentityOf(table)) {}
    ~Level() { containers_.pop_back(); }
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;

   private:
    // Whichever wrapper shows the table.
    static const void* IdentityOf(ILuaTable& table) {
      Ref<Reference> raw;
      return table.InnerTable().TryGet(raw) && raw ? raw->Identity() : &table;
    }

    std::vector<const void*>& containers_;
  };

 private:
  std::vector<const void*> containers_;
};

}  // namespace QuarnCore::Lua
