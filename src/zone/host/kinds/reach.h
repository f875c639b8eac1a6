#pragma once

#include <functional>

#include "core/collections/hash_map.h"
#include "core/function_ref.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Says whom a unit can get at, by the ground, its skills and its leash of now, and whom it has failed with before.
//
// It sets out for everybody until a walk was in vain. From then on it looks first: one of its skills has to reach him,
// or a way or a straight walk has to lead there. Whom it has failed with comes last, and only after a rest.
class Reach {
 public:
  static constexpr int64_t kNever = INT32_MIN;

  explicit Reach(const InstanceUnit& unit) : unit_(unit) {}

  // Once it looks first, an answer holds for a second.
  bool CanGetAt(const InstanceZoneObject& object) const;
  // When it last failed with him; never, if it strikes him from here. Who chooses takes the longest ago first.
  int64_t FailedMS(const InstanceZoneObject& object) const;
  // After a walk in vain. Where bodies bar the way to him, they bar it to those behind him, too.
  void LetGo(const InstanceZoneObject& object, bool bodiesBar);
  // When he comes into view, hurts it, or a neighbour raises the alarm.
  void Notice(const InstanceZoneObject& enemy);
  // For whom a body holds up on his way: the nearest that suits and that he can strike at once, or after a step or two.
  InstanceUnit* FindAtHand(FunctionRef<bool(const InstanceUnit&)> suits) const;
  // For an order that comes before what it knows.
  void Forget();
  // Whether it has something else to do than to fight, such as a march: whom it has failed with draws it back later.
  void SetBusy(bool busy) { is_busy_ = busy; }
  bool IsBusy() const { return is_busy_; }
  // After it was called back from its way: from now on one counts only when it stays on allowed ground.
  void KeepTo(std::function<bool(const Vector3&)> allowed) { is_allowed_ = std::move(allowed); }
  // By a way, or straight ahead into reach. Bodies on the way don't count.
  bool LeadsTo(const InstanceZoneObject& object) const;
  // Not for one that is rooted.
  bool HasWayTo(const InstanceZonePosition& place) const;

 private:
  struct Known {
    int64_t failedMS = kNever;
    int64_t askedMS = kNever;
    bool answer = false;
    int64_t noticedMS = kNever;  // since it failed
  };

  Known& Recall(const InstanceZoneObject& object) const;
  bool Strikes(const InstanceZoneObject& object) const;
  bool HasRested(const InstanceZoneObject& object, const Known& known) const;
  Vector3 EndOfStraightWalk(const Vector3& target) const;

  const InstanceUnit& unit_;
  mutable HashMap<uint32_t, Known> known_;  // by ID
  int64_t failedMS_ = kNever;               // with anybody
  bool is_busy_ = false;
  std::function<bool(const Vector3&)> is_allowed_;
};

}  // namespace QuarnCore::Game3D::Host
