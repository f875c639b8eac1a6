#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The components that object templates may name, and what scripts see of the runner game.
const Module& RunnerTypes();
void BindRunner(Lua::Binder& binder);

}  // namespace QuarnCore::Client
