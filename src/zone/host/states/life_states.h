#pragma once

#include "core/time/time_expire.h"
#include "zone/host/states/state.h"

namespace QuarnCore::Game3D::Host {

// Lasts as long as the unit's stun time line.
class StateStun : public State {
 public:
  static constexpr KindOf<StateStun, StateKind> kKind{StateKind::Stun};

  explicit StateStun(InstanceUnit& owner);

  std::string_view ClassName() const override { return "StateStun"; }
  bool onBlock(State& newState) override;

 protected:
  void onStart() override;
  void onUpdate() override;
};

// The corpse lies until it is removed or reborn.
class StateDead : public State {
 public:
  static constexpr KindOf<StateDead, StateKind> kKind{StateKind::Dead};

  StateDead(InstanceUnit& owner, InstanceZoneObject& killer, bool isCrushed);

  const Ref<InstanceZoneObject> attacker;
  const bool crushed;

  std::string_view ClassName() const override { return "StateDead"; }
  bool onBlock(State& newState) override;

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  TimeExpire dead_time{0};
  TimeExpire rebirth_time{0};
};

// Revives the unit in its one update; 0 stands for the maximum.
class StateRebirth : public State {
 public:
  static constexpr KindOf<StateRebirth, StateKind> kKind{StateKind::Rebirth};

  StateRebirth(InstanceUnit& owner, int32_t hp, int32_t mp);

  std::string_view ClassName() const override { return "StateRebirth"; }
  bool onBlock(State&) override { return is_done; }

 protected:
  void onStart() override;
  void onUpdate() override;

 private:
  bool is_done = false;
  const int32_t max_hp;
  const int32_t max_mp;
};

}  // namespace QuarnCore::Game3D::Host
