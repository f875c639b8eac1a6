#pragma once

#include <string>
#include <vector>

#include "client/battle/pools/object_pool.h"
#include "client/battle/view/effects/object_actions.h"
#include "client/battle/view/effects/timed_effects.h"
#include "client/battle/view/handlers_by_class.h"
#include "core/event.h"
#include "engine/scene/transform.h"

namespace QuarnCore::GameData::Zone {
struct LaunchEffect;
class UnitHitEvent;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::Client::Battles {

class HollenBattle;

// Draws one object of the mirror, from `Init` to `Dispose`; then it waits in its ObjectPool, as new. The zone's ground
// is tilted toward the camera, so that what lies deeper also stands higher on the screen.
class HollenBattleObject : public ICleanable, public std::enable_shared_from_this<HollenBattleObject> {
 public:
  HollenBattle* Battle = nullptr;
  Ref<LayerZoneObject> ZoneObject;
  Ref<SceneObject> Vorn;         // its root
  Ref<SceneObject> ModelObject;  // the root's descendant "Angle", which carries the model
  Ref<SceneObject> HeadObject;   // of a unit
  Ref<ClipPlayer> Anim;          // none for a model without one
  BattleObjectAction ObjectAction;
  HandlersByClass ObjectEvent;
  TimedEffects ObjectEffect;

  Ref<Engine::Transform> Transform() const;
  Ref<Engine::Transform> ModelTransform() const;
  // The model's, when it has no head.
  Ref<Engine::Transform> HeadTransform() const;

  // An InvalidOperationError for a root without "Angle".
  void Init(HollenBattle& battle, Ref<LayerZoneObject> obj);
  void Update(int32_t deltaMS);
  // It no longer hears of its object.
  void FallSilent() { subscriptions_.clear(); }
  void Clear() override;
  virtual void Dispose();

  // Of a point of the zone, below the root of the battle's objects.
  static Vector3 PlaceOf(const Vector3& position);
  void UpdatePosition();
  // Where a line meets the tilted ground.
  static Vector3 GetIntersect(const Vector3& point, const Vector3& direct);
  // The model is mirrored while the object faces left.
  virtual void UpdateRotation();

  virtual void DoPause(bool p);
  // A clip that the model lacks is passed over.
  void PlayAnim(const std::string& name, bool loop);
  // From the end of a pause on, if one lasts.
  void SetAnimSpeed(float speed);
  // One that is not bound to the body belongs to the zone; the result is its serial there, else 0.
  int64_t LaunchEffect(const Ref<Zone::LaunchEffect>& effect);
  int64_t LaunchZoneEffect(const std::string& file, int32_t durationMS);

 protected:
  HollenBattleObject();

  virtual void OnInit() {}
  virtual void OnUpdate(int32_t /*deltaMS*/) {}
  virtual void OnClear() {}
  virtual void Disposing() = 0;
  // Of the effects on its body.
  virtual float BodyScale() const { return 1; }

  virtual void ObjectEvent_UnitDeadEvent();
  virtual void ObjectEvent_UnitHitEvent(const Zone::UnitHitEvent& ev);
  virtual void ObjectEvent_UnitEffectEvent(const Ref<Zone::LaunchEffect>& effect) { LaunchEffect(effect); }
  virtual void ObjectEvent_ObjectPauseEvent(bool pause) { DoPause(pause); }
  // Between the hit's effect and its number.
  virtual void ReportHit(int32_t /*hp*/) {}

  using Keep = Engine::Transform::Keep;
  // Puts it at the origin of the model's node, until this view is cleared. `keep` is about its rotation and scale.
  void Attach(const Ref<SceneObject>& part, Keep keep = Keep::Local);
  // The same with the model that the zone's data names. None when the game has no such model.
  Ref<SceneObject> AttachModel(const Text& file, float scale, Keep keep = Keep::Local);

  template <class View>
  void ReleaseAs() {
    ObjectPool<View>::Release(StaticCast<View>(shared_from_this()));
  }

  std::vector<Subscription> subscriptions_;  // they end with `FallSilent` or `Clear`

 private:
  void RegistAllObjectEvent();
  void RestoreRoot();
  void ShowAnimSpeed();

  std::vector<Ref<SceneObject>> parts_;
  float animSpeed_ = 1;
  bool stands_ = false;
};

}  // namespace QuarnCore::Client::Battles
