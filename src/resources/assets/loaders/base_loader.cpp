/*
 * Keeps the state, the progress and the under-way flag of one load in step, from Ready to its end
 * and back to Ready in Dispose.
 */
#include "resources/assets/loaders/base_loader.h"

namespace AssetMgr::Loader {

std::string_view NameOf(ELoaderState state) {
  // The names stand in the order of the enum's values, so 3 gives Error.
  constexpr std::string_view kNames[] = {"Ready", "Loading", "Complete", "Error", "Unload"};
  return kNames[static_cast<size_t>(state)];
}

void BaseLoader::LoadAsync() {
  if (state != ELoaderState::Ready) {
    throw InvalidOperationError(ToString() + " state is not ready, you can not call LoadAsync");
  }
  state = ELoaderState::Loading;
  underWay_ = true;
  progress = 0;
}

Ref<Engine::EngineObject> BaseLoader::Load() {
  if (state != ELoaderState::Ready && state != ELoaderState::Loading) {
    throw InvalidOperationError(ToString() + " state is not ready, you can not call Load");
  }
  progress = 0;
  return nullptr;
}

void BaseLoader::LoadSucc() {
  // Set before the callbacks run, so that one which asks for the asset again, or throws, leaves a
  // load that has ended.
  state = ELoaderState::Complete;
  underWay_ = false;
  progress = 1;
  loaderData.CallSuccCallback();
}

void BaseLoader::LoadFail(const std::string& errorMsg) {
  state = ELoaderState::Error;
  underWay_ = false;
  loaderData.errorMsg = errorMsg;
  loaderData.CallFailCallback();
}

void BaseLoader::Dispose() {
  state = ELoaderState::Ready;
  underWay_ = false;
  progress = 0;
  loaderData.Dispose();
}

}  // namespace AssetMgr::Loader
