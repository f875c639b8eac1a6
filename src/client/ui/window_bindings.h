#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The window record, its layers and the pointer relay. The page manager is reached through the shell's facade.
void BindWindows(Lua::Binder& binder);

}  // namespace QuarnCore::Client
