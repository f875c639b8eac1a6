/*
 * Does the work that scripted scenes share: it creates and replaces the root, orders the cameras
 * in the stack, tweens objects and the rig, and converts between world and screen. `CopyRoot` has
 * to come before `StackCameras`, which needs the new rig's cameras and clears out dead ones. Moves
 * of the rig go through `StopRig` or `TweenLocalMove`, so a new one ends the one under way. The
 * conversions for the UI share the camera that `UiCamera` finds when first needed.
 */
#include "client/scenes/scripted_scene.h"

#include "engine/assets/packaged_resources.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/root.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Scenes {

using Engine::Ease;
using Engine::Pace;
using Engine::Tween;

QUARN_DESCRIBE(ScriptedScene) {
  d.Class("QuarnCore.Client.ScriptedScene", Base<Engine::Component>, Mark::Abstract);
  QUARN_FIELD(SceneRoot);
  QUARN_FIELD(UnitRoot);
  QUARN_FIELD(UnitPathGo);
  QUARN_FIELD(BulletRoot);
  QUARN_FIELD(SingleEffectRoot);
  QUARN_FIELD(ClearList);
  QUARN_FIELD(CameraRoot);
  QUARN_FIELD(FightCamera);
  QUARN_FIELD(UICamera);
}

namespace {

// A missing object and an object without a camera end in the same error; the name serves only its
// message.
Ref<Camera> CameraOn(const Ref<SceneObject>& object, const std::string& name) {
  if (const auto camera = object ? object->Get<Camera>() : nullptr) return camera;
  throw InvalidOperationError("There is no camera " + name);
}

// The order of the tests matters when the limits cross: with lower 5 and upper 3, the value 4
// gives 5, but 6 gives 3. `std::clamp` would be undefined there.
float LimitLowerFirst(float value, float lower, float upper) {
  return value < lower ? lower : value > upper ? upper : value;
}

}  // namespace

// ---- The root ----

Ref<SceneObject> ScriptedScene::CopyRoot(const std::string& name, const Ref<ScriptedScene>& earlier) {
  const auto source = Engine::PackagedResources::Load<SceneObject>(name);
  // Checked before anything is destroyed, so a missing template leaves the earlier root in place.
  if (!source) throw InvalidOperationError("The packaged template " + name + " is missing");
  const Ref<SceneObject> root = source->Copy();
  root->SurvivesSceneLoads = true;
  if (earlier) Engine::DestroyNow(earlier->Owner());  // at once, with the cameras that it has in the stack
  return root;
}

Ref<Camera> ScriptedScene::SceneCamera(const std::string& name) {
  return CameraOn(SceneObject::Find(name), name);
}

Ref<Camera> ScriptedScene::RigCamera(const std::string& path) const {
  const Place found = CameraRoot->Find(path);
  return CameraOn(found ? found->Owner() : nullptr, path);
}

void ScriptedScene::StackCameras(const ArrayList<Ref<Camera>>& cameras) {
  ArrayList<Ref<Camera>>& stack = *SceneCamera("BaseCamera")->Stack;
  // Runs backwards so that a removal does not shift entries still to be visited, and stops before
  // index 0 to keep the first overlay. From [A, dead, B] with cameras {B, C}, [A] is left, and the
  // insertion makes it [A, B, C].
  for (int32_t index = stack.Count() - 1; index > 0; --index) {
    if (!Alive(stack[index]) || cameras.Contains(stack[index])) stack.RemoveAt(index);
  }
  for (int32_t index = 0; index < cameras.Count(); ++index) stack.Insert(index + 1, cameras[index]);
}

void ScriptedScene::Clear() {
  // Set even when there is no list, because loads under way look at this flag when they arrive.
  cleared_ = true;
  if (!ClearList) return;
  for (const Place& container : *ClearList) {
    if (!Alive(container)) continue;
    for (const Place& child : container->Children()) Engine::Destroy(child->Owner());
  }
}

// ---- Moving things ----

void ScriptedScene::TweenLocalMove(const Place& ts, const Vector3& pos, float time, Completion callback) {
  if (!Alive(ts)) return;
  Tween::KillAllOf(ts);
  Tween::MoveLocal(ts, pos, Pace::Over(time))->Eased(Ease::Linear)->Then(std::move(callback));
}

void ScriptedScene::TweenRotate(const Place& ts, const Vector3& rotation, float time) {
  if (!Alive(ts)) return;
  // This goes by target, not by kind: a turn also ends a move of the same object.
  Tween::KillAllOf(ts);
  Tween::TurnLocal(ts, rotation, Pace::Over(time));
}

void ScriptedScene::FadeSkelder(const Ref<Engine::ClipPlayer>& skeletonAni, bool show, float time, float waitTime,
                                Completion cb) {
  if (!Alive(skeletonAni)) return;
  const Place transform = skeletonAni->GetTransform();
  Tween::KillAllOf(transform);
  Tween::KillAllOf(skeletonAni);
  // The wait is a move to the X it already has, so nothing shifts. It belongs to the transform and
  // the fade to the player, which is why both are stopped above. With waitTime 0.5 and time 1,
  // `cb` comes after 1.5 seconds.
  Tween::MoveLocalX(transform, transform->LocalPosition().X, Pace::Over(waitTime))->Then([=] {
    // Checked again, as the player may be destroyed during the wait.
    if (Alive(skeletonAni)) Tween::Fade(skeletonAni, skeletonAni->Tint, {1, 1, 1, show ? 1.0f : 0.0f}, time)->Then(cb);
  });
}

void ScriptedScene::AddAniEventCb(const Ref<Engine::ClipPlayer>& ani, ClipEventHandler action) {
  ani->OnEvent.Subscribe(std::move(action));
}

// ---- The rig ----

bool ScriptedScene::StopRig() {
  if (!Alive(CameraRoot)) return false;
  Tween::KillAllOf(CameraRoot);
  return true;
}

Vector3 ScriptedScene::GetCameraPos() const {
  return Alive(CameraRoot) ? CameraRoot->LocalPosition() : Vector3();
}

void ScriptedScene::SetCameraPosX(float x) {
  // The qualified call skips a map's override, so X is set in the parent's space there too.
  ScriptedScene::SetCameraPos(x, GetCameraPos().Y);
}

void ScriptedScene::SetCameraPos(float x, float y) {
  if (StopRig()) CameraRoot->SetLocalPosition({x, y, GetCameraPos().Z});
}

void ScriptedScene::TweenCameraPosX(float x, float time, Completion callback) {
  if (StopRig()) Tween::MoveLocalX(CameraRoot, x, Pace::Over(time))->Eased(Ease::Linear)->Then(std::move(callback));
}

void ScriptedScene::TweenCameraPos(float x, float y, float time, Completion callback) {
  TweenLocalMove(CameraRoot, {x, y, GetCameraPos().Z}, time, std::move(callback));
}

// ---- Between the world and the screen ----

const Camera& ScriptedScene::UiCamera() {
  // A camera that was found stays in the field and is looked up again only once it is destroyed.
  if (!Alive(UICamera)) UICamera = Engine::Ui::Root::Current()->StageCamera();
  return *UICamera;
}

Vector3 ScriptedScene::GetScreenPosByPoint(const Vector3& pos) const {
  const Vector3 seen = FightCamera->WorldToScreen(pos);
  // The camera counts Y from the bottom: on a screen 720 high, 100 becomes 620.
  return {seen.X, Engine::Screen::Size().Y - seen.Y, seen.Z};
}

Vector3 ScriptedScene::GetScreenPos(const Place& ts) const {
  return GetScreenPosByPoint(ts->Position());
}

Vector3 ScriptedScene::GetWorldPosByUIPoint(float x, float y) {
  const Camera& camera = UiCamera();
  // The depth reaches the plane z = 0 for a camera looking along z: at z -10 it is 10.
  return camera.ScreenToWorld({x, y, -camera.GetTransform()->Position().Z});
}

Vector3 ScriptedScene::GetRealPosInBound(const Vector3& pos, const Ref<Engine::Bounds2D>& Bounds) {
  const float halfHeight = UiCamera().HalfHeight;
  // With a half height of 5 on a 1280 by 640 screen this is 10, so bounds from -30 to 30 leave X
  // between -20 and 20.
  const float halfWidth = halfHeight * (Engine::Screen::Size().X / Engine::Screen::Size().Y);
  const Vector3 min = Bounds->Min();
  const Vector3 max = Bounds->Max();
  return {LimitLowerFirst(pos.X, min.X + halfWidth, max.X - halfWidth),
          LimitLowerFirst(pos.Y, min.Y + Camera::Main()->HalfHeight, max.Y - halfHeight), pos.Z};
}

}  // namespace QuarnCore::Client::Scenes
