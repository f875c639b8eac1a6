/*
 * Checks how angles become rotations and back, and how positions, turns and scales pass from a
 * parent to its child, including when the child changes parents.
 */
#include "engine/scene/transform.h"

#include <gtest/gtest.h>

#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

TEST(RotationsTest, AnglesTurnAboutZThenXThenY) {
  const auto turned = [](Vector3 point, Vector3 angles) {
    return Vector3::Transform(point, Rotations::FromAngles(angles));
  };
  EXPECT_PRED2(Near, turned(Vector3::UnitZ, {0, 90, 0}), Vector3::UnitX);
  EXPECT_PRED2(Near, turned(Vector3::UnitX, {90, 90, 90}), Vector3::UnitX);  // x to y, y to z, z to x
  // At 90 and 270 about x the other two turns share an axis, so only their combination can be
  // recovered; these cases put it in y and expect z to be 0.
  for (const Vector3 angles : {Vector3(10, 200, 350), Vector3(300, 0, 45), Vector3(90, 30, 0), Vector3(270, 30, 0)}) {
    EXPECT_PRED2(Near, Rotations::ToAngles(Rotations::FromAngles(angles)), angles);
  }
  for (const Vector3 way : {Vector3(1, 2, -3), Vector3(0, 1, 0), Vector3(0, -2, 0), Vector3(0, 0, -1)}) {
    EXPECT_PRED2(Near, Vector3::Transform(Vector3::UnitZ, Rotations::Looking(way)), DirectionOf(way));
  }
}

TEST(TransformTest, AParentMovesTurnsAndMirrorsItsChild) {
  TestEngine engine;
  const auto parent = SceneObject::Create("parent")->GetTransform();
  parent->SetPosition({10, 0, 0});
  parent->SetAngles({0, 90, 0});
  parent->SetLocalScale({-2, 2, 2});
  const auto child = SceneObject::Create("child")->GetTransform();
  child->SetPosition({1, 1, 0});

  child->SetParent(parent, Transform::Keep::Local);
  // The local (1, 1, 0) scales to (-2, 2, 0), turns about y to (0, 2, 2) and moves by 10 along x.
  EXPECT_PRED2(Near, child->Position(), Vector3(10, 2, 2));
  EXPECT_PRED2(Near, child->Forward(), Vector3::UnitX);

  // Without Keep::Local the child keeps its place in the world, so its local values change to
  // match.
  child->SetParent(nullptr);
  EXPECT_PRED2(Near, child->LocalPosition(), Vector3(10, 2, 2));
  EXPECT_PRED2(Near, child->LocalScale(), Vector3(-2, 2, 2));
  child->SetParent(parent);
  EXPECT_PRED2(Near, child->LocalPosition(), Vector3(1, 1, 0));
  EXPECT_PRED2(Near, child->LocalScale(), Vector3::One);
  EXPECT_PRED2(Near, child->LocalAngles(), Vector3::Zero);

  child->LookAt({10, 2, -5});
  EXPECT_PRED2(Near, child->Angles(), Vector3(0, 180, 0));
  EXPECT_THROW(parent->SetParent(child), InvalidOperationError);
}

}  // namespace
}  // namespace QuarnCore::Engine
