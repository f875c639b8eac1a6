#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The reports and the debug switch.
void BindDeveloperTools(Lua::Binder& binder);

}  // namespace QuarnCore::Client
