#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The red-dot manager.
void BindRedDots(Lua::Binder& binder);

}  // namespace QuarnCore::Client
