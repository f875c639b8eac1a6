#pragma once

#include "support/zone_host/test_battle.h"

namespace QuarnCore::Game3D::Host {

class InstanceGuard;
class InstanceManual;

// A battle in which all sorts of things happen to everybody for some seconds, on ground with walls, ledges and holes.
class TroubledBattle : public TestBattle {
 public:
  explicit TroubledBattle(int32_t seed);

  // A script's order, and how often its callback has come.
  struct Order {
    Ref<InstanceUnit> unit;
    std::string what;
    bool forgotten = false;  // which death and rebirth do with queued ones
    int32_t ended = 0;
  };
  const std::vector<std::shared_ptr<const Order>>& Orders() const { return orders_; }

  void PlayTrouble();
  // Nobody gives an order any more, the dead stay dead, the door stands open, and the player lets his hero fight.
  void MakePeace();

 private:
  Vector3 Somewhere() override;
  Vector3 Anywhere();
  Vector3 OnALedge();
  InstanceUnit& AnyUnit();

  void AddEverybody();
  void Trouble(InstanceUnit& unit);
  void TroubleGuard(InstanceGuard& guard);
  void GiveForcedOrder(InstanceUnit& unit);
  void GiveQueuedOrder(InstanceManual& puppet);
  OrderDone Ordered(InstanceUnit& unit, std::string what);

  PseudoRandom dice_;
  InstancePlayer* hero_ = nullptr;
  std::vector<std::shared_ptr<const Order>> orders_;
};

}  // namespace QuarnCore::Game3D::Host
