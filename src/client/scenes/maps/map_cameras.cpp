/*
 * Gives each map's camera its settings and adds zoom, pinch, the swelling of pressed planes and a
 * ban on moves. A pinch changes the field of view, which in turn shifts the pan bounds and pulls
 * the rig back inside them. Pressing, dragging and tapping stay with the base class, which calls
 * back through small virtual hooks.
 */
#include "client/scenes/maps/map_cameras.h"

#include <cmath>

#include "client/scenes/maps/time_peak_item.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Scenes {

QUARN_DESCRIBE(PanBounds) {
  d.Struct("QuarnCore.Client.PanBounds");
  QUARN_FIELD(xMin);
  QUARN_FIELD(xMax);
  QUARN_FIELD(yMin);
  QUARN_FIELD(yMax);
}

QUARN_DESCRIBE(ZoomingMapCamera) {
  d.Class("QuarnCore.Client.ZoomingMapCamera", Base<MapCamera>, Mark::Abstract);
  QUARN_FIELD(isClickEnable);
  QUARN_FIELD(scaleMin);
  QUARN_FIELD(scaleMax);
  QUARN_FIELD(scaleMinRect);
  QUARN_FIELD(scaleMaxRect);
  QUARN_FIELD(startDis);
  QUARN_FIELD(lastScale);
}

QUARN_DESCRIBE(PortmapCamera) {
  d.Class("PortmapCamera", Base<ZoomingMapCamera>);
}

QUARN_DESCRIBE(WorldmapCamera) {
  d.Class("WorldmapCamera", Base<ZoomingMapCamera>);
}

QUARN_DESCRIBE(TimePeakCamera) {
  d.Class("TimePeakCamera", Base<MapCamera>);
  QUARN_FIELD(banMove);
  QUARN_FIELD(clickPos);
  QUARN_FIELD(oldType);
}

// After the factor of 0.6 the threshold of 0.5 means that a drag must cover about 0.84 world units
// before it pans.
PortmapCamera::PortmapCamera()
    : ZoomingMapCamera({.DragFactor = 0.6f,
                        .MoveThreshold = 0.5f,
                        .Depth = -100,
                        .PanSign = 1,
                        .Widgets = Manner::OverUi::HoldsPress,
                        .FiresEvents = true}) {}

// Here a drag of 0.5 world units is enough, as 0.5 * 0.2 = 0.1. The ray in every frame has a
// target ready when a press wants to show it.
WorldmapCamera::WorldmapCamera()
    : ZoomingMapCamera({.DragFactor = 0.2f,
                        .MoveThreshold = 0.1f,
                        .Depth = -100,
                        .PanSign = 1,
                        .Widgets = Manner::OverUi::HidesTarget,
                        .AimsAlways = true}) {}

TimePeakCamera::TimePeakCamera()
    : MapCamera({.DragFactor = 1,
                 .MoveThreshold = 0.5f,
                 .Depth = 0,
                 .PanSign = -1,
                 .Widgets = Manner::OverUi::StopsAll,
                 .KeepsStep = true,
                 .ReportsParent = true}) {}

// ---- Zoom ----

Camera& ZoomingMapCamera::TerrainCamera() const {
  // The rig must have a child "Terrain" with a camera; neither is checked.
  return *GetTransform()->Find("Terrain")->Owner()->Get<Camera>();
}

// With scaleMin 20 and scaleMax 60 a field of 30 gives a share of 0.25, so a minX that runs from
// -10 to -30 becomes -15. The field is not clamped here: a value outside the range carries the
// bounds beyond both rectangles.
void ZoomingMapCamera::SetCameraField(float field) {
  // Equal scales would divide by zero; the bounds of scaleMinRect then hold.
  const float share = scaleMax == scaleMin ? 0 : (field - scaleMin) / (scaleMax - scaleMin);
  minX = std::lerp(scaleMinRect.xMin, scaleMaxRect.xMin, share);
  maxX = std::lerp(scaleMinRect.xMax, scaleMaxRect.xMax, share);
  minY = std::lerp(scaleMinRect.yMin, scaleMaxRect.yMin, share);
  maxY = std::lerp(scaleMinRect.yMax, scaleMaxRect.yMax, share);
  TerrainCamera().FieldOfView = field;
  const Vector3 position = GetTransform()->Position();
  // The rig stays where it is unless the new bounds exclude that place.
  SetCameraPos(position.X, position.Y);
}

// ---- The world map ----

void WorldmapCamera::OnGUI() {
  using Engine::Input;
  // Outside a pinch D acts as one from 5 to 4, which takes 0.2 off the field, and E adds 0.2.
  if (Input::WentDown(Engine::Key::D)) Pinch(5, 4);
  if (Input::WentDown(Engine::Key::E)) Pinch(5, 6);
  if (const auto touches = Input::Touches(); touches.size() >= 2) {
    const float distance = Vector2::Distance(touches[0].Position, touches[1].Position);
    // The base class does not see the event, so two fingers neither pan nor tap.
    return Pinch(distance, distance);
  }
  startDis = 0;
  MapCamera::OnGUI();
}

void WorldmapCamera::Pinch(float start, float distance) {
  if (startDis == 0) {
    if (start == 0) return;  // two fingers on one spot have no distance to compare with
    startDis = start;
    lastScale = 1;
  }
  const float scale = distance / startDis;
  // Only the change of the ratio since the last call is added. Fingers that began 100 apart add
  // 0.5 at 150 and another 0.1 at 160.
  const float field = TerrainCamera().FieldOfView + scale - std::exchange(lastScale, scale);
  // If the limits are crossed, scaleMin wins.
  SetCameraField(std::max(std::min(field, scaleMax), scaleMin));
}

void WorldmapCamera::ShowPressed(bool pressed) {
  const auto scale = [](const Place& plane, float size) {
    if (Alive(plane)) Engine::Tween::Scale(plane, Vector3(size), Engine::Pace::Over(0.05f));
  };
  // The plane that swelled is remembered, since the target may have changed or gone by now.
  scale(std::exchange(swollen_, nullptr), 1);
  if (pressed && TimePeakItem::IsPlane(clickTarget)) scale(swollen_ = clickTarget, 1.15f);
}

// ---- The time-peak map ----

void TimePeakCamera::Update() {
  // The events still arrive during a ban, so MayAim has to keep Release from casting a ray as
  // well.
  if (!banMove) MapCamera::Update();
}

void TimePeakCamera::OnGUI() {
  using Kind = Engine::InputEvent::Kind;
  const Kind kind = Engine::Input::GuiEvent().What;
  if (kind == Kind::PointerDown || kind == Kind::PointerDrag || kind == Kind::PointerUp) {
    // Noted before the base class runs, so it is kept even when a widget stops the event.
    oldType = static_cast<int32_t>(kind);
  }
  MapCamera::OnGUI();
}

}  // namespace QuarnCore::Client::Scenes
