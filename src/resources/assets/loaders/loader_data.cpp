/*
 * Merges the requests for one asset or bundle and tells the requesters how it ended. AddData files
 * a callback record taken from the AssetMgr's pool; CallSuccCallback or CallFailCallback runs the
 * records through RunCallbacks, which hands them back to that pool. Dispose hands back those still
 * waiting, without calling them.
 */
#include "resources/assets/loaders/loader_data.h"

#include <algorithm>

#include "core/text/text_arg.h"
#include "engine/log/engine_log.h"
#include "reflection/type.h"
#include "resources/assets/asset_mgr.h"

namespace AssetMgr::Loader {

namespace {

std::string NameOfType(const Type* type) {
  return type ? type->FullName() : "";
}

void GiveBack(const Ref<LoadAssetCallbackData>& record) {
  // With no manager there is no pool to return to, and the record is just let go.
  if (const Ref<AssetMgr> manager = AssetMgr::instance()) manager->loadAssetCallbackDataPool()->Release(record);
}

}  // namespace

void LoaderData::AddData(const std::string& newSubPath, const Type* newType, uint8_t newPrior, Any userData,
                         LoadAssetSuccCallback succCallback, LoadAssetFailCallback failCallBack) {
  if (!subPath.empty() && subPath != newSubPath) {
    Engine::EngineLog::Error("AddData error oldSubPath=" + subPath + ", newSubPath=" + newSubPath);
  }
  if (!subPath.empty() && assetType != newType) {
    Engine::EngineLog::Error("AddData error oldAssetType=" + NameOfType(assetType) +
                             ", newAssetType=" + NameOfType(newType));
  }
  // Even after a mismatch was logged, the new path and type replace the old ones. The priority can
  // only rise: 2 and then 1 stays 2.
  subPath = newSubPath;
  assetType = newType;
  prior = std::max(prior, newPrior);
  if (!userData && !succCallback && !failCallBack) return;
  const Ref<LoadAssetCallbackData> record = AssetMgr::instance()->loadAssetCallbackDataPool()->Get();
  record->SetData(std::move(succCallback), std::move(failCallBack), std::move(userData));
  callbackDataList.push_back(record);
}

bool LoaderData::AddMask(uint16_t added) {
  mask = added;
  if (std::find(maskSet.begin(), maskSet.end(), added) != maskSet.end()) return false;
  maskSet.push_back(added);
  return true;
}

bool LoaderData::RemoveMask(uint16_t removed) {
  mask = removed;
  return std::erase(maskSet, removed) > 0;
}

// Tells all. Then an error of one of them reaches the caller, and others are logged.
void LoaderData::RunCallbacks(FunctionRef<void(const LoadAssetCallbackData&)> call) {
  std::exception_ptr failure;
  // The list is emptied first, so a request that a callback adds goes into a new list for the next
  // call, and no record is called twice.
  for (const Ref<LoadAssetCallbackData>& record : std::exchange(callbackDataList, {})) {
    try {
      call(*record);
    } catch (...) {
      // When three records throw, the first two errors are logged and the third is rethrown.
      if (failure) Engine::EngineLog::Failure(failure);
      failure = std::current_exception();
    }
    GiveBack(record);
  }
  if (failure) std::rethrow_exception(failure);
}

// The callbacks get copies, as one of them may have this record emptied.
void LoaderData::CallSuccCallback() {
  RunCallbacks([path = subPath, asset = assetObject](const LoadAssetCallbackData& record) {
    if (record.succCallback) record.succCallback(path, record.userData, asset);
  });
}

void LoaderData::CallFailCallback() {
  RunCallbacks([path = subPath, error = errorMsg](const LoadAssetCallbackData& record) {
    if (record.failCallBack) record.failCallBack(path, record.userData, error);
  });
}

void LoaderData::Dispose() {
  // The record is blank before the old contents are let go at the end of this scope, so whatever
  // their release sets off finds it empty.
  const LoaderData old = std::exchange(*this, {});
  for (const Ref<LoadAssetCallbackData>& record : old.callbackDataList) GiveBack(record);
}

std::string LoaderData::ToString() const {
  std::string masks;
  for (const uint16_t each : maskSet) masks += (masks.empty() ? "" : " ") + std::to_string(each);
  return FormatText(
      "LoaderData:{{subPath:{0},assetType:{1},prior:{2},mask:{3},maskSet:{4},assetObject:{5},errorMsg:{6},"
      "progress:{7},callbackDataList:{8},}}",
      subPath, NameOfType(assetType), prior, mask, masks, assetObject, errorMsg, progress, callbackDataList.size());
}

}  // namespace AssetMgr::Loader
