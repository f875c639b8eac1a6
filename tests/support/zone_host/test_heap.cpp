/*
 * Crowds one hundred units onto one spot of a test zone and counts the bodies that touch. The
 * constructor adds them there, or adds them on a grid and has hits drag them in; Leave orders them
 * back to the grid, and Overlaps measures the crowd at any moment.
 */
#include "support/zone_host/test_heap.h"

#include "zone/host/combat/attack_source.h"

namespace QuarnCore::Game3D::Host {

namespace {

constexpr Vector3 kSpot{32, 32, 0};

// Ten places to a row, 5 apart: guard 37 gets x = 5 + 5 * 7 = 40 and y = 5 + 5 * 3 = 20.
Vector3 PlaceOf(size_t guard) {
  return {5.0f + 5 * static_cast<float>(guard % 10), 5.0f + 5 * static_cast<float>(guard / 10), 0};
}

}  // namespace

TestHeap::TestHeap(Cause cause) {
  Unit(1, UnitType::TYPE_MONSTER);
  for (size_t i = 0; i < 100; ++i) guards_.push_back(&Add(1, 1, cause == Cause::Placed ? kSpot : PlaceOf(i)));
  Step();
  if (cause == Cause::Pulled) PullTogether();
}

void TestHeap::PullTogether() {
  Unit(2).BaseSkillID = MeleeSkill(1, 1);
  InstanceUnit& puller = Add(2, 2, kSpot);
  const auto pull = Attack(1);
  pull->MaskDamage = true;
  pull->HitMoveMType = Zone::AttackProp::HitMoveType::ToSenderCenter;
  pull->HitMove = New<Zone::StartMove>();
  pull->HitMove->SpeedSEC = 80;
  pull->HitMove->KeepTimeMS = 1000;
  pull->HitMove->IsNoneTouch = true;
  AttackSource blow(*puller.Skills().DefaultSkillState(), pull);
  for (InstanceUnit* guard : guards_) guard->doHitAttack(puller, blow);
  RunFor(900);
  puller.RemoveFromParent();
}

void TestHeap::Leave(int32_t intervalMS) {
  // Orders go out on the first call and on every tenth after it; the calls between only step.
  const bool ordered = steps_++ % 10 == 0;
  for (size_t i = 0; ordered && i < guards_.size(); ++i) guards_[i]->StartMoveTo(PlaceOf(i));
  Step(intervalMS);
}

int32_t TestHeap::Overlaps() {
  int32_t pairs = 0;
  for (const InstanceUnit* one : guards_) {
    // Comparing the addresses counts a pair once and leaves out a guard with itself.
    for (const InstanceUnit* other : guards_) pairs += one < other && ZoneSpace::TouchObject2(*one, *other);
  }
  return pairs;
}

}  // namespace QuarnCore::Game3D::Host
