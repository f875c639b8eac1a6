#pragma once

#include <optional>

#include "core/time/time_expire.h"
#include "zone/data/vectors/vectors.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Where a spell starts, and how it flies, grows, seeks or follows what it is bound to. It ends the spell when that
// bond breaks.
class SpellMotion {
 public:
  SpellMotion(InstanceSpell& spell, const SpellTemplate& info)
      : spell_(spell), info_(info), mDistance(info.Distance), mSpeed(info.MSpeedSEC) {}

  float Speed() const { return mSpeed; }
  // The present length of a strip or a line.
  float Distance() const { return mDistance; }
  // Where the spell was when this step began.
  const Vector3& PrevPos() const { return mPrvePos; }
  // A cannon has arrived.
  bool Finish() const { return mFinish; }
  // It follows the floor, up and down its steps.
  bool RidesFloor() const;
  // On the floor, and something is in its way that it can't get past.
  bool IsBlocked() const { return mBlocked; }

  // Once, when the spell is added.
  void Place();
  void Update();

 private:
  // ---- The start (spell_placement.cpp) ----
  Vector::Polar2 LeaveMuzzle(Vector3& start) const;
  void AnchorToTerrain(Vector3& start);
  void PlaceByKind(Vector3& start, Vector::Polar2 muzzle);
  void PlaceSeekerMissile(Vector3& start, Vector::Polar2 muzzle);
  void BeginSeeking();
  Vector3 GetBindingPos(const InstanceZoneObject& target) const;
  InstanceUnit* seekAttackable(float range, SpellTemplate::SeekingExpect expect) const;

  // ---- The step ----
  void MoveByKind();
  float StepLength() const;
  void FlyStraight();
  bool FlyToward(const Vector3& point);
  void FlyAsMissile();
  void FlyAsCannon();
  void FlyAsSeeker();
  bool SeekWhenReady();
  void AnnounceLock();
  void Grow();
  void Follow(InstanceZoneObject* bound, bool holds);
  void StretchChain();
  void TestBond(InstanceZoneObject& bound);
  bool UnitKeepsBond(const InstanceUnit& unit) const;
  void Face();

  InstanceSpell& spell_;
  const SpellTemplate& info_;
  Vector3 mStartPos;
  Vector3 mPrvePos;
  float mLaunchDirection = 0;  // the course of straight flight, however the body spins
  float mDistance;
  float mSpeed;
  bool mFinish = false;
  bool mBlocked = false;
  std::optional<Vector::Polar2> mBindingOffset;
  std::optional<TimeExpire> mSeekingCooldownTime;
  const VoxelLayer* mCurrentLayer = nullptr;
};

}  // namespace QuarnCore::Game3D::Host
