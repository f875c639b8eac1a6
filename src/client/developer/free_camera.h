#pragma once

#include "engine/motion/curve.h"
#include "engine/scene/transform.h"

namespace QuarnCore::Client {

// Lets a developer fly its object: W, A, S, D, Space and E move, left shift speeds up, the wheel changes the pace, and
// the pointer turns it while the right button is held. Escape quits. Each frame counts as one fixed step.
class FreeCamera final : public Engine::Component {
 public:
  struct CameraState {
    float yaw = 0;
    float pitch = 0;
    float roll = 0;
    float x = 0;
    float y = 0;
    float z = 0;

    void SetFromTransform(const Engine::Transform& t);
    // Along its own axes.
    void Translate(const Engine::Vector3& translation);
    void LerpTowards(const CameraState& target, float positionLerpPct, float rotationLerpPct);
    void UpdateTransform(Engine::Transform& t) const;
  };

  // Where input has sent it, and where it is on its way there.
  CameraState m_TargetCameraState;
  CameraState m_InterpolatingCameraState;

  float boost = 3.5f;  // movement is multiplied by 2 to this power
  // Seconds for 99 % of the way to the target.
  float positionLerpTime = 0.2f;
  float rotationLerpTime = 0.01f;
  // From the size of a pointer movement to the factor of its turn.
  Engine::Curve mouseSensitivityCurve{{{0, 0.5f, 0, 5}, {1, 2.5f, 0, 0}}};
  bool invertY = true;

  static bool IsEscapePressed();
  static bool IsRightMouseButtonDown();
  static bool IsRightMouseButtonUp();
  static bool IsCameraRotationAllowed();
  static bool IsBoostPressed();
  static float GetBoostFactor();
  static Engine::Vector2 GetInputLookRotation();
  static Engine::Vector3 GetInputTranslationDirection();

  QUARN_DESCRIBED(FreeCamera);

 private:
  void OnEnable() override;
  void OnUpdate() override;
  void Turn(float dt);
  void Move(float dt);
};

}  // namespace QuarnCore::Client
