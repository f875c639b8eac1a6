#pragma once

namespace QuarnCore::Lua {
class Binder;
}

// The engine as scripts see it, below "QuarnCore.Engine" and under the names of its headers. Where a class of component
// or asset is wanted, they pass its table or its name.
namespace QuarnCore::Client {

// Vectors, rotations, colours and rectangles.
void BindEngineValues(Lua::Binder& binder);
// Scene objects, their components, and assets.
void BindScene(Lua::Binder& binder);
// Time, preferences, the screen, the device and the application.
void BindApplication(Lua::Binder& binder);

}  // namespace QuarnCore::Client
