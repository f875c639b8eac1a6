#pragma once

#include <string>
#include <vector>

#include "client/battle/pools/object_pool.h"
#include "client/battle/view/effects/timed_effects.h"
#include "client/battle/view/handlers_by_class.h"
#include "client/battle/view/object_root.h"
#include "core/event.h"

namespace QuarnCore::GameData::Zone {
struct AddEffectEvent;
}

namespace QuarnCore::Client::Battles {

class HollenBattleActor;
class HollenBattleObject;
class HollenBattleUnit;

// Draws one battle, which it owns and steps: a view for each object of the mirror, and the zone's own effects. It tells
// the scripts "Event.Battle.battleResult", once; the battle goes on until it is cleared, which must not happen inside
// `Update`.
class HollenBattle : public ICleanable, public std::enable_shared_from_this<HollenBattle> {
 public:
  HollenBattle();

  Ref<SceneObject> Vorn;  // the parent of the views' roots
  Ref<SceneObject> Scene;
  Ref<AbstractBattle> Battle;
  uint8_t BattleType = 0;
  std::string FileName;  // of the stage's background; only kept
  Ref<HollenBattleActor> Actor;
  BattleObjectRootCache ObjectRootCache;
  TimedEffects ZoneEffect;
  HandlersByClass ZoneEvent;

  // Of one that is new or cleared.
  void Init(Ref<SceneObject> root, Ref<SceneObject> scene, Ref<AbstractBattle> battle, std::string file);
  void InitBattleType(uint8_t t) { BattleType = t; }
  // The views move before the battle does, so they show its last step. One that fails is logged.
  void Update(int32_t deltaTimeMS);
  // In place of that in a pause: each view stands until the zone wakes its object.
  void StandStill();
  // For one that has to wait until it can be cleared: it tells and shows nothing new.
  void FallSilent();
  // Ends the views and the battle.
  void Clear() override;
  // The same, and it goes back to its pool.
  virtual void Dispose();

  Ref<HollenBattleObject> GetObject(uint32_t objID) const { return _battleObjects.Get(objID); }
  // None also for the actor.
  Ref<HollenBattleUnit> GetUnit(int32_t index) const;
  // The template of each hero, by its object id.
  Ref<HashMap<int32_t, int32_t>> GetAllUnits() const;

  virtual void PlayZoneEffect(const Zone::AddEffectEvent& ev);
  // Where the zone's objects stand. Its serial, or 0.
  int64_t AddZoneEffect(const std::string& file, int32_t durationMS, const Vector3& position, float direction);
  void PauseZoneEffect(bool p) { ZoneEffect.Pause(p); }
  void DoGameOver(uint8_t win);

 protected:
  virtual Ref<HollenBattleActor> CreateBattleActor(const Ref<LayerZoneObject>& obj);
  virtual Ref<HollenBattleObject> CreateBattleUnit(const Ref<LayerZoneObject>& obj);
  virtual Ref<HollenBattleObject> CreateBattleSpell(const Ref<LayerZoneObject>& obj);
  virtual Ref<HollenBattleObject> CreateBattleItem(const Ref<LayerZoneObject>& obj);

 private:
  void RegistAllZoneEvent();
  void ListenTo(Game3D::Slave::LayerZone& layer);
  // None for an object of no known kind.
  Ref<HollenBattleObject> CreateView(const Ref<LayerZoneObject>& obj);
  void ObjectEnter(const Ref<LayerZoneObject>& obj);
  void ObjectLeave(const LayerZoneObject& obj);
  std::vector<Ref<HollenBattleUnit>> UnitsOf(uint8_t force) const;

  HashMap<uint32_t, Ref<HollenBattleObject>> _battleObjects;
  std::vector<Subscription> subscriptions_;
  bool isOver_ = false;
};

}  // namespace QuarnCore::Client::Battles
