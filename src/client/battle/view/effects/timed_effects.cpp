/*
 * Shows effects for a limited time. The serial of an effect's tick is also its key in the map, so
 * the tick's end finds the effect to destroy, and pausing or cancelling reaches both by one
 * number.
 */
#include "client/battle/view/effects/timed_effects.h"

#include "client/battle/frame/tick_system.h"
#include "client/battle/view/effects/effect_loader.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace QuarnCore::Client::Battles {

int64_t TimedEffects::Add(const std::string& file, int32_t durationMS, const Placement& placement) {
  // The duration goes in by reference: a 0 may come back as the clip's length, and the tick below
  // uses that.
  const Ref<SceneObject> effect = TestSkelderHelp::LoadEffect(file, durationMS);
  if (!effect) return 0;

  Engine::Transform& transform = *effect->GetTransform();
  if (placement.Parent) {
    transform.SetParent(placement.Parent, Engine::Transform::Keep::Local);
  } else {
    transform.SetLocalPosition(placement.Position);
    transform.SetLocalRotation(placement.Rotation);
  }
  // This replaces the template's scale also under a parent; a Scale of 2 gives 1.
  transform.SetLocalScale(Vector3(kEffectScale * placement.Scale));

  const int64_t serial = TickSystem::Tick(
      static_cast<float>(durationMS) / 1000,
      [this](int64_t ended, int32_t) { Engine::DestroyNow(effects_.RemoveByKey(ended)); }, 1);
  effects_.Add(serial, effect);
  return serial;
}

void TimedEffects::Remove(int64_t serial) {
  if (effects_.ContainsKey(serial)) TickSystem::TickCancel(serial, false);
}

void TimedEffects::Pause(bool p) {
  for (const auto& [serial, effect] : effects_) {
    if (const auto player = effect->Get<ClipPlayer>()) player->TimeScale = p ? 0 : 1;
    TickSystem::TickPause(serial, p);
  }
}

void TimedEffects::Clear() {
  for (const auto& [serial, effect] : effects_) {
    // The tick's callback holds `this`, so none may be left waiting when the owner goes.
    TickSystem::TickCancel(serial, false);
    Engine::DestroyNow(effect);
  }
  effects_.Clear();
}

}  // namespace QuarnCore::Client::Battles
