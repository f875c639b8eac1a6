/*
 * Checks that units which could not get at an enemy or at loot neither stand idle nor stick to it,
 * and strike soon once somebody can be had. The tests draw small maps with rivers, walls and
 * gates, place the units, let game time run, change the situation and then wait a limited time for
 * a loss of health or for arrival. In the maps a row of text is one step in y and a character one
 * step in x. Raising the "gate" flag closes a gate and lowering it opens it. One test asks Reach
 * directly, and another watches that its memory does not grow.
 */
#include <malloc.h>

#include <algorithm>
#include <functional>

#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/combat/collider.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/reach.h"

namespace QuarnCore::Game3D::Host {
namespace {

// The first three are run by the host as monsters or neutrals, the last two are players in guard
// mode. Archer and Bowman strike from 7 away, the others from 2.
enum class Who { Guard, Archer, Neutral, Hero, Bowman };
enum class Bar { River, RiverWithAFordBeyondTheLeash, Gate };
enum class Change { StandsBeside, ComesOver, ComesToTheShore, AnotherStandsBeside, GateOpens };

struct Meeting {
  Who who;
  Bar bar;
  Change change;

  bool IsHero() const { return who == Who::Hero || who == Who::Bowman; }
  bool HasBow() const { return who == Who::Archer || who == Who::Bowman; }
  // Leaves out pairings that can't come true. An enemy on the shore at x = 27.5 is more than 3
  // from the near bank at x = 24, so a reach of 2 can't get at him while a bow's 7 can.
  bool CanBe() const {
    if (change == Change::GateOpens) return bar == Bar::Gate;
    if (change == Change::AnotherStandsBeside) return !IsHero();  // he stays with his focus
    return change != Change::ComesToTheShore || HasBow();
  }
};

// One stands at x = 19.5 and sees an enemy at x = 32.5, with a river or a wall between them.
class Encounter : public TestZone {
 public:
  explicit Encounter(const Meeting& meeting) : TestZone(Ground(meeting.bar)), meeting_(meeting) {
    if (meeting.bar == Bar::Gate) Decoration("gate", {25, 8, 0}, 3).Blockable = true;
    UnitInfo& info = Unit(1, meeting.IsHero()              ? UnitType::TYPE_PLAYER
                             : meeting.who == Who::Neutral ? UnitType::TYPE_NEUTRALITY
                                                           : UnitType::TYPE_MONSTER);
    info.BaseSkillID = MeleeSkill(1, 1);
    info.GuardRange = 15;
    // Nobody may die during up to three minutes of fighting, as a death would end the meeting
    // early.
    info.HealthPoint = Unit(2).HealthPoint = 1'000'000;
    Skill(1).CoolDownMS = 1000;
    Skill(1).AttackRange = meeting.HasBow() ? 7 : 2;
    // The enemy's own skill reaches across the river, so that it can hurt a neutral from the far
    // bank; see PlayUntil.
    Unit(2).Skills->Add(MeleeSkill(2, 1));
    Skill(2).AttackRange = 40;
    Skill(2).CoolDownMS = 100;
    const Vector3 post{19.5f, 8, 0};
    unit_ = meeting.IsHero() ? &AddPlayer(1, 1, post) : &Add(1, 1, post);
    enemy_ = &Add(2, 2, {32.5f, 8, 0});
    // Closed after both have been placed, so the way between them is barred from the start of the
    // waiting time.
    if (meeting.bar == Bar::Gate) zone().Flags().setFlag("gate", true);
    if (meeting.IsHero()) Send(*unit_, New<Zone::UnitGuardAction>(0u, true));
    // Counts how often the unit turns for home, which shows whether it keeps giving up and setting
    // out again.
    unit_->OnStateChanged.Subscribe(
        [this](InstanceUnit&, State*, State& now) { turnsHome += now.ClassName() == "StateBackToPosition"; });
  }
  int32_t turnsHome = 0;

  bool IsStruckSoonWhenThingsChangeAfter(int32_t seconds) {
    // The condition never holds, so the full time is played and the unit can try, fail and settle
    // before anything changes.
    PlayUntil([] { return false; }, seconds * 1000);
    // Measured from where the unit is now, as it may have walked a long way in the meantime.
    const Vector3 at = unit_->Position(), beside{at.X - 2.5f, at.Y, 0};
    switch (meeting_.change) {
      case Change::StandsBeside:
        enemy_->Transport(beside);
        break;
      case Change::ComesOver:
        enemy_->Transport({at.X - 8, at.Y + 1, 0});
        break;
      case Change::ComesToTheShore:
        enemy_->Transport({27.5f, 8, 0});
        break;
      case Change::AnotherStandsBeside:
        // From here on enemy_ is the newcomer, so the blow waited for below must hit him and not
        // the one across the bar.
        enemy_ = &Add(2, 2, beside);
        break;
      case Change::GateOpens:
        zone().Flags().setFlag("gate", false);
    }
    // The health is noted after the change, when the lambda is made, so earlier blows don't count.
    return PlayUntil([this, before = enemy_->CurrentHP()] { return enemy_->CurrentHP() < before; }, 10'000);
  }

 private:
  static Ref<VoxelWorld> Ground(Bar bar) {
    std::vector<std::string> rows(48, std::string(48, '.'));
    for (size_t y = 0; y < rows.size(); ++y) {
      // For the gate the wall is open in rows 6 to 9, where the decoration stands. The ford takes
      // rows 32 to 34, far from the meeting at y = 8, and a plain river has no opening.
      const bool isOpen = bar == Bar::Gate ? y >= 6 && y <= 9 : bar != Bar::River && y >= 32 && y <= 34;
      if (!isOpen) rows[y].replace(24, 2, bar == Bar::Gate ? "##" : "  ");
    }
    return Voxel::TestWorlds::Draw(rows);
  }
  // A neutral fights only whom it is hurt by.
  bool PlayUntil(FunctionRef<bool()> done, int32_t mostMS) {
    return RunUntil(
        [&] {
          // The condition is looked at as time goes on, which makes it the place to act in: once
          // per second of zone time the enemy strikes the neutral to keep up its quarrel.
          if (meeting_.who == Who::Neutral && zone().PassTimeMS() % 1000 == 0)
            enemy_->Caster().launchSkill(2, LaunchSkillParam(unit_->ID()));
          return done();
        },
        mostMS);
  }

  const Meeting meeting_;
  InstanceUnit* unit_ = nullptr;
  InstanceUnit* enemy_ = nullptr;
};

TEST(ReachTest, WhoeverCouldNotGetAtSomebodyStrikesSoonWhenHeCan) {
  for (const Who who : {Who::Guard, Who::Archer, Who::Neutral, Who::Hero, Who::Bowman}) {
    for (const Bar bar : {Bar::River, Bar::RiverWithAFordBeyondTheLeash, Bar::Gate}) {
      for (const Change change : {Change::StandsBeside, Change::ComesOver, Change::ComesToTheShore,
                                  Change::AnotherStandsBeside, Change::GateOpens}) {
        const Meeting meeting{who, bar, change};
        // Short and long waits find the unit in different moods: still trying, resting from a
        // failure, or long since settled. Each wait gets an encounter of its own.
        for (const int32_t seconds : {15, 60, 180}) {
          if (!meeting.CanBe()) continue;
          Encounter encounter(meeting);
          EXPECT_TRUE(encounter.IsStruckSoonWhenThingsChangeAfter(seconds))
              << "who " << int(who) << ", bar " << int(bar) << ", change " << int(change) << " after " << seconds;
          // It may go home once when it gives up. More would mean that it runs to and fro between
          // its post and an enemy it can't have.
          EXPECT_LE(encounter.turnsHome, 1) << "who " << int(who) << ", bar " << int(bar) << " after " << seconds;
        }
      }
    }
  }
}

// Of somebody on the far bank whom a walk has not got at.
TEST(ReachTest, AsksTheGroundTheSkillsAndTheLeashOfNow) {
  std::vector<std::string> rows(48, std::string(48, '.'));
  // The river ends at row 32, so there is a way round, though a long one from y = 8.
  for (size_t y = 0; y < 32; ++y) rows[y].replace(24, 2, "  ");
  TestZone t(Voxel::TestWorlds::Draw(rows));
  t.Unit(1).BaseSkillID = t.MeleeSkill(1, 1);
  t.Skill(1).AttackRange = 2;
  t.Unit(2);
  const InstanceUnit& unit = t.Add(1, 1, {19.5f, 8, 0});
  InstanceUnit& enemy = t.Add(2, 2, {32.5f, 8, 0});
  Reach reach(unit);
  // Asks about the place where the enemy is after the time given, as the answer depends both on
  // the ground and on how long ago the failure was.
  const auto isReachedAfter = [&](int32_t timeMS, const Vector3& place) {
    enemy.Transport(place);
    t.RunFor(timeMS);
    return reach.CanGetAt(enemy);
  };
  t.Step();
  EXPECT_TRUE(reach.CanGetAt(enemy));
  // Notes that the attempt on this enemy has failed. Before that the answer was yes, although
  // nobody had looked for a way.
  reach.LetGo(enemy, false);
  EXPECT_FALSE(isReachedAfter(2000, {32.5f, 8, 0})) << "without a rest";
  EXPECT_TRUE(isReachedAfter(1000, {21, 8, 0})) << "beside it";
  // The enemy stood 1.5 away, within the skill's 2, and that wiped out the failure.
  EXPECT_EQ(reach.FailedMS(enemy), Reach::kNever) << "beside it he comes before strangers";
  EXPECT_TRUE(isReachedAfter(20'000, {32.5f, 8, 0})) << "by the ford";
  // The leash ends at y = 20 and the ford begins at 32, so the way that was good enough a moment
  // ago no longer counts.
  reach.KeepTo([](const Vector3& point) { return point.Y < 20; });
  EXPECT_FALSE(isReachedAfter(1000, {32.5f, 8, 0})) << "by a ford beyond the leash";
  EXPECT_FALSE(isReachedAfter(1000, {19.5f, 24, 0})) << "straight ahead beyond the leash";
  EXPECT_TRUE(isReachedAfter(1000, {19.5f, 16, 0})) << "within the leash";
  // The place itself lies outside the leash, but from just inside y = 20 it is little more than 1
  // away, within the skill's 2. What counts is where the unit has to stand, not where the enemy
  // is.
  EXPECT_TRUE(isReachedAfter(1000, {19.5f, 21, 0})) << "from within the leash";
  reach.LetGo(enemy, false);
  // Drops the failure just noted, so the answer is yes at once without any time passing.
  reach.Forget();
  EXPECT_TRUE(reach.CanGetAt(enemy)) << "when ordered to";
}

enum class OutOfReach { EnemiesBehindAGate, ArchersBehindAGate, LootUnderAnAlly, LootBehindAGate, LootBesideAnEnemy };

// One stands at x = 29 before a closed gate at x = 36, among what it can't get.
class Yard : public TestZone {
 public:
  Yard(UnitType type, OutOfReach what, int32_t seed) : TestZone(Ground()) {
    // Set before anything is placed, so that the whole run follows this seed.
    Seed = seed;
    UnitInfo& info = Unit(1, type);
    info.BaseSkillID = MeleeSkill(1, 1);
    info.GuardRange = 20;
    Unit(2).Skills->Add(MeleeSkill(2, 1));
    Unit(2).HealthPoint = info.HealthPoint = 1'000'000;
    Skill(1).AttackRange = what == OutOfReach::LootBesideAnEnemy ? 4 : 2;  // whom it could strike after a step
    Skill(2).AttackRange = 30;
    Skill(1).CoolDownMS = Skill(2).CoolDownMS = 1000;
    Item(1).Pickable = Item(1).NoLifeTime = true;
    Decoration("gate", {36, 24, 0}, 3).Blockable = true;

    const bool isHero = type == UnitType::TYPE_PLAYER;
    unit_ = isHero ? &AddPlayer(1, 1, {29, 24, 0}) : &Add(1, 1, {29, 24, 0});
    zone().Flags().setFlag("gate", true);
    if (isHero) Send(*unit_, New<Zone::UnitGuardAction>(0u, true));
    for (const float y : {22.f, 24.f, 26.f}) {
      // The ally stands on the very spot of the item, so his body keeps the hero from it. Both are
      // placed 4 to 8 up from the hero on the open side, where no wall is in the way.
      if (what == OutOfReach::LootUnderAnAlly) Add(2, 1, {20, y - 6, 0});
      if (what == OutOfReach::LootUnderAnAlly) AddItem(1, 1, {20, y - 6, 0});
      if (what == OutOfReach::LootBehindAGate) AddItem(1, 1, {39, y, 0});
      if (what == OutOfReach::EnemiesBehindAGate) Add(2, 2, {39, y, 0});
      if (what == OutOfReach::ArchersBehindAGate) archers_.push_back(&Add(2, 2, {39, y, 0}));
    }
    // The enemy is about 1.1 from the item behind the closed gate, so the two draw the hero to the
    // same place that he can't enter.
    if (what == OutOfReach::LootBesideAnEnemy) AddItem(1, 1, {39, 23, 0}), Add(2, 2, {39.5f, 24, 0});
  }

  bool StrikesWhoComesAfter(int32_t seconds) {
    PlayUntil([] { return false; }, seconds * 1000);
    // He comes on the near side of the wall, about 8 from the unit and well within its guard range
    // of 20. Being new he has full health, so any loss is the unit's work.
    const InstanceUnit& enemy = Add(2, 2, {22, 28, 0});
    return PlayUntil([&] { return enemy.CurrentHP() < enemy.MaxHP(); }, 120'000);
  }

 private:
  static Ref<VoxelWorld> Ground() {
    std::vector<std::string> rows(48, std::string(48, '.'));
    for (size_t y = 0; y < rows.size(); ++y) {
      // Rows 22 to 25 stay open for the gate, which is the one gap in the wall.
      if (y < 22 || y > 25) rows[y].replace(35, 2, "##");
    }
    return Voxel::TestWorlds::Draw(rows);
  }
  bool PlayUntil(FunctionRef<bool()> done, int32_t mostMS) {
    return RunUntil(
        [&] {
          // The list is empty except with ArchersBehindAGate. There they keep hitting the unit
          // through the wait, each as often as its cooldown allows, to hold its attention on those
          // it can't reach.
          for (InstanceUnit* archer : archers_) archer->Caster().launchSkill(2, LaunchSkillParam(unit_->ID()));
          return done();
        },
        mostMS);
  }

  InstanceUnit* unit_ = nullptr;
  std::vector<InstanceUnit*> archers_;
};

TEST(ReachTest, NobodyIsOverlookedForWhatCannotBeHad) {
  const std::pair<TestZone::UnitType, OutOfReach> yards[] = {
      {TestZone::UnitType::TYPE_PLAYER, OutOfReach::EnemiesBehindAGate},
      {TestZone::UnitType::TYPE_PLAYER, OutOfReach::LootUnderAnAlly},
      {TestZone::UnitType::TYPE_PLAYER, OutOfReach::LootBehindAGate},
      {TestZone::UnitType::TYPE_PLAYER, OutOfReach::LootBesideAnEnemy},
      {TestZone::UnitType::TYPE_MONSTER, OutOfReach::EnemiesBehindAGate},
      {TestZone::UnitType::TYPE_MONSTER, OutOfReach::ArchersBehindAGate},
  };
  for (const auto& [type, what] : yards) {
    for (int32_t seed = 1; seed <= 4; ++seed) {
      // The seed also sets the wait, from 20 to 80 seconds, so the newcomer arrives at different
      // points of the unit's attempts.
      EXPECT_TRUE(Yard(type, what, seed).StrikesWhoComesAfter(20 * seed))
          << "type " << int(type) << ", what " << int(what) << ", seed " << seed;
    }
  }
}

// The way to the farther one leads around the yard of the nearer one.
TEST(ReachTest, WhoStandsBehindOneThatCannotBeHadGetsHisTurn) {
  std::vector<std::string> rows(30, std::string(40, '.'));
  // Draws a yard with walls at columns 18 and 26 and at rows 5 and 15. The next line opens its
  // west side at rows 9 to 11, where the gate then stands.
  for (size_t y = 5; y <= 15; ++y) rows[y].replace(18, 9, y == 5 || y == 15 ? "#########" : "#.......#");
  for (size_t y = 9; y <= 11; ++y) rows[y][18] = '.';
  for (const auto type : {TestZone::UnitType::TYPE_PLAYER, TestZone::UnitType::TYPE_MONSTER}) {
    TestZone t(Voxel::TestWorlds::Draw(rows));
    t.Unit(1, type).BaseSkillID = t.MeleeSkill(1, 1);
    t.Unit(1).GuardRange = 30;
    t.Unit(1).GuardRangeLimit = 0;
    t.Skill(1).AttackRange = 2;
    t.Decoration("gate", {18.5f, 10.5f, 0}, 2.5f).Blockable = true;
    const bool isHero = type == TestZone::UnitType::TYPE_PLAYER;
    InstanceUnit& unit = isHero ? t.AddPlayer(1, 1, {8, 10.5f, 0}) : t.Add(1, 1, {8, 10.5f, 0});
    t.zone().Flags().setFlag("gate", true);
    if (isHero) t.Send(unit, New<Zone::UnitGuardAction>(0u, true));
    t.Unit(2);
    // This one is inside the yard and nearer, at 14 from the unit. The other is 22 away behind the
    // yard's east wall and can be reached by walking round.
    t.Add(2, 2, {22, 10.5f, 0});
    const InstanceUnit& behind = t.Add(2, 2, {30, 10.5f, 0});
    EXPECT_TRUE(t.RunUntil([&] { return behind.CurrentHP() < behind.MaxHP(); }, 120'000)) << isHero;
  }
}

// More than a guard can hate at once.
TEST(ReachTest, ACrowdOutOfReachDoesNotHideWhoCanBeHad) {
  for (const bool isGate : {false, true}) {
    std::vector<std::string> rows(32, std::string(40, '.'));
    // Without a gate the wall has no gap at all. With one, rows 14 to 17 are open ground that the
    // closed gate bars, so the two rounds differ in what blocks the way.
    for (size_t y = 0; y < rows.size(); ++y) {
      if (!isGate || y < 14 || y > 17) rows[y].replace(20, 2, "##");
    }
    TestZone t(Voxel::TestWorlds::Draw(rows));
    t.Unit(1, TestZone::UnitType::TYPE_MONSTER).BaseSkillID = t.MeleeSkill(1, 1);
    t.Unit(1).GuardRange = 20;
    t.Skill(1).AttackRange = 2;
    t.Skill(1).CoolDownMS = 1000;
    // Enough to live through the test: at one point of damage a second he loses at most about 90.
    t.Unit(2).HealthPoint = 1000;
    if (isGate) t.Decoration("gate", {21, 16, 0}, 3).Blockable = true;
    t.Add(1, 1, {14, 16, 0});
    if (isGate) t.zone().Flags().setFlag("gate", true);
    // Five columns of twelve, 1.1 apart: i = 13 gives 13 / 12 = 1 and 13 % 12 = 1, so x = 26.1 and
    // y = 11.1. The integer division is meant.
    for (int32_t i = 0; i < 60; ++i)
      t.Add(2, 2, {25 + 1.1f * static_cast<float>(i / 12), 10 + 1.1f * static_cast<float>(i % 12), 0});
    t.RunFor(10'000);
    const InstanceUnit& enemy = t.Add(2, 2, {6, 20, 0});
    // The guard has 70 seconds to turn to the newcomer. Only the following 20 are measured: with a
    // blow each second about 20 points are possible, and more than 15 show that he fights steadily
    // instead of now and then.
    t.RunFor(70'000);
    const int32_t before = enemy.CurrentHP();
    t.RunFor(20'000);
    EXPECT_GT(before - enemy.CurrentHP(), 15) << isGate;
  }
}

TEST(ReachTest, ArchersBeyondARiverDoNotHoldUpAWave) {
  std::vector<std::string> rows(40, std::string(70, '.'));
  // The river runs across the whole width, so there is no ford, and the archers at y = 30 can't be
  // reached from the road at y = 18.
  for (size_t y = 24; y < 28; ++y) rows[y].assign(70, ' ');
  TestZone t(Voxel::TestWorlds::Draw(rows));
  t.Unit(1, TestZone::UnitType::TYPE_MONSTER).BaseSkillID = t.MeleeSkill(1, 1);
  t.Unit(1).HealthPoint = 1'000'000;
  t.Skill(1).AttackRange = 2;
  t.Unit(2).Skills->Add(t.MeleeSkill(2, 1));
  t.Skill(2).AttackRange = 20;
  t.Skill(2).CoolDownMS = 1000;
  t.Point("goal", {65, 18, 0});
  std::vector<InstanceUnit*> wave, archers;
  for (float x = 3; x < 9; x += 1.2f) wave.push_back(&t.Add(1, 1, {x, 18, 0}));
  for (float x = 20; x < 50; x += 3) archers.push_back(&t.Add(2, 2, {x, 30, 0}));
  t.Step();
  for (InstanceUnit* unit : wave)
    Required(unit->AsKind<InstanceGuard>()).AttackTo(t.zone().Flags().getFlagAs<ZoneWayPoint>("goal"));
  size_t turn = 0;
  EXPECT_TRUE(t.RunUntil(
      [&] {
        ++turn;
        // A different archer hits a different marcher each time, so the whole wave is provoked
        // again and again along the way.
        archers[turn % archers.size()]->Caster().launchSkill(2, LaunchSkillParam(wave[turn % wave.size()]->ID()));
        // The last archer stands at x = 47, so beyond 49 all of them have been passed.
        return std::ranges::all_of(wave, [](const InstanceUnit* unit) { return unit->X() > 49; });
      },
      30'000));
}

// A wave marches from x = 20 to x = 64, and sees enemies in a yard beside its road.
class RoadPastAYard : public TestZone {
 public:
  RoadPastAYard(int32_t enemies, bool isClosed, float speed) : TestZone(Ground()) {
    UnitInfo& info = Unit(1, UnitType::TYPE_MONSTER);
    info.BaseSkillID = MeleeSkill(1, 1);
    info.GuardRange = 11;
    info.GuardRangeLimit = 0;
    info.MoveSpeedSEC = speed;
    Skill(1).AttackRange = 1.5f;
    Unit(2).HealthPoint = 1'000'000;
    if (isClosed) Decoration("gate", {35, 20.5f, 0}, 1.6f).Blockable = true;
    // The first point lies on the road beside the yard, 9 from the enemies at y = 24 and so within
    // the guard range of 11. The march leads on from there to "end".
    Point("yard", {35, 15, 0}, {"end"});
    Point("end", {64, 15, 0});
    for (int32_t i = 0; i < enemies; ++i) Add(2, 2, {32 + static_cast<float>(i), 24, 0});
    if (isClosed) zone().Flags().setFlag("gate", true);
    // Four ranks of three: i / 3 sets the rank further back, and i % 3 the place across the road.
    for (int32_t i = 0; i < 12; ++i)
      wave_.push_back(&Add(1, 1, {20 - 1.2f * static_cast<float>(i / 3), 14 + 1.2f * static_cast<float>(i % 3), 0}));
    Step();
    for (InstanceUnit* unit : wave_)
      Required(unit->AsKind<InstanceGuard>()).AttackTo(zone().Flags().getFlagAs<ZoneWayPoint>("yard"));
  }

  // Of the twelve.
  int64_t PastAfter(int32_t seconds) {
    // Time adds up over calls, so a second call asks about the same wave later on.
    RunFor(seconds * 1000);
    return std::ranges::count_if(wave_, [](const InstanceUnit* unit) { return unit->X() > 45; });
  }

 private:
  static Ref<VoxelWorld> Ground() {
    std::vector<std::string> rows(32, std::string(70, '.'));
    // The wall between road and yard has a gap of two columns, 34 and 35. The gate closes it or,
    // with isClosed false, leaves it open.
    rows[20].assign(70, '#').replace(34, 2, "..");
    return Voxel::TestWorlds::Draw(rows);
  }

  std::vector<InstanceUnit*> wave_;
};

TEST(ReachTest, AWaveLeavesEnemiesBehindAClosedGateAloneForGood) {
  // The slow wave needs the time: at 0.8 a second 120 seconds make 96, against some 29 that the
  // last rank has to walk. The second check shows that nobody turns back.
  for (const float speed : {0.8f, 4.f}) {
    RoadPastAYard road(12, true, speed);
    EXPECT_EQ(road.PastAfter(120), 12) << speed;
    EXPECT_EQ(road.PastAfter(120), 12) << speed;
  }
}

TEST(ReachTest, AWaveStaysWithWhomItsFirstRankFights) {
  RoadPastAYard road(1, false, 4);
  // At a speed of 4 the front could be past x = 45 within the first ten seconds. It must stay for
  // the whole minute with the one enemy, who has too much health to fall.
  for (int32_t i = 0; i < 6; ++i) EXPECT_EQ(road.PastAfter(10), 0);
}

// Ever new ones come by all day.
TEST(ReachTest, WhoIsGoneIsForgotten) {
  TestZone t;
  const InstanceUnit& unit = t.Add(t.Unit(1).ID, 1, {10, 10, 0});
  Reach reach(unit);
  // One failure with a unit that stays is kept on record, so the lookups below don't run on an
  // empty memory.
  reach.LetGo(t.Add(1, 2, {20, 10, 0}), false);
  ObjectRegistry& objects = t.zone().Objects();
  const auto bytesAfter = [&](int32_t passersBy) {
    for (int32_t i = 0; i < passersBy; ++i) {
      InstanceUnit& other = Required(objects.AddUnit(1, "", 2, 1, {15, 10, 0}, 0));
      reach.CanGetAt(other);
      objects.RemoveObject(other);
      t.Step();
      // The events gathered by the test zone would grow with each passer-by and hide what Reach
      // itself holds.
      t.Events.clear();
    }
    // The word struct is needed because a function of the same name hides the type. The sum takes
    // the bytes in use from the heap and those mapped directly.
    const struct mallinfo2 bytes = ::mallinfo2();
    return bytes.uordblks + bytes.hblkhd;
  };
  // The first hundred let containers and caches reach their usual size. After that 5000 more may
  // cost under 50,000 bytes, less than 10 for each, which leaves no room for an entry per unit.
  const size_t before = bytesAfter(100);
  EXPECT_LT(bytesAfter(5000), before + 50'000);
}

// A player sends his hero from x = 5 to x = 65, past what may hold him up.
enum class OnTheWay { Loot, EnemiesBehindAGate, IdleHeroes, AFarFordWhileHeHealsHimself };

class Walk : public TestZone {
 public:
  Walk(OnTheWay what, int32_t seed) : TestZone(Ground(what)) {
    Seed = seed;
    UnitInfo& info = Unit(1, UnitType::TYPE_PLAYER);
    info.BaseSkillID = MeleeSkill(1, 1);
    Skill(1).AttackRange = 2;
    info.GuardRange = 15;
    // There is no room for the loot, yet guard mode draws him to it, so the items can keep holding
    // him up.
    info.InventorySize = 0;
    Unit(2);
    // A skill with negative damage heals. It may be aimed at himself and is ready every 5 seconds,
    // so it can interrupt the long way round again and again.
    if (what == OnTheWay::AFarFordWhileHeHealsHimself) info.Skills->Add(MeleeSkill(2, -10));
    Skill(2).ExpectTarget = Zone::SkillTemplate::CastTarget::AlliesIncludeSelf;
    Skill(2).CoolDownMS = 5000;
    if (what == OnTheWay::EnemiesBehindAGate) Decoration("gate", {35, 16.5f, 0}, 3).Blockable = true;
    Item(1).Pickable = Item(1).NoLifeTime = true;
    Item(1).GotOnUse = false;
    Item(1).PickTimeMS = 100;

    hero_ = &AddPlayer(1, 1, {5, 22, 0});
    if (what == OnTheWay::EnemiesBehindAGate) zone().Flags().setFlag("gate", true);
    for (int32_t i = 0; i < 10; ++i) {
      const auto column = static_cast<float>(i % 5), row = static_cast<float>(i / 5);
      if (what == OnTheWay::Loot) AddItem(1, 1, {20 + 3 * column, 22 + 4 * row, 0});
      if (what == OnTheWay::EnemiesBehindAGate && i < 3) Add(2, 2, {32.5f + 2 * column, 10.5f, 0});
      // Eight players stand in a row across his path, 1.6 apart, from y = 16.4 to 27.6. Each needs
      // an id of its own.
      if (what == OnTheWay::IdleHeroes && i < 8)
        AddPlayer(1, 1, {30, 22 + 1.6f * (static_cast<float>(i) - 3.5f), 0}, std::to_string(i));
    }
    const bool fights = what != OnTheWay::IdleHeroes;
    // Guard mode comes first and the walk after it, so the walk is the latest order. Among idle
    // heroes he neither guards nor fights, and their bodies are the whole obstacle.
    if (fights) Send(*hero_, New<Zone::UnitGuardAction>(0u, true));
    Send(*hero_, New<Zone::UnitAttackToAction>(0u, 65.f, 22.f, 0.f, fights));
  }

  bool Arrives() {
    // Straight ahead he has 59 to go. By the ford it is about 110, so a minute asks for less than
    // 2 a second.
    return RunUntil([this] { return hero_->X() > 64; }, 60'000);
  }

 private:
  static Ref<VoxelWorld> Ground(OnTheWay what) {
    std::vector<std::string> rows(74, std::string(70, '.'));
    for (size_t y = 0; y < rows.size(); ++y) {
      // The river is open from row 68 on, 46 away from his road at y = 22.
      if (what == OnTheWay::AFarFordWhileHeHealsHimself && y < 68) rows[y].replace(35, 2, "  ");
      if (what != OnTheWay::EnemiesBehindAGate || y < 8 || y > 16) continue;
      // The yard's one opening is at columns 33 to 36 of its lower wall, facing the road, and the
      // gate stands there.
      rows[y].replace(30, 10, y == 8 ? "##########" : y == 16 ? "###....###" : "#........#");
    }
    return Voxel::TestWorlds::Draw(rows);
  }

  InstanceUnit* hero_ = nullptr;
};

TEST(ReachTest, AHeroGetsPastWhatHoldsHimUp) {
  for (const OnTheWay what :
       {OnTheWay::Loot, OnTheWay::EnemiesBehindAGate, OnTheWay::IdleHeroes, OnTheWay::AFarFordWhileHeHealsHimself}) {
    for (int32_t seed = 1; seed <= 12; ++seed) {
      EXPECT_TRUE(Walk(what, seed).Arrives()) << "what " << int(what) << ", seed " << seed;
    }
  }
}

class ReachZoneTest : public ZoneTest {
 protected:
  ReachZoneTest() : ZoneTest(GroundWithAHouseAndALedge()) {}

  static Ref<VoxelWorld> GroundWithAHouseAndALedge() {
    std::vector<std::string> rows(40, std::string(40, '.'));
    // The house fills columns and rows 18 to 21. The ledge in the next line is 3 high and ends at
    // x = 10.
    for (size_t y = 18; y < 22; ++y) rows[y].replace(18, 4, "####");
    for (size_t y = 30; y < 40; ++y) rows[y].replace(0, 10, "3333333333");
    return Voxel::TestWorlds::Draw(rows);
  }
  // The skill gets the same id as the unit, so a test can adjust both by one number. The reference
  // returned lets it change the template in the same statement.
  UnitInfo& Fighter(int32_t id, UnitType type) {
    UnitInfo& info = Unit(id, type);
    info.BaseSkillID = MeleeSkill(id, 1);
    Skill(id).AttackRange = 2;
    Skill(id).CoolDownMS = 1000;
    info.HealthPoint = 1'000'000;
    info.GuardRange = 15;
    return info;
  }
  bool IsStruckSoon(const InstanceUnit& unit) {
    return RunUntil([&, before = unit.CurrentHP()] { return unit.CurrentHP() < before; }, 10'000);
  }
};

TEST_F(ReachZoneTest, AGuardStaysWithWhoRunsRoundAHouse) {
  Fighter(1, UnitType::TYPE_MONSTER).MoveSpeedSEC = 4;
  Unit(1).GuardRange = 19;
  // The runner is the faster one, so the guard can't just catch up and must keep at it round the
  // corners.
  Unit(2).MoveSpeedSEC = 5;
  const Vector3 corners[] = {{16.5f, 16.5f, 0}, {23.5f, 16.5f, 0}, {23.5f, 23.5f, 0}, {16.5f, 23.5f, 0}};
  InstanceUnit &guard = Add(1, 1, corners[3]), &runner = Add(2, 2, corners[0]);
  int32_t corner = 0;
  std::function<void()> run = [&] {
    // Each arrival calls run again and sends the runner to the next corner, beginning with the
    // second. The sides are 7 long, so at 5 a second a minute has time for about 40 corners.
    runner.QueueUnitAction(GameData::Instance::ForcedMove{corners[++corner % 4]}, run);
  };
  run();
  bool turnsHome = false;
  guard.OnStateChanged.Subscribe(
      [&](InstanceUnit&, State*, State& now) { turnsHome |= now.ClassName() == "StateBackToPosition"; });
  RunFor(60'000);
  EXPECT_FALSE(turnsHome);
  EXPECT_GT(corner, 20);
  run = nullptr;
}

TEST_F(ReachZoneTest, AGuardLeapsOffALedgeAtWhoStandsBelow) {
  Fighter(1, UnitType::TYPE_MONSTER);
  Unit(2);
  InstanceUnit &guard = Add(1, 1, {6, 35, 3}), &enemy = Add(2, 2, {11, 35, 0});
  RunFor(200);
  // The attack is ordered outright, so the test is about the way down and not about whether the
  // guard notices the enemy.
  Required(guard.AsKind<InstanceGuard>()).FollowAndAttack(&enemy, AttackReason::Look);
  EXPECT_TRUE(IsStruckSoon(enemy));
}

TEST_F(ReachZoneTest, AGuardLeapsOverAWallThatPathsAvoid) {
  std::string row(40, '.');
  // Every row has the same wall of height 2, so there is no way round and a leap is the one way
  // over.
  row[20] = '2';
  World = Voxel::TestWorlds::Draw(std::vector<std::string>(40, row));
  Fighter(1, UnitType::TYPE_MONSTER);
  Unit(2);
  Add(1, 1, {15, 20, 0});
  EXPECT_TRUE(IsStruckSoon(Add(2, 2, {26, 20, 0})));
}

// No way leads out of it, and none straight to its enemy.
TEST_F(ReachZoneTest, AGuardJumpsOutOfAPocketBeforeItGivesUp) {
  std::vector<std::string> rows(22, std::string(30, '.'));
  for (size_t y = 4; y < rows.size(); ++y) rows[y][14] = '#';
  // A ring of height 2 around one free cell, in which the guard stands. Having got out it still
  // has to go round the long wall at column 14, which is open at rows 0 to 3.
  for (size_t y = 9; y <= 11; ++y) rows[y].replace(5, 3, y == 10 ? "2.2" : "222");
  World = Voxel::TestWorlds::Draw(rows);
  Fighter(1, UnitType::TYPE_MONSTER);
  Unit(2);
  Add(1, 1, {6.5f, 10.5f, 0});
  const InstanceUnit& enemy = Add(2, 2, {17, 10.5f, 0});
  EXPECT_TRUE(RunUntil([&] { return enemy.CurrentHP() < enemy.MaxHP(); }, 60'000));
}

TEST_F(ReachZoneTest, AnArcherShootsOverTheWallThatStopsIt) {
  Fighter(1, UnitType::TYPE_MONSTER);
  Skill(1).AttackRange = 7;
  Unit(2);
  InstanceUnit &archer = Add(1, 1, {12, 20, 0}), &enemy = Add(2, 2, {24, 20, 0});
  EXPECT_TRUE(IsStruckSoon(enemy));
  // The house begins at x = 18, and from 17 the enemy at 24 is within the range of 7. So the
  // archer must shoot from this side instead of walking round.
  EXPECT_LT(archer.X(), 18);
}

// From beyond their sight. He shoots only one of them.
TEST_F(ReachZoneTest, APatrolGoesForAnArcherWhenHisGateHasOpened) {
  std::vector<std::string> rows(40, std::string(40, '.'));
  rows[15].assign(40, '#').replace(19, 2, "..");
  World = Voxel::TestWorlds::Draw(rows);
  Decoration("gate", {20, 15.5f, 0}, 1.6f).Blockable = true;
  Point("a", {15, 20, 0}, {"b"});
  Point("b", {25, 20, 0}, {"a"});
  // The archer stands 9 above the patrol's line, beyond its guard range of 5, while his own skill
  // reaches 12.
  Fighter(1, UnitType::TYPE_MONSTER).GuardRange = 5;
  Fighter(2, UnitType::TYPE_MANUAL);
  Skill(2).AttackRange = 12;
  zone().Flags().setFlag("gate", true);
  InstanceUnit &archer = Add(2, 2, {20, 11, 0}), &first = Add(1, 1, {15, 20, 0}), &second = Add(1, 1, {15, 21.5f, 0});
  Step();
  for (InstanceUnit* unit : {&first, &second})
    Required(unit->AsKind<InstanceGuard>()).PatrolWith(zone().Flags().getFlagAs<ZoneWayPoint>("a"), 0, 0);
  const auto areWithHim = [&] {
    // Runs whenever the condition is looked at, so he goes on shooting at the first one. The
    // second is never hit and has to come along with its companion.
    archer.Caster().launchSkill(2, LaunchSkillParam(first.ID()));
    return Collider::Distance(first, archer) < 3 && Collider::Distance(second, archer) < 3;
  };
  // With the gate shut the full minute must pass without both at his side. The same condition has
  // to hold once it is open.
  EXPECT_FALSE(RunUntil(areWithHim, 60'000));
  zone().Flags().setFlag("gate", false);
  EXPECT_TRUE(RunUntil(areWithHim));
}

TEST_F(ReachZoneTest, AHeroStrikesBackWhereABodyBarsTheWayToLoot) {
  Fighter(1, UnitType::TYPE_PLAYER);
  Fighter(2, UnitType::TYPE_MONSTER);
  Item(1).Pickable = Item(1).NoLifeTime = true;
  AddItem(1, 1, {20, 10, 0});
  // A friendly body of size 3 stands right on the item, so the hero wants the loot but can't get
  // near it.
  Unit(3).BodySize = 3;
  Add(3, 1, {20, 10, 0});
  InstanceUnit& hero = AddPlayer(1, 1, {10, 10, 0});
  Send(hero, New<Zone::UnitGuardAction>(0u, true));
  RunFor(3000);
  // The attacker appears 1.5 away from wherever the hero has got stuck, within his reach of 2.
  EXPECT_TRUE(IsStruckSoon(Add(2, 2, {hero.X() - 1.5f, hero.Y(), 0})));
}

// A fight may lead him far ahead on his path.
TEST_F(ReachZoneTest, AHeroGoesOnFromWhereHeWasTaken) {
  Unit(1, UnitType::TYPE_PLAYER);
  InstanceUnit& hero = AddPlayer(1, 1, {20, 12, 0});
  Send(hero, New<Zone::UnitAttackToAction>(0u, 20.f, 38.f, 0.f, false));
  ASSERT_TRUE(RunUntil([&] { return hero.X() < 17.5f || hero.X() > 22.5f; }));  // on a path round the house
  // Puts him past the house while his path still has points beside it. He must go on to y = 38 and
  // not first return to those points.
  hero.Transport({hero.X(), 30, 0});
  EXPECT_FALSE(RunUntil([&] { return hero.Y() < 29; }, 5000));
  EXPECT_GT(hero.Y(), 37);
}

TEST_F(ReachZoneTest, ARootedGuardSeesAnewWhomItCouldNotAttackForAMoment) {
  Fighter(1, UnitType::TYPE_MONSTER).MoveSpeedSEC = 0;
  Unit(2);
  InstanceUnit &guard = Add(1, 1, {9, 10, 0}), &enemy = Add(2, 2, {15, 10, 0});
  RunFor(1500);
  // The enemy comes into reach at the very moment when it can't be attacked. The guard can't walk,
  // so it must look again by itself once the 100 ms are over.
  enemy.TimeLines().SetInvincibleTimeMS(100);
  enemy.Transport({guard.X() + 1.5f, 10, 0});
  EXPECT_TRUE(IsStruckSoon(enemy));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
