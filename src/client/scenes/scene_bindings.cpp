/*
 * Registers the scenes, their cameras, the map items and the path manager with the script binder.
 * `BindScenes` is the way in and runs the groups in turn, the general scene before the managers
 * derived from it. Members that the maps share are bound once on `MapMgr`, while templates add
 * those that depend on the map's type. Lambdas adapt arguments where a script passes other ones
 * than the C++ method takes. Names bound to `Ignore` accept a call and do nothing.
 */
#include "client/bindings/script_classes.h"
#include "client/scenes/asset_mgr_ex.h"
#include "client/scenes/hex/path_mgr.h"
#include "client/scenes/maps/map_cameras.h"
#include "client/scenes/maps/map_mgr.h"
#include "client/scenes/maps/time_peak_item.h"
#include "client/scenes/new_battle_mgr.h"
#include "client/ui/ui_util.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/widgets/shapes.h"
#include "lua/binder.h"

namespace QuarnCore::Client::Scenes {
namespace {

// For members that scripts call and that have no effect.
template <class T>
void Ignore(T&, Lua::Rest) {}

// Both static checks are true for none and for a destroyed target; they differ in taking an object
// or a transform. `SetCameraPos` and `TweenCameraPos` are virtual, and a call through a member
// pointer still dispatches, so a map runs its own version although the binding names the base.
void BindScriptedScene(Lua::Binder& binder) {
  binder.Described<Engine::Bounds2D>();
  binder.Described<ScriptedScene>()
      .Static("IsNull", [](const Ref<SceneObject>& go) { return !Alive(go); })
      .Static("IsNullEffectParent", [](const Place& tr) { return !Alive(tr); })
      .Method("Clear", &ScriptedScene::Clear)
      .Method("FadeSkelder", &ScriptedScene::FadeSkelder)
      .Method("AddAniEventCb", &ScriptedScene::AddAniEventCb)
      .Method("UnRegisterAllHiddenSkelder", &Ignore<ScriptedScene>)
      .Method("GetCameraPos", &ScriptedScene::GetCameraPos)
      .Method("SetCameraPos", &ScriptedScene::SetCameraPos)
      .Method("SetCameraPosX", &ScriptedScene::SetCameraPosX)
      .Method("TweenCameraPos", &ScriptedScene::TweenCameraPos)
      .Method("TweenCameraPosX", &ScriptedScene::TweenCameraPosX)
      .Method("GetScreenPos", &ScriptedScene::GetScreenPos)
      .Method("GetRealPosInBound", &ScriptedScene::GetRealPosInBound);
}

// It takes numbers where the maps take vectors.
void BindBattleScene(Lua::Binder& binder) {
  using Self = NewBattleMgr&;
  // One function stands behind both move names below. A script's x 1, y 2, z 3 become the vector
  // {1, 2, 3}.
  const auto move = [](Self self, const Place& ts, float x, float y, float z, float time, Completion callback) {
    self.TweenLocalMove(ts, {x, y, z}, time, std::move(callback));
  };
  // Scripts pass "LoadEffect" a fourth argument, which its lambda drops because the C++ method has
  // no use for it. "LoadSingleEffect" does act on its flag, through the sorting order.
  binder.Class<NewBattleMgr>("NewBattleMgr")
      .StaticProperty("Instance", &NewBattleMgr::Instance)
      .Static("LoadBattleRoot", &NewBattleMgr::LoadBattleRoot)
      .Method("LoadScene", &NewBattleMgr::LoadScene)
      .Method("LoadActor", &NewBattleMgr::LoadActor)
      .Method("LoadBullet", &NewBattleMgr::LoadBullet)
      .Method("LoadEffect",
              [](Self self, const std::string& file, const Place& parent, std::function<void(const Place&)> callback,
                 bool /*isBottom*/) { self.LoadEffect(file, parent, std::move(callback)); })
      .Method("LoadSingleEffect", &NewBattleMgr::LoadSingleEffect)
      .Method("TweenLocalMove", move)
      .Method("TweenLocalMoveWithCallback", move)
      .Method("TweenRotate",
              [](Self self, const Place& ts, float x, float y, float z, float time) {
                self.TweenRotate(ts, {x, y, z}, time);
              })
      .Method("GetScreenPosByPoint",
              [](Self self, float x, float y, float z) {
                return self.GetScreenPosByPoint({x, y, z});
              })
      .Method("GetWorldPosByUIPoint", &NewBattleMgr::GetWorldPosByUIPoint)
      .Method("GetWorldPosByFightPoint", &NewBattleMgr::GetWorldPosByFightPoint);
}

// `Instance` and `LoadBattleRoot` are templates that find their map through `Map::kManner`, so
// they have to be bound for each type and cannot sit on `MapMgr`. The class is returned so that
// the caller can chain more members to it.
template <class Map>
auto BindMap(Lua::Binder& binder) {
  return binder.Described<Map>()
      .StaticProperty("Instance", &MapMgr::Instance<Map>)
      .Static("LoadBattleRoot", &MapMgr::LoadBattleRoot<Map>);
}

// Used for the port and the world map. "FindTextMesh" takes no argument from the script here: it
// starts from the manager's own transform. "AddMeshColliderComp" does not use the manager at all,
// only the object that it is given, which must exist.
template <class Map>
void BindZoomingMap(Lua::Binder& binder) {
  BindMap<Map>(binder)
      .Method("LoadTexture", &MapMgr::LoadTexture)
      .Method("FindTextMesh", [](Map& self) { UIUtil::ReplaceTextMeshFont(self.GetTransform()); })
      .Method("AddMeshColliderComp", [](Map&, const Ref<SceneObject>& obj) { obj->Add<Engine::MeshCollider>(); })
      .Method("SetClickEnable", [](Map& self, bool enable) {
        // With no camera on the rig, or one of another type, the cast gives none and the call has
        // no effect.
        if (const auto camera = As<ZoomingMapCamera>(self.RigControl())) camera->isClickEnable = enable;
      });
}

// "GetWorldPosByUIPoint" is bound twice so that a script may pass a vector of two or three
// numbers; the third is dropped, so {100, 50, 7} gives the same as {100, 50}. The effect loaders
// take any arguments and pass none of them on. Both names for a local move lead to the same
// method.
void BindMaps(Lua::Binder& binder) {
  binder.Described<MapMgr>()
      .Method("LoadScene", &MapMgr::LoadScene)
      .Method("LoadItem", &MapMgr::LoadItem)
      .Method("LoadHero", &MapMgr::LoadHero)
      .Method("LoadEffect", [](MapMgr&, Lua::Rest) { AssetMgr::AssetMgrEx::LoadEffect(); })
      .Method("LoadSingleEffect", [](MapMgr&, Lua::Rest) { AssetMgr::AssetMgrEx::LoadSingleEffect(); })
      .Method("SetCamerClickCallback",
              [](MapMgr& self, MapCamera::TapCallback callback) {
                // The callback is stored on the camera, not on the manager. Without a camera it is
                // dropped, and after `LoadBattleRoot` it has to be set again for the new rig.
                if (const auto camera = self.RigControl()) camera->mCLickCallFunc = std::move(callback);
              })
      .Method("SetDragBackCallback",
              [](MapMgr& self, MapCamera::PanCallback callback) {
                if (const auto camera = self.RigControl()) camera->mDragCallFunc = std::move(callback);
              })
      .Method("SetCamermaBound", &Ignore<MapMgr>)
      .Method("SetCameraPosWorld", &MapMgr::SetCameraPosWorld)
      .Method("TweenLocalMove", &MapMgr::TweenLocalMove)
      .Method("TweenLocalMoveWithCallback", &MapMgr::TweenLocalMove)
      .Method("TweenRotate", &MapMgr::TweenRotate)
      .Method("TweenTransPos", &MapMgr::TweenTransPos)
      .Method("TweenLookAt", &MapMgr::TweenLookAt)
      .Method("TweenFollow", &MapMgr::TweenFollow)
      .Method("GetScreenPosByPoint", &MapMgr::GetScreenPosByPoint)
      .Method("GetWorldPosByUIPoint",
              [](MapMgr& self, const Vector2& at) { return self.GetWorldPosByUIPoint(at.X, at.Y); })
      .Method("GetWorldPosByUIPoint",
              [](MapMgr& self, const Vector3& at) { return self.GetWorldPosByUIPoint(at.X, at.Y); });
  BindZoomingMap<PortmapMgr>(binder);
  BindZoomingMap<WorldmapMgr>(binder);
  // This map gets neither "LoadTexture" nor "SetClickEnable". Its "FindTextMesh" is static, so the
  // script itself says where to start.
  BindMap<TimePeakMgr>(binder).Static("FindTextMesh", &UIUtil::ReplaceTextMeshFont);

  using Item = TimePeakItem;
  // The setters let a script overwrite what `TimePeakItem::Tag` wrote, such as the type 1. The
  // field and "SetClickBack" write the same member, so the later one wins.
  binder.Described<Item>()
      .Field("mClickCallFunc", &Item::mClickCallFunc)
      .Method("SetClickBack",
              [](Item& self, decltype(Item::mClickCallFunc) callback) { self.mClickCallFunc = callback; })
      .Method("SetUiName", [](Item& self, const std::string& name) { self.uiName = name; })
      .Method("GetUiName", [](Item& self) { return self.uiName; })
      .Method("SetType", [](Item& self, int32_t type) { self.type = type; })
      .Method("SetPosInfo", &Item::SetPosInfo)
      .Method("GetPosInfo", &Item::GetPosInfo)
      .Method("OnPointerClick", &Ignore<Item>)
      .Method("OnTriggerEnter", &Ignore<Item>);
}

void BindMapCameras(Lua::Binder& binder) {
  // "SetClickBack2" and the field `mCLickCallFunc` reach the same callback, as does
  // "SetCamerClickCallback" of the manager, so the last one set replaces the others.
  // "SetClickBack", without the 2, is one of the ignored names.
  binder.Described<MapCamera>()
      .Field("mCLickCallFunc", &MapCamera::mCLickCallFunc)
      .Field("mDragCallFunc", &MapCamera::mDragCallFunc)
      .Method("SetClickBack2", [](MapCamera& self, MapCamera::TapCallback callback) { self.mCLickCallFunc = callback; })
      .Method("SetDragBack", [](MapCamera& self, MapCamera::PanCallback callback) { self.mDragCallFunc = callback; })
      .Method("GetTouchUIState", [](MapCamera& self) { return self.isTouchUi; })
      .Method("SetClickBack", &Ignore<MapCamera>)
      .Method("isTOuchUI", &Ignore<MapCamera>)
      .Method("Start", &MapCamera::Start)
      .Method("Update", &MapCamera::Update)
      .Method("OnGUI", &MapCamera::OnGUI);

  using Zooming = ZoomingMapCamera;
  binder.Described<PanBounds>();
  binder.Described<Zooming>()
      .Method("SetClickEnable", [](Zooming& self, bool enable) { self.isClickEnable = enable; })
      .Method("SetCameraPos", &Zooming::SetCameraPos)
      .Method("GetCameraPos", &Zooming::GetCameraPos)
      .Method("SetCameraField", &Zooming::SetCameraField)
      .Method("SetScaleMinRect",
              [](Zooming& self, float xMin, float xMax, float yMin, float yMax) {
                // The numbers come by axis, not by corner: -10, 10, -5, 5 stand for x from -10 to
                // 10 and y from -5 to 5.
                self.scaleMinRect = {xMin, xMax, yMin, yMax};
              })
      .Method("SetScaleMaxRect", [](Zooming& self, float xMin, float xMax, float yMin, float yMax) {
        self.scaleMaxRect = {xMin, xMax, yMin, yMax};
      });
  binder.Described<PortmapCamera>();
  binder.Described<WorldmapCamera>();
  binder.Described<TimePeakCamera>().Method("SetBanMove", [](TimePeakCamera& self, bool ban) { self.banMove = ban; });
}

}  // namespace
}  // namespace QuarnCore::Client::Scenes

namespace QuarnCore::Client {

void BindScenes(Lua::Binder& binder) {
  Scenes::BindScriptedScene(binder);
  Scenes::BindBattleScene(binder);
  Scenes::BindMaps(binder);
  Scenes::BindMapCameras(binder);
  // No scene component, so it is bound by itself. Scripts read the property `Instance` first and
  // call the methods on that.
  binder.Class<PathMgr>("PathMgr")
      .StaticProperty("Instance", &PathMgr::Instance)
      .Method("Init", &PathMgr::Init)
      .Method("UpdateCellState", &PathMgr::UpdateCellState)
      .Method("GetPath", &PathMgr::GetPath)
      .Method("GetEventPath", &PathMgr::GetEventPath)
      .Method("CloseAll", &PathMgr::CloseAll);
}

}  // namespace QuarnCore::Client
