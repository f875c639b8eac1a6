#pragma once

#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// The unit that a client controls.
class InstancePlayer : public InstanceUnit, public virtual IZonePlayer {
 public:
  static constexpr KindOf<InstancePlayer> kKind{ObjectKind::Player};
  InstancePlayer(InstanceZone& zone, const Host::AddUnit& add);

  // (player, flag, next scene, position there)
  Event<InstancePlayer&, InstanceFlag&, int32_t, Text> OnTransportScene;
  Event<InstancePlayer&, int32_t> OnCrossScene;

  // What hands the unit to its client.
  virtual Ref<Zone::LockActorEvent> GenLockActorEvent(const Text& displayName, float inRange, float outRange,
                                                      int32_t updateIntervalMS);

  // For the zone, when the quest system has confirmed a change.
  Ref<Data::QuestData> doQuestAccepted(const Text& quest);
  Ref<Data::QuestData> doQuestCommitted(const Text& quest);
  Ref<Data::QuestData> doQuestDropped(const Text& quest);
  Ref<Data::QuestData> doQuestStatusChanged(const Text& quest, const Text& key, const Text& value);

  QUARN_DESCRIBED(InstancePlayer);
};

}  // namespace QuarnCore::Game3D::Host
