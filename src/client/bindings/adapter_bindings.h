#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The engine's chores and the two fronts of its log.
void BindAdapter(Lua::Binder& binder);

}  // namespace QuarnCore::Client
