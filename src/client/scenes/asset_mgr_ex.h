#pragma once

#include <functional>
#include <string>

#include "engine/scene/scene_object.h"
#include "resources/assets/asset_mgr.h"

// What scenes add to the asset manager. Main thread only.
namespace AssetMgr {

struct AssetMgrEx {
  using Place = Ref<Engine::Transform>;
  using Vorn = Ref<Engine::SceneObject>;
  using OnScene = std::function<void(const Place& scene)>;
  // The second is always none.
  using OnModel = std::function<void(const Place& model, const Place& unused)>;

  // An old path is a separator, the sub path and a suffix of 13 characters; a shorter one is an
  // ArgumentOutOfRangeError.
  static void LoadPrefabAsyncOldPath(const Ref<AssetMgr>& assetMgr, const std::string& subPath, uint16_t mask,
                                     Loader::LoadAssetSuccCallback succ, Loader::LoadAssetFailCallback fail);
  // It calls neither callback.
  static Ref<Engine::EngineObject> LoadPrefabOldPath(const Ref<AssetMgr>& assetMgr, const std::string& subPath,
                                                     uint16_t mask, const Loader::LoadAssetSuccCallback& = nullptr,
                                                     const Loader::LoadAssetFailCallback& = nullptr);

  // These load a template under the mask TEMP and hand over an active copy, if the owner and the root still exist by
  // then. Only a scene keeps "(Clone)" in its name.
  static void LoadScene(const std::string& subPath, OnScene callBack, const Vorn& ownerGO, const Place& root);
  static void LoadItem(const std::string& subPath, int32_t layerIndex, int32_t x, int32_t y, OnModel callback,
                       const Vorn& ownerGO);
  static void LoadHero(const std::string& subPath, OnModel callback, const Vorn& ownerGO, const Place& root);

  // Both only log that they are not implemented.
  static void LoadEffect();
  static void LoadSingleEffect();
};

}  // namespace AssetMgr
