/*
 * Checks where units end up when they walk, push, jump, blink or fly among walls, holes, stairs,
 * gates and each other. Worlds come from height functions or are drawn as text, where a blank is a
 * hole and digits are heights. Many tests call the movement methods directly, so that one call has
 * one exact result, and others give an order and let the zone run. The gate tests have a fixture
 * of their own and run once for each shape of gate.
 */
#include <algorithm>
#include <cmath>
#include <functional>

#include "geometry/cmath_random.h"
#include "support/zone_host/test_heap.h"
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"

namespace QuarnCore::Game3D::Host {

namespace {

class UnitMovementTest : public ZoneTest {
 protected:
  // A wall from x = 20 on.
  UnitMovementTest()
      : ZoneTest(Voxel::TestWorlds::FromHeights(32, 32, [](int32_t x, int32_t) { return x < 20 ? 0.0f : 20.0f; })) {
    Unit(1);
    Unit(2).Weight = 5;
  }
  // Adds the unit and runs a step at once, so units placed one after the other have lived for
  // different numbers of steps.
  InstanceUnit& At(float x, float y, int32_t id = 1) {
    InstanceUnit& unit = Add(id, 1, {x, y, 0});
    Step();
    return unit;
  }
};

// The body in the way has the heavier template 2, so the walker halts about 1.15 before its centre
// instead of pushing it on. The order ends there too, which the idle state shows.
TEST_F(UnitMovementTest, AWalkEndsAtAWallAndAtABodyMetHeadOn) {
  InstanceUnit &walker = At(15, 5), &blocked = At(5, 10);
  At(8, 10, 2);
  walker.StartMoveTo({25, 5, 0});
  blocked.StartMoveTo({12, 10, 0});
  RunFor(2500);
  EXPECT_NEAR(walker.X(), 19.7, 0.3);
  EXPECT_NEAR(blocked.X(), 6.85, 0.2);
  EXPECT_EQ(blocked.CurrentActionStatus(), UnitActionStatus::Idle);
}

// Bodies end 1 apart: the pusher reaches 5.5, so the pushed one goes from 6.1 to 6.5 and not a
// full 0.5. The heavier unit then stands 1.2 away, and the push towards it is refused as a whole
// rather than shortened to 0.2.
TEST_F(UnitMovementTest, AnImpactPushesAnEqualButNotAHeavierUnit) {
  InstanceUnit &pusher = At(5, 5), &pushed = At(6.1f, 5);
  pusher.Movement().MoveImpactDistance(0, 0.5f, true);
  EXPECT_NEAR(pusher.X(), 5.5, 0.01);
  EXPECT_NEAR(pushed.X(), 6.5, 0.01);

  At(7.7f, 5, 2);
  EXPECT_TRUE(pushed.Movement().MoveImpactDistance(0, 0.5f, true).HasFlag(MoveImpactResult::MOVE_RESULT_BLOCK_OBJ));
  EXPECT_NEAR(pushed.X(), 6.5, 0.01);
}

// Were their pushes not bounded, the first step would hardly end. A few always cross each other's ways.
TEST(UnitHeap, AHundredGuardsOnOneSpotComeApart) {
  for (const auto cause : {TestHeap::Cause::Placed, TestHeap::Cause::Pulled}) {
    TestHeap heap(cause);
    // All 4950 pairs overlap at the start, which makes sure that the loop has something to do.
    ASSERT_EQ(heap.Overlaps(), 100 * 99 / 2);
    for (int32_t step = 0; step < 200 && heap.Overlaps() >= 100; ++step) heap.Leave();
    EXPECT_LT(heap.Overlaps(), 100);
  }
}

// A gate in a wall, which closes it.
class GateTest : public testing::TestWithParam<Editor::DecorationData::Shape>, public TestZone {
 protected:
  // The wall at x = 16 has a gap from y = 14 to 18. The gate is centred in it and 5 long, so it
  // overlaps the wall on both sides.
  GateTest()
      : TestZone(Voxel::TestWorlds::FromHeights(
            32, 32, [](int32_t x, int32_t y) { return x == 16 && (y < 14 || y > 17) ? 20.f : 0.f; })) {
    Editor::DecorationData& data = Decoration("gate", {16.5f, 16, 0}, 2.5f);
    data.Blockable = true;
    data.RegionType = GetParam();
    data.W = 1;
    data.H = 5;
    data.StripDirection = 1.2f;
    Unit(1);
  }
  bool IsInGate(const InstanceUnit& unit) { return zone().Flags().getFlagAs<ZoneDecoration>("gate")->Touch(unit); }
};

// Whatever they slide along, push, or leap over.
TEST_P(GateTest, NothingBringsACrowdIntoIt) {
  // The fixed seed makes a failure come again at the same step.
  PseudoRandom dice(1);
  std::vector<InstanceUnit*> crowd;
  for (int32_t i = 0; i < 12; ++i) crowd.push_back(&Add(1, 1, {13.5f, 11.5f + static_cast<float>(i), 0}));
  Step();
  Zone::BlinkMove blink;
  blink.Distance = 2;
  // Three of the moves take the angle; the blink goes where the unit faces, which is why the loop
  // turns it first.
  const std::function<void(UnitMovement&, float angle)> moves[] = {
      [](UnitMovement& unit, float angle) { unit.MoveBlockTo(angle, 5, 50, true); },
      [](UnitMovement& unit, float angle) { unit.MoveImpact(angle, 10, 50, true); },
      [](UnitMovement& unit, float angle) { unit.MoveAirTo(angle, 10, 50); },
      [&](UnitMovement& unit, float) { unit.MoveBlink(blink, std::nullopt, nullptr); },
  };
  for (const auto& move : moves) {
    SCOPED_TRACE(&move - moves);
    for (int32_t i = 0; i < 4000; ++i) {
      InstanceUnit& unit = *crowd[dice.Next(12)];
      const float angle = CMath::RandomRadians(dice);
      unit.FaceTo(angle);
      move(unit.Movement(), angle);
      // The whole crowd is looked at, since a move may push somebody else into the gate.
      ASSERT_TRUE(std::ranges::none_of(crowd, [&](const auto* each) { return IsInGate(*each); })) << i;
      // Whoever strays more than 4 from the gate is put back in front of it, so that the crowd
      // keeps pressing.
      if (std::abs(unit.X() - 16.5f) > 4) unit.Transport({13.5f, 16, 0});
      Step();
    }
  }
}

// A unit already inside isn't held by the gate. Twenty moves of 50 ms at speed 5 add up to 5, and
// it must cover that in full both forwards and backwards.
TEST_P(GateTest, WhoeverItHasClosedOnWalksOut) {
  InstanceUnit& unit = Add(1, 1, {5, 5, 0});
  for (const float angle : {0.1f, 3.f}) {
    unit.Transport({16.6f, 16.1f, 0});
    Step();
    ASSERT_TRUE(IsInGate(unit));
    for (int32_t i = 0; i < 20; ++i) unit.Movement().MoveBlockTo(angle, 5, 50, true);
    EXPECT_NEAR(unit.X(), 16.6f + 5 * std::cos(angle), 0.1f) << angle;
  }
}

TEST_P(GateTest, ABlinkThatWouldEndInItEndsBefore) {
  InstanceUnit &blinker = Add(1, 1, {5, 5, 0}), &caught = Add(1, 2, {5, 5, 0});
  caught.Transport({16.5f, 16, 0});
  // Turned towards the blinker, so that the place before its face lies on the near side of the
  // gate.
  caught.FaceTo(CMath::PI_F);
  Step();
  Zone::BlinkMove blink;
  using enum Zone::BlinkMove::BlinkMoveType;
  for (const auto kind : {MoveToForward, MoveToBackward, MoveToTargetPos, MoveToTargetUnitFace}) {
    for (const bool pastMap : {false, true}) {
      SCOPED_TRACE(FormatText("{0} {1}", static_cast<int32_t>(kind), pastMap));
      blink.MType = kind;
      blink.NoneTouchMap = pastMap;
      blink.NoneTouchObj = true;
      // From 8.5 this reaches 16.5, the middle of the gate. For the backward kind the unit is
      // turned round, so that it goes the same way.
      blink.Distance = 8;
      blinker.Transport({8.5f, 16, 0});
      blinker.FaceTo(kind == MoveToBackward ? CMath::PI_F : 0);
      EXPECT_TRUE(blinker.Movement().MoveBlink(blink, Vector3(16, 16, 0), &caught));
      EXPECT_FALSE(IsInGate(blinker));
      EXPECT_GT(blinker.X(), 13);
      EXPECT_LT(blinker.X(), 16.5f);
    }
  }
}

// The 25 moves make a path of 6.25, of which about 4 is sideways. Stopping at first contact would
// leave the unit short of 16.5.
TEST_P(GateTest, WhoeverRunsIntoItAslantSlidesAlong) {
  InstanceUnit& unit = Add(1, 1, {14, 14.5f, 0});
  Step();
  for (int32_t i = 0; i < 25; ++i) unit.Movement().MoveBlockTo(0.7f, 5, 50, true);
  EXPECT_GT(unit.Y(), 16.5f);
}

INSTANTIATE_TEST_SUITE_P(Shapes, GateTest,
                         testing::Values(Editor::DecorationData::Shape::RECTANGLE, Editor::DecorationData::Shape::ROUND,
                                         Editor::DecorationData::Shape::STRIP));

// The target faces along x, so behind it is x = 9. The result has to be the same whether or not
// map and objects are ignored.
TEST_F(UnitMovementTest, ABlinkEndsBehindItsTargetFacingIt) {
  InstanceUnit &blinker = At(12, 7), &target = At(10, 5);
  Zone::BlinkMove blink;
  blink.MType = Zone::BlinkMove::BlinkMoveType::MoveToTargetUnitBack;
  for (const bool pastMap : {false, true}) {
    for (const bool pastObjects : {false, true}) {
      blink.NoneTouchMap = pastMap;
      blink.NoneTouchObj = pastObjects;
      blinker.Transport({12, 7, 0});
      EXPECT_TRUE(blinker.Movement().MoveBlink(blink, std::nullopt, &target));
      EXPECT_NEAR(blinker.X(), 9, 0.01) << pastMap << pastObjects;
      EXPECT_NEAR(blinker.Y(), 5, 0.01);
      EXPECT_NEAR(std::cos(blinker.Direction()), 1, 0.01);
    }
  }
}

// The hole covers x from 2 to 3 in the middle row, and the place behind the target, 2.5, lies in
// it. The blinker must then land on ground close by.
TEST_F(UnitMovementTest, ABlinkNeverEndsInAHole) {
  World = Voxel::DrawnWorlds::Draw({".......", ".......", ".. ....", ".......", "......."});
  InstanceUnit &blinker = At(5.5f, 2.5f), &target = At(3.5f, 2.5f);
  Zone::BlinkMove blink;
  blink.MType = Zone::BlinkMove::BlinkMoveType::MoveToTargetUnitBack;
  for (const bool pastMap : {false, true}) {
    blink.NoneTouchMap = pastMap;
    blinker.Transport({5.5f, 2.5f, 0});
    EXPECT_TRUE(blinker.Movement().MoveBlink(blink, std::nullopt, &target));
    EXPECT_FALSE(zone().Terrain().IsHole(blinker.Position())) << pastMap;
    EXPECT_NEAR(blinker.X(), target.X(), 1);
  }
  // NoneTouchMap is still true from the loop, so it is the hole alone that stops this blink of 3
  // from 5.5.
  blink.MType = Zone::BlinkMove::BlinkMoveType::MoveToForward;
  blink.NoneTouchObj = true;
  blink.Distance = 3;
  blinker.Transport({5.5f, 2.5f, 0});
  blinker.FaceTo(CMath::PI_F);
  EXPECT_TRUE(blinker.Movement().MoveBlink(blink, std::nullopt, nullptr));
  EXPECT_NEAR(blinker.X(), 3, 0.1f) << "before it";

  blink.MType = Zone::BlinkMove::BlinkMoveType::MoveToTargetUnitBack;
  Unit(3, UnitType::TYPE_TRIGGER);  // which may hang over a hole
  EXPECT_FALSE(blinker.Movement().MoveBlink(blink, std::nullopt, &At(2.5f, 2.5f, 3)));
  EXPECT_FALSE(zone().Terrain().IsHole(blinker.Position()));
}

// Ground runs from x = 1 to 6 in a single row. A blink far beyond the edge has to come back to it,
// and up to 1000 it must land near the far end.
TEST_F(UnitMovementTest, ABlinkOutOfTheWorldEndsWithinItHoweverFar) {
  World = Voxel::DrawnWorlds::Draw({"       ", " ..... ", "       "});
  InstanceUnit& blinker = At(1.5f, 1.5f);
  Zone::BlinkMove blink;
  blink.NoneTouchMap = true;
  for (const float distance : {8.0f, 1000.0f, 1e9f}) {
    blink.Distance = distance;
    blinker.Transport({1.5f, 1.5f, 0});
    EXPECT_TRUE(blinker.Movement().MoveBlink(blink, std::nullopt, nullptr));
    EXPECT_FALSE(zone().Terrain().IsHole(blinker.Position())) << distance;
    EXPECT_TRUE(distance > 1000 || blinker.X() > 5) << blinker.X();
  }
}

// The climber crosses the last step at x = 3 and meets the other body just behind it. Being turned
// aside must not put it back below; unit 3 tries the same with a low body.
TEST_F(UnitMovementTest, WhoBumpsIntoSomebodyAtTheHeadOfStairsStaysUp) {
  World = Voxel::DrawnWorlds::Draw({"123===", "123===", "123==="});
  Unit(3).BodyHeight = 0.5f;
  for (const int32_t id : {1, 3}) {
    InstanceUnit &climber = Add(id, 1, {2.95f, 1.5f, 3}), &other = Add(1, 1, {3.9f, 2.1f, 4});
    Step();
    climber.Movement().MoveBlock({0.2f, 0}, true);
    RunFor(1000);
    EXPECT_EQ(std::pair(climber.X() > 3, climber.Z()), std::pair(true, 4.f)) << id;
    climber.RemoveFromParent();
    other.RemoveFromParent();
  }
}

// By one as heavy as he, who pushes him, and by a heavier one, beside whom he has to make room himself.
TEST_F(UnitMovementTest, OnlyWhoIsThrownFallsWhereNoWayLeadsOut) {
  World = Voxel::DrawnWorlds::Draw({"44444...", "44444...", "44444..."});
  for (const int32_t other : {1, 2}) {
    for (const bool thrown : {false, true}) {
      InstanceUnit &pusher = Add(other, 1, {4.2f, 1.5f, 4}), &pushed = Add(1, 1, {4.95f, 1.5f, 4});
      Step();
      // The light pusher moves towards the edge at x = 5 and shoves the other over it. Beside the
      // heavy one the light unit itself is moved, into that body, and has to give way backwards.
      // The last argument is false for a throw, and only then may it go over.
      if (other == 1) {
        pusher.Movement().MoveImpactDistance(0, 0.2f, !thrown);
      } else {
        pushed.Movement().MoveImpactDistance(CMath::PI_F, 0.2f, !thrown);
      }
      EXPECT_EQ(pushed.X() > 5, thrown) << other;
      pusher.RemoveFromParent();
      pushed.RemoveFromParent();
    }
  }
}

// The listener transports again from inside the first Transport. When that one goes on, it must
// not put the unit back to its own goal.
TEST_F(UnitMovementTest, WhoIsTransportedOnAsSoonAsHeArrivesStaysThere) {
  InstanceUnit& traveller = At(5, 5);
  Step();
  zone().OnObjectSpaceChanged.Subscribe([&](auto&, auto&, auto*, auto*) {
    if (traveller.X() == 10) traveller.Transport({5, 20, 0});
  });
  traveller.Transport({10, 5, 0});
  EXPECT_EQ(traveller.Position(), Vector3(5, 20, 0));
}

TEST_F(UnitMovementTest, WhoSlidesAroundSomebodyStaysOnStairsAndGetsOverTheCornerOfALedge) {
  World = Voxel::DrawnWorlds::Draw({"32..", "32..", "32..", "32..", "32.."});
  const auto slide = [&](const Vector3& from, const Vector3& around, Vector2 offset) {
    InstanceUnit& walker = Add(1, 1, from);
    Add(1, 1, around);
    Step();
    walker.Movement().MoveBlock(offset, true);
    return walker.Position();
  };
  // Going 0.2 ahead leads one stair down, from 3 to 2, and the body there turns the walker aside.
  // It has to stand on that stair and not lower.
  EXPECT_EQ(slide({0.95f, 1.5f, 3}, {1.9f, 2.1f, 2}, {0.2f, 0}).Z, 2);
  // The unit behind overlaps the walker at the edge x = 2, which must not keep it from stepping
  // off.
  EXPECT_GT(slide({1.95f, 3.95f, 2}, {1.3f, 3.4f, 2}, {0.1f, 0.1f}).X, 2);
}

// Rising at 10 against a pull of 20 takes half a second up and half down, and 4 a second leads
// from x = 5 to 9. At 500 ms it is about 2.5 high. A move order in the air is refused.
TEST_F(UnitMovementTest, AJumpComesDownFurtherOn) {
  InstanceUnit& jumper = At(5, 5);
  jumper.Movement().StartJumpState(0, 4, 10.0f, 20.0f);
  RunFor(500);
  EXPECT_GT(jumper.Z(), 2);
  EXPECT_FALSE(jumper.StartMoveTo({1, 1, 0}));
  EXPECT_TRUE(RunUntil([&] { return jumper.CurrentActionStatus() == UnitActionStatus::Idle; }, 1000));
  EXPECT_EQ(jumper.Z(), 0);
  EXPECT_NEAR(jumper.X(), 9, 0.6);
}

// The client asks for a speed of 100 both ways. The unit goes back by one second of its own speed
// and no more, and rises no higher than 3.
TEST_F(UnitMovementTest, AFlyerKeepsToItsCeilingAndItsSpeedWhateverTheClientAsks) {
  InstanceUnit& flyer = At(15, 5);
  flyer.Components().GetOrAddComponentAs<ZeroGravityFlyComponent>()->Start(0, 0, 3);
  Step();
  Zone::UnitAxis3DAction axis;
  axis.distance = 1;
  axis.XYControlSpeed = -100;
  axis.ZControlSpeed = 100;
  for (int32_t i = 0; i < 20; ++i) flyer.Movement().PreAxisZeroGravity(&axis, kStepMS);
  EXPECT_NEAR(flyer.X(), 15 - flyer.MoveSpeedSEC(), 0.01);
  EXPECT_NEAR(flyer.Z(), 3, 0.01);
}

// The wall is 20 high, and a lower bound of 22 lifts the flyer above it at once. With the bound
// eased to 21 it follows its target across, stops 1 short of it and stays at that height.
TEST_F(UnitMovementTest, AFlyerCrossesTheWallThatStopsAWalker) {
  InstanceUnit& flyer = At(15, 5);
  const auto flight = flyer.Components().GetOrAddComponentAs<ZeroGravityFlyComponent>();
  flight->Start(0, 22, 25);
  Step();
  EXPECT_NEAR(flyer.Z(), 22, 0.01);
  flight->Start(0, 21, 25);
  flyer.StartFollowTo(At(25, 5));
  RunFor(4000);
  EXPECT_NEAR(flyer.X(), 24, 0.3);
  EXPECT_NEAR(flyer.Z(), 21, 0.01) << "as low as it may";
  EXPECT_EQ(flyer.CurrentActionStatus(), UnitActionStatus::Idle);
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
