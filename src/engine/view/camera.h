#pragma once

#include <vector>

#include "core/collections/array_list.h"
#include "engine/assets/color.h"
#include "engine/scene/component.h"
#include "engine/scene/rotation.h"
#include "engine/view/screen.h"
#include "geometry/shapes/bounding_box.h"

namespace QuarnCore::Engine {

// Looks along the z axis of its object, whose scale doesn't count. A screen point is in pixels from the bottom left;
// its z is the distance in front of the camera, and may be 0 or negative.
class Camera final : public Component {
 public:
  bool Orthographic = false;
  float HalfHeight = 5;    // of what an orthographic one sees, in world units
  float FieldOfView = 60;  // of a perspective one, from bottom to top, in degrees
  float Near = 0.3f;
  float Far = 1000;
  int32_t LayerMask = -1;
  Color Background = Color::Black;
  int32_t Order = 0;  // lower ones are drawn first
  bool IsMain = false;
  // An overlay is drawn only as part of another camera's stack, after that one and without a background.
  bool IsOverlay = false;
  Ref<ArrayList<Ref<Camera>>> Stack = New<ArrayList<Ref<Camera>>>();

  // The running ones, by Order and then by creation; and the first of them that IsMain, or none.
  static std::vector<Ref<Camera>> All();
  static Ref<Camera> Main();

  // `view` is the size of the picture.
  Vector3 WorldToScreen(const Vector3& point, Vector2 view = Screen::Size()) const;
  Vector3 ScreenToWorld(const Vector3& point, Vector2 view = Screen::Size()) const;
  // From the near plane through a screen point, with a direction of length 1.
  Geometry::Ray RayThrough(Vector2 point) const;

  QUARN_DESCRIBED(Camera);

 private:
  void OnEnable() override;
  void OnDisable() override;
  float HalfHeightAt(float depth) const;
};

}  // namespace QuarnCore::Engine
