/*
 * Holds the single root of the widgets on screen, made with its camera at the first call of
 * Current. PixelsAUnit derives the scale from the screen and the design size, and layout,
 * scrolling and popups all rest on it. Input comes with Y counted from the bottom while widgets
 * count from the top, so points are flipped before a hit test. Popups form a stack in the order
 * they were shown, and are closed from its end.
 */
#include "engine/ui/root.h"

#include <algorithm>

#include "engine/frame/per_engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(Root) {
  d.Class("QuarnCore.Engine.Ui.Root", Base<Group>);
}

namespace {

struct TheRoot {
  Ref<Root> root;
};

Ref<Camera> MakeStageCamera() {
  const auto object = SceneObject::Create(Root::CameraName);
  object->SurvivesSceneLoads = true;
  object->GetTransform()->SetPosition({0, 0, -10});
  const auto camera = object->Add<Camera>();
  camera->Orthographic = true;
  camera->IsOverlay = true;
  camera->LayerMask = 0;  // widgets are no scene objects; the camera is there to convert positions
  return camera;
}

// On a screen 1080 high, 1000 from the bottom becomes 80 from the top.
Vector2 FromScreenTop(Vector2 point) {
  return {point.X, Screen::Size().Y - point.Y};
}

}  // namespace

const Ref<Root>& Root::Current() {
  Ref<Root>& root = PerEngine<TheRoot>().root;
  if (!root) {
    root = New<Root>();
    root->Name = "Root";
    root->camera_ = MakeStageCamera();
  }
  return root;
}

Ref<Root> Root::IfMade() {
  return PerEngine<TheRoot>().root;
}

float Root::PixelsAUnit() const {
  // Written as a negation so that NaN falls back to 1 as well as zero or less.
  if (!(design_.X > 0 && design_.Y > 0)) return 1;
  // The smaller ratio keeps the whole design visible. A design of 1280 x 720 on 1920 x 1200 gives
  // 1.5 and 1.67, so 1.5, and NaturalSize then is 1280 x 800.
  const Vector2 ratio = Screen::Size() / design_;
  return std::min(ratio.X, ratio.Y);
}

void Root::ShowPopup(const Ref<Widget>& popup, const Ref<Widget>& beside) {
  Add(popup);
  const auto forget = [this, shown = WeakRef<Widget>(popup)] {
    std::erase_if(popups_, [&](const Popup& it) { return it.Shown.lock() == shown.lock(); });
  };
  // A popup that is shown again loses its older entry, so it stands in the stack once, at the end.
  forget();
  popups_.push_back({popup, popup->OnRemoved.Listen(forget)});

  const Vector2 top = FromScreen(beside ? beside->ToScreen({}) : FromScreenTop(Input::PointerPosition()));
  const Vector2 bottom = beside ? FromScreen(beside->ToScreen(beside->Size())) : top;
  const Vector2 size = popup->Size(), room = Size();
  // Opens to the right and below if it fits, else it is aligned to the other edge. In a room 1280
  // wide, a popup of 200 beside a widget from 1200 to 1260 would reach 1400, so it starts at 1260
  // - 200 = 1060.
  const Vector2 corner(top.X + size.X <= room.X ? top.X : bottom.X - size.X,
                       bottom.Y + size.Y <= room.Y ? bottom.Y : top.Y - size.Y);
  // Never starts left of or above the screen, even if it is too large. With the pivot as anchor,
  // Position means the pivot's place, hence the shift.
  popup->Position = Vector2::Max(corner, {}) + (popup->PivotIsAnchor ? popup->Pivot * size : Vector2());
}

void Root::ClosePopups(const Ref<Widget>& spared) {
  std::vector<Ref<Widget>> closing;
  for (; !popups_.empty(); popups_.pop_back()) {
    const Ref<Widget> popup = popups_.back().Shown.lock();
    if (popup && spared && spared->IsWithin(*popup)) break;
    // Only collected here: Remove sets off `forget`, which erases from the stack that this loop
    // walks.
    if (popup) closing.push_back(popup);
  }
  for (const Ref<Widget>& popup : closing) Remove(popup);
}

Ref<Widget> Root::WidgetAt(Vector2 point) {
  return HitAt(FromScreenTop(point));
}

bool Root::IsTouched() {
  const Ref<Root> root = IfMade();
  if (!root) return false;
  if (Input::Touches().empty()) return root->WidgetAt(Input::PointerPosition()) != nullptr;
  return std::ranges::any_of(Input::Touches(), [&](const Touch& it) { return root->WidgetAt(it.Position) != nullptr; });
}

std::optional<Vector2> Root::NaturalSize() const {
  return Screen::Size() / PixelsAUnit();
}

}  // namespace QuarnCore::Engine::Ui
