/*
 * Opens a bundle in one of two ways. A plain one is opened by the engine from its path, while one
 * with scripts is first read as bytes, because it may have to be decrypted in memory. LoadAsync
 * starts a request that Update polls, and TakeBundle or TakeScriptBytes ends it; Load finishes a
 * running request itself or reads the file at once. The owner count is separate from the load
 * state and is kept by the agents that use the bundle.
 */
#include "resources/assets/loaders/ab_loader.h"

#include "engine/bundles/bundle.h"
#include "engine/web/web_request.h"
#include "resources/assets/asset_locator.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/asset_util.h"

namespace AssetMgr::Loader {

void ABLoader::ReleaseOwner() {
  // Tested before the decrement, so a surplus release leaves the count at 0.
  if (assetOwners < 1) throw InvalidOperationError("Unbalanced bundle owner release");
  --assetOwners;
}

bool ABLoader::IsEncrypt() const {
  return AssetUtil::IsEncryptAB(loaderData.subPath);
}

Text ABLoader::FullPath() const {
  bool isLocal = false;
  return AssetMgr::instance()->assetLoactor()->GetABFullPathByABSubPath(loaderData.subPath, isLocal);
}

void ABLoader::LoadAsync() {
  BaseLoader::LoadAsync();
  const Text fullPath = FullPath();
  if (!fullPath) {
    LoadFail("Bundle.FromFileAsync return a null result fullPath=");
  } else if (IsEncrypt()) {
    _hollenWebRequest = Engine::WebRequest::Get(AssetUtil::ToStreamingAssetsUrl(*fullPath))->Send();
  } else {
    _assetBundleCreateRequest = Engine::Bundle::FromFileAsync(*fullPath);
  }
}

Ref<Engine::EngineObject> ABLoader::Load() {
  BaseLoader::Load();
  // A running request is brought to its end here instead of opening the same file a second time,
  // and those who wait for it are told as well.
  if (_assetBundleCreateRequest) {
    TakeBundle();
    return assetBundle;
  }
  if (_hollenWebRequest) {
    _hollenWebRequest->Wait();
    TakeScriptBytes();
    return assetBundle;
  }
  const Text fullPath = FullPath();
  if (!fullPath || !IsEncrypt()) {
    if (fullPath) assetBundle = Engine::Bundle::FromFile(*fullPath);
    // The text is used only when there is no bundle.
    End("Bundle.FromFile return a null result fullPath=" + fullPath.value_or(""));
    return assetBundle;
  }
  // Holds the failure from the start and is cleared once a bundle exists, so null bytes, an
  // exception and a null bundle all end with a message.
  std::string errorMsg = "Unable to read Lua bundle fullPath=" + *fullPath;
  try {
    if (const Ref<ByteArray> bytes = AssetUtil::ReadStreamingAssetBytes(*fullPath)) {
      assetBundle = Engine::Bundle::FromMemory(AssetUtil::PlainScriptBundle(bytes));
      if (assetBundle) errorMsg.clear();
    }
  } catch (const Exception& error) {
    errorMsg += ", error=" + error.Message();
  }
  End(errorMsg);
  return assetBundle;
}

void ABLoader::Update() {
  if (_assetBundleCreateRequest) {
    progress = _assetBundleCreateRequest->Progress();
    if (_assetBundleCreateRequest->IsDone()) TakeBundle();
  } else if (_hollenWebRequest) {
    progress = _hollenWebRequest->Progress();
    if (_hollenWebRequest->IsDone()) TakeScriptBytes();
  }
}

void ABLoader::TakeBundle() {
  // The request is cleared before the load ends, so code that runs within LoadSucc finds
  // IsReading() false.
  const Ref<Engine::Bundle> bundle = std::exchange(_assetBundleCreateRequest, nullptr)->Result<Engine::Bundle>();
  if (state == ELoaderState::Loading) {
    // May be null and still succeeds; AssetLoaderABAgent::LoadMainABSucc turns that into a failure
    // of the asset.
    assetBundle = bundle;
    return LoadSucc();
  }
  underWay_ = false;
  // The loader gave up while the engine was still opening the file. Nobody else holds this bundle,
  // so it has to be closed here.
  if (bundle) bundle->Unload(true);
  if (state != ELoaderState::Unload) LogUnexpectedState();
}

void ABLoader::TakeScriptBytes() {
  const Ref<Engine::WebRequest> request = std::exchange(_hollenWebRequest, nullptr);
  std::string errorMsg;
  if (state != ELoaderState::Loading) {
    if (state != ELoaderState::Unload) LogUnexpectedState();
  } else if (request->Failed()) {
    errorMsg = "HollenWebRequest.Get fullPath=" + request->Url() + "， error=" + request->Error();
    Engine::EngineLog::Error(errorMsg);
  } else {
    Engine::Guarded([&] { assetBundle = Engine::Bundle::FromMemory(AssetUtil::PlainScriptBundle(request->Bytes())); });
  }
  End(errorMsg);
}

void ABLoader::LogUnexpectedState() const {
  Engine::EngineLog::Error("ABLoader error unexpected state=" + std::string(NameOf(state)));
}

void ABLoader::End(const std::string& errorMsg) {
  assetBundle ? LoadSucc() : LoadFail(errorMsg);
}

void ABLoader::LoadSucc() {
  loaderData.assetObject = assetBundle;
  _assetBundleCreateRequest = nullptr;
  BaseLoader::LoadSucc();
}

void ABLoader::Unload(bool unloadAllLoadedObjects) {
  BaseLoader::Unload();
  // The member is emptied as the bundle is closed, so a second call does not close it again.
  if (assetBundle) std::exchange(assetBundle, nullptr)->Unload(unloadAllLoadedObjects);
}

void ABLoader::Dispose() {
  BaseLoader::Dispose();
  _assetBundleCreateRequest = nullptr;
  if (_hollenWebRequest) std::exchange(_hollenWebRequest, nullptr)->Dispose();
}

}  // namespace AssetMgr::Loader
