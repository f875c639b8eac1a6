#pragma once

#include <functional>
#include <string>

#include "reflection/described.h"
#include "resources/assets/loaders/loader_data.h"
#include "resources/assets/loaders/loader_mask_util.h"
#include "resources/assets/object_pool.h"
#include "resources/assets/scene_singleton.h"

namespace AssetMgr {

class AssetLocator;

// The one way the client and its scripts load assets: by sub path, class and owner mask (see LoaderMaskUtil). An asset
// stays loaded, and so does the failure of its load, while a mask holds it. Sub paths count in lower case, except those
// of the hot update's own scripts.
//
// It needs a LoaderPool in the scene, and AssetMgrBridge::Init before its start; requests are valid once
// `initComplete`. Main thread only. The callback of an asset whose load has ended runs inside the request.
class AssetMgr final : public SceneSingleton<AssetMgr> {
 public:
  using LoadAssetSuccCallback = Loader::LoadAssetSuccCallback;
  using LoadAssetFailCallback = Loader::LoadAssetFailCallback;
  // The bytes are none after a failure.
  using LoadBytesCallback =
      std::function<void(const std::string& subPath, const Any& userData, const Ref<ByteArray>& bytes)>;
  using CallbackDataPool = ObjectPool<Loader::LoadAssetCallbackData>;

  // ---- Here and now, also when an asynchronous load of the asset or its bundle is running; none after a failure ----

  Ref<Engine::EngineObject> LoadAsset(const std::string& subPath, const Type& assetType, uint16_t mask);
  // An object template; ".prefab" may be left out.
  Ref<Engine::EngineObject> LoadPrefab(const std::string& subPath, uint16_t mask);
  Ref<ByteArray> LoadBytes(const std::string& subPath, uint16_t mask);

  // ---- Over frames, higher priorities first. An asset that its bundle lacks succeeds, with no object ----

  void LoadAssetAsync(const std::string& subPath, const Type& assetType, uint16_t mask, uint8_t prior, Any userData,
                      LoadAssetSuccCallback loadAssetSuccCallback, LoadAssetFailCallback loadAssetFailCallback);
  void LoadAssetAsync(const std::string& subPath, const Type& assetType, uint16_t mask,
                      LoadAssetSuccCallback loadAssetSuccCallback, LoadAssetFailCallback loadAssetFailCallback);
  void LoadPrefabAsync(const std::string& subPath, uint16_t mask, LoadAssetSuccCallback loadAssetSuccCallback,
                       LoadAssetFailCallback loadAssetFailCallback);
  void LoadBytesAsync(const std::string& subPath, uint16_t mask, uint8_t prior, LoadBytesCallback loadBytesCallback);

  // ---- Asking; a miss is logged, except that of a sound ----

  bool ContainsAsset(const std::string& subPath) const;
  bool ContainsSound(const std::string& subPath) const;
  bool ContainsPrefab(const std::string& subPath) const;

  // ---- Releasing; what nobody holds any more goes in the pool's next update ----

  // The mask is given back as well.
  void UnLoad(uint16_t mask);
  void UnLoad(const std::string& subPath);

  // ---- After a hot update ----

  void MarkResourcesUpdated() { resourcesUpdated_ = true; }
  // Makes later loads use the new files; objects taken from the old ones live on. An InvalidOperationError unless the
  // pool is idle. After any error everything is as before.
  void ReloadAfterHotUpdate();

  const Ref<AssetLocator>& assetLoactor() const { return locator_; }
  const Ref<CallbackDataPool>& loadAssetCallbackDataPool() const { return callbackDataPool_; }
  bool initComplete() const { return initComplete_; }
  bool resourcesUpdated() const { return resourcesUpdated_; }

  static std::string NormalizeAssetPath(const std::string& subPath);

  QUARN_DESCRIBED(AssetMgr);

 private:
  void OnCreate() override { BecomeInstance("AssetMgr"); }
  void OnStart() override;
  void OnDestroy() override { CeaseToBeInstance(); }

  Ref<AssetLocator> locator_;
  Ref<CallbackDataPool> callbackDataPool_;
  bool initComplete_ = false;
  bool resourcesUpdated_ = false;
};

}  // namespace AssetMgr
