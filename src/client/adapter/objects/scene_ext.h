#pragma once

#include <string_view>

#include "core/collections/array.h"
#include "engine/scene/scene.h"
#include "engine/view/camera.h"

namespace QuarnCore::Client {

// Searches among a scene's root objects, active or not, in their order. Their children are not searched.
struct SceneExt {
  static Ref<Engine::Camera> GetMainCamera(const Engine::Scene& scene);
  static Ref<Engine::SceneObject> GetRootVorn(const Engine::Scene& scene, std::string_view childName);
  static Ref<Array<Ref<Engine::SceneObject>>> GetRootVorns(const Engine::Scene& scene, std::string_view childName);
};

}  // namespace QuarnCore::Client
