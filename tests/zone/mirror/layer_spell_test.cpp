/*
 * Tests how spells move, grow and play effects on the client. Each test sets up templates, adds
 * units and spells, and lets ticks of 50 ms pass before it reads positions or sizes. In client
 * mode a spell predicts its own path from its kind, its target and its target point, and otherwise
 * closes in on the simulation's place; in server mode it takes that place as it is.
 */
#include "zone/mirror/mirror_test.h"

namespace QuarnCore::Game3D::Slave {
namespace {

using Kind = Zone::SpellTemplate::MotionType;
using Form = Zone::SpellTemplate::Shape;
using LayerSpellTest = MirrorTest;

TEST_F(LayerSpellTest, PredictsItsMotionOnlyWhenTheClientMoves) {
  Enter(kByClient);
  Add(1, {10, 10, 0});
  Add(2, {10, 20, 0}, 2);
  const struct {
    Kind kind;
    uint32_t target;
    Vector3 after;
  } cases[] = {
      {Kind::Straight, 2, {11, 10, 1}},     {Kind::Missile, 2, {10, 11, 1}},       {Kind::Missile, 0, {11, 10, 1}},
      {Kind::Cannon, 0, {9, 10, 1}},        {Kind::BindingTarget, 2, {10, 20, 1}}, {Kind::Chain, 2, {10, 10, 0}},
      {Kind::Immovability, 0, {10, 14, 1}}, {Kind::BindingTarget, 0, {10, 13, 1}},  // half the way each tick
  };
  int32_t id = 10;
  for (const auto& c : cases) {
    Spell(++id).MType = c.kind;
    Spell(id).MSpeedSEC = 10;
    // Sender 1 stands at the spell's start, target 2 lies along y and the target point lies at x
    // 0. The result thus tells which of them a kind goes by: at a speed of 10, two ticks lead 1
    // away.
    const auto spell = AddSpell(id, id, {10, 10, 1}, 1, c.target, Vector3(0, 10, 0));
    Move(id, Vector3(10, 14, 1));
    Tick(2);
    EXPECT_TRUE(IsAt(*spell, c.after)) << id;
  }
  zone->ActorSyncMode = Zone::SyncMode::ForceByServer;
  Move(11, Vector3(3, 3, 3));
  Tick();
  EXPECT_TRUE(IsAt(*zone->Objects().GetObject(11), {3, 3, 3}));
}

TEST_F(LayerSpellTest, GoesWhereTheSimulationSaysWhileItHasNobodyToFollow) {
  Enter(kByClient);
  for (const Kind kind : {Kind::Binding, Kind::AOE_BindingTarget, Kind::Chain, Kind::Cannon}) {
    const uint32_t id = 10 + static_cast<uint32_t>(kind);
    Spell(id).MType = kind;
    Add(2, {10, 20, 0});
    // Unit 2 is both sender and target, so that removing it leaves none of these kinds anybody to
    // follow.
    const auto spell = AddSpell(id, id, {10, 20, 1}, 2, 2);
    Apply<Zone::RemoveObjectEvent>(2u);  // out of view
    Move(id, Vector3(10, 14, 1));
    Tick(10);
    // Half the way each tick leaves 6 / 1024, about 0.006, of the 6 from y 20 to 14, just within
    // the tolerance.
    EXPECT_NEAR(spell->Y(), 14, 0.01) << id;
    Add(2, {10, 16, 0});
    Tick();
    // When the unit returns, a spell bound to it is back on it within a tick. The cannon does not
    // follow units and stays.
    EXPECT_NEAR(spell->Y(), kind == Kind::Cannon ? 14 : 16, 0.01) << id;
    Apply<Zone::RemoveObjectEvent>(2u);
  }
}

TEST_F(LayerSpellTest, ArchesGrowsAndMeasures) {
  Enter(kByClient);
  Add(1, {10, 10, 0}), Add(2, {13, 10, 0}, 2), Add(3, {16, 10, 0}, 2), Add(4, {11, 10, 0});
  Spell(1).MType = Kind::Cannon, Spell(1).MSpeedSEC = 10, Spell(1).ParabolaHeight = 2;
  Spell(2).MType = Spell(3).MType = Kind::AOE;
  Spell(2).AOEMType = Spell(3).AOEMType = Zone::SpellTemplate::AoeMotionType::Sine;
  Spell(2).BodyShape = Form::WideStrip;  // which grows around its middle
  Spell(2).BodySize = 6, Spell(2).LifeTimeMS = 3000, Spell(3).LifeTimeMS = 0;
  Spell(6).MType = Kind::AOE, Spell(6).MSpeedSEC = -10, Spell(6).BodySize = 1;
  Spell(4).MType = Spell(5).MType = Kind::Immovability;
  Spell(4).BodyShape = Form::StripRayTouchEnd, Spell(5).BodyShape = Form::LineToTarget;
  const auto launch = [&](int32_t id) { return AddSpell(10 + id, id, {10, 10, 0}, 1, 0, Vector3(20, 10, 4)); };
  const auto shell = launch(1), wave = launch(2), instant = launch(3), beam = launch(4), line = launch(5),
             shrunk = launch(6);
  Tick(10);
  // After 500 ms the shell is 5 of 10 along its way: the straight line is at 2 there, and the arch
  // adds its full height of 2.
  EXPECT_NEAR(shell->FloatZ(), 4, 1e-4);
  // With 500 of 3000 ms gone, the sine of a sixth of half a turn is 0.5, hence 3 of 6. A life time
  // of 0 must give 0 instead of a division by zero.
  EXPECT_NEAR(wave->BodySize(), 3, 1e-4);
  EXPECT_NEAR(instant->BodySize(), 0, 1e-4);
  // The beam passes over the ally at a distance of 1 and ends at the nearest enemy, 3 away. The
  // line has no target and so no length.
  EXPECT_EQ(beam->Distance(), 3);
  EXPECT_EQ(line->Distance(), 0);
  // The size would fall to 1 - 5 = -4 and is held at 0.
  EXPECT_EQ(shrunk->BodySize(), 0);
}

TEST_F(LayerSpellTest, PlaysItsEffectsUnlessItFliesToATarget) {
  Enter();
  for (const int32_t id : {1, 2}) {
    const auto frame = New<Zone::SpellTemplate::KeyFrame>();
    frame->FrameMS = 100, frame->Effect = Effect(FormatText("frame {0}", id));
    Spell(id).KeyFrames->Add(frame);
    Spell(id).TargetEffect = Effect(FormatText("warning {0}", id));
  }
  Spell(2).MType = Kind::Missile;
  AddSpell(11, 1, {5, 5, 0});
  AddSpell(12, 2, {5, 5, 0}, 0, 0, Vector3(9, 9, 0));
  Tick(4);
  // The missile shows the warning at its target point but not its key frame. The other spell was
  // given no target point and plays only its frame.
  EXPECT_EQ(heard, (Lines{"warning 2", "frame 1"}));
}

}  // namespace

}  // namespace QuarnCore::Game3D::Slave
