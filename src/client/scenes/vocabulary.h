#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "engine/scene/rotation.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {
class Bounds2D;
class Camera;
class ClipPlayer;
class Playback;
struct ClipEvent;
}  // namespace QuarnCore::Engine

// Scenes whose rules are all in the scripts: the three maps, and a second way to show a battle. Main thread only.
namespace QuarnCore::Client::Scenes {

using Engine::Alive;
using Engine::Camera;
using Engine::SceneObject;
using Engine::Vector2;
using Engine::Vector3;

using Place = Ref<Engine::Transform>;
// It may be empty.
using Completion = std::function<void()>;

}  // namespace QuarnCore::Client::Scenes
