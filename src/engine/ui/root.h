#pragma once

#include <vector>

#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine {
class Camera;
}

namespace QuarnCore::Engine::Ui {

// The top of the widgets that are on the screen. It covers the screen, and scales its children so that the design size
// fits in. With it comes the scene object "Stage Camera", whose orthographic camera spans the screen.
class Root final : public Group {
 public:
  static constexpr const char* CameraName = "Stage Camera";

  // Made at the first use.
  static const Ref<Root>& Current();
  static Ref<Root> IfMade();

  // Until one is set, a unit is a pixel.
  void SetDesignSize(Vector2 size) { design_ = size; }
  float PixelsAUnit() const;
  const Ref<Camera>& StageCamera() const { return camera_; }

  // Puts the widget on top, below `beside` or else above it, or at the pointer without one. It is taken off again by
  // a press outside it and the popups that were shown after it.
  void ShowPopup(const Ref<Widget>& popup, const Ref<Widget>& beside = nullptr);
  // Those shown after the one that holds `spared`; all of them when none does.
  void ClosePopups(const Ref<Widget>& spared = nullptr);

  // The topmost widget at a point of the screen, counted from the bottom left.
  Ref<Widget> WidgetAt(Vector2 point);
  // Whether the pointer or a finger is over a widget.
  static bool IsTouched();

  QUARN_DESCRIBED(Root);

 private:
  // Until it is taken off.
  struct Popup {
    WeakRef<Widget> Shown;
    Subscription Removed;
  };

  std::optional<Vector2> NaturalSize() const override;
  Placement Place() const override { return Placement::Scaled(Vector2(PixelsAUnit())); }

  Vector2 design_;
  Ref<Camera> camera_;
  std::vector<Popup> popups_;
};

}  // namespace QuarnCore::Engine::Ui
