#pragma once

#include <functional>
#include <optional>

#include "core/time/time_expire.h"
#include "core/time/time_interval.h"
#include "zone/host/objects/instance_zone_position.h"
#include "zone/host/states/state.h"
#include "zone/host/unit/movement/move_ai.h"

namespace QuarnCore::Game3D::Host {

// Walks after a target until it is within the smaller range, and stands until it has left the larger one.
class StateFollow : public State {
 public:
  enum class MoveState : uint8_t { Hold = 0, Move = 1 };
  using OnNoWayAction = std::function<void(InstanceUnit&, InstanceZonePosition& target)>;

  // The last step reached the end of the way, but not the target.
  bool IsCanNotPass = false;

  bool onBlock(State&) override { return true; }
  InstanceZonePosition& Target() const { return *target; }
  MoveState FollowState() const { return state; }
  const Ref<IVoxelWayPoint>& NextPath() const { return moveAI.NextPath(); }
  // Also for a unit that would have to move, but has no speed.
  bool IsNoWay() const;
  // There is a way, but bodies bar it.
  bool IsShutIn() const { return moveAI.IsShutIn(); }
  // Whether another body than the target's has stopped its last step, also while it pauses there.
  bool IsHeldUp() const { return is_held_up_ && state == MoveState::Move; }
  // While it stands, it looks at the range only this often.
  int32_t StartMoveHoldTimeMS() const { return start_move_hold_time ? start_move_hold_time->IntervalTimeMS() : 0; }
  void SetStartMoveHoldTimeMS(int32_t timeMS);
  // Called in place of the unit's decision when there has been no way for a while.
  void SetNoWayAction(OnNoWayAction action) { mNoWayAction = std::move(action); }

  virtual bool IsActive() const = 0;
  virtual bool CheckTargetInMinRange() const { return IsWithin(TargetPlace(), min_distance); }
  virtual bool CheckTargetInMaxRange() const { return IsWithin(TargetPlace(), max_distance); }
  bool cheekBeginInRange() const { return begin_in_min_range ? CheckTargetInMinRange() : CheckTargetInMaxRange(); }

 protected:
  StateFollow(InstanceUnit& owner, InstanceZonePosition& followed, bool beginInMinRange);

  virtual void onInRangeChanged() {}
  // Each step that it stands at the target.
  virtual void onUpdateFollowed() {}
  virtual void onChangedToMove() {}
  virtual void onChangedToHold() {}
  // The target is gone; true ends this update.
  virtual bool onChangedToIdle();

  void onStart() override;
  void onUpdate() override;
  void Disposing() override;

  float min_distance = 0;
  float max_distance = 0;

 private:
  // Things may hang in the air, where nobody gets to them.
  Vector3 TargetPlace() const;
  void Stand();
  void Walk();
  void WaitForWay();
  void changeToHold();
  void changeToMove();

  const Ref<InstanceZonePosition> target;
  MoveAI moveAI;
  MoveState state = MoveState::Move;
  bool is_held_up_ = false;
  const bool begin_in_min_range;
  std::optional<TimeInterval> start_move_hold_time;
  TimeExpire mNoWayHoldTime{0};
  OnNoWayAction mNoWayAction;
};

// For as long as the object is in the zone.
class StateFollowZoneObject : public StateFollow {
 public:
  bool IsActive() const override;

 protected:
  StateFollowZoneObject(InstanceUnit& owner, InstanceZoneObject& followed, bool beginInMinRange);
  InstanceZoneObject& TargetObject() const;
};

class StateFollowObject : public StateFollowZoneObject {
 public:
  StateFollowObject(InstanceUnit& owner, InstanceZoneObject& followed);
  std::string_view ClassName() const override { return "StateFollowObject"; }
};

// Keeps between two distances of a unit.
class StateFollowAndGuard : public StateFollowZoneObject {
 public:
  StateFollowAndGuard(InstanceUnit& owner, InstanceUnit& guarded, float minDistance, float maxDistance);

  std::string_view ClassName() const override { return "StateFollowAndGuard"; }
  InstanceUnit& TargetUnit() const;
  bool IsOutRange() const { return !CheckTargetInMaxRange(); }
};

// Goes to an object, and begins a timed pick there.
class StateFollowAndPickObject : public StateFollowZoneObject {
 public:
  using OnPickDone = std::function<bool(InstanceUnit&, InstanceZoneObject&)>;

  StateFollowAndPickObject(InstanceUnit& owner, InstanceZoneObject& object, int32_t timeMS, OnPickDone done,
                           Text shown);
  std::string_view ClassName() const override { return "StateFollowAndPickObject"; }

 protected:
  void onUpdateFollowed() override;

 private:
  const int32_t pickTimeMS;
  const OnPickDone doneEvent;
  const Text status;
};

class StateFollowAndPickItem : public StateFollowZoneObject {
 public:
  StateFollowAndPickItem(InstanceUnit& owner, InstanceItem& item);
  std::string_view ClassName() const override { return "StateFollowAndPickItem"; }
  InstanceItem& TargetItem() const;
  // For the unit's decision: it can't pick the item, or has picked it and left it as it was.
  bool IsInVain() const;

 protected:
  void onStart() override;
  void onUpdateFollowed() override;

 private:
  std::optional<int32_t> times_before_;
};

}  // namespace QuarnCore::Game3D::Host
