/*
 * Builds an asset straight from a raw file that a web request fetches. LoadAsync sends the request
 * and Update polls it, while Load blocks on the same request, sending one first if none is
 * running. Both ways end in Finish, which makes the asset from the answer and reports success or
 * failure.
 */
#include "resources/assets/loaders/asset_loader_editor_agent.h"

#include "engine/assets/sound_clip.h"
#include "engine/assets/texture.h"
#include "engine/log/engine_log.h"
#include "engine/web/web_request.h"
#include "reflection/type.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/asset_util.h"

namespace AssetMgr {

QUARN_DESCRIBE(BytesAsset) {
  d.Class("AssetMgr.BytesAsset", Base<Engine::TextFile>);
}

namespace Loader {

namespace {

// A null type, or one not listed here, gives a plain text. When LoadPng returns false, that is
// only logged and the texture is still returned.
Ref<Engine::EngineObject> AssetOfRawFile(const Type* type, const Engine::WebRequest& file) {
  if (type == &TypeOf<Engine::Texture>()) {
    const auto texture = New<Engine::Texture>(2, 2);
    if (!texture->LoadPng(*file.Bytes())) Engine::EngineLog::Info("t2d.LoadImage error");
    texture->Readable = false;
    return texture;
  }
  if (type == &TypeOf<Engine::SoundClip>()) return New<Engine::SoundClip>(file.Bytes());
  if (type == &TypeOf<Engine::TextFile>()) return New<BytesAsset>(file.Bytes());
  return New<Engine::TextFile>(file.BodyText());
}

}  // namespace

void AssetLoaderEditorAgent::LoadAsync() {
  _state = ELoaderState::Loading;
  _hollenWebRequest = Engine::WebRequest::Get(AssetConfig::GetEditorFullPath(_loaderData.subPath))->Send();
}

Ref<Engine::EngineObject> AssetLoaderEditorAgent::Load() {
  if (!_hollenWebRequest) LoadAsync();
  // The member is cleared before Finish runs, so IsReading is false by the time the outcome is
  // reported, and Update cannot finish the same request again.
  Finish(*std::exchange(_hollenWebRequest, nullptr)->Wait());
  return _loaderData.assetObject;
}

void AssetLoaderEditorAgent::Update() {
  if (!_hollenWebRequest) return;
  _loaderData.progress = _hollenWebRequest->Progress();
  if (_hollenWebRequest->IsDone()) Finish(*std::exchange(_hollenWebRequest, nullptr));
}

void AssetLoaderEditorAgent::Finish(const Engine::WebRequest& request) {
  if (request.Failed()) return Fail(request.Error());
  Ref<Engine::EngineObject> asset;
  try {
    asset = AssetOfRawFile(_loaderData.assetType, request);
  } catch (const FormatError& error) {
    return Fail(error.Message());
  }
  Succeed(asset);
}

bool AssetLoaderEditorAgent::RemoveMask(uint16_t mask) {
  _loaderData.RemoveMask(mask);
  // Destroyed here and now, not in a later pass of the pool. The exchange leaves no reference to
  // it in the record.
  if (!_loaderData.HasMask()) Engine::DestroyNow(std::exchange(_loaderData.assetObject, nullptr));
  return true;
}

void AssetLoaderEditorAgent::Dispose() {
  _state = ELoaderState::Ready;
  if (_hollenWebRequest) std::exchange(_hollenWebRequest, nullptr)->Dispose();
}

}  // namespace Loader
}  // namespace AssetMgr
