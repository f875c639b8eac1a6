#pragma once

#include <functional>
#include <string>
#include <vector>

#include "reflection/described.h"
#include "resources/assets/scene_singleton.h"
#include "resources/hotupdate/action_force.h"
#include "resources/hotupdate/decompress_zip.h"

namespace QuarnCore::Engine {
class CanvasImage;
}

namespace AssetMgr::HotUpdate {

// The hot update, as the update script drives it: first `DecompressLocalZip`, then `DoActionForce` with the packages
// that the server names. The process may be killed at any moment; the same two calls at the next start end with the
// files of an undisturbed update.
//
// What can't be finished is deleted, and then the installed release plays. So after `onFail`, too, the script asks the
// server, and with the version that is in force by then: a repaired package, for one, takes the place of the old plan.
//
// An update that still loads when the game starts goes on loading, unless the disk is full, and the next start puts it
// in place: `onDecompressStart` is the last that its script hears. Who asks for it in the game, by
// `ContinueErrorDecompress` or `DecompressLocalZip`, is told so as a failure.
//
// It needs a DownloadMgr in the scene. When it starts, it has the caches of other application versions deleted. Main
// thread only; a callback may come inside the call that gave it.
class HotUpdateMgr final : public SceneSingleton<HotUpdateMgr> {
 public:
  using OnComplete = UpdateCallbacks::OnComplete;
  using OnProgress = UpdateCallbacks::OnProgress;
  using OnDecompressStart = UpdateCallbacks::OnDecompressStart;
  using OnDecompressError = UpdateCallbacks::OnDecompressError;
  using OnOneError = UpdateCallbacks::OnOneError;

  // Saves the plan, then downloads and extracts; an update or recovery that has not ended is given up, and what earlier
  // ones have downloaded is deleted unless this list names it. An empty list completes at once and changes nothing. A
  // list that is refused (see PendingPlan::Check), or is no JSON array of packages, changes nothing either, and goes to
  // `onDecompressError`. So does another list than the one whose package is being extracted, if that brings another
  // version: the server has to be asked again, with that one.
  void DoActionForce(const std::string& jsonString, OnComplete onComplete, OnProgress onProgress,
                     OnDecompressStart onDecompressStart, OnDecompressError onDecompressError, OnOneError onOneError);
  void DoActionForce(const std::vector<AssetData>& assetDataList, OnComplete onComplete, OnProgress onProgress,
                     OnDecompressStart onDecompressStart, OnDecompressError onDecompressError, OnOneError onOneError);
  // After `onOneError`, and after `onDecompressError` or `onFail`: tries again what has failed.
  void ContinueErrorDownload();
  void ContinueErrorDecompress();

  // Finishes an update whose packages are all on the disk. `onSucc` also when there is none. Either way the cache is a
  // whole release afterwards, or empty.
  void DecompressLocalZip(DecompressZip::OnSucc onSucc, DecompressZip::OnFail onFail);

  // The list of the base resource parts that an Android installation still lacks; "[]" elsewhere.
  std::string GetAndroidBasePlan() const;
  void DestroySplash();

  // Set in the start-up scene.
  Ref<Engine::SceneObject> _splashRoot;
  Ref<Engine::CanvasImage> _splashImage;

  QUARN_DESCRIBED(HotUpdateMgr);

 private:
  using ReadList = std::function<std::vector<AssetData>()>;

  void OnCreate() override { BecomeInstance("HotUpdateMgr"); }
  void OnStart() override;
  void OnDestroy() override;

  // A list that was given before the game started is refused afterwards.
  void PlanAndRun(const ReadList& readList, const UpdateCallbacks& callbacks, bool isGivenNow);
  void PlanAfterExtraction(const ReadList& readList, const UpdateCallbacks& callbacks);
  void GiveUpEarlierRuns();

  int32_t _runs = 0;  // so far; one that waits for the worker is void once there is another
  Ref<ActionForce> _actionForce;
  Ref<DecompressZip> _decompressZip;  // of the recovery
  std::function<void()> _retryPendingPlan;
};

}  // namespace AssetMgr::HotUpdate
