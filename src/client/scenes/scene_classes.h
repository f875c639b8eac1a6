#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The components that object templates may name, and what scripts see of their scenes, maps and paths.
const Module& SceneTypes();
void BindScenes(Lua::Binder& binder);

}  // namespace QuarnCore::Client
