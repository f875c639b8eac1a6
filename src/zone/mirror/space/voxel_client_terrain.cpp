/*
 * Answers the mirror's questions about the ground from a voxel world, and moves the bodies of
 * units in it. Ground tests and layer heights come from the world's terrain, and paths from its
 * path finder, wrapped point by point. Each unit gets a position object around a VoxelObject in
 * the same world; FixPos and FixLerp draw it toward the simulation's place, and the actor's kind
 * can also be moved by the client. The terrain has to be asked before Dispose, which lets go of
 * the world.
 */
#include "zone/mirror/space/voxel_client_terrain.h"

#include "voxel/bodies/voxel_motion.h"
#include "voxel/bodies/voxel_object.h"
#include "voxel/terrain/voxel_terrain.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {
namespace {

using Voxel::Data::IVoxelWayPoint;
using Voxel::Data::VoxelLayer;
using Voxel::Data::VoxelObject;
using Voxel::Data::VoxelWorld;

// Holds a plain reference to its unit, so it must not outlive it.
class VoxelUnitPosition : public ILayerUnitPosition {
 public:
  // The body starts at the origin and needs a SetPos to reach its place. Gravity and height are
  // read from the zone and the unit once, here.
  VoxelUnitPosition(LayerUnit& unit, Ref<VoxelWorld> world) : vobj(Vector3::Zero), unit(unit) {
    vobj.SetGravity(unit.Parent().Gravity());
    vobj.SetHeight(unit.BodyHeight());
    vobj.EnterWorld(std::move(world));
  }

  Vector3 Position() const override { return vobj.Position(); }
  float Upward() const override { return vobj.CurrentLayer() ? vobj.CurrentLayer()->Upward : vobj.Z(); }
  bool IsInAir() const override { return vobj.IsMidair(); }
  float Gravity() const override { return vobj.Gravity(); }
  void SetGravity(float gravity) override { vobj.SetGravity(gravity); }
  float SpeedZ() const override { return vobj.SpeedZ(); }
  void SetSpeedZ(float speed) override { vobj.SetSpeedZ(speed); }
  void SetPos(const Vector3& target) override {
    vobj.Transport(target);
    const VoxelLayer* const floor = vobj.CurrentLayer();
    // For a layer with its floor at 0 and its top at 3, a target at Z 5 makes the body enter the
    // world anew, while one at Z 2 keeps the layer it has.
    const bool isOnAnother = floor && (target.Z < floor->Upward || target.Z > floor->top);
    if (isOnAnother) vobj.EnterWorld(vobj.World());  // straight above or below, which is still the same cell
  }
  void Fly(float zOffset) override { vobj.Fly(zOffset); }

  // The height limit is not used; speed and gravity alone shape the jump.
  void StartJump(float zspeed, float gravity, float) override {
    vobj.SetGravity(gravity);
    vobj.Jump(zspeed);
  }
  // The remote position plays no part, and the result is true whatever the step did.
  bool Update(const Vector3&, int32_t intervalMS) override {
    vobj.Update(intervalMS);
    return true;
  }
  // Moves in the plane only and keeps the body's own height. From (0, 0) toward (10, 0), an amount
  // of 0.25 leads to (2.5, 0) and gives false. An amount of 0 gives true as well, since nothing
  // moves.
  bool FixLerp(const Vector3& remotePos, float amount) override {
    const Vector2 from(Position()), to = Vector2::Lerp(from, Vector2(remotePos), amount);
    const Vector3 place(to, vobj.Z());
    if (LeadsOverWall(place, remotePos.Z)) {
      // Naming the current layer keeps the body at its own level while it passes through the wall.
      vobj.Transport(place, vobj.CurrentLayer());
    } else {
      vobj.Transport(place);
    }
    return to == from;
  }
  bool FixPos(const Vector3& remotePos, int32_t intervalMS) override {
    const float distance = Vector3::Distance(Position(), remotePos);
    // Past this line a moving unit has a distance above 0, which the division below relies on. A
    // distance that is not a number also ends here.
    if (unit.MoveSpeedSEC() != 0 && !(distance > 0)) return true;
    // A unit without speed has no step to walk, and one too far behind would take too long, so
    // both are put in place at once.
    if (unit.MoveSpeedSEC() == 0 || distance >= unit.Parent().AsyncUnitPosModifyMaxRange) {
      SetPos(remotePos);
      return true;
    }
    const float step = Helper::MoveHelper::GetDistance(intervalMS, unit.MoveSpeedSEC());
    // At 4 a second, 50 ms give a step of 0.2: over a distance of 2 the share is 0.1, and over 0.1
    // it is held at 1. In a state that cannot move, the whole way over the ground is made in one
    // call.
    return FixLerp(remotePos, StateHelper::IsMoveable(unit.CurrentState()) ? std::min(step / distance, 1.0f) : 1);
  }

 protected:
  VoxelObject vobj;

 private:
  // The short way after a unit that walks around a corner may lead through it. That would lift this one onto the wall.
  bool LeadsOverWall(Vector3 place, float remoteZ) const {
    // Measured from the higher of both heights, so that following a unit up a slope is not taken
    // for a wall. With heights 1 and 1.5 and a step of 0.5, a floor at 1.9 can be reached and one
    // at 3 cannot. Where there is no layer, there is no wall.
    const Voxel::Data::VoxelTerrain3D& terrain = vobj.Terrain();
    const float reached = std::max(place.Z, remoteZ) + terrain.BuildConfig()->StepIntercept;
    const VoxelLayer* const layer = terrain.GetVoxelLayerByObject(place);
    return layer && layer->Upward > reached;
  }

  LayerUnit& unit;
};

// The client's moves and the easing of the base class act on the same vobj, so each goes on from
// where the other left it.
class VoxelPlayerPosition final : public VoxelUnitPosition, public ILayerPlayerPosition {
 public:
  VoxelPlayerPosition(LayerUnit& player, Ref<VoxelWorld> world) : VoxelUnitPosition(player, std::move(world)) {
    vobj.MoveKeepInColor = false;
  }

  void Move(float addX, float addY) override { vobj.MoveNoTouch({addX, addY}); }
  TryMoveToMapBorderResult TryMoveToMapBorder(float addX, float addY) override {
    // Contact along either axis is reported alike, and a result not named here counts as an
    // arrival.
    switch (vobj.TryMoveOffset({addX, addY}, true)) {
      case VoxelObject::MoveResult::MoveTouchX:
      case VoxelObject::MoveResult::MoveTouchY:
        return TryMoveToMapBorderResult::TOUCH;
      case VoxelObject::MoveResult::Blocked:
        return TryMoveToMapBorderResult::BLOCK;
      default:
        return TryMoveToMapBorderResult::ARRIVE;
    }
  }
};

// Shows one point of a path, and keeps the whole of it.
class VoxelClientWayPoint final : public ILayerWayPoint {
 public:
  // A null point becomes a null way point, which is how Next and Prev show the end of a path. Each
  // call makes a new wrapper, so compare points with PosEquals and not by address.
  static Ref<ILayerWayPoint> Of(const Ref<IVoxelWayPoint>& path, IVoxelWayPoint* point) {
    return point ? New<VoxelClientWayPoint>(path, *point) : nullptr;
  }
  VoxelClientWayPoint(Ref<IVoxelWayPoint> path, IVoxelWayPoint& point) : path_(std::move(path)), p(point) {}

  Ref<ILayerWayPoint> Next() const override { return Of(path_, p.Next().get()); }
  Ref<ILayerWayPoint> Prev() const override { return Of(path_, p.Prev()); }
  Ref<ILayerWayPoint> Tail() const override { return Of(path_, &p.Tail()); }
  Vector3 Position() const override { return p.Position(); }
  float GetTotalDistance() const override { return p.TotalDistance(); }
  bool PosEquals(const ILayerWayPoint& w) const override {
    const auto* other = dynamic_cast<const VoxelClientWayPoint*>(&w);
    return other && p.PosEquals(&other->p);
  }

 private:
  // The first point of the path. Prev gives a plain pointer, so a later point alone would not keep
  // those before it; `p` stays valid because this reference does.
  const Ref<IVoxelWayPoint> path_;
  IVoxelWayPoint& p;
};

}  // namespace

// In the body, `world` is the parameter, already moved from; only the member holds the world.
VoxelClientTerrain3D::VoxelClientTerrain3D(LayerZone& zone, Ref<VoxelWorld> world) : world(std::move(world)) {
  FindPathParams.StepLimit = zone.Templates()->CFG->AI_FIND_PATH_STEP_LIMIT;
}

float VoxelClientTerrain3D::StepIntercept() const {
  return world->Terrain->BuildConfig()->StepIntercept;
}
float VoxelClientTerrain3D::TotalWidth() const {
  return world->Terrain->TotalSizeX;
}
float VoxelClientTerrain3D::TotalHeight() const {
  return world->Terrain->TotalSizeY;
}
float VoxelClientTerrain3D::GridCellSize() const {
  return world->Terrain->GridCellSize;
}

bool VoxelClientTerrain3D::TouchMapByPos(const Vector3& pos) const {
  const VoxelLayer* layer;
  return world->Terrain->TryIntersectMapByPos(pos, layer);
}

bool VoxelClientTerrain3D::TryMoveTo(Vector3& pos) const {
  const VoxelLayer* layer;
  return Voxel::Data::VoxelMotion::TryMoveTo(*world->Terrain, pos, layer);
}

bool VoxelClientTerrain3D::IsInAir(Vector3& pos) const {
  // Null to begin with, so that a look-up that finds no layer leaves the point as it is.
  const VoxelLayer* layer = nullptr;
  if (world->Terrain->TryTestInAirByPos(pos, layer)) return true;
  if (layer) pos.Z = layer->Upward;
  return false;
}

// 0 can be a real height too, so a caller has to go by the result and not by the numbers.
bool VoxelClientTerrain3D::TryGetVoxelUpRange(const Vector3& pos, float& downward, float& upward, float& top) const {
  Vector3 moved = pos;
  const VoxelLayer* layer = world->Terrain->GetVoxelLayerByObject(moved);
  downward = layer ? layer->Downward : 0;
  upward = layer ? layer->Upward : 0;
  top = layer ? layer->Top() : 0;
  return layer != nullptr;
}

// A world without a path finder looks to the caller the same as a place that cannot be reached.
Ref<ILayerWayPoint> VoxelClientTerrain3D::FindPath(const Vector3& src, const Vector3& dst) {
  if (!world->PathFinder) return nullptr;
  const Ref<IVoxelWayPoint> path = world->PathFinder->FindPathByPos(src, dst, &FindPathParams);
  return VoxelClientWayPoint::Of(path, path.get());
}

std::unique_ptr<ILayerUnitPosition> VoxelClientTerrain3D::CreateUnitPosition(LayerUnit& unit) {
  // The kind is found at run time, so the unit must be constructed by now; during the constructor
  // of LayerUnit a player would still pass for a plain unit.
  if (dynamic_cast<LayerPlayer*>(&unit)) return std::make_unique<VoxelPlayerPosition>(unit, world);
  return std::make_unique<VoxelUnitPosition>(unit, world);
}

}  // namespace QuarnCore::Game3D::Slave
