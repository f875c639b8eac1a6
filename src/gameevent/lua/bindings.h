#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::GameEvent {

// Shows the event managers to scripts. Every machine that runs event scripts binds it.
void BindGameEvents(Lua::Binder& binder);

}  // namespace QuarnCore::GameEvent
