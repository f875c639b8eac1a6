#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/unit_actions.h"

namespace QuarnCore::Game3D::Host {
namespace {

enum class Who { Guard, Archer, Neutral, Hero, Bowman };
enum class Bar { River, RiverWithAFordBeyondTheLeash, Gate };
enum class Change { StandsBeside, ComesOver, ComesToTheShore, AnotherStandsBeside, GateOpens };

struct Meeting {
  Who who;
  Bar bar;
  Change change;

  bool IsHero() const { return who == Who::Hero || who == Who::Bowman; }
  bool HasBow() const { return who == Who::Archer || who == Who::Bowman; }
  bool CanBe() const {
    if (change == Change::GateOpens) return bar == Bar::Gate;
    if (change == Change::AnotherStandsBeside) return !IsHero() && bar != Bar::Gate;  // a hero stays with his focus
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
    info.HealthPoint = Unit(2).HealthPoint = 1'000'000;
    Skill(1).CoolDownMS = 1000;
    Skill(1).AttackRange = meeting.HasBow() ? 7 : 2;
    Unit(2).Skills->Add(MeleeSkill(2, 1));
    Skill(2).AttackRange = 40;
    Skill(2).CoolDownMS = 100;
    const Vector3 post{19.5f, 8, 0};
    unit_ = meeting.IsHero() ? &AddPlayer(1, 1, post) : &Add(1, 1, post);
    enemy_ = &Add(2, 2, {32.5f, 8, 0});
    if (meeting.bar == Bar::Gate) zone().Flags().setFlag("gate", true);
    if (meeting.IsHero()) Send(*unit_, New<Zone::UnitGuardAction>(0u, true));
  }

  bool IsStruckSoonWhenThingsChangeAfter(int32_t seconds) {
    PlayUntil([] { return false; }, seconds * 1000);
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
        enemy_ = &Add(2, 2, beside);
        break;
      case Change::GateOpens:
        zone().Flags().setFlag("gate", false);
    }
    return PlayUntil([this, before = enemy_->CurrentHP()] { return enemy_->CurrentHP() < before; }, 10'000);
  }

 private:
  static Ref<VoxelWorld> Ground(Bar bar) {
    std::vector<std::string> rows(48, std::string(48, '.'));
    for (size_t y = 0; y < rows.size(); ++y) {
      const bool isOpen = bar == Bar::Gate ? y >= 6 && y <= 9 : bar != Bar::River && y >= 32 && y <= 34;
      if (!isOpen) rows[y].replace(24, 2, bar == Bar::Gate ? "##" : "  ");
    }
    return Voxel::TestWorlds::Draw(rows);
  }
  // A neutral fights only whom it is hurt by.
  bool PlayUntil(FunctionRef<bool()> done, int32_t mostMS) {
    return RunUntil(
        [&] {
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
        for (const int32_t seconds : {15, 60, 180}) {
          if (!meeting.CanBe()) continue;
          EXPECT_TRUE(Encounter(meeting).IsStruckSoonWhenThingsChangeAfter(seconds))
              << "who " << int(who) << ", bar " << int(bar) << ", change " << int(change) << " after " << seconds;
        }
      }
    }
  }
}

using ReachZoneTest = ZoneTest;

TEST_F(ReachZoneTest, AnAttackMovePassesMuchLootForWhichThereIsNoRoom) {
  Unit(1, UnitType::TYPE_PLAYER).InventorySize = 0;
  Unit(1).GuardRange = 15;
  Unit(1).BaseSkillID = MeleeSkill(1, 1);
  for (int32_t id = 1; id <= 10; ++id) {
    Item(id).Pickable = Item(id).NoLifeTime = true;
    Item(id).GotOnUse = false;
    Item(id).PickTimeMS = 100;
    AddItem(id, 1, {static_cast<float>(20 + 3 * (id % 5)), id > 5 ? 20.f : 24.f, 0});
  }
  InstanceUnit& hero = AddPlayer(1, 1, {5, 20, 0});
  Send(hero, New<Zone::UnitGuardAction>(0u, true));
  Send(hero, New<Zone::UnitAttackToAction>(0u, 60.f, 20.f, 0.f, true));
  EXPECT_TRUE(RunUntil([&] { return hero.X() > 59; }, 60'000));
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
