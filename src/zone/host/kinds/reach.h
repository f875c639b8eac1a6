#pragma once

#include <functional>
#include <map>

#include "core/function_ref.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Says whom a unit can get at, by the ground, its skills and its leash of now, and remembers only what these don't
// explain: that bodies have barred a way, or that loot was not to be had.
//
// It can get at everybody until a walk to him was in vain. From then on one of its skills has to reach him, or it needs
// a way or a straight walk to him, and a rest before it tries: the farther he is, the longer, so that it gets past.
class Reach {
 public:
  explicit Reach(const InstanceUnit& unit) : unit_(unit) {}

  // An answer about whom it has let go holds for a second.
  bool CanGetAt(const InstanceZoneObject& object) const;
  // After a walk in vain.
  void LetGo(const InstanceZoneObject& object);
  // After one that bodies have ended: of all around whom it doesn't reach, since one gate may bar them all.
  void LetGoOfAllAround();
  // For whom a body holds up on his way: the nearest that suits and that he can strike at once, or after a step or two.
  InstanceUnit* FindAtHand(FunctionRef<bool(const InstanceUnit&)> suits) const;
  // For an order that comes before what it knows.
  void TryAgain(const InstanceZoneObject& object);
  // After it was called back from its way: from now on one counts, also to those it has yet to try, only when it stays
  // on allowed ground.
  void KeepTo(std::function<bool(const Vector3&)> allowed) { is_allowed_ = std::move(allowed); }
  // Not for one that is rooted. Bodies on the way don't count.
  bool HasWayTo(const InstanceZonePosition& place) const;

 private:
  struct Failure {
    int64_t timeMS;
    int64_t askedMS;
    bool answer;
  };

  bool Strikes(const InstanceZoneObject& object) const;
  bool HasRested(const InstanceZoneObject& object, int64_t timeMS) const;
  // By a way, or straight ahead into reach.
  bool LeadsTo(const InstanceZoneObject& object) const;
  Vector3 EndOfStraightWalk(const Vector3& target) const;

  const InstanceUnit& unit_;
  mutable std::map<uint32_t, Failure> failures_;  // by ID
  std::function<bool(const Vector3&)> is_allowed_;
};

}  // namespace QuarnCore::Game3D::Host
