#pragma once

namespace QuarnCore::Lua {
class Binder;
}

// The shell's services that have one class each.
namespace QuarnCore::Client {

void BindEventBus(Lua::Binder& binder);
void BindTimeManager(Lua::Binder& binder);
// The build, the data paths and the language managers.
void BindConfiguration(Lua::Binder& binder);

}  // namespace QuarnCore::Client
