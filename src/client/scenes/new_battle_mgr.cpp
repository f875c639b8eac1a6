/*
 * Sets up the root of a battle with its cameras, then copies loaded templates into it and hands
 * the copies to callbacks. Each loader passes through `Load`, which drops a result once the
 * manager is destroyed or cleared, and then through `CopyUnder`, which yields none when the parent
 * has gone. The newest manager is kept per engine, stored by `OnCreate`. `LoadScene` also picks
 * the script function that `OnUpdate` calls.
 */
#include "client/scenes/new_battle_mgr.h"

#include "client/scenes/asset_mgr_ex.h"
#include "client/scripting/lua_mgr.h"
#include "core/text/text_utils.h"
#include "data/lua/lua_system.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/per_engine.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/view/camera.h"
#include "reflection/type.h"
#include "resources/assets/loaders/loader_mask_util.h"

namespace QuarnCore::Client::Scenes {

QUARN_DESCRIBE(NewBattleMgr) {
  d.Class("NewBattleMgr", Base<ScriptedScene>);
}

namespace {

// Both are none when the parent has gone.
Place ModelRootOf(const Place& holder) {
  return Alive(holder) ? holder->Find("YRoot/Root") : nullptr;
}

// The parent is checked when the asset arrives, not when it was asked for. None tells the loader
// to stop before its callback.
Place CopyUnder(const SceneObject& source, const Place& parent) {
  return Alive(parent) ? source.Copy(parent)->GetTransform() : nullptr;
}

void ShowEffect(const Place& effect) {
  // A copy named "Hit(Clone)" becomes "Hit".
  effect->SetName(CUtils::ReplaceAll(effect->Name(), "(Clone)", ""));
  effect->Owner()->SetActive(true);
}

}  // namespace

Ref<NewBattleMgr> NewBattleMgr::Instance() {
  // The slot is not emptied when a manager is destroyed, so a dead one is turned into none here.
  const Ref<NewBattleMgr>& manager = Engine::PerEngine<Ref<NewBattleMgr>>();
  return Alive(manager) ? manager : nullptr;
}

void NewBattleMgr::OnCreate() {
  Engine::PerEngine<Ref<NewBattleMgr>>() = Engine::RefTo(this);
}

Ref<NewBattleMgr> NewBattleMgr::LoadBattleRoot() {
  // `Instance()` is evaluated before the copy is made, so it still means the earlier root.
  const auto manager = CopyRoot("Battle/BattleRoot", Instance())->Get<NewBattleMgr>();
  const Ref<Camera> midBox = SceneCamera("MidBoxCamera");
  // This removal also reaches index 0, which `StackCameras` leaves alone; a camera there would
  // otherwise end up in the stack twice.
  SceneCamera("BaseCamera")->Stack->Remove(midBox);
  StackCameras({manager->RigCamera("Terrain"), manager->RigCamera("Terrain/TerrainEffect"), midBox,
                manager->RigCamera("Terrain/TerrainEffect/SceneObject")});
  return manager;
}

void NewBattleMgr::OnUpdate() {
  // The local copy keeps the function alive during the call, even if the script destroys this
  // manager and so empties the field.
  if (const auto update = mUpdateFunc) update->Call({Engine::FrameTime::Seconds()});
}

Vector3 NewBattleMgr::GetWorldPosByFightPoint(float x, float y) const {
  return FightCamera->ScreenToWorld({x, y, 0});
}

// ---- Loading ----

void NewBattleMgr::Load(const std::string& fileName, std::function<void(const SceneObject& source)> arrive) {
  const auto loaded = [self = Engine::RefTo(this), arrive](const std::string&, const Any&,
                                                           const Ref<Engine::EngineObject>& asset) {
    // The loaders' lambdas may capture a bare `this` because `arrive` runs only after this check.
    if (const auto source = As<SceneObject>(asset); source && Alive(self) && !self->IsClear()) arrive(*source);
  };
  AssetMgr::AssetMgrEx::LoadPrefabAsyncOldPath(AssetMgr::AssetMgr::instance(), fileName,
                                               AssetMgr::LoaderMaskUtil::BATTLE, loaded, nullptr);
}

Place NewBattleMgr::NewHolder(const Place& parent) const {
  return CopyUnder(*UnitPathGo, parent);
}

void NewBattleMgr::LoadScene(const std::string& FileName, std::function<void(const Place&)> test) {
  // Taken before the load, so the function can run while the scene is still on its way; the script
  // must cope with that.
  mUpdateFunc = LuaMgr::Instance().FindFunction("battleMainUpdate");
  Load(FileName, [this, test](const SceneObject& source) {
    const Place scene = CopyUnder(source, SceneRoot);
    if (!scene) return;
    scene->Owner()->SetActive(true);
    if (test) test(scene);
  });
}

void NewBattleMgr::LoadActor(const std::string& FileName, std::function<void(const Place&, const Place&)> callback) {
  // The holder is made in the capture, at the time of the request, and stays empty if the load
  // fails.
  Load(FileName, [holder = NewHolder(UnitRoot), callback](const SceneObject& source) {
    const Place model = CopyUnder(source, ModelRootOf(holder));
    if (!model) return;
    model->Owner()->SetActive(true);
    model->SetName("hero");
    if (callback) callback(holder, holder->Find("YRoot"));
  });
}

void NewBattleMgr::LoadBullet(const std::string& FileName,
                              std::function<void(const Place&, const Place&, const Place&)> callback) {
  Load(FileName, [holder = NewHolder(BulletRoot), callback](const SceneObject& source) {
    const Place model = CopyUnder(source, ModelRootOf(holder));
    if (model && callback) callback(holder, holder->Find("YRoot"), model);
  });
}

void NewBattleMgr::LoadEffect(const std::string& FileName, const Place& parent,
                              std::function<void(const Place&)> callback) {
  Load(FileName, [this, parent, callback](const SceneObject& source) {
    // Only an absent parent is replaced by a holder. One that was given but has gone since is not,
    // and the effect is dropped.
    const Place effect = CopyUnder(source, parent ? parent : ModelRootOf(NewHolder(BulletRoot)));
    if (!effect) return;
    ShowEffect(effect);
    if (callback) callback(effect);
  });
}

void NewBattleMgr::LoadSingleEffect(const std::string& FileName,
                                    std::function<void(const Place&, const Place&)> callback, bool isBottom) {
  Load(FileName, [this, callback, isBottom](const SceneObject& source) {
    const Place holder = NewHolder(SingleEffectRoot);
    const Place effect = CopyUnder(source, ModelRootOf(holder));
    if (!effect) return;
    // Only a renderer on the effect's own object is changed, not those of its children.
    if (const auto renderer = effect->Owner()->Get<Engine::Renderer>()) renderer->SortingOrder = isBottom ? -1 : 0;
    ShowEffect(effect);
    if (callback) callback(holder, effect);
  });
}

}  // namespace QuarnCore::Client::Scenes
