/*
 * Filters the list that a scene gives of its roots. GetRootVorn takes the first element of what
 * GetRootVorns finds, so both match names alike.
 */
#include "client/adapter/objects/scene_ext.h"

namespace QuarnCore::Client {

Ref<Engine::Camera> SceneExt::GetMainCamera(const Engine::Scene& scene) {
  for (const Ref<Engine::SceneObject>& root : scene.Roots()) {
    // The first root that carries a camera ends the search.
    if (Ref<Engine::Camera> camera = root->Get<Engine::Camera>()) return camera;
  }
  return nullptr;
}

Ref<Engine::SceneObject> SceneExt::GetRootVorn(const Engine::Scene& scene, std::string_view childName) {
  const auto named = GetRootVorns(scene, childName);
  return named->Length() > 0 ? (*named)[0] : nullptr;
}

Ref<Array<Ref<Engine::SceneObject>>> SceneExt::GetRootVorns(const Engine::Scene& scene, std::string_view childName) {
  std::vector<Ref<Engine::SceneObject>> roots = scene.Roots();
  // `roots` is this function's own vector, so erasing from it leaves the scene as it is.
  std::erase_if(roots, [&](const Ref<Engine::SceneObject>& root) { return root->Name() != childName; });
  return New<Array<Ref<Engine::SceneObject>>>(roots);
}

}  // namespace QuarnCore::Client
