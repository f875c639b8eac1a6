/*
 * Plays a battle in which random things befall random units, then prepares it to settle. The
 * constructor draws the ground and changes the templates before the zone is built. PlayTrouble
 * adds the units, then alternates between one piece of trouble and one step of uneven length.
 * Orders with a callback are recorded in orders_, where their callbacks and the unit's own events
 * update them. The choices made here come from dice_, so the order in which it is rolled is part
 * of what a seed stands for.
 */
#include "support/zone_host/troubled_battle.h"

#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/instance_manual.h"

namespace QuarnCore::Game3D::Host {

namespace {

// kDisarmed is the id after the battle's own buffs, so the roll in Trouble, 1 + Next(kDisarmed),
// can hit it as well.
constexpr int32_t kSide = 32, kSteps = 120, kDisarmed = TestBattle::kBuffs + 1;

// Each square of 8 has one of these, with a free cell around it.
const std::vector<std::string> kPlots[] = {
    {"......", "......", "......", "......", "......", "......"},
    {"......", "..##..", "..##..", "......", "......", "......"},
    {"......", ".####.", ".#....", ".#....", ".#....", "......"},  // a corner
    {"######", "#....#", "#.....", "#....#", "######", "......"},  // a yard
    {"  .   ", "  .   ", "  .   ", "  .   ", "......", "......"},  // a ford
    {"......", ".    .", ".    .", ".    .", ".    .", "......"},  // a hole
    {"222222", "222222", "222222", "111111", "......", "......"},  // a hill
    {"......", ".2222.", ".2222.", ".2222.", ".2222.", "......"},  // a ledge to which no way leads
};

Ref<VoxelWorld> RoughGround(PseudoRandom& dice) {
  std::vector<std::string> rows(kSide, "#" + std::string(kSide - 2, '.') + "#");
  rows.front() = rows.back() = std::string(kSide, '#');
  // The plots start at 1, 9, 17 and 25 and take six cells each. The last one ends at 30, just
  // inside the wall at 31, and lanes two cells wide stay free between them, at 7 and 8, 15 and 16,
  // 23 and 24.
  for (int32_t y = 1; y < kSide; y += 8) {
    for (int32_t x = 1; x < kSide; x += 8) {
      const auto& plot = kPlots[dice.Next(std::size(kPlots))];
      // Each row of a plot must have exactly six characters, or the row of the field would change
      // its length.
      for (int32_t row = 0; row < 6; ++row) rows[y + row].replace(x, 6, plot[row]);
    }
  }
  return Voxel::TestWorlds::Draw(rows);
}

}  // namespace

// In every other battle the guards see the whole field.
TroubledBattle::TroubledBattle(int32_t seed) : TestBattle(Cast::Guards, 3, seed), dice_(seed) {
  // Has to be set before the zone is first used, because zone() takes World when it builds the
  // zone.
  World = RoughGround(dice_);
  Buff(kDisarmed).LifeTimeMS = 700;
  Buff(kDisarmed).UnitChangeSkills = true;
  // The three points lie in the lanes between the plots. Each leads on to at least one other, so a
  // walk along them does not run out of points.
  Point("north", {16, 24, 0}, {"east", "south"});
  Point("east", {24, 16, 0}, {"south"});
  Point("south", {16, 8, 0}, {"north"});
  Decoration("door", {16, 16, 0}, 1.5f).Blockable = true;
  for (const int32_t kind : {kSoldier, kArcher, kMage, kChampion, kHero, kSummon}) {
    Unit(kind).HealthPoint = 80;
    if (seed % 2 == 0) continue;
    // 64, which is more than the field's diagonal of about 45.
    Unit(kind).GuardRange = 2 * kSide;
    Unit(kind).GuardRangeLimit = 0;
  }
  Unit(kSummon).RebirthTimeMS = 500;
}

void TroubledBattle::AddEverybody() {
  Begin();
  for (const uint8_t force : {1, 2}) {
    for (const int32_t kind : {kMage, kChampion, kTower}) Add(kind, force, Somewhere());
  }
  Add(kDeer, 3, Somewhere());
  Add(kPuppet, 1, Somewhere());
  // Trouble and MakePeace use this pointer, so the hero must be added before either runs. He stays
  // readable until End, even after leaving the zone.
  hero_ = &AddPlayer(kHero, 1, Somewhere());
  zone().Summons().summonUnit(*hero_, zone().Templates()->GetUnit(kPet), "pet", 1, hero_->Position(), 0);
}

void TroubledBattle::PlayTrouble() {
  AddEverybody();
  for (int32_t step = 0; step < kSteps; ++step) {
    Trouble(AnyUnit());
    // 120 steps of 16 to 66 ms come to between 2 and 8 seconds.
    Step(dice_.Next(16, 67));
  }
}

void TroubledBattle::MakePeace() {
  for (int32_t kind = kSoldier; kind <= kDeer; ++kind) {
    // Summons are left out and keep the rebirth time from the constructor.
    if (kind != kSummon) Unit(kind).RebirthTimeMS = 0;
  }
  zone().Flags().setFlag("door", false);

  const Vector3 goal = Somewhere();
  const auto& skills = *Unit(kHero).Skills;
  // These are queued for the next step in this order. The 0 that each action is made with gives
  // way to the hero's id in Send.
  Send(*hero_, New<Zone::UnitSetSyncModeAction>(0, Zone::SyncMode::ForceByServer));
  Send(*hero_, New<Zone::UnitStopMoveAction>());
  Send(*hero_, New<Zone::UnitGuardAction>(0, false));  // which forgets whom it was to follow
  Send(*hero_, New<Zone::UnitGuardAction>(0, true));
  Send(*hero_, New<Zone::UnitAttackToAction>(0, goal.X, goal.Y, goal.Z, true));
  Send(*hero_, New<Zone::UnitLaunchSkillRequest>(0, skills[dice_.Next(skills.Count())]->SkillID, false, 0, goal));
}

// ---- Places ----

Vector3 TroubledBattle::Anywhere() {
  // The middle of a random cell, from 0.5 to 31.5 each way, which may be in a wall or over a hole.
  // Values in braces are evaluated from left to right, so x is rolled before y with every
  // compiler.
  return {static_cast<float>(dice_.Next(kSide)) + 0.5f, static_cast<float>(dice_.Next(kSide)) + 0.5f, 0.5f};
}

// Within the reach of all others.
Vector3 TroubledBattle::Somewhere() {
  for (;;) {
    const Vector3 place = Anywhere();
    // The goal is in the middle of the field, in a lane that no plot covers. Places that all have
    // a way to it can be reached from each other through it.
    if (zone().Terrain().FindPathByPos(place, {16.5f, 16.5f, 0})) return place;
  }
}

// There may be no way to it.
Vector3 TroubledBattle::OnALedge() {
  // The ground may have been drawn without a raised plot, so the search gives up after 100 rolls
  // and takes an ordinary place.
  for (int32_t attempt = 0; attempt < 100; ++attempt) {
    Vector3 place = Anywhere();
    place.Z = 2;
    const VoxelLayer* layer = nullptr;
    if (zone().Terrain().TryUpdatePos(place, layer) && place.Z == 2) return place;
  }
  return Somewhere();
}

InstanceUnit& TroubledBattle::AnyUnit() {
  return *zone().Objects().SelectRandomUnit([](const InstanceUnit&) { return true; });
}

// ---- Trouble ----

void TroubledBattle::Trouble(InstanceUnit& unit) {
  // Of the fifteen rolls, 11 to 14 reach the default, so about a quarter of the trouble is orders
  // to units.
  switch (dice_.Next(15)) {
    case 0:
    case 1:
      return unit.AddBuff(1 + dice_.Next(kDisarmed), 1);
    case 2:
      // Takes 0 to 59 points in the name of a random unit, so a fighter with its full 80 survives
      // one such hit.
      return unit.AddHP(-dice_.Next(60), Hold(AnyUnit()));
    case 3:
      return unit.Kill();
    case 4:
      return unit.Pause(dice_.Next(500));  // 0 is for good
    case 5:
      return unit.SetMoveSpeed(0);
    case 6:
      // A unit that cannot move is left alone, and no place is rolled for it.
      return unit.Moveable() ? unit.Transport(dice_.Next(4) == 0 ? OnALedge() : Somewhere()) : void();
    case 7: {
      const Vector3 place = Somewhere();  // by itself, since compilers order a call's arguments as they like
      // The new soldier, of force 1 or 2, gets into trouble at once. That may add yet another, but
      // with a chance of one in fifteen the chain soon ends.
      return Trouble(Add(kSoldier, static_cast<uint8_t>(1 + dice_.Next(2)), place));
    }
    case 8: {
      const Vector3 place = Somewhere();
      AddItem(1 + dice_.Next(kItems), 0, place);
      return;
    }
    case 9:
      zone().Flags().setFlag("door", dice_.Next(2) == 0);
      return;
    case 10:
    case 11:
      return Send(*hero_, RandomAction());
    default:
      if (dice_.Next(2) == 0) return GiveForcedOrder(unit);
      if (auto* const guard = unit.AsKind<InstanceGuard>()) return TroubleGuard(*guard);
      // When the chosen unit is no guard, the order goes to the puppet instead. The cast to a
      // reference throws if that is not an InstanceManual.
      GiveQueuedOrder(dynamic_cast<InstanceManual&>(*zone().Objects().GetUnitByTemplate(kPuppet)));
  }
}

void TroubledBattle::TroubleGuard(InstanceGuard& guard) {
  // Rolled before the choice below, so the dice move on equally in all four cases, even where the
  // start is not used.
  auto* const start = zone().Flags().getFlagAs<ZoneWayPoint>(dice_.Next(2) == 0 ? "north" : "east");
  switch (dice_.Next(4)) {
    case 0:
      return guard.AttackTo(start);
    case 1:
      return guard.PatrolWith(start, 0, 300);
    case 2:
      return guard.GuardUnit(AnyUnit());
    default:
      guard.FollowAndAttack(&AnyUnit(), AttackReason::Damaged);
  }
}

void TroubledBattle::GiveForcedOrder(InstanceUnit& unit) {
  using namespace GameData::Instance;
  // All five orders are made each time, so Anywhere rolls the dice whichever is picked.
  const ForcedOrder orders[] = {ForcedIdle{0.3f}, ForcedMove{Anywhere()}, ForcedFaceTo{1}, ForcedDoAction{"bow", 0.2f},
                                ForcedLaunchSkill{0, true}};
  // The skill order stands last, so that a unit without skills picks among the first four only.
  const int32_t which = dice_.Next(unit.IsNoneSkill() ? 4 : 5);
  unit.QueueUnitAction(orders[which], Ordered(unit, "forced " + std::to_string(which)));
}

void TroubledBattle::GiveQueuedOrder(InstanceManual& puppet) {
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

OrderDone TroubledBattle::Ordered(InstanceUnit& unit, std::string what) {
  // The callbacks share the record with orders_, so they may still write to it whenever they come.
  // Readers of orders_ see it as const.
  const auto order = std::make_shared<Order>(Order{Hold(unit), std::move(what)});
  orders_.push_back(order);
  // Marks the order even when it has already ended, so a reader has to look at both fields.
  const auto forget = [order](InstanceUnit&) { order->forgotten = true; };
  unit.OnHandleResetAI.Subscribe(forget);
  unit.OnRebirth.Subscribe(forget);
  // Counts instead of setting a flag, so that a callback that comes twice can be noticed.
  return [order] { ++order->ended; };
}

}  // namespace QuarnCore::Game3D::Host
