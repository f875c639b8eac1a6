#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The components that object templates may name, and what scripts see of battles.
const Module& BattleTypes();
void BindBattles(Lua::Binder& binder);

}  // namespace QuarnCore::Client
