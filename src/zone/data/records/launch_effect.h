#pragma once

#include "zone/data/factory/game_properties.h"

namespace QuarnCore::GameData::Zone {

// Something to see and hear. It changes nothing in the battle.
struct LaunchEffect : ISNData {
  enum class WarningType : uint8_t { WARNING_TYPE_NONE, WARNING_TYPE_SQUARE, WARNING_TYPE_CIRCLE, WARNING_TYPE_SECTOR };

  Text Name;
  bool BindBody = false;          // the effect follows the unit's position
  bool BindBodyDirection = true;  // the effect follows the unit's direction
  Text BindPartName;              // attachment point on the model
  float ScaleToBodySize = 0;      // when not 0 the effect is scaled to this size
  Text SoundName;
  int32_t EarthQuakeMS = 0;
  float EarthQuakeXYZ = 0;
  Text Tag;
  Text CameraAnimation;
  int32_t EffectTimeMS = 0;  // effect duration, 0 = play once
  bool IsLoop = false;
  float BlurStrength = 0;       // motion blur strength 1 to 100
  float BlurRadius = 1;         // blur radius 0 to 1
  int32_t BlurBeginTime = 0;    // ms to reach full blur
  int32_t BlurWaitTime = 0;     // ms the blur holds
  int32_t BlurEndTime = 0;      // ms to fade the blur
  float CameraDistance = 0;     // camera zoom, positive closer, negative farther
  int32_t CameraBeginTime = 0;  // time to reach the zoom
  int32_t CameraWaitTime = 0;   // ms the zoom holds
  int32_t CameraEndTime = 0;    // ms to restore the camera
  WarningType WarnType = WarningType::WARNING_TYPE_NONE;
  float WarnScaleX = 1;
  float WarnScaleZ = 1;
  float WarnSpeed = 1;
  float WarnDegree = 80;              // marker angle, sector marker only
  Ref<IEffectProperties> Properties;  // the game's own

  LaunchEffect();
  std::string ToString() const override;

  QUARN_RECORD(LaunchEffect);
};
QUARN_DESCRIBED_ENUM(LaunchEffect::WarningType);

}  // namespace QuarnCore::GameData::Zone
