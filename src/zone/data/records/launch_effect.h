#pragma once

#include "zone/data/factory/game_properties.h"

namespace QuarnCore::GameData::Zone {

// Something to see and hear. It changes nothing in the battle.
struct LaunchEffect : ISNData {
  enum class WarningType : uint8_t { WARNING_TYPE_NONE, WARNING_TYPE_SQUARE, WARNING_TYPE_CIRCLE, WARNING_TYPE_SECTOR };

  Text Name;
  bool BindBody = false;          // the effect follows the unit's position
  bool BindBodyDirection = true;  // only kept: the effect follows the unit's direction
  Text BindPartName;              // attachment point on the model
  float ScaleToBodySize = 0;      // only kept: when not 0 the effect is scaled to this size
  Text SoundName;                 // only kept
  int32_t EarthQuakeMS = 0;       // only kept
  float EarthQuakeXYZ = 0;        // only kept
  Text Tag;
  Text CameraAnimation;      // only kept
  int32_t EffectTimeMS = 0;  // effect duration, 0 = play once
  bool IsLoop = false;
  float BlurStrength = 0;                                 // only kept: motion blur strength 1 to 100
  float BlurRadius = 1;                                   // only kept: blur radius 0 to 1
  int32_t BlurBeginTime = 0;                              // only kept: ms to reach full blur
  int32_t BlurWaitTime = 0;                               // only kept: ms the blur holds
  int32_t BlurEndTime = 0;                                // only kept: ms to fade the blur
  float CameraDistance = 0;                               // only kept: camera zoom, positive closer, negative farther
  int32_t CameraBeginTime = 0;                            // only kept: time to reach the zoom
  int32_t CameraWaitTime = 0;                             // only kept: ms the zoom holds
  int32_t CameraEndTime = 0;                              // only kept: ms to restore the camera
  WarningType WarnType = WarningType::WARNING_TYPE_NONE;  // only kept
  float WarnScaleX = 1;                                   // only kept
  float WarnScaleZ = 1;                                   // only kept
  float WarnSpeed = 1;                                    // only kept
  float WarnDegree = 80;                                  // only kept: marker angle, sector marker only
  Ref<IEffectProperties> Properties;                      // the game's own

  LaunchEffect();
  std::string ToString() const override;

  QUARN_RECORD(LaunchEffect);
};
QUARN_DESCRIBED_ENUM(LaunchEffect::WarningType);

}  // namespace QuarnCore::GameData::Zone
