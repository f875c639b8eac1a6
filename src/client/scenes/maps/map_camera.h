#pragma once

#include <string>

#include "client/scenes/vocabulary.h"
#include "engine/input/input.h"

namespace QuarnCore::Client::Scenes {

// On the rig of a map: a drag pans it within its bounds, and a press and release without one is a tap on whatever
// collider lies under the pointer. Scripts are told of both.
class MapCamera : public Engine::Component {
 public:
  // How the maps' cameras differ.
  struct Manner {
    enum class OverUi {
      HoldsPress,   // a press on a widget neither pans nor taps
      HidesTarget,  // nothing under a widget is tapped, but drags pan
      StopsAll,     // a widget under the pointer ends pan and tap
    };

    float DragFactor;
    float MoveThreshold;  // in world units, after the factor
    float Depth;          // at which the pointer is taken into the world
    float PanSign;
    OverUi Widgets;
    bool KeepsStep = false;      // it pans on by its last step while the pointer rests
    bool AimsAlways = false;     // in every frame, not only after a press
    bool FiresEvents = false;    // "SailLandDragStart", "SailLandDragEnd" and "DragCheckRed"
    bool ReportsParent = false;  // a tap tells the name of the target's parent, not the target
  };

  // With 1 and the place of the target's TimePeakItem, or four zeros.
  using TapCallback = std::function<void(const Any& what, int32_t hasItem, int32_t layerIndex, int32_t x, int32_t y)>;
  // With "drag" and the rig's position.
  using PanCallback = std::function<void(const std::string& what, float x, float y, float z)>;

  Ref<Camera> camera;
  // Of crossed bounds the upper one counts.
  float minX = -10;
  float minY = -10;
  float maxX = 21;
  float maxY = 9;
  TapCallback mCLickCallFunc;
  PanCallback mDragCallFunc;

  // ---- The touch that is under way ----

  Vector2 first;  // the last two places of the pointer, from the top left
  Vector2 second;
  Vector3 vecPos;  // the step between them
  bool IsNeedMove = false;
  bool isDown = false;  // a press waits for its ray
  bool isTouchUi = false;
  Place clickTarget;

  // ---- Only kept, for scripts ----

  Vector2 Margin, Smoothing;
  Ref<Engine::Bounds2D> Bounds;
  Vector3 _min, _max, min, max;

  // In the world, within the bounds and at the rig's depth.
  Vector3 GetCameraPos(float x, float y) const;
  void SetCameraPos(float x, float y);

  // The engine's calls, which scripts may make too.
  void Start();
  virtual void Update();
  virtual void OnGUI();

  QUARN_DESCRIBED(MapCamera);

 protected:
  explicit MapCamera(const Manner& manner) : manner_(manner) {}

  virtual bool MayPan() const { return true; }
  virtual bool MayAim() const { return true; }
  virtual void OnAimed(const Vector3& /*point*/) {}
  // The target is pressed. Or what was pressed is let go, by a release or a drag; the target may be another by then.
  virtual void ShowPressed(bool /*pressed*/) {}

 private:
  void OnStart() override { Start(); }
  void OnUpdate() override { Update(); }
  void OnGui() override { OnGUI(); }
  void OnDestroy() override;

  void Press(Vector2 pointer);
  void Drag(Vector2 pointer);
  void Release();
  void Aim();
  void Pan();
  void ReportTap();
  bool IsStoppedByUi();
  void Announce(const char* eventName) const;

  const Manner manner_;
};

}  // namespace QuarnCore::Client::Scenes
