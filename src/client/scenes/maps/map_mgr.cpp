/*
 * Creates the maps' managers, loads what stands on the maps and moves their cameras. A new manager
 * is noted under its template's name, where the next load of the same map finds it. Loads go
 * through AssetMgrEx with the manager's object as owner, so what arrives after its end is dropped.
 * Camera moves are set at once or tweened, and the manner decides which of them respect the rig's
 * bounds.
 */
#include "client/scenes/maps/map_mgr.h"

#include "client/scenes/asset_mgr_ex.h"
#include "client/scenes/maps/map_camera.h"
#include "client/scenes/maps/time_peak_item.h"
#include "core/text/number_text.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/factory.h"
#include "engine/ui/widgets/shapes.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Scenes {

using Engine::Ease;
using Engine::Pace;
using Engine::Tween;

QUARN_DESCRIBE(MapMgr) {
  d.Class("QuarnCore.Client.MapMgr", Base<ScriptedScene>, Mark::Abstract);
}

QUARN_DESCRIBE(PortmapMgr) {
  d.Class("PortmapMgr", Base<MapMgr>);
}

QUARN_DESCRIBE(WorldmapMgr) {
  d.Class("WorldmapMgr", Base<MapMgr>);
}

QUARN_DESCRIBE(TimePeakMgr) {
  d.Class("TimePeakMgr", Base<MapMgr>);
}

namespace {

// By the name of their template.
struct LatestMaps : HashMap<std::string, Ref<MapMgr>> {};

}  // namespace

void MapMgr::OnCreate() {
  Engine::PerEngine<LatestMaps>().Put(manner_.Root, Engine::RefTo(this));
}

Ref<MapMgr> MapMgr::Latest(const Manner& manner) {
  const Ref<MapMgr> manager = Engine::PerEngine<LatestMaps>().Get(manner.Root);
  // An entry can outlive its manager, so a dead one counts as none.
  return Alive(manager) ? manager : nullptr;
}

Ref<MapMgr> MapMgr::LoadRoot(const Manner& manner) {
  // The latest manager is looked up before the copy is made, so it is the earlier one and not the
  // new one.
  const auto manager = CopyRoot(manner.Root, Latest(manner))->Get<MapMgr>();
  StackCameras({manager->RigCamera("Terrain"), manager->RigCamera("Terrain/TerrainEffect"),
                manager->RigCamera("Terrain/TerrainEffect/SceneObject"), SceneCamera("MiniGameCamera")});
  return manager;
}

// ---- Loading ----

void MapMgr::LoadScene(const std::string& FileName, std::function<void(const Place&)> callback) {
  // The scene goes under SceneRoot. Without that root nothing is handed over.
  AssetMgr::AssetMgrEx::LoadScene(FileName, std::move(callback), Owner(), SceneRoot);
}

void MapMgr::LoadItem(const std::string& FileName, int32_t layerIndex, int32_t x, int32_t y, OnModel callback) {
  // The handler takes the flag by value and does not touch the manager when the item arrives.
  const auto arrive = [=, tags = manner_.TagsItems](const Place& item, const Place& unused) {
    // Tagged before the callback runs, so that it finds the tag in place. MapCamera later reads
    // the numbers from it to report a tap. An item is tagged even if there is no callback.
    if (tags) TimePeakItem::Tag(item, layerIndex, x, y);
    if (callback) callback(item, unused);
  };
  AssetMgr::AssetMgrEx::LoadItem(FileName, layerIndex, x, y, arrive, Owner());
}

void MapMgr::LoadHero(const std::string& FileName, OnModel callback) {
  AssetMgr::AssetMgrEx::LoadHero(FileName, std::move(callback), Owner(), UnitRoot);
}

// The factory may make another kind of widget. Nobody would receive that one, so it is disposed of
// and the result is none.
Ref<Engine::Ui::Image> MapMgr::LoadTexture(const std::string& package, const std::string& picName) {
  const Ref<Engine::Ui::Widget> made = Engine::Ui::Factory::Make(package, picName);
  const auto image = As<Engine::Ui::Image>(made);
  if (made && !image) made->Dispose();
  return image;
}

// ---- The rig ----

Ref<MapCamera> MapMgr::RigControl() const {
  return Alive(CameraRoot) ? CameraRoot->Owner()->Get<MapCamera>() : nullptr;
}

void MapMgr::SetCameraPos(float x, float y) {
  if (!manner_.ClampsCamera) return ScriptedScene::SetCameraPos(x, y);
  // The position goes through the rig's MapCamera, which clamps it and keeps the rig's depth.
  if (StopRig()) RigControl()->SetCameraPos(x, y);
}

void MapMgr::TweenCameraPos(float x, float y, float time, Completion callback) {
  if (!manner_.ClampsCamera) return ScriptedScene::TweenCameraPos(x, y, time, std::move(callback));
  // The goal is clamped once, before the tween starts; bounds that change on the way do not move
  // it. Without a rig the callback is not called.
  if (Alive(CameraRoot)) TweenTransPos(CameraRoot, RigControl()->GetCameraPos(x, y), time, std::move(callback));
}

void MapMgr::SetCameraPosWorld(float x, float y, float z) {
  if (manner_.LogsMoves) Engine::EngineLog::Info("TweenFollow=sssss= ==");
  // This sets the rig directly, so the bounds do not apply, whatever the manner says.
  if (StopRig()) CameraRoot->SetPosition({x, y, z - manner_.WorldDistance});
}

void MapMgr::TweenFollow(const Vector3& pos, float time, Completion callback) {
  constexpr float kFollowDistance = 5;
  if (manner_.LogsMoves) Engine::EngineLog::Info("TweenFollow==time==" + ToText(time));
  // A z of 20 puts the rig at 15. The goal is fixed at the call and is not clamped.
  TweenTransPos(CameraRoot, {pos.X, pos.Y, pos.Z - kFollowDistance}, time, std::move(callback));
}

void MapMgr::TweenTransPos(const Place& transform, const Vector3& endPos, float time, Completion callback) {
  // The callback is dropped with the move, so a caller must not count on it.
  if (!Alive(transform)) return;
  // An earlier tween would otherwise go on pulling the same transform to its own goal.
  Tween::KillAllOf(transform);
  Tween::Move(transform, endPos, Pace::Over(time))->Eased(Ease::Linear)->Then(std::move(callback));
}

void MapMgr::TweenLookAt(const Place& tartget, float time, Completion callback) {
  if (!Alive(FightCamera) || !Alive(tartget)) return;
  const Place eye = FightCamera->GetTransform();
  Tween::KillAllOf(eye);
  // The target's position is read once, so the camera does not follow a target that moves during
  // the turn.
  Tween::LookAt(eye, tartget->Position(), Pace::Over(time))->Eased(Ease::Linear)->Then(std::move(callback));
}

}  // namespace QuarnCore::Client::Scenes
