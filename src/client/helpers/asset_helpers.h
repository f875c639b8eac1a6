#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/scene/scene_object.h"
#include "resources/assets/asset_mgr.h"

// What scenes and windows add to the asset manager. Main thread only.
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

struct KUMAssetUtil {
  // The asset of the widgets' default font; the argument decides only its extension.
  static std::string GetFontPath(std::string_view fontName);
};

// One owner mask for each open window, so that what was loaded for it goes when it closes.
class PavoUIMask {
 public:
  void OnOpenUI(const std::string& uiName);
  void OnCloseUI(const std::string& uiName);
  // Also by the name with "_res" behind it. An unknown one is logged, and gives PERSISTENT.
  uint16_t GetUIMask(std::string_view uiName) const;

 private:
  HashMap<std::string, uint16_t> _maskDic;
  const std::set<std::string> _persistentUIHashSet{"loading"};
};

}  // namespace AssetMgr
