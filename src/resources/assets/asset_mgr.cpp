#include "resources/assets/asset_mgr.h"

#include "engine/bundles/bundle_format.h"
#include "engine/scene/scene_object.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_locator.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/loaders/asset_loader.h"
#include "resources/assets/loaders/loader_pool.h"

namespace AssetMgr {

QUARN_DESCRIBE(AssetMgr) {
  d.Class("AssetMgr.AssetMgr", Base<Engine::Component>);
}

namespace {

using Engine::EngineLog;
using Engine::EngineObject;

std::string WithSuffix(const std::string& subPath, const char* suffix) {
  return subPath.ends_with(suffix) ? subPath : subPath + suffix;
}

Ref<ByteArray> BytesOfAsset(const Ref<EngineObject>& asset) {
  const Ref<Engine::TextFile> text = As<Engine::TextFile>(asset);
  return text ? text->Bytes() : nullptr;
}

// The loader of an asset, with one more request merged into it.
Ref<Loader::BaseLoader> RequestAsset(const std::string& subPath, const Type& assetType, uint16_t mask, uint8_t prior,
                                     Loader::LoadAssetCallbackData callbacks) {
  const std::string path = AssetMgr::NormalizeAssetPath(subPath);
  const Ref<Loader::AssetLoader> loader = LoaderPool::instance()->GetLoader<Loader::AssetLoader>(path);
  loader->loaderData.AddData(path, &assetType, prior, std::move(callbacks.userData), std::move(callbacks.succCallback),
                             std::move(callbacks.failCallBack));
  loader->AddMask(mask);
  return loader;
}

// An update that was killed can leave the cache in a state that only the update script mends, which must get to run.
Ref<AssetLocator> LocatorForStartUp() {
  try {
    return New<AssetLocator>();
  } catch (const Exception&) {
    EngineLog::Error(AssetUtil::ErrorText(std::current_exception()));
    return New<AssetLocator>(AssetLocator::Sources::PackageAlone);
  }
}

}  // namespace

void AssetMgr::OnStart() {
  using Record = Loader::LoadAssetCallbackData;
  locator_ = LocatorForStartUp();
  callbackDataPool_ = New<CallbackDataPool>([] { return New<Record>(); }, nullptr,
                                            [](const Ref<Record>& record) { record->Dispose(); }, 16, 0);
  initComplete_ = true;
}

std::string AssetMgr::NormalizeAssetPath(const std::string& subPath) {
  return AssetConfig::IsHotUpdateScript(subPath) ? subPath : Engine::BundleKey(subPath);
}

Ref<EngineObject> AssetMgr::LoadAsset(const std::string& subPath, const Type& assetType, uint16_t mask) {
  return LoaderPool::instance()->Load(RequestAsset(subPath, assetType, mask, 0, {}));
}

Ref<EngineObject> AssetMgr::LoadPrefab(const std::string& subPath, uint16_t mask) {
  return LoadAsset(WithSuffix(subPath, AssetConfig::PREFAB_SUBFIX), TypeOf<Engine::SceneObject>(), mask);
}

Ref<ByteArray> AssetMgr::LoadBytes(const std::string& subPath, uint16_t mask) {
  Ref<ByteArray> bytes = BytesOfAsset(LoadAsset(subPath, TypeOf<Engine::TextFile>(), mask));
  if (!bytes) EngineLog::Error("LoadBytes error");
  return bytes;
}

void AssetMgr::LoadAssetAsync(const std::string& subPath, const Type& assetType, uint16_t mask, uint8_t prior,
                              Any userData, LoadAssetSuccCallback loadAssetSuccCallback,
                              LoadAssetFailCallback loadAssetFailCallback) {
  LoaderPool::instance()->LoadAsync(
      RequestAsset(subPath, assetType, mask, prior,
                   {std::move(userData), std::move(loadAssetSuccCallback), std::move(loadAssetFailCallback)}));
}

void AssetMgr::LoadAssetAsync(const std::string& subPath, const Type& assetType, uint16_t mask,
                              LoadAssetSuccCallback loadAssetSuccCallback,
                              LoadAssetFailCallback loadAssetFailCallback) {
  LoadAssetAsync(subPath, assetType, mask, 0, {}, std::move(loadAssetSuccCallback), std::move(loadAssetFailCallback));
}

void AssetMgr::LoadPrefabAsync(const std::string& subPath, uint16_t mask, LoadAssetSuccCallback loadAssetSuccCallback,
                               LoadAssetFailCallback loadAssetFailCallback) {
  LoadAssetAsync(WithSuffix(subPath, AssetConfig::PREFAB_SUBFIX), TypeOf<Engine::SceneObject>(), mask,
                 std::move(loadAssetSuccCallback), std::move(loadAssetFailCallback));
}

void AssetMgr::LoadBytesAsync(const std::string& subPath, uint16_t mask, uint8_t prior,
                              LoadBytesCallback loadBytesCallback) {
  const auto loaded = [loadBytesCallback](const std::string& path, const Any& userData,
                                          const Ref<EngineObject>& asset) {
    const Ref<ByteArray> bytes = BytesOfAsset(asset);
    if (!bytes) EngineLog::Error("LoadBytesAsyncSucc conver to bytes error");
    if (loadBytesCallback) loadBytesCallback(path, userData, bytes);
  };
  const auto failed = [loadBytesCallback](const std::string& path, const Any& userData, const std::string& errorMsg) {
    EngineLog::Error("LoadBytesAsyncFail, subPath=" + path + ", errorMsg=" + errorMsg);
    if (loadBytesCallback) loadBytesCallback(path, userData, nullptr);
  };
  LoadAssetAsync(subPath, TypeOf<Engine::TextFile>(), mask, prior, {}, loaded, failed);
}

bool AssetMgr::ContainsAsset(const std::string& subPath) const {
  return !subPath.empty() && locator_->GetABSubPathByAssetSubPath(NormalizeAssetPath(subPath));
}

bool AssetMgr::ContainsSound(const std::string& subPath) const {
  if (subPath.empty()) return false;
  const std::string path = WithSuffix(NormalizeAssetPath(subPath), AssetConfig::SOUND_SUBFIX);
  return AssetConfig::IsABMode(path) ? locator_->ContainsAsset(path)
                                     : IO::CFiles::FileExists(AssetConfig::GetEditorFullPath(path));
}

bool AssetMgr::ContainsPrefab(const std::string& subPath) const {
  return !subPath.empty() && ContainsAsset(WithSuffix(NormalizeAssetPath(subPath), AssetConfig::PREFAB_SUBFIX));
}

// Owners give their assets back when they are destroyed, which may be after the pool.
void AssetMgr::UnLoad(uint16_t mask) {
  if (const Ref<LoaderPool> pool = LoaderPool::instance()) pool->UnLoad(mask);
}

void AssetMgr::UnLoad(const std::string& subPath) {
  if (const Ref<LoaderPool> pool = LoaderPool::instance()) pool->UnLoad(NormalizeAssetPath(subPath));
}

void AssetMgr::ReloadAfterHotUpdate() {
  if (!resourcesUpdated_) return;
  const Ref<LoaderPool> pool = LoaderPool::instance();
  if (!pool->isIdle()) throw InvalidOperationError("Cannot reload resources while asset requests are active");
  const auto fresh = New<AssetLocator>();
  pool->ClearAfterHotUpdate();
  locator_ = fresh;
  resourcesUpdated_ = false;
  EngineLog::Info("Hot update resources reloaded; subsequent loads use the updated manifest");
}

}  // namespace AssetMgr
