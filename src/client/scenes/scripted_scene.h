#pragma once

#include <string>

#include "client/scenes/vocabulary.h"
#include "core/collections/array.h"
#include "core/collections/array_list.h"

namespace QuarnCore::Client::Scenes {

// What the root of every such scene does for its scripts. A tween first stops those of its target; times are seconds.
// What needs `CameraRoot` does nothing without it, and calls nothing back.
class ScriptedScene : public Engine::Component {
 public:
  Place SceneRoot;
  Place UnitRoot;
  Ref<SceneObject> UnitPathGo;
  Place BulletRoot;
  Place SingleEffectRoot;
  Ref<Array<Place>> ClearList;
  Place CameraRoot;  // the rig, with the cameras "Terrain/TerrainEffect/SceneObject" below it
  Ref<Camera> FightCamera;
  Ref<Camera> UICamera;  // that of "Stage Camera" unless it is set

  // Destroys the children of all in `ClearList`.
  void Clear();
  // It is never taken back.
  bool IsClear() const { return cleared_; }

  // ---- Moving things ----

  void TweenLocalMove(const Place& ts, const Vector3& pos, float time, Completion callback = nullptr);
  void TweenRotate(const Place& ts, const Vector3& rotation, float time);
  // After the wait its colour turns to white, seen or unseen; then it calls back. It ends an earlier fade.
  void FadeSkelder(const Ref<Engine::ClipPlayer>& skeletonAni, bool show, float time, float waitTime, Completion cb);
  using ClipEventHandler = std::function<void(const Ref<Engine::Playback>&, const Ref<Engine::ClipEvent>&)>;
  void AddAniEventCb(const Ref<Engine::ClipPlayer>& ani, ClipEventHandler action);

  // ---- The rig, in its parent's space ----

  Vector3 GetCameraPos() const;
  void SetCameraPosX(float x);
  void TweenCameraPosX(float x, float time, Completion callback);
  virtual void SetCameraPos(float x, float y);
  virtual void TweenCameraPos(float x, float y, float time, Completion callback);

  // ---- Between the world and the screen ----

  // From the screen's top left.
  Vector3 GetScreenPosByPoint(const Vector3& pos) const;
  Vector3 GetScreenPos(const Place& ts) const;
  Vector3 GetWorldPosByUIPoint(float x, float y);
  // Where a camera may stand so that it sees nothing outside the bounds. Of crossed limits the lower one is tried
  // first.
  Vector3 GetRealPosInBound(const Vector3& pos, const Ref<Engine::Bounds2D>& Bounds);

  QUARN_DESCRIBED(ScriptedScene);

 protected:
  // A copy of the packaged template, which survives scene loads and takes the place of the earlier root, if any.
  static Ref<SceneObject> CopyRoot(const std::string& name, const Ref<ScriptedScene>& earlier);
  // An InvalidOperationError when there is no such object, or it has no camera.
  static Ref<Camera> SceneCamera(const std::string& name);
  Ref<Camera> RigCamera(const std::string& path) const;
  // Puts them behind the first overlay of "BaseCamera", which must have one. What earlier scenes left there, a
  // destroyed camera or one of these, is taken out.
  static void StackCameras(const ArrayList<Ref<Camera>>& cameras);
  // False without a rig.
  bool StopRig();

 private:
  const Camera& UiCamera();

  bool cleared_ = false;
};

}  // namespace QuarnCore::Client::Scenes
