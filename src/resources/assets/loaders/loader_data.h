#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "core/function_ref.h"
#include "engine/scene/engine_object.h"
#include "resources/assets/names.h"

namespace AssetMgr::Loader {

using LoadAssetSuccCallback =
    std::function<void(const std::string& subPath, const Any& userData, const Ref<Engine::EngineObject>& assetObject)>;
using LoadAssetFailCallback =
    std::function<void(const std::string& subPath, const Any& userData, const std::string& errorMsg)>;

// What one requester is to be told.
struct LoadAssetCallbackData {
  void SetData(LoadAssetSuccCallback succ, LoadAssetFailCallback fail, Any data) {
    *this = {std::move(data), std::move(succ), std::move(fail)};
  }
  void Dispose() { *this = {}; }

  Any userData;
  LoadAssetSuccCallback succCallback;
  LoadAssetFailCallback failCallBack;
};

// All requests for one asset or bundle, merged: their masks, their highest priority and their callbacks.
class LoaderData {
 public:
  // A bundle's request has no type: one bundle serves assets of many.
  void AddData(const std::string& subPath, const Type* assetType, uint8_t prior, Any userData,
               LoadAssetSuccCallback succCallback, LoadAssetFailCallback failCallBack);

  // Whether the set has changed.
  bool AddMask(uint16_t mask);
  bool RemoveMask(uint16_t mask);
  bool HasMask() const { return !maskSet.empty(); }
  std::vector<uint16_t> RemoveAllMasks() { return std::exchange(maskSet, {}); }

  // The callbacks so far, in the order of the requests; each is called once. An error comes out behind them all.
  void CallSuccCallback();
  void CallFailCallback();

  // Empties the record for its next use.
  void Dispose();
  std::string ToString() const;

  std::string subPath;
  const Type* assetType = nullptr;
  uint8_t prior = 0;
  std::vector<Ref<LoadAssetCallbackData>> callbackDataList;
  uint16_t mask = 0;  // added or removed last
  std::vector<uint16_t> maskSet;
  Ref<Engine::EngineObject> assetObject;
  std::string errorMsg;
  float progress = 0;

 private:
  void RunCallbacks(FunctionRef<void(const LoadAssetCallbackData&)> call);
};

}  // namespace AssetMgr::Loader
