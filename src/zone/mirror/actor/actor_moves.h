#pragma once

#include "zone/data/helpers/move_result.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/mirror/objects/layer_entity.h"
#include "zone/mirror/space/layer_terrain.h"

namespace QuarnCore::Game3D::Slave {

using Helper::MoveImpactResult;
using Helper::MoveResult;
using MoveBlockResult = Helper::MoveBlockResultOf<ILayerZoneEntity>;

// How the client moves the shown body of its actor, against terrain, static blocks and units, the way the simulation
// would. Nothing is sent from here. A game may derive its own.
class ActorMoves {
 public:
  explicit ActorMoves(LayerPlayer& actor) : actor_(actor) {}
  virtual ~ActorMoves() = default;

  virtual void PreSetPos(const Vector3& pos);
  // One step that slides along what it touches.
  virtual MoveBlockResult PreBlockMove(float addX, float addY) { return PreBlockMoveInternal(addX, addY); }
  virtual MoveBlockResult PreBlockMoveInternal(float addX, float addY);
  MoveBlockResult PreMoveTo(float angle, float speedSEC, int32_t intervalMS);
  MoveBlockResult PreMoveTo(float x, float y, float speedSEC, int32_t intervalMS);
  // Passes through units.
  MoveBlockResult PreJumpTo(float angle, float speedSEC, int32_t intervalMS);
  // These also tell of a unit that was only touched.
  virtual MoveImpactResult PreMoveImpactTo(float x, float y, float speedSEC, int32_t intervalMS);
  virtual MoveImpactResult MoveImpactInternal(float angle, float distance);

  // By the stick. The second is false, and does nothing, unless the actor flies and the stick has three axes.
  virtual void PreAxisMove(const Zone::UnitAxisAction& axis, int32_t intervalMS);
  virtual bool PreAxisZeroGravity(const Zone::UnitAxisAction* axis, int32_t intervalMS);

  // Pushes the actor out of the units it overlaps; false when there are none.
  virtual bool PreElasticOtherObjects();
  virtual void PreElasticOtherObject(const LayerUnit& o);
  // Puts the actor beside what blocks its step from `start`. False when the step points right at it, or there is no
  // room.
  bool TryMoveToObjectBorder(const ILayerZoneEntity& touched, const Vector3& start, float addX, float addY);

 private:
  struct Step;
  enum class Contact { None, Slid, Blocked };

  ILayerPlayerPosition& Body() const;
  Step Begin(Vector2 offset) const;
  // The terrain's share of a step; false when that ends it.
  bool CrossTerrain(Step& step);
  // The static block that a step from `start` has led it into. In a gate that has closed on it, it may go on.
  ILayerZoneEntity* BlockEntered(const Vector3& start, bool alsoUnits) const;
  // The end of every step: it does not lead into a gate. True when it would have.
  bool KeepOut(Step& step);
  // Slides along what `find` finds the actor in. With `again` it must then be in nothing else.
  Contact Avoid(Step& step, FunctionRef<ILayerZoneEntity*()> find, bool again);
  Contact AvoidStaticBlocks(Step& step, bool again);
  Contact AvoidUnits(Step& step);
  bool TryPlace(Vector3 point);

  LayerPlayer& actor_;
};

}  // namespace QuarnCore::Game3D::Slave
