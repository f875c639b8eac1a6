#pragma once

#include "zone/host/unit/movement/move_result.h"

// The two short detours of a walk. While one runs, its `move` takes the place of the walk's own step.
namespace QuarnCore::Game3D::Host {

// Around the bodies that are in the way. Whoever comes back to the same ones again and again, without fitting between
// them, follows them on one side until he is past: out of a pocket, he first has to go away from his target.
class MoveTurnPosObject {
 public:
  explicit MoveTurnPosObject(InstanceUnit& owner) : Owner(owner) {}

  bool IsEnd() const { return is_end_; }
  // The bodies met since it was last started or stopped.
  int32_t TouchCount() const { return touched_list.Count(); }

  // Passes `touched` on the side that is nearer to `target`, unless a wall was met there; at most one draw.
  void Start(Vector2 target, InstanceZonePosition& touched);
  void Stop();
  MoveBlockResult move(bool land);
  // The side that it took last leads to a wall; the next bodies are passed on the other.
  void MeetWall();

 private:
  enum class Side : uint8_t { None, Left, Right };
  // Of whoever looks from the owner at `touched`.
  Side SideOf(Vector2 point, const InstanceZonePosition& touched) const;
  // `reach` times the larger of the two bodies away.
  Vector2 GetNearTurnPos(const InstanceZonePosition& touched, float reach) const;
  void Meet(InstanceZonePosition& touched);
  bool KeepsSide() const;
  bool FollowsRow() const;
  void GoAlongRow();
  bool IsPastRow() const;
  Vector2 GetNextPosAround(const InstanceZonePosition& body) const;
  void TurnNearBypass(const InstanceZonePosition& touched);
  void TurnRandomBypass(const InstanceZonePosition& touched);

  InstanceUnit& Owner;
  bool is_end_ = true;
  Vector2 point_;
  Vector2 TargetPos;
  ArrayList<Ref<InstanceZonePosition>> touched_list;
  Side side_ = Side::None;
  Side walled_side_ = Side::None;
  // The bodies that it has met and does not fit between, and how often it has met them again.
  ArrayList<Ref<InstanceZonePosition>> row_;
  int32_t met_again_ = 0;
  Ref<InstanceZonePosition> along_;  // the one that it has met last
  float met_at_ = 0;                 // how far its target was when it was last started
};

// Along one axis of the terrain, when the unit is caught on an edge.
class MoveTurnPosMapBlock {
 public:
  explicit MoveTurnPosMapBlock(InstanceUnit& owner) : Owner(owner) {}

  bool IsEnd() const { return is_end_; }
  // One draw.
  void Start(Vector2 target);
  void Stop() { is_end_ = true; }
  MoveBlockResult move(bool land);

 private:
  InstanceUnit& Owner;
  bool is_end_ = true;
  Vector2 point_;
};

// Faces the point, and walks one step of the zone toward it at the unit's speed.
MoveBlockResult StepToward(InstanceUnit& unit, Vector2 point, bool land);
// The point at that distance, square to `direction`, on the side nearer to `target`; on a tie the right one.
Vector2 NearerSide(Vector2 from, float direction, float distance, Vector2 target);
// The direction from one object to another.
float DirectionTo(const InstanceZonePosition& from, const InstanceZonePosition& to);

}  // namespace QuarnCore::Game3D::Host
