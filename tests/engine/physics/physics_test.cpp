/*
 * Tests shapes against each other as plain geometry, then lets colliders meet in a running engine.
 * There, probes turn contact calls into lines of text, and each step returns the lines it caused
 * in the order they came. A pair is reported when one of its objects has a body; both sides then
 * hear of it if they listen. Rays are cast without a step.
 */
#include "engine/physics/physics.h"

#include <gtest/gtest.h>

#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

TEST(SolidTest, OverlapsFollowTheTrueShapes) {
  // The size is measured from the centre, so a box is 2 wide and, turned by 45 degrees, reaches
  // 1.41 along the axis. That is why 2.3 apart is too far for straight boxes but not for a turned
  // one.
  const auto box = [](Vector3 at, Vector3 angles = {}) {
    return Solid::Box(at, Rotations::FromAngles(angles), Vector3::One);
  };
  // The line inside reaches 1 from the centre and the radius adds 0.5, so two upright capsules
  // touch end to end at up to 3.
  const auto capsule = [](Vector3 at, Vector3 angles = {}) {
    return Solid::Capsule(at, Rotations::FromAngles(angles), 1, 0.5f);
  };
  // In the third case the boxes overlap along x and z taken singly. Along the diagonal, however,
  // the centres are 2.83 apart and the shapes reach 1.41 + 1 = 2.41, so an axis-aligned check
  // alone would be wrong.
  const std::tuple<Solid, Solid, bool> cases[] = {
      {box({}), box({2.3f, 0, 0}), false},
      {box({}), box({2.3f, 0, 0}, {0, 45, 0}), true},
      {box({}), box({2, 0, 2}, {0, 45, 0}), false},
      {box({}), capsule({1.4f, 0, 0}), true},
      {box({}), capsule({1.4f, 0, 1.4f}), false},  // past the edge
      {box({}), capsule({2.4f, 0, 0}, {0, 0, 90}), true},
      {capsule({}), capsule({0, 2.9f, 0}), true},
      {capsule({}), capsule({0.8f, 2.8f, 0}), false},  // the caps are round
      {capsule({}), capsule({0, 0, 0.9f}, {0, 0, 90}), true},
  };
  // Each pair is asked both ways round, since the answer must not depend on the order; the index
  // names the failing case.
  for (const auto& item : cases) {
    const auto& [a, b, overlap] = item;
    EXPECT_EQ(a.Overlaps(b), overlap) << &item - cases;
    EXPECT_EQ(b.Overlaps(a), overlap) << &item - cases;
  }
}

struct PhysicsTest : testing::Test {
  template <class Shape>
  Ref<Shape> Place(std::string name, Vector3 at) {
    const auto object = SceneObject::Create(name);
    object->GetTransform()->SetPosition(at);
    Listen(*object);
    return object->Add<Shape>();
  }
  // Contact calls carry the other object's name after a space, which separates them from calls
  // such as update. The trap destroys the soldier from within its handler, while the step is still
  // handing out contacts.
  void Listen(SceneObject& object) {
    object.Add<Probe>([this](Probe& probe, const std::string& call) {
      if (call.find(' ') == std::string::npos) return;
      calls.push_back(probe.Name() + ": " + call);
      if (probe.Name() == "trap") DestroyNow(SceneObject::Find("soldier"));
    });
  }
  // Empties the list as it returns it, so each comparison covers one step.
  Texts StepCalls() {
    engine.Step();
    return std::exchange(calls, {});
  }

  Texts calls;
  TestEngine engine;
};

TEST_F(PhysicsTest, BothSidesLearnOfEnterStayAndExitWhereOneHasABody) {
  Place<BoxCollider>("gate", {})->IsTrigger = true;
  // Overlaps the gate from the start, but neither has a body, so the first step is silent.
  Place<BoxCollider>("wall", {0.5f, 0, 0});
  const auto body = Place<CapsuleCollider>("soldier", {-5, 0, 0})->Owner()->Add<Body>();
  EXPECT_EQ(StepCalls(), Texts{});
  // At 0.9 from the gate and 1.4 from the wall, the soldier touches the gate alone. The next move
  // swaps the distances, and exits are told before enters.
  body->MoveTo({-0.9f, 0, 0});
  EXPECT_EQ(StepCalls(), (Texts{"gate: trigger enter soldier", "soldier: trigger enter gate"}));
  EXPECT_EQ(StepCalls(), (Texts{"gate: trigger stay soldier", "soldier: trigger stay gate"}));
  body->MoveTo({1.4f, 0, 0});
  EXPECT_EQ(StepCalls(), (Texts{"gate: trigger exit soldier", "soldier: trigger exit gate",
                                "wall: contact enter soldier", "soldier: contact enter wall"}));
}

TEST_F(PhysicsTest, ALatecomerHearsWhatItsObjectStillTouches) {
  const auto quiet = SceneObject::Create("quiet");
  quiet->Add<BoxCollider>();
  Place<BoxCollider>("gate", {})->Owner()->Add<Body>();
  EXPECT_EQ(StepCalls(), Texts{"gate: contact enter quiet"});
  EXPECT_EQ(StepCalls(), Texts{"gate: contact stay quiet"});
  // The touch is two steps old by now, so the new listener starts with stay and gets no enter.
  Listen(*quiet);
  EXPECT_EQ(StepCalls(), (Texts{"quiet: contact stay gate", "gate: contact stay quiet"}));
}

TEST_F(PhysicsTest, WhatAHandlerDestroysEntersNothingElse) {
  Place<BoxCollider>("trap", {});
  Place<BoxCollider>("gate", {});
  Place<CapsuleCollider>("soldier", {})->Owner()->Add<Body>();
  // The soldier is gone before its own call and before the gate's turn, so both are dropped. The
  // trap, which was told of the enter, still gets its exit one step later.
  EXPECT_EQ(StepCalls(), Texts{"trap: contact enter soldier"});
  EXPECT_EQ(StepCalls(), Texts{"trap: contact exit soldier"});
}

TEST_F(PhysicsTest, ARayHitsTheNearestOfItsLayers) {
  const auto far = Place<MeshCollider>("far", {0, 0, 10});
  far->GetTransform()->SetLocalScale({4, 4, 4});
  const auto near = Place<CapsuleCollider>("near", {0, 0, 5});
  near->Owner()->SetLayer(3);
  const Geometry::Ray ray({0.3f, 0, 0}, {0, 0, 2});
  // The ray passes 0.3 beside the axis of a capsule of radius 0.5, so it meets the surface 0.4
  // before the centre, at 4.6.
  EXPECT_PRED2(Near, Physics::Cast(ray).value().Point, Vector3(0.3f, 0, 4.6f));
  // The mask has one bit per layer; 1 stands for layer 0 and passes over the capsule on layer 3.
  EXPECT_EQ(Physics::Cast(ray, 100, 1).value().Hit, far);
  EXPECT_FLOAT_EQ(Physics::Cast({{0.6f, 0, 0}, {0, 0, 1}}).value().Distance, 8);
  // The range is in units, not in multiples of the direction: 4 falls short of 4.6, whereas 4 * 2
  // would reach it.
  EXPECT_FALSE(Physics::Cast(ray, 4));
  EXPECT_FALSE(Physics::Cast({{}, {0, 0, -1}}));
}

}  // namespace
}  // namespace QuarnCore::Engine
