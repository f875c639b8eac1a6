#pragma once

#include "zone/host/states/state.h"

namespace QuarnCore::Game3D::Host {

// What a script tells a unit to do. Until it is carried out, an order refuses other states unless the unit is dead.
enum class OrderKind {
  Forced,  // takes over at once, and gives way to death, rebirth and stun
  Queued,  // waits for its turn
};

// `done`, which may be none, runs once: when the order's state stops, or the skill that it has launched.
Ref<State> NewIdleOrder(InstanceUnit& unit, OrderKind kind, float timeSEC, OrderDone done);
// The client plays the named action for that time.
Ref<State> NewActionOrder(InstanceUnit& unit, OrderKind kind, float timeSEC, const Text& actionName, OrderDone done);
Ref<State> NewMoveOrder(InstanceUnit& unit, OrderKind kind, const Vector3& pos, OrderDone done);
// It tries until a skill launches. A forced one takes a random skill when the named one does not.
Ref<State> NewSkillOrder(InstanceUnit& unit, OrderKind kind, int32_t skillID, bool random, OrderDone done);

}  // namespace QuarnCore::Game3D::Host
