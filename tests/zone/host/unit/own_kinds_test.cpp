/*
 * Checks that a game can put its own unit classes in place of the usual ones through a factory,
 * and that the host then really asks them. One test wraps the usual kinds in classes that note
 * each replaced call and pass it on, then compares the digest of a battle with that of the usual
 * kinds. The other uses a unit whose overrides give it a larger body than its template, and checks
 * that sizes, touching and hits follow the overrides.
 */
#include <gtest/gtest.h>

#include <set>

#include "support/zone_host/test_battle.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// Shared by all wrapped units and never cleared. An entry is a method's name with its parameters,
// so overloads count separately, while the same method called on several kinds counts once.
std::set<std::string> called;

// A game's own kind of unit. It notes each call of what it replaces, and leaves the work to its base.
template <class Kind>
class Own : public Kind {
 public:
  using Kind::Kind;

// The comma operator notes the call and then returns the base's result, which works for void and
// for references too. Parameters and arguments stand in parentheses so that their commas do not
// split the macro's own arguments, and const goes last. Because of `override`, a signature that
// changes in the base stops the build instead of quietly missing its calls.
#define REPLACE(result, name, parameters, arguments, ...)          \
  result name parameters __VA_ARGS__ override {                    \
    return called.insert(#name #parameters), Kind::name arguments; \
  }

  REPLACE(float, BodyHeight, (), (), const)
  REPLACE(float, BodyBlockSize, (), (), const)
  REPLACE(float, BodyHitSize, (), (), const)
  REPLACE(const Ref<Data::IZoneShape>&, ZoneShape, (), (), const)
  REPLACE(uint8_t, Force, (), (), const)
  REPLACE(bool, IsVisible, (), (), const)
  REPLACE(bool, IsInvincible, (), (), const)
  REPLACE(bool, IsNoneBlock, (), (), const)
  REPLACE(bool, IsStun, (), (), const)
  REPLACE(bool, IsSilent, (), (), const)
  REPLACE(void, AddHP, (int32_t hp), (hp))
  REPLACE(void, Rebirth, (float hp, float mp), (hp, mp))

  REPLACE(void, InitSkills, (const Ref<Zone::LaunchSkill>& base, const Ref<UnitSkills::Launches>& all), (base, all))
  REPLACE(void, clearSkills, (), ())
  REPLACE(SkillState*, GetRandomLaunchableExpectSkill, (CastTarget kind), (kind), const)
  REPLACE(SkillState*, GetRandomLaunchableExpectSkill,
          (const InstanceUnit& target, CastTarget kind, AttackReason reason, bool check), (target, kind, reason, check),
          const)
  REPLACE(void, overLaunchSkill, (SkillState & skill, StateSkill& state), (skill, state))
  REPLACE(StateSkill*, launchRandomSkill, (CastTarget kind, const LaunchSkillParam& param), (kind, param))
  REPLACE(StateSkill*, launchRandomSkillForAll, (const LaunchSkillParam& param), (param))
  REPLACE(bool, tryLaunchRandomSkillAndCancelCurrentSkill, (InstanceUnit & target, bool focus), (target, focus))
  REPLACE(SkillCaster::FollowRange, GetFollowRange, (const InstanceUnit& target, const SkillTemplate* skill),
          (target, skill), const)

  REPLACE(Ref<FallingDown>, StartJump, (float speed, std::optional<float> gravity), (speed, gravity))
  REPLACE(Ref<HitMoveSpeed>, StartHitMove, (const HitMoveSpeed::Course& course), (course))
  REPLACE(Ref<HitMoveSpeed>, StartHitMove, (const Zone::StartMove& move), (move))
  REPLACE(void, ClearBindEvents, (), ())

  REPLACE(void, AddBuff, (int32_t id, int32_t level), (id, level))
  REPLACE(bool, TryRemoveExclusiveBuff, (const Host::AddBuff& add), (add))
  REPLACE(bool, LaunchAura, (int32_t id, int32_t level, int32_t skill), (id, level, skill))
  REPLACE(bool, RemoveAura, (int32_t id), (id))
  REPLACE(void, ClearAura, (), ())
  REPLACE(bool, HasAura, (int32_t id), (id), const)

  REPLACE(bool, tryGotItem, (InstanceItem & item), (item))
  REPLACE(int32_t, AddItemToEmptyInventory, (const Ref<ItemTemplate>& item, int32_t count), (item, count))
  REPLACE(int32_t, UseInventoryItemByType, (int32_t id, int32_t count), (id, count))
  REPLACE(int32_t, DropInventoryItemByType, (int32_t id, int32_t count), (id, count))
  REPLACE(int32_t, ClearInventoryItemByType, (int32_t id), (id))
  REPLACE(bool, ContainsItemInInventory, (int32_t id), (id), const)
  REPLACE(int32_t, GetItemCountInInventory, (int32_t id), (id), const)
  REPLACE(void, clearItemSlots, (), ())
};

// Adds the methods that only a player has. The macro calls Kind::name, and the template parameter
// of Own is not visible here, so the class needs its own alias. Calls pass through Own to
// InstancePlayer.
class OwnPlayer final : public Own<InstancePlayer> {
 public:
  using Kind = Own;
  using Own::Own;

  REPLACE(void, updateGuard, (), ())
  REPLACE(void, updateAttackTo, (), ())
  REPLACE(void, doCheckGuard, (), ())
  REPLACE(InstanceUnit*, findGuardTarget, (CastTarget kind, AttackReason reason), (kind, reason), const)
  REPLACE(InstanceItem*, findGuardPickItem, (), (), const)
  REPLACE(StateFollowAndAttack*, doFocusAttack, (InstanceUnit & target, CastTarget kind), (target, kind))
  REPLACE(StateFollowAndPickItem*, doFocusPickItem, (InstanceItem & item), (item))
  REPLACE(void, cleanFocus, (), ())
  REPLACE(void, DoGuardSomething, (), ())
  REPLACE(bool, TryCheckFollowTarget, (), ())
  REPLACE(bool, TryCheckPickItem, (), ())
  REPLACE(bool, TryCheckFocusTarget, (), ())
};
#undef REPLACE

class OwnFactory : public SimpleZoneHostFactory {
 public:
  OwnFactory() : SimpleZoneHostFactory(GameEditorRoot()) {}

  // Chooses the wrapper by the type in the template. Types without a case, such as pets, are made
  // by the base factory, and their calls are not noted.
  Ref<InstanceUnit> CreateUnit(InstanceZone& zone, const AddUnit& add) override {
    switch (add.info->UType) {
      case UnitInfo::UnitType::TYPE_PLAYER:
        return New<OwnPlayer>(zone, add);
      case UnitInfo::UnitType::TYPE_BUILDING:
        return New<Own<InstanceBuilding>>(zone, add);
      case UnitInfo::UnitType::TYPE_MANUAL:
        return New<Own<InstanceManual>>(zone, add);
      case UnitInfo::UnitType::TYPE_MONSTER:
        return New<Own<InstanceGuard>>(zone, add);
      default:
        return SimpleZoneHostFactory::CreateUnit(zone, add);
    }
  }
};

// With what only scripts ask a unit for.
uint64_t DigestOfABattle() {
  // The arguments must stay fixed, since two runs of this function are compared by their digests.
  TestBattle battle(TestBattle::Cast::Everything, 3, 7);
  battle.Begin();
  InstancePlayer& hero = battle.AddPlayer(TestBattle::kHero, 1, {5, 5, 1}, "in guard mode");
  // Guard mode, with an item lying 1 away from the hero, gives the guard and pick-up methods of
  // OwnPlayer a reason to be called.
  hero.SetGuard(true, false);
  battle.AddItem(1, 1, {6, 5, 1});
  // Calls through the interface, so they reach the overrides by virtual dispatch. The results are
  // ignored: what counts is that the call arrives and what it does to the battle.
  IZoneUnit& unit = hero;
  unit.AddBuff(1, 1);
  unit.HasAura(1);
  unit.ContainsItemInInventory(1);
  unit.UseInventoryItemByType(1, 1);
  unit.DropInventoryItemByType(1, 1);
  unit.ClearInventoryItemByType(1);
  unit.Kill();
  // Follows the kill directly, so the hero is back before the battle is played on.
  unit.Rebirth(100, 100);
  battle.Play(1000);
  EXPECT_TRUE(battle.End());
  return battle.Digest();
}

TEST(OwnKinds, AreAskedForAllThatTheyReplaceAndCanLeaveItToTheirBase) {
  // Has to be computed before the factory below is in force, while the units are still the usual
  // ones. This run adds nothing to `called`.
  const uint64_t usual = DigestOfABattle();
  const InForce<OwnFactory> factory;
  // The wrappers only note and pass on, so the battle must come out the same to the last detail of
  // the digest.
  EXPECT_EQ(DigestOfABattle(), usual);
  // Own replaces 39 methods, counting overloads, and OwnPlayer 12 more, which makes 51. A further
  // REPLACE raises this number, and the battle then has to call that method as well.
  EXPECT_EQ(called.size(), 51u) << testing::PrintToString(called);
}

// Larger than its template says.
class Giant final : public InstanceManual {
 public:
  using InstanceManual::InstanceManual;
  // Null until a test sets it. It is a field because ZoneShape returns a reference, which must not
  // point to a temporary.
  Ref<Data::IZoneShape> shape;

  float BodyHeight() const override { return 8; }
  // Smaller than the hit size on purpose, so that a test can find a spot that touches one body and
  // not the other.
  float BodyBlockSize() const override { return 3; }
  float BodyHitSize() const override { return 5; }
  const Ref<Data::IZoneShape>& ZoneShape() const override { return shape; }
};

class GiantFactory : public SimpleZoneHostFactory {
 public:
  GiantFactory() : SimpleZoneHostFactory(GameEditorRoot()) {}
  // Ignores the type in the template: each unit made under this factory is a Giant, which the cast
  // in the test relies on.
  Ref<InstanceUnit> CreateUnit(InstanceZone& zone, const AddUnit& add) override { return New<Giant>(zone, add); }
};

TEST(OwnKinds, TouchAndAreHitWithTheBodyThatTheyGive) {
  const InForce<GiantFactory> factory;
  TestZone t;
  // With no size in the template, whatever touches below does so because of the overrides.
  t.Unit(1).BodySize = 0;
  InstanceUnit& one = t.Add(1, 1, {20, 20, 0});
  auto& other = static_cast<Giant&>(t.Add(1, 1, {25, 20, 0}));
  const ZoneSpace& space = t.zone().Space();
  EXPECT_TRUE(one.GenSyncUnitInfo(false)->IsTouchObj());
  // The size follows the override for blocking, 3, and not the template's 0. The waist is at half
  // of the height of 8.
  EXPECT_EQ(one.BodySize(), 3);
  EXPECT_EQ(one.WaistZ(), one.Z() + 4);
  EXPECT_EQ(one.TopZ(), one.Z() + 8);
  // The two stand 5 apart and block with 3 each. As 3 + 3 is more than 5, they touch.
  EXPECT_EQ(space.IntersectNearUnit(one, false), &other);

  // Its axis is 4 away from the unit and its radius is 0.5. The blocking body reaches 3 + 0.5 and
  // falls short, the hit body 5 + 0.5 and touches. Its foot, at 7, is still below the height of 8.
  const VoxelCylinder above({29, 20, 7}, 0.5f, 1);
  EXPECT_FALSE(Collider::Cylinder_Touch_BlockBody(other, above));
  EXPECT_TRUE(Collider::Cylinder_Touch_HitBody(other, above));

  other.shape = New<Data::ShapeRound>();  // a point far away
  // Nobody has moved and the sizes are the same as before, so the result can only change because
  // the shape now takes the place of the blocking size.
  EXPECT_EQ(space.IntersectNearUnit(one, false), nullptr);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
