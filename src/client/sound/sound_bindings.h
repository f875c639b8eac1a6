#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The sound manager.
void BindSound(Lua::Binder& binder);

}  // namespace QuarnCore::Client
