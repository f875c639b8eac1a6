#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The asset manager with its masks, and the hot update.
void BindResources(Lua::Binder& binder);

}  // namespace QuarnCore::Client
