#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <sstream>

#include "support/zone_host/test_battle.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/combat/collider.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"

// Battles in which all sorts of things happen to everybody for some seconds. Then peace comes: nothing else happens,
// and nobody may be stuck.
namespace QuarnCore::Game3D::Host {

namespace {

constexpr int32_t kTroubleSteps = 120, kPeaceSteps = 4000, kPatienceMS = 15'000;
constexpr int32_t kSide = 32, kDisarmed = TestBattle::kBuffs + 1, kLastBuff = kDisarmed;

// ---- The ground: one of these in each square of 8, with a free cell around it

constexpr int32_t kPlots = 8;
const std::vector<std::string> kPlot[kPlots] = {
    {"......", "......", "......", "......", "......", "......"},
    {"......", ".####.", ".#....", ".#....", ".#....", "......"},  // a corner
    {"######", "#....#", "#.....", "#....#", "######", "......"},  // a yard
    {"  .   ", "  .   ", "  .   ", "  .   ", "......", "......"},  // a ford
    {"......", ".    .", ".    .", ".    .", ".    .", "......"},  // a hole
    {"222222", "222222", "222222", "111111", "......", "......"},  // a hill
    {"......", ".2222.", ".2222.", ".2222.", ".2222.", "......"},  // a ledge to which no way leads
    {"......", "..##..", "..##..", "......", "......", "......"},
};

Ref<VoxelWorld> RoughGround(PseudoRandom& dice) {
  std::vector<std::string> rows(kSide, "#" + std::string(kSide - 2, '.') + "#");
  rows.front() = rows.back() = std::string(kSide, '#');
  for (int32_t y = 0; y < kSide; y += 8) {
    for (int32_t x = 0; x < kSide; x += 8) {
      const auto& plot = kPlot[dice.Next(kPlots)];
      for (int32_t row = 0; row < 6; ++row) rows[y + 1 + row].replace(x + 1, 6, plot[row]);
    }
  }
  return Voxel::TestWorlds::Draw(rows);
}

class TroubledBattle : public TestBattle {
 public:
  explicit TroubledBattle(int32_t seed) : TestBattle(Cast::Guards, 3, seed), dice_(seed) {
    World = RoughGround(dice_);
    Buff(kDisarmed).LifeTimeMS = 700;
    Buff(kDisarmed).UnitChangeSkills = true;
    Point("north", {16, 24, 0}, {"east", "south"});
    Point("east", {24, 16, 0}, {"south"});
    Point("south", {16, 8, 0}, {"north"});
    Decoration("door", {16, 16, 0}, 1.5f).Blockable = true;
    for (const int32_t kind : {kSoldier, kArcher, kMage, kChampion, kHero, kSummon}) {
      Unit(kind).HealthPoint = 80;
      if (seed % 2 == 0) continue;
      Unit(kind).GuardRange = 2 * kSide;  // everybody
      Unit(kind).GuardRangeLimit = 0;
    }
    Unit(kSummon).RebirthTimeMS = 500;
  }

  void Play() {
    zone().OnUnitAdded.Subscribe([this](InstanceZone&, InstanceUnit& added) {
      added.OnStateChanged.Subscribe([this](InstanceUnit& unit, State*, State& now) {
        if (now.Is(StateKind::Skill) && unit.IsStun()) stuck_ += "\n" + Describe(unit) + " strikes while it is stunned";
      });
    });
    Begin();
    for (const uint8_t force : {1, 2}) {
      for (const int32_t kind : {kMage, kChampion, kTower}) Add(kind, force, Somewhere());
    }
    Add(kDeer, 3, Somewhere());
    puppet_ = &Add(kPuppet, 1, Somewhere());
    hero_ = &AddPlayer(kHero, 1, Somewhere());
    zone().Summons().summonUnit(*hero_, zone().Templates()->GetUnit(kPet), "pet", 1, hero_->Position(), 0);
    for (int32_t step = 0; step < kTroubleSteps; ++step) {
      Trouble(AnyUnit());
      Step(dice_.Next(16, 67));
    }
    MakePeace();
    for (int32_t step = 0; step < kPeaceSteps && !IsOver(); ++step) Step();
  }

  // A line for whoever is stuck and for each order that went wrong, and then everybody. Empty when all is well.
  std::string Complaints();

 private:
  struct Order {
    Ref<InstanceUnit> unit;
    std::string what;
    bool forgotten = false;  // which death and rebirth do with queued orders
    int32_t ended = 0;
  };
  struct Deed {
    int64_t timeMS = 0;
    Vector3 place;
  };

  // ---- Trouble

  // Within the reach of all others.
  Vector3 Somewhere() override {
    for (;;) {
      const Vector3 place = Anywhere();
      if (zone().Terrain().FindPathByPos(place, {16.5f, 16.5f, 0})) return place;
    }
  }
  // A place to which there may be no way.
  Vector3 OnALedge() {
    for (;;) {
      Vector3 place = Anywhere();
      const VoxelLayer* layer = nullptr;
      place.Z = 2;
      if (zone().Terrain().TryUpdatePos(place, layer) && place.Z == 2) return place;
      if (dice_.Next(100) == 0) return Somewhere();  // this ground has none
    }
  }
  Vector3 Anywhere() {
    return {static_cast<float>(dice_.Next(kSide)) + 0.5f, static_cast<float>(dice_.Next(kSide)) + 0.5f, 0.5f};
  }
  InstanceUnit& AnyUnit() {
    const auto units = zone().Objects().AllUnits();
    return **(units.begin() + dice_.Next(static_cast<int32_t>(units.end() - units.begin())));
  }

  void Trouble(InstanceUnit& unit) {
    auto* const guard = unit.AsKind<InstanceGuard>();
    auto* const point = zone().Flags().getFlagAs<ZoneWayPoint>(dice_.Next(2) == 0 ? "north" : "east");
    switch (dice_.Next(19)) {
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
        return unit.Moveable() ? unit.Transport(dice_.Next(4) == 0 ? OnALedge() : Somewhere()) : void();
      case 9:
        return Trouble(Add(kSoldier, static_cast<uint8_t>(1 + dice_.Next(2)), Somewhere()));
      case 10:
        return guard ? guard->AttackTo(point) : void();
      case 11:
        return guard ? guard->PatrolWith(point, 0, 300) : void();
      case 12:
        return guard ? guard->GuardUnit(AnyUnit()) : void();
      case 13:
        return unit.Pause(dice_.Next(500));  // 0 is for good
      case 14:
        return guard ? static_cast<void>(guard->FollowAndAttack(&AnyUnit(), AttackReason::Damaged)) : void();
      case 15:
        return unit.SetMoveSpeed(0);
      case 16:
        AddItem(1 + dice_.Next(kItems), 0, Somewhere());
        return;
      default:
        Send(*hero_, RandomAction());
    }
  }

  void GiveForcedOrder(InstanceUnit& unit) {
    using namespace GameData::Instance;
    const ForcedOrder orders[] = {ForcedIdle{0.3f}, ForcedMove{Anywhere()}, ForcedFaceTo{1},
                                  ForcedDoAction{"bow", 0.2f}, ForcedLaunchSkill{0, true}};
    const int32_t which = dice_.Next(unit.IsNoneSkill() ? 4 : 5);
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
        return puppet.QueueMoveTo(Anywhere(), Ordered(puppet, "move"));
      default:
        return puppet.QueueLaunchSkill(0, true, Ordered(puppet, "skill"));
    }
  }

  OrderDone Ordered(InstanceUnit& unit, std::string what) {
    const auto order = std::make_shared<Order>(Order{Hold(unit), std::move(what)});
    orders_.push_back(order);
    const auto forget = [order](InstanceUnit&) { order->forgotten = true; };
    unit.OnHandleResetAI.Subscribe(forget);
    unit.OnRebirth.Subscribe(forget);
    return [order] { ++order->ended; };
  }

  void MakePeace() {
    for (int32_t kind = kSoldier; kind <= kDeer; ++kind) {
      if (kind != kSummon) Unit(kind).RebirthTimeMS = 0;
    }
    zone().Flags().getFlagAs<ZoneDecoration>("door")->SetEnable(false);
    Send(*hero_, New<Zone::UnitSetSyncModeAction>(0, Zone::SyncMode::ForceByServer));
    // The first forgets whom it was to follow.
    for (const bool guard : {false, true}) Send(*hero_, New<Zone::UnitGuardAction>(0, guard));
    const Vector3 goal = Somewhere();
    Send(*hero_, New<Zone::UnitAttackToAction>(0, goal.X, goal.Y, goal.Z, true));
    const auto& skills = *Unit(kHero).Skills;
    const int32_t tapped = skills[dice_.Next(skills.Count())]->SkillID;
    Send(*hero_, New<Zone::UnitLaunchSkillRequest>(0, tapped, false, 0, goal));
  }

  // ---- Judgement

  // Somebody is stuck, or nobody has anything to do: no enemy is left for anybody, no corpse and no order.
  bool IsOver() {
    bool over = std::ranges::none_of(orders_, &TroubledBattle::IsOpen);
    for (InstanceUnit* unit : zone().Objects().AllUnits()) {
      Deed& last = deeds_[unit];
      const bool fights = unit->IsActive() && HasEnemy(*unit);
      if (!fights || unit->States().CurrentIs(StateKind::Skill) ||
          Vector3::Distance(last.place, unit->Position()) > 1) {
        last = {zone().PassTimeMS(), unit->Position()};
      } else if (zone().PassTimeMS() - last.timeMS > kPatienceMS) {
        stuck_ += "\n" + Describe(*unit) + " does nothing";
      }
      over = over && !fights && !unit->IsDead();
    }
    return over || !stuck_.empty();
  }

  static bool IsOpen(const std::shared_ptr<Order>& order) {
    return order->ended == 0 && order->unit->Enable() && !order->unit->IsPaused() && !order->forgotten;
  }

  // Whether there is one that it sees, can get at and may hurt.
  bool HasEnemy(InstanceUnit& unit) {
    const bool fights = unit.AsKind<InstanceGuard>() || dynamic_cast<InstanceBuilding*>(&unit) || &unit == hero_;
    if (!fights || unit.IsPaused()) return false;
    const VoxelCylinder sight(unit.Position(), unit.Info()->GuardRange, unit.BodyHeight());
    return zone().Objects().SelectUnit([&](const InstanceUnit& enemy) {
      return !enemy.IsNature() && Collider::Cylinder_Touch_HitBody(enemy, sight) &&
             zone().IsAttackable(unit, enemy, CastTarget::Enemy, AttackReason::Look, unit.Info().get()) &&
             (unit.Moveable() && unit.MoveSpeedSEC() > 0
                  ? zone().Terrain().FindPathByPos(unit.Position(), enemy.Position()) != nullptr
                  : IsInReach(unit, enemy));
    });
  }

  static bool IsInReach(const InstanceUnit& unit, const InstanceUnit& enemy) {
    return std::ranges::any_of(unit.Skills().SkillStatus(),
                               [&](const auto& skill) { return skill->checkTargetRange(&enemy, true); });
  }

  std::string Describe(const InstanceUnit& unit) {
    constexpr const char* kNames[] = {"",    "soldier", "archer", "mage",   "champion", "hero",
                                      "pet", "summon",  "tower",  "puppet", "trap",     "deer"};
    std::ostringstream text;
    const State* const state = unit.States().CurrentState();
    const Vector3& at = unit.Position();
    text << kNames[unit.TemplateID()] << " #" << unit.ID() << " of " << int{unit.Force()} << " at " << at.X << ","
         << at.Y << "," << at.Z << " hp " << unit.CurrentHP() << " in " << (state ? state->ClassName() : "no state")
         << (unit.IsPaused() ? ", asleep" : "");
    if (unit.CurrentTargetID() != 0) text << " target #" << unit.CurrentTargetID();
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
    if (order->ended <= 1 && (!stuck_.empty() || !IsOpen(order))) continue;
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

TEST(Peace, LeavesNobodyStuck) {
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
