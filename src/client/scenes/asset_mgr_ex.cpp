/*
 * Loads prefabs for scenes in two ways. The old-path calls cut the sub path out of an old path and
 * pass it to the given manager. The loads of scenes, items and heroes share one routine, which
 * fetches a template from the single manager instance, copies it on arrival and hands the copy's
 * transform to the callback.
 */
#include "client/scenes/asset_mgr_ex.h"

#include "core/text/text_utils.h"
#include "core/text/utf16.h"
#include "engine/log/engine_log.h"
#include "engine/scene/transform.h"
#include "resources/assets/loaders/loader_mask_util.h"

namespace AssetMgr {
namespace {

// A path of 20 units gives the 6 that start at index 1, as 20 - 1 - 13 = 6.
std::string FromOldPath(const std::string& oldPath) {
  constexpr size_t kSuffix = 13;
  const size_t length = Utf16::Length(oldPath);
  // Without this check the unsigned subtraction below would wrap around. A length of exactly 14
  // passes and gives an empty sub path.
  if (length < 1 + kSuffix) throw ArgumentOutOfRangeError("The path is too short for its old form: " + oldPath);
  return Utf16::Substring(oldPath, 1, length - 1 - kSuffix);
}

// `root` is none for a copy at the top of the scene.
void LoadCopy(const std::string& subPath, const AssetMgrEx::Vorn& owner, const AssetMgrEx::Place& root, bool keepsMark,
              AssetMgrEx::OnScene done) {
  const auto arrived = [=](const std::string&, const Any&, const Ref<Engine::EngineObject>& asset) {
    const auto original = As<Engine::SceneObject>(asset);
    // A root that was none from the start is fine, but one that died meanwhile drops the copy. The
    // callback then hears nothing.
    if (!original || !Alive(owner) || (root && !Alive(root))) return;
    const Ref<Engine::SceneObject> copy = original->Copy(root);
    if (!keepsMark) copy->SetName(CUtils::ReplaceAll(copy->Name(), "(Clone)", ""));
    copy->SetActive(true);
    if (done) done(copy->GetTransform());
  };
  // No fail callback is passed, so a caller is not told of a failed load.
  AssetMgr::instance()->LoadPrefabAsync(subPath, LoaderMaskUtil::TEMP, arrived, nullptr);
}

// An empty callback has to stay empty, since LoadCopy tests for that; a wrapper around it would
// throw when called.
AssetMgrEx::OnScene WithoutSecond(AssetMgrEx::OnModel callback) {
  if (!callback) return nullptr;
  return [callback = std::move(callback)](const AssetMgrEx::Place& model) { callback(model, nullptr); };
}

}  // namespace

void AssetMgrEx::LoadPrefabAsyncOldPath(const Ref<AssetMgr>& assetMgr, const std::string& subPath, uint16_t mask,
                                        Loader::LoadAssetSuccCallback succ, Loader::LoadAssetFailCallback fail) {
  assetMgr->LoadPrefabAsync(FromOldPath(subPath), mask, std::move(succ), std::move(fail));
}

Ref<Engine::EngineObject> AssetMgrEx::LoadPrefabOldPath(const Ref<AssetMgr>& assetMgr, const std::string& subPath,
                                                        uint16_t mask, const Loader::LoadAssetSuccCallback&,
                                                        const Loader::LoadAssetFailCallback&) {
  return assetMgr->LoadPrefab(FromOldPath(subPath), mask);
}

void AssetMgrEx::LoadScene(const std::string& subPath, OnScene callBack, const Vorn& ownerGO, const Place& root) {
  // Without a root the owner is dropped too, so the check on arrival fails and no copy is made.
  LoadCopy(subPath, root ? ownerGO : nullptr, root, true, std::move(callBack));
}

void AssetMgrEx::LoadItem(const std::string& subPath, int32_t, int32_t, int32_t, OnModel callback,
                          const Vorn& ownerGO) {
  // The three numbers play no part in the load. The copy has no root, so its life depends on the
  // owner only until it arrives.
  LoadCopy(subPath, ownerGO, nullptr, false, WithoutSecond(std::move(callback)));
}

void AssetMgrEx::LoadHero(const std::string& subPath, OnModel callback, const Vorn& ownerGO, const Place& root) {
  LoadCopy(subPath, root ? ownerGO : nullptr, root, false, WithoutSecond(std::move(callback)));
}

void AssetMgrEx::LoadEffect() {
  Engine::EngineLog::Error("LoadEffect not implement !!!");
}

void AssetMgrEx::LoadSingleEffect() {
  Engine::EngineLog::Error("LoadSingleEffect not implement !!!");
}

}  // namespace AssetMgr
