/*
 * Moves bodies over small maps drawn as text and compares the result, the position, the current
 * layer and the events raised. A body enters the world first, since its layer comes from there,
 * and then gets a speed or a target. The tests cover single steps, walks along a found path,
 * straight lines over several cells, and falling or rising with time. The last test moves a bare
 * position and layer over the same kind of terrain without a body.
 */
#include "voxel/bodies/voxel_object.h"

#include <gtest/gtest.h>

#include "core/numbers/random.h"
#include "support/voxel/test_worlds.h"
#include "voxel/bodies/voxel_motion.h"

namespace QuarnCore::Voxel::Data {
namespace {

using TestWorlds::Draw;
using enum VoxelObject::MoveResult;

// EnterWorld lifts a body that starts below the surface: with the default z of 0 it stands at 5 on
// a cell drawn as 5.
Ref<VoxelObject> BodyOn(const Ref<VoxelWorld>& world, const Vector3& pos = {0.5f, 0.5f, 0}) {
  auto body = New<VoxelObject>(pos);
  body->EnterWorld(world);
  return body;
}

TEST(VoxelObjectTest, StepsSlidesAndCrosses) {
  const struct {
    std::vector<std::string> map;
    Vector2 target;
    // With true the body follows a small drop, so leaving a 1 for a 0 ends at z 0; with false it
    // stays at z 1. A drop of 5 keeps its height either way.
    bool land;
    float speedZ;
    VoxelObject::MoveResult result;
    // Blocked does not mean unmoved: the body rising at speed 1 cannot step onto the 1 and keeps x
    // at 0.5, but still takes the y of 0.75 inside its own cell.
    Vector3 after;
  } cases[] = {
      {{"."}, {-0.75f, 0.25f}, true, 0, MoveSmooth, {-0.75f, 0.25f, 0}},
      {{".1"}, {1.5f, 0.75f}, true, 0, MoveSmooth, {1.5f, 0.75f, 1}},
      {{".1"}, {1.5f, 0.75f}, true, 1, Blocked, {0.5f, 0.75f, 0}},
      {{"1."}, {1.5f, 0.5f}, true, 0, MoveSmooth, {1.5f, 0.5f, 0}},
      {{"1."}, {1.5f, 0.5f}, false, 0, MoveSmooth, {1.5f, 0.5f, 1}},
      {{"..", ".#"}, {1.25f, 1.25f}, true, 0, MoveTouchY, {1.25f, 0.5f, 0}},
      {{".#", ".#"}, {1.25f, 1.25f}, true, 0, MoveTouchX, {0.5f, 1.25f, 0}},
      {{".#", "##"}, {1.25f, 1.25f}, true, 0, Blocked, {0.5f, 0.5f, 0}},
      {{".~"}, {1.5f, 0.5f}, true, 0, MoveSmooth, {1.5f, 0.5f, 0}},
      {{"5."}, {1.5f, 0.5f}, true, 0, MoveCross, {1.5f, 0.5f, 5}},
      {{"5~"}, {1.5f, 0.5f}, true, 0, Blocked, {0.5f, 0.5f, 5}},
      {{"5~"}, {1.5f, 0.5f}, false, 0, MoveCross, {1.5f, 0.5f, 5}},
      {{".#~"}, {2.5f, 0.5f}, true, 0, MoveCross, {2.5f, 0.5f, 0}},
      {{"..#"}, {2.5f, 0.75f}, true, 0, Blocked, {0.5f, 0.5f, 0}},
      {{"."}, {INFINITY, 0.5f}, true, 0, Blocked, {0.5f, 0.5f, 0}},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    const auto body = BodyOn(Draw(each.map));
    int changes = 0;
    body->OnLayerChanged.Subscribe([&](auto...) { ++changes; });
    body->Jump(each.speedZ);
    EXPECT_EQ(body->TryMoveToNext3D(each.target, each.land), each.result);
    EXPECT_EQ(body->Position(), each.after);
    EXPECT_EQ(body->CurrentLayer()->OwnerCell, body->Terrain().FindCellByPos(each.after));
    // The comparison counts as 0 or 1, so leaving the start cell must raise exactly one event,
    // even when the body crosses two cells to x 2.5.
    EXPECT_EQ(changes, each.after.X > 1 || each.after.Y > 1);
  }
}

TEST(VoxelObjectTest, IsBlockedOverAHole) {
  const auto body = BodyOn(Draw({" ."}));
  EXPECT_EQ(body->TryMoveOffset({1, 0}, true), Blocked);
  body->MoveNoTouch({1, 0});
  EXPECT_EQ(body->MidAir(), 0);
  body->Transport(Vector3(0.5f, 0.5f, 3));
  body->Jump(4);
  body->Update(100);
  EXPECT_EQ(body->TryMoveLerp(0, 1, true), Blocked);
  EXPECT_TRUE(body->Z() == 3 && body->SpeedZ() == 0 && !body->MidAir());
}

TEST(VoxelObjectTest, FallsBumpsAndFlies) {
  const auto body = BodyOn(Draw({"=="}), {0.5f, 0.5f, 0.1f});
  std::vector<float> landings, bumps;
  body->OnFallenDown.Subscribe([&](VoxelObject*, float speed) { landings.push_back(speed); });
  body->OnBumpHead.Subscribe([&](VoxelObject*, float speed) { bumps.push_back(speed); });
  // In 0.1 s the height falls by 0.5 * 0.1 to 0.05, using the speed from before gravity; then
  // gravity takes 9.8 * 0.1 off the speed, giving -1.48.
  body->Jump(-0.5f);
  body->Update(100);
  EXPECT_FLOAT_EQ(body->Z(), 0.05f);
  EXPECT_FLOAT_EQ(body->SpeedZ(), -1.48f);
  body->Jump(-10);
  body->Update(100);
  EXPECT_FALSE(body->IsMidair());
  // A rise of 2 would pass the bridge, whose underside is at 3. The body stops 1.8 below that, at
  // 1.2, and reports the 20 it arrived with.
  body->Jump(20);
  body->Update(100);
  EXPECT_TRUE(body->Z() == 3 - 1.8f && body->SpeedZ() == 0);
  EXPECT_EQ(landings, std::vector{-10.f});
  EXPECT_EQ(bumps, std::vector{20.f});

  body->Fly(50);
  EXPECT_EQ(body->Z(), 3);
  // Height alone does not change the layer: at 4 within its own column the body still belongs to
  // the ground, and entering the next column puts it on the bridge.
  body->Transport(Vector3(0.25f, 0.5f, 4));
  EXPECT_EQ(body->CurrentLayer()->Layer, 0);
  body->MoveNoTouch({1, 0});
  EXPECT_EQ(body->CurrentLayer()->Layer, 1);
}

TEST(VoxelObjectTest, FollowsAPathWithTheRestOfItsStep) {
  const auto world = Draw({"...", "##.", "..."}, {.finder = TestWorlds::Finder::Layers});
  const auto body = BodyOn(world);
  auto path = world->PathFinder->FindPathByPos(body->Position(), {0.5f, 2.5f, 0}, nullptr);
  // The first point of the path is where the body stands, so the whole 0.75 goes towards the
  // second, from x 0.5 to 1.25.
  EXPECT_EQ(body->TryMoveToPath(path, 0.75f, true), MoveSmooth);
  EXPECT_EQ(body->Position(), Vector3(1.25f, 0.5f, 0));
  // About 4.1 of the way is left, or 11 steps of 0.4, so 20 is ample. Arriving clears path and
  // ends the loop, because a finished path answers Blocked.
  for (int i = 0; i < 20 && path; ++i) EXPECT_NE(body->TryMoveToPath(path, 0.4f, true), Blocked);
  EXPECT_EQ(body->Position(), Vector3(0.5f, 2.5f, 0));
  EXPECT_EQ(body->TryMoveToPath(path, 1, true), Blocked);

  path = world->PathFinder->FindPathByPos({0.5f, 0.5f, 0}, {1.5f, 0.5f, 0}, nullptr);
  EXPECT_EQ(body->TryMoveToPath(path, 1, true), Blocked);
  EXPECT_FALSE(path);
}

TEST(VoxelObjectTest, AStraightMoveEndsWhereItEnteredItsLastCell) {
  const auto world = Draw({".12#", "...."});
  const VoxelLayer* start = world->Terrain->GetVoxelLayer(0, 0, 0);
  const VoxelLayer* touched;
  const auto body = BodyOn(world, {0.75f, 0.5f, 0});
  body->OnLayerChanged.Subscribe([&](VoxelObject*, const VoxelLayer* from, auto) { EXPECT_EQ(from, start); });
  body->Jump(1);

  const auto diagonal = body->Clone();
  EXPECT_EQ(diagonal->MoveLinearTo2D({1.4f, 1.4f}, touched), MoveCross);
  const auto stopped = body->Clone();
  EXPECT_EQ(stopped->MoveLinearTo2D({9, 0.5f}, touched), Blocked);
  EXPECT_EQ(touched, world->Terrain->GetVoxelLayer(3, 0, 0));
  EXPECT_EQ(body->MoveLinearTo2D({2.9f, 0.5f}, touched), MoveCross);
  // The target 2.9 and the end 2.25 lie in the same cell; the height is 2 because the body climbed
  // the 1 and the 2 on its way.
  EXPECT_EQ(body->Position(), Vector3(2.25f, 0.5f, 2));

  const auto corner = BodyOn(world);
  EXPECT_EQ(corner->MoveLinearTo2D({1.5f, 1.5f}, touched), MoveCross);
  EXPECT_EQ(corner->CurrentLayer(), world->Terrain->GetVoxelLayer(1, 1, 0));
  EXPECT_EQ(corner->Z(), 0);
}

TEST(VoxelObjectTest, AStraightMoveSlipsBetweenNoTwoWalls) {
  const auto world = Draw({"..#.", ".#..", "#..."});
  const auto body = BodyOn(world, {1.7f, 0.7f, 0});
  const VoxelLayer* touched;
  // Along this line x - y stays 1, so it meets the corner (2, 1) where the walls of cells (2, 0)
  // and (1, 1) touch. The target cell is free, but the body may not pass between them.
  EXPECT_EQ(body->MoveLinearTo2D({2.4f, 1.4f}, touched), Blocked);
  EXPECT_EQ(body->Position(), Vector3(1.7f, 0.7f, 0));
  EXPECT_EQ(body->CurrentLayer(), world->Terrain->GetVoxelLayer(1, 0, 0));
  EXPECT_EQ(touched, world->Terrain->GetVoxelLayer(1, 1, 0));
}

TEST(VoxelObjectTest, AHandlerMayTakeItOutOfTheWorld) {
  const auto body = BodyOn(TestWorlds::Flat(5, 1));
  body->OnLayerChanged.Subscribe([](VoxelObject* self, auto...) { self->LeaveWorld(); });
  // Not initialised, so the move has to write it, as null here, even though the handler cuts the
  // move short.
  const VoxelLayer* touched;
  EXPECT_EQ(body->MoveLinearTo2D({4.5f, 0.5f}, touched), Blocked);
  EXPECT_FALSE(body->CurrentLayer() || touched);
}

// Also a body so fast that it takes the two cells in one step.
TEST(VoxelObjectTest, LevelGroundIsNoLedgeThoughNoPathIsSearchedOverIt) {
  const auto ends = [](const std::string& map, Vector2 target, bool straight) {
    const auto body = BodyOn(Draw({map}), {0.5f, 0.5f, map[0] == '4' ? 4.f : 0.f});
    // Declared after the body, so it lasts through the move in the return line and is destroyed
    // before the body.
    const KeepOffLedges keeps(*body, body->CurrentLayer());
    const VoxelLayer* touched;
    return straight ? body->MoveLinearTo2D(target, touched) : body->TryMoveToNext3D(target, true);
  };
  for (const bool straight : {false, true}) {
    EXPECT_EQ(ends("..~~.", {2.5f, 0.5f}, straight), MoveCross) << straight;
    EXPECT_EQ(ends("44~~4", {2.5f, 0.5f}, straight), Blocked) << straight;
  }
}

TEST(VoxelObjectTest, RandomPlacesAreReachedInAStraightLine) {
  const auto world = Draw({"...#..", "...#..", "...#.."});
  PseudoRandom random(3), twin(3);
  const VoxelLayer* centre = world->Terrain->GetVoxelLayer(1, 1, 0);
  int elsewhere = 0;
  for (int i = 0; i < 40; ++i) {
    const VoxelLayer* layer = i % 2 ? world->FindNearRandomMoveableNode(random, centre, 5)
                                    : world->FindNearRandomMoveableNodeRect(random, centre->UpwardCenterPos(), 9, 0);
    EXPECT_TRUE(layer->X() < 3 && (i % 2 || layer->Y() == 1));
    elsewhere += layer != centre;
    // Two draws for each place sought. If a search took more or fewer in total, the generators
    // would disagree after the loop.
    twin.NextDouble(), twin.NextDouble();
  }
  EXPECT_GT(elsewhere, 20);
  EXPECT_EQ(random.NextDouble(), twin.NextDouble());
}

TEST(VoxelMotionTest, SpellsGlideAndAnswerTrueOnlyForAJump) {
  const auto terrain = Draw({".#1", "1#."})->Terrain;
  const struct {
    Vector2 target;
    bool answer;
    Vector3 after;
  } cases[] = {
      {{0.5f, 1.5f}, false, {0.5f, 1.5f, 1}}, {{1.5f, 0.75f}, false, {0.5f, 0.75f, 0}},
      {{1.5f, 1.5f}, false, {0.5f, 1.5f, 1}}, {{2.5f, 0.5f}, true, {2.5f, 0.5f, 1}},
      {{7, 0.75f}, false, {0.5f, 0.5f, 0}},
  };
  for (const auto& each : cases) {
    Vector3 pos(0.5f, 0.5f, 0);
    const VoxelLayer* layer = terrain->GetVoxelLayer(0, 0, 0);
    EXPECT_EQ(VoxelMotion::TryMoveSpellOnFloor(*terrain, pos, layer, each.target), each.answer);
    EXPECT_EQ(pos, each.after);
    EXPECT_EQ(layer, terrain->GetVoxelLayerByPos(pos));
  }
  const VoxelLayer* layer;
  // Cell (2, 0) has height 1: a step up of exactly 1 is taken, one of 1.01 is refused.
  Vector3 within(2.5f, 0.5f, 0), tooLow(2.5f, 0.5f, -0.01f);
  EXPECT_TRUE(VoxelMotion::TryMoveTo(*terrain, within, layer) && within.Z == 1);
  EXPECT_TRUE(!VoxelMotion::TryMoveTo(*terrain, tooLow, layer) && layer);
}

}  // namespace
}  // namespace QuarnCore::Voxel::Data
