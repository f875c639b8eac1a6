#pragma once

#include <string>

#include "client/battle/vocabulary.h"
#include "core/collections/hash_map.h"

namespace QuarnCore::Client::Battles {

// The effects of a zone or of one object. Each is destroyed when its time is up. Its owner clears it before it ends.
class TimedEffects {
 public:
  struct Placement {
    Ref<Engine::Transform> Parent = nullptr;  // with one, the effect keeps the local placement of its template
    Vector3 Position = {};
    Quaternion Rotation = Quaternion::Identity;
    float Scale = 1;
  };

  TimedEffects() = default;
  TimedEffects(const TimedEffects&) = delete;
  TimedEffects& operator=(const TimedEffects&) = delete;

  // Its serial; 0 when there is no such effect.
  int64_t Add(const std::string& file, int32_t durationMS, const Placement& placement);
  // Stops its time: it stays until `Clear`.
  void Remove(int64_t serial);
  // Time and animation of those that are there now.
  void Pause(bool p);
  void Clear();

 private:
  HashMap<int64_t, Ref<SceneObject>> effects_;
};

}  // namespace QuarnCore::Client::Battles
