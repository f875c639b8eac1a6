#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <sstream>

#include "support/zone_host/test_battle.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"
#include "zone/host/kinds/pet/instance_pet.h"

namespace QuarnCore::Game3D::Host {

namespace {

constexpr int32_t kTroubleSteps = 120, kPeaceSteps = 4000, kPatienceMS = 15'000;
constexpr int32_t kDisarmed = TestBattle::kBuffs + 1, kLastBuff = kDisarmed;

// Two forces that all sorts of things happen to for some seconds. Then they are left alone, and fight it out.
class TroubledBattle : public TestBattle {
 public:
  explicit TroubledBattle(int32_t seed) : TestBattle(Cast::Guards, 3, seed), dice_(seed) {
    Buff(kDisarmed).LifeTimeMS = 700;
    Buff(kDisarmed).UnitChangeSkills = true;
    Point("north", {16, 27, 1}, {"east", "south"});
    Point("east", {27, 16, 1}, {"south"});
    Point("south", {16, 4, 1}, {"north"});
    Decoration("door", {18, 18, 0}, 1.5f).Blockable = true;
    for (const int32_t kind : {kSoldier, kArcher, kMage, kChampion, kHero, kSummon}) {
      Unit(kind).GuardRange = 50;  // the whole field
      Unit(kind).GuardRangeLimit = 0;
      Unit(kind).HealthPoint = 80;
    }
  }

  void Play() {
    Begin();
    for (const uint8_t force : {1, 2}) {
      for (const int32_t kind : {kMage, kChampion}) Add(kind, force, Somewhere());
    }
    Add(kTower, 1, Somewhere());
    puppet_ = &Add(kPuppet, 1, Somewhere());
    hero_ = &AddPlayer(kHero, 1, Somewhere());
    zone().Summons().summonUnit(*hero_, zone().Templates()->GetUnit(kPet), "pet", 1, hero_->Position(), 0);
    for (int32_t step = 0; step < kTroubleSteps; ++step) {
      Trouble(AnyUnit());
      Step(dice_.Next(16, 67));
    }
    MakePeace();
    for (int32_t step = 0; step < kPeaceSteps && stuck_.empty() && !IsOver(); ++step) {
      Step();
      Judge();
    }
  }

  // What is wrong in the end, a line each.
  std::string Complaints();

 private:
  struct Order {
    Ref<InstanceUnit> unit;
    std::string what;
    bool mayBeForgotten = false;
    int32_t ended = 0;
  };
  struct Deed {
    int64_t timeMS = 0;
    Vector3 place;
  };

  // ---- Trouble

  InstanceUnit& AnyUnit() {
    const auto units = zone().Objects().AllUnits();
    return **(units.begin() + dice_.Next(static_cast<int32_t>(units.end() - units.begin())));
  }

  void Trouble(InstanceUnit& unit) {
    auto* const guard = unit.AsKind<InstanceGuard>();
    auto* const point = zone().Flags().getFlagAs<ZoneWayPoint>(dice_.Next(2) == 0 ? "north" : "east");
    switch (dice_.Next(14)) {
      case 0:
      case 1:
        return unit.AddBuff(1 + dice_.Next(kLastBuff), 1);
      case 2:
        return unit.AddHP(-dice_.Next(60), Hold(AnyUnit()));
      case 3:
        return unit.Kill();
      case 4:
      case 5:
        return GiveForcedOrder(unit);
      case 6:
        return GiveQueuedOrder();
      case 7:
        return zone().Flags().getFlagAs<ZoneDecoration>("door")->SetEnable(dice_.Next(2) == 0);
      case 8:
        return unit.Moveable() ? unit.Transport(Somewhere()) : void();
      case 9:
        return Trouble(Add(kSoldier, static_cast<uint8_t>(1 + dice_.Next(2)), Somewhere()));
      case 10:
        return guard ? guard->AttackTo(point) : void();
      case 11:
        return guard ? guard->PatrolWith(point, 0, 300) : void();
      case 12:
        return guard ? guard->GuardUnit(AnyUnit()) : void();
      default:
        Send(*hero_, RandomAction());
    }
  }

  void GiveForcedOrder(InstanceUnit& unit) {
    using namespace GameData::Instance;
    const ForcedOrder orders[] = {ForcedIdle{0.3f}, ForcedMove{Somewhere()}, ForcedFaceTo{1},
                                  ForcedLaunchSkill{0, true}, ForcedDoAction{"bow", 0.2f}};
    const int32_t which = dice_.Next(unit.IsNoneSkill() ? 3 : 5);
    unit.QueueUnitAction(orders[which], Ordered(unit, "forced " + std::to_string(which)));
  }

  void GiveQueuedOrder() {
    auto& puppet = dynamic_cast<InstanceManual&>(*puppet_);
    switch (dice_.Next(4)) {
      case 0:
        return puppet.QueueIdle(0.2f, Ordered(puppet, "idle"));
      case 1:
        return puppet.QueueDoAction(0.2f, "bow", Ordered(puppet, "action"));
      case 2:
        return puppet.QueueMoveTo(Somewhere(), Ordered(puppet, "move"));
      default:
        return puppet.QueueLaunchSkill(0, true, Ordered(puppet, "skill"));
    }
  }

  OrderDone Ordered(InstanceUnit& unit, std::string what) {
    const auto order = std::make_shared<Order>(Order{Hold(unit), std::move(what)});
    orders_.push_back(order);
    unit.OnHandleResetAI.Subscribe([order](InstanceUnit&) { order->mayBeForgotten = true; });
    return [order] { ++order->ended; };
  }

  void MakePeace() {
    for (int32_t kind = kSoldier; kind <= kDeer; ++kind) Unit(kind).RebirthTimeMS = 0;
    zone().Flags().getFlagAs<ZoneDecoration>("door")->SetEnable(false);
    Send(*hero_, New<Zone::UnitSetSyncModeAction>(0, Zone::SyncMode::ForceByServer));
    Send(*hero_, New<Zone::UnitGuardAction>(0, true));
  }

  // ---- Judgement

  // One side is gone, its corpses too, and no order is left.
  bool IsOver() {
    bool lives[3] = {};
    for (const InstanceUnit* unit : zone().Objects().AllUnits()) {
      if (unit->IsDead()) return false;
      if (unit->IsActive()) lives[unit->Force()] = true;
    }
    return !(lives[1] && lives[2]) && std::ranges::none_of(orders_, &TroubledBattle::IsOpen);
  }
  static bool IsOpen(const std::shared_ptr<Order>& order) {
    return order->ended == 0 && order->unit->Enable() && !order->mayBeForgotten;
  }

  void Judge() {
    for (InstanceUnit* unit : zone().Objects().AllUnits()) {
      Deed& last = deeds_[unit];
      const bool busy = unit->States().CurrentIs(StateKind::Skill) || !HasEnemy(*unit) ||
                        Vector3::Distance(last.place, unit->Position()) > 1;
      if (busy) {
        last = {zone().PassTimeMS(), unit->Position()};
      } else if (zone().PassTimeMS() - last.timeMS > kPatienceMS) {
        stuck_ += "\n" + Describe(*unit) + " does nothing";
      }
    }
  }

  // Whether it should fight, and there is somebody for that.
  bool HasEnemy(InstanceUnit& unit) {
    const bool fights = unit.AsKind<InstanceGuard>() || dynamic_cast<InstanceBuilding*>(&unit) || &unit == hero_;
    return fights && unit.IsActive() && zone().Objects().SelectUnit([&](const InstanceUnit& enemy) {
      return zone().IsAttackable(unit, enemy, CastTarget::Enemy, AttackReason::Look, unit.Info().get()) &&
             CanReach(unit, enemy);
    });
  }

  bool CanReach(const InstanceUnit& unit, const InstanceUnit& enemy) {
    const float distance = Vector3::Distance(unit.Position(), enemy.Position());
    return distance < 5 || (unit.Moveable() && zone().Terrain().FindPathByPos(unit.Position(), enemy.Position()));
  }

  std::string Describe(const InstanceUnit& unit) {
    std::ostringstream text;
    const State* const state = unit.States().CurrentState();
    const InstanceUnit* const target = zone().Objects().GetUnit(unit.CurrentTargetID());
    constexpr const char* kNames[] = {"",    "soldier", "archer", "mage",   "champion", "hero",
                                      "pet", "summon",  "tower",  "puppet", "trap",     "deer"};
    text << kNames[unit.TemplateID()] << " #" << unit.ID() << " of " << int{unit.Force()} << " at " << unit.Position().X
         << "," << unit.Position().Y << "," << unit.Position().Z << " hp " << unit.CurrentHP() << " in "
         << (state ? state->ClassName() : "no state");
    if (target) text << " target #" << target->ID();
    return text.str();
  }

  PseudoRandom dice_;
  InstanceUnit* puppet_ = nullptr;
  InstancePlayer* hero_ = nullptr;
  std::vector<std::shared_ptr<Order>> orders_;
  std::map<const InstanceUnit*, Deed> deeds_;
  std::string stuck_;
};

std::string TroubledBattle::Complaints() {
  std::string all = stuck_;
  for (const auto& order : orders_) {
    if (!IsOpen(order) && order->ended <= 1) continue;
    all += "\n" + Describe(*order->unit) + ": order " + order->what + " has ended " + std::to_string(order->ended) +
           " times";
  }
  if (all.empty() && !IsOver()) all = "\nthe battle does not end";
  if (!all.empty()) {
    for (const InstanceUnit* unit : zone().Objects().AllUnits()) all += "\n    " + Describe(*unit);
  }
  return all;
}

// By default a dozen; QUARN_PEACE_SEEDS=700-2000 asks for others.
std::pair<int32_t, int32_t> Seeds() {
  const char* const wanted = std::getenv("QUARN_PEACE_SEEDS");
  if (!wanted) return {1, 12};
  char* end = nullptr;
  const auto first = static_cast<int32_t>(std::strtol(wanted, &end, 10));
  return {first, *end == '-' ? static_cast<int32_t>(std::strtol(end + 1, nullptr, 10)) : first};
}

TEST(Peace, NobodyIsStuckAfterSomeSecondsOfTrouble) {
  const auto [first, last] = Seeds();
  for (int32_t seed = first; seed <= last; ++seed) {
    TroubledBattle battle(seed);
    battle.Play();
    const std::string complaints = battle.Complaints();
    EXPECT_TRUE(complaints.empty()) << "seed " << seed << complaints;
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
