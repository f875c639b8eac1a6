/*
 * Turns pointer events and frames into pans and taps. The event side notes a press, measures drags
 * as steps in the world and decides on release between the end of a pan and a tap; the frame side
 * casts the ray that finds the target and moves the rig. They share the pending press, the step,
 * the moving flag and the target. A drag past the threshold drops the target, so no tap follows
 * it.
 */
#include "client/scenes/maps/map_camera.h"

#include "client/events/event_manager.h"
#include "client/scenes/maps/time_peak_item.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/root.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Scenes {

QUARN_DESCRIBE(MapCamera) {
  d.Class("QuarnCore.Client.MapCamera", Base<Engine::Component>, Mark::Abstract);
  QUARN_FIELD(camera);
  QUARN_FIELD(minX);
  QUARN_FIELD(minY);
  QUARN_FIELD(maxX);
  QUARN_FIELD(maxY);
  QUARN_FIELD(first);
  QUARN_FIELD(second);
  QUARN_FIELD(vecPos);
  QUARN_FIELD(IsNeedMove);
  QUARN_FIELD(isDown);
  QUARN_FIELD(isTouchUi);
  QUARN_FIELD(clickTarget);
  QUARN_FIELD(Margin);
  QUARN_FIELD(Smoothing);
  QUARN_FIELD(Bounds);
  QUARN_FIELD(_min);
  QUARN_FIELD(_max);
  QUARN_FIELD(min);
  QUARN_FIELD(max);
}

// With the default bounds an x of 30 becomes 21. With minX 5 and maxX 3 it is 3 for any x.
Vector3 MapCamera::GetCameraPos(float x, float y) const {
  return {std::min(std::max(x, minX), maxX), std::min(std::max(y, minY), maxY), GetTransform()->Position().Z};
}

void MapCamera::SetCameraPos(float x, float y) {
  GetTransform()->SetPosition(GetCameraPos(x, y));
}

void MapCamera::Start() {
  const Vector3 position = GetTransform()->Position();
  first = {position.X, position.Y};
}

// The scripts' functions may hold this camera, and then neither would ever be freed.
void MapCamera::OnDestroy() {
  mCLickCallFunc = nullptr;
  mDragCallFunc = nullptr;
}

void MapCamera::Announce(const char* eventName) const {
  if (manner_.FiresEvents) EventManager::Fire(eventName);
}

// More than a test: it also ends the pan and drops the target, so a touch that meets a widget is
// not reported as a tap.
bool MapCamera::IsStoppedByUi() {
  if (manner_.Widgets != Manner::OverUi::StopsAll || !Engine::Ui::Root::IsTouched()) return false;
  clickTarget = nullptr;
  IsNeedMove = false;
  return true;
}

// ---- The pointer's events ----

void MapCamera::OnGUI() {
  using Kind = Engine::InputEvent::Kind;
  if (IsStoppedByUi()) return;
  const Engine::InputEvent& event = Engine::Input::GuiEvent();
  if (event.What == Kind::PointerDown) Press(event.GuiPosition());
  if (event.What == Kind::PointerDrag) Drag(event.GuiPosition());
  if (event.What == Kind::PointerUp) Release();
}

void MapCamera::Press(Vector2 pointer) {
  first = pointer;
  isDown = true;
  // The target shown here comes from an earlier ray, as this press gets its own only in the next
  // Aim. A drag that had no release is ended without showing anything.
  if (!std::exchange(IsNeedMove, false)) ShowPressed(true);
  if (manner_.Widgets == Manner::OverUi::HoldsPress && Engine::Ui::Root::IsTouched()) isTouchUi = true;
}

// Until it moves, `first` stays where the press was, so that small steps add up.
void MapCamera::Drag(Vector2 pointer) {
  if (manner_.Widgets == Manner::OverUi::HoldsPress && isTouchUi) return;
  second = pointer;
  vecPos = (camera->ScreenToWorld({second, manner_.Depth}) - camera->ScreenToWorld({first, manner_.Depth})) *
           manner_.DragFactor;
  // The larger of the two axes counts, not the length. Once the pan has begun, every further step
  // counts, however small.
  IsNeedMove = IsNeedMove || std::max(std::abs(vecPos.X), std::abs(vecPos.Y)) >= manner_.MoveThreshold;
  if (!IsNeedMove) return;
  ShowPressed(false);
  clickTarget = nullptr;
  first = second;
  Announce("SailLandDragStart");
}

void MapCamera::Release() {
  // If isDown is still set, no Update has cast the ray for this press yet.
  if (isDown && MayAim()) Aim();  // a tap within one frame
  // This comes after Aim, which needs the flag to refuse a target under a widget.
  if (manner_.Widgets == Manner::OverUi::HoldsPress) isTouchUi = false;
  ShowPressed(false);
  if (std::exchange(IsNeedMove, false)) {
    Announce("SailLandDragEnd");
  } else if (Alive(clickTarget)) {
    ReportTap();
  }
  clickTarget = nullptr;
}

void MapCamera::ReportTap() {
  const TapCallback report = mCLickCallFunc;  // it may install another
  if (!report) return;
  const Place parent = clickTarget->Parent();
  const Any what = manner_.ReportsParent ? Any(parent ? parent->Name() : "") : Any(clickTarget);
  if (const auto item = clickTarget->Owner()->Get<TimePeakItem>()) {
    report(what, 1, item->layerIndex, item->x, item->y);
  } else {
    report(what, 0, 0, 0, 0);
  }
}

// ---- The frame ----

void MapCamera::Update() {
  // With HoldsPress the flag belongs to Press and Release and lasts for the whole touch. Otherwise
  // it is read anew in each frame.
  if (manner_.Widgets != Manner::OverUi::HoldsPress) isTouchUi = Engine::Ui::Root::IsTouched();
  if (IsStoppedByUi()) return;
  // A touched widget leads into Aim too, which then only clears the press and the target.
  if (isTouchUi || isDown || manner_.AimsAlways) Aim();
  if (!IsNeedMove) return;
  clickTarget = nullptr;
  if (MayPan()) Pan();
}

// The press is used up and the old target dropped before any check, so a ray that hits nothing
// leaves no target behind.
void MapCamera::Aim() {
  isDown = false;
  clickTarget = nullptr;
  if (isTouchUi || !Alive(camera)) return;
  if (const auto hit = Engine::Physics::Cast(camera->RayThrough(Engine::Input::PointerPosition()))) {
    clickTarget = hit->Hit->GetTransform();
    OnAimed(hit->Point);
  }
}

void MapCamera::Pan() {
  const Vector3 from = GetTransform()->Position();
  // With a PanSign of 1 a step of (2, 1) moves the rig by 2 in x and -1 in y; with -1 it is -2 and
  // 1.
  SetCameraPos(from.X + vecPos.X * manner_.PanSign, from.Y - vecPos.Y * manner_.PanSign);
  // Update pans in every frame while IsNeedMove holds, so a step that is left in place is applied
  // again and again.
  if (!manner_.KeepsStep) vecPos = {};
  // Read back, because the bounds may have cut the move short.
  const Vector3 to = GetTransform()->Position();
  if (const PanCallback report = mDragCallFunc) report("drag", to.X, to.Y, to.Z);
  Announce("DragCheckRed");
}

}  // namespace QuarnCore::Client::Scenes
