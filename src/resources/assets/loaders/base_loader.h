#pragma once

#include <list>
#include <string>
#include <string_view>

#include "resources/assets/loaders/loader_data.h"

namespace AssetMgr {
class BaseLoaderPool;
class LoaderPool;
}  // namespace AssetMgr

namespace AssetMgr::Loader {

enum class ELoaderState : int32_t { Ready = 0, Loading = 1, Complete = 2, Error = 3, Unload = 4 };
std::string_view NameOf(ELoaderState state);

// Carries one load under the LoaderPool, and is used again afterwards. Its kinds call these bodies first.
class BaseLoader {
 public:
  BaseLoader(const BaseLoader&) = delete;
  BaseLoader& operator=(const BaseLoader&) = delete;
  virtual ~BaseLoader() = default;

  // An InvalidOperationError unless it is Ready.
  virtual void LoadAsync();
  // Also ends an asynchronous load that is running. An InvalidOperationError once a load has ended.
  virtual Ref<Engine::EngineObject> Load();
  // Once a frame while it is in the pool's loading list.
  virtual void Update() = 0;
  // These end the load, whatever the state was, and tell the requesters.
  virtual void LoadSucc();
  virtual void LoadFail(const std::string& errorMsg);
  virtual void Unload() { state = ELoaderState::Unload; }
  virtual void Dispose();
  virtual bool AddMask(uint16_t mask) { return loaderData.AddMask(mask); }
  virtual bool RemoveMask(uint16_t mask) { return loaderData.RemoveMask(mask); }

  // The full name of its kind.
  virtual std::string ToString() const = 0;
  bool HasEnded() const { return state == ELoaderState::Complete || state == ELoaderState::Error; }
  // From the start of an asynchronous load to its end, also when the loader was unloaded meanwhile.
  bool IsUnderWay() const { return underWay_; }
  // Whether that load reads something itself, and so will end without other loaders.
  virtual bool IsReading() const = 0;

  LoaderData loaderData;
  ELoaderState state = ELoaderState::Ready;
  float progress = 0;

 protected:
  BaseLoader() = default;

  bool underWay_ = false;

 private:
  friend class ::AssetMgr::BaseLoaderPool;
  friend class ::AssetMgr::LoaderPool;

  // Where the pools keep it, so that it leaves any list without a search.
  enum class Place : uint8_t { None, Free, Waiting, Loading, Loaded };
  Place place_ = Place::None;
  uint8_t queuedPrior_ = 0;
  std::list<Ref<BaseLoader>>::iterator node_;
};

}  // namespace AssetMgr::Loader
