#pragma once

#include "client/battle/vocabulary.h"
#include "engine/assets/color.h"
#include "reflection/described.h"

namespace QuarnCore::Client::Battles {

// For developers: a wire cylinder that stands on the object, and a line where it faces, among the engine's debug lines.
class GizmosCylinder final : public Engine::Component {
 public:
  bool Draw = false;
  float Radians = 0;  // where it faces
  float Height = 1;
  float Radius = 1;
  float Theta = 0.1f;  // the angle from one corner to the next
  Engine::Color Color{0, 1, 0, 1};

  QUARN_DESCRIBED(GizmosCylinder);

 private:
  void OnLateUpdate() override;
};

}  // namespace QuarnCore::Client::Battles
