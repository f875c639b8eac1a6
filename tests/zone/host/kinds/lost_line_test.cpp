/*
 * Gets a hero into some deed, then cuts his client off, hands him to another one or puts him on
 * autopilot, and checks where he ends up. NewHero has to come first in each round, since Push,
 * Tell and Throw act on the hero that hero_ points to. RunFor and Step let the zone's time pass
 * between the messages.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/combat/attack_source.h"

// What a hero does when nobody holds the stick any more: his client lets go of it, or is gone.
namespace QuarnCore::Game3D::Host {
namespace {

class LostLineTest : public ZoneTest {
 protected:
  static constexpr int32_t kHero = 1, kDummy = 2, kBoss = 3;

  // He stands at the edge of a terrace.
  LostLineTest() : ZoneTest(Voxel::TestWorlds::FromHeights(64, 64, [](int32_t x, int32_t) { return x < 20 ? 4 : 0; })) {
    Unit(kHero, UnitType::TYPE_PLAYER).BaseSkillID = MeleeSkill(10, 1);
    Unit(kHero).RebirthTimeMS = 1000;
    Unit(kDummy).BaseSkillID = MeleeSkill(11, 1);
    Unit(kBoss);
  }
  InstancePlayer& NewHero(const Vector3& pos = {19, 20, 4}) {
    if (hero_) hero_->RemoveFromParent();
    hero_ = &AddPlayer(kHero, 1, pos);
    RunFor(150);
    return *hero_;
  }
  template <class Action, class... Args>
  void Tell(Args... args) {
    Send(*hero_, New<Action>(0u, args...));
  }
  void Push(float distance) {
    const auto axis = New<Zone::UnitAxisAction>();
    axis->distance = distance;
    Send(*hero_, axis);
  }
  // The attacker stands at x = 18 and the hero by default at 19, so a blow away from him leads
  // over the edge at x = 20. He is removed right after it and cannot fight on.
  void Throw(float speed, float upward) {
    InstanceUnit& attacker = Add(kDummy, 2, {18, 20, 4});
    const auto attack = Attack(1);
    attack->MaskDamage = true;
    attack->HitMove = New<Zone::StartMove>();
    attack->HitMove->SpeedSEC = speed;
    attack->HitMove->ZSpeedSEC = upward;
    AttackSource blow(*attacker.Skills().SkillStatus()[0], attack);
    hero_->doHitAttack(attacker, blow);
    attacker.RemoveFromParent();
  }

  InstancePlayer* hero_ = nullptr;
};

TEST_F(LostLineTest, ComesToRestOnTheGroundWhateverHeDid) {
  // The lambdas reach hero_ through the fixture and so act on the newest hero. The comma operator
  // runs their parts from left to right: the stick is pushed before the jump or the blow.
  const std::pair<const char*, std::function<void()>> deeds[] = {
      {"run", [&] { Push(1); }},
      {"jump", [&] { Push(1), Tell<Zone::UnitJumpAction>(0.f, 1.f, 6.f, 10.f); }},
      {"be thrown off the terrace", [&] { Throw(8, 0); }},
      {"be thrown up while he runs", [&] { Push(1), Step(), Throw(4, 6); }},
      {"die while he runs", [&] { Push(1), Step(), hero_->Kill(); }},
      {"reel out of a climb with the stick held",
       [&] { Push(1), Tell<Zone::UnitClientCustomMoveAction>(Text("climb")), RunFor(100), Throw(4, 0); }},
  };
  for (const bool isLost : {true, false}) {  // or taken over by another
    for (const auto& [name, deed] : deeds) {
      InstancePlayer& hero = NewHero();
      deed();
      RunFor(100);
      isLost ? hero.OnDisconnected() : hero.OnReconnected(Host::AddUnit());
      // Longer than the rebirth time of 1000 ms, so the one who was killed has to be back as well.
      RunFor(4000);
      const Vector3 place = hero.Position();
      EXPECT_EQ(place.Z, place.X < 20 ? 4 : 0) << name << isLost;
      EXPECT_EQ(hero.CurrentActionStatus(), UnitActionStatus::Idle) << name << isLost;
      // Idle alone would not rule out a slow slide, hence the exact comparison after another
      // while.
      RunFor(500);
      EXPECT_EQ(hero.Position(), place) << name << isLost;
    }
  }
}

TEST_F(LostLineTest, TheStickIsHeardAlsoInDeath) {
  // Only the last case leaves the stick as it was at death, and there he has to run on. The others
  // change it 200 ms after the kill, within the 1000 ms of rebirth time.
  const std::pair<std::function<void()>, bool> cases[] = {
      {[&] { Push(0); }, false}, {[&] { Tell<Zone::UnitStopMoveAction>(); }, false}, {[] {}, true}};
  for (const auto& [meanwhile, runs] : cases) {
    InstancePlayer& hero = NewHero({30, 20, 0});
    Push(1);
    Step();
    hero.Kill();
    RunFor(200);
    meanwhile();
    RunFor(2000);
    EXPECT_EQ(hero.X() > 31, runs) << &meanwhile - &cases[0].first;
  }
}

TEST_F(LostLineTest, OnAutopilotHeForgetsTheStickAndNotWhomHeFights) {
  enum Happening { Nothing, Stop, Loss, NewLine };
  for (const Happening happening : {Nothing, Stop, Loss, NewLine}) {
    InstancePlayer& hero = NewHero({30, 20, 0});
    const InstanceUnit& boss = Add(kBoss, 2, {33, 20, 0});
    // The minion is 2 away and the boss 3, so a hero who took the nearest enemy would hurt the
    // minion.
    const InstanceUnit& minion = Add(kDummy, 2, {30, 22, 0});
    Push(1);
    Tell<Zone::UnitGuardAction>(true);
    Tell<Zone::UnitFocuseTargetAction>(boss.ID());
    RunFor(100);
    if (happening == Stop) Tell<Zone::UnitStopMoveAction>();
    if (happening == Loss) hero.OnDisconnected();
    if (happening == NewLine) hero.OnReconnected(Host::AddUnit());
    RunFor(3000);
    EXPECT_LT(boss.CurrentHP(), boss.MaxHP()) << happening;
    EXPECT_EQ(minion.CurrentHP(), minion.MaxHP()) << happening;
    // If the first push still counted, he would run again now. That goes for Nothing too, where
    // nobody let go of the stick.
    Tell<Zone::UnitGuardAction>(false);
    RunFor(1000);
    EXPECT_EQ(hero.CurrentActionStatus(), UnitActionStatus::Idle) << happening;
  }
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
