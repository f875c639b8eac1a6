/*
 * Moves a spell in the mirror and works out its size, length and effects for display. The synced
 * place is mPos and the shown one mLocalPos, with mFloatZ as the height of its arc. Each Update
 * first renews the objects the spell refers to, then moves it, then measures its shape, and last
 * plays the effects that are due. The order matters, since the shape is measured from the place
 * just reached. When the server forces positions, the motion is left out and SyncPos sets the
 * shown place instead.
 */
#include "zone/mirror/spell/layer_spell.h"

#include "geometry/vectors/vector_helper.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/space/entity_sorters.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Slave {
namespace {

using Geometry::VectorHelper::PolarStep;
using Helper::MoveHelper::GetDistance;
using Motion = Zone::SpellTemplate::MotionType;
using SpellShape = Zone::SpellTemplate::Shape;

// A half sine wave: 0 at a share of 0, 1 at 0.5 and 0 again at 1.
float Arch(float share) {
  return static_cast<float>(Sin(double{CMath::PI_F * share}));
}

bool IsLine(const Zone::SpellTemplate& info) {
  return info.BodyShape == SpellShape::LineToTarget || info.BodyShape == SpellShape::LineToStart;
}

}  // namespace

// The later initialisers read the member Info, since the parameter `info` has been moved from.
// Info must therefore stay declared ahead of them.
LayerSpell::LayerSpell(Ref<Zone::SpellTemplate> info, const Zone::SyncSpellInfo& syn, LayerZone& parent,
                       const Ref<Zone::AddSpellEvent>& add)
    : LayerZoneObject(syn.ObjectID, parent),
      Info(std::move(info)),
      launch_(add ? add->LaunchData() : nullptr),
      mStartDirection(syn.direction),
      mStartPos(syn.pos),
      mLocalPos(syn.pos),
      mSpeed(syn.HasSpeed() ? syn.CurSpeed : Info->MSpeedSEC),
      mDisplaySize(Info->BodySize),
      mDistanceLimit(Info->Distance),
      mDisplayDistance(Info->Distance),
      mHitIntervalTicker(Info->HitIntervalMS) {
  mPos = syn.pos;
  mDirection = syn.direction;
  if (add) EventSender = add->sender;
  // The spell keeps its own list, because frames are taken out of it as they are played.
  if (Info->KeyFrames) mKeyFrames.AddRange(Info->KeyFrames);
}

// Spells that send spells would else keep their whole line of descent.
void LayerSpell::Disposing() {
  LayerZoneObject::Disposing();
  if (As<LayerSpell>(Sender)) Sender = nullptr;
}

// The place comes first, so that it is settled before an effect starts. An effect with no target
// object but a target position is queued as an event at that point.
void LayerSpell::OnAdded() {
  if (!Parent().IsForcedByServer() && !Info->IsLaunchSpellEventSyncPos()) PlaceAtAnchor();
  if (Target) {
    Target->PlayEffect(Info->TargetEffect);
  } else if (TargetPos && Info->TargetEffect) {
    Parent().PreQueueEvent(New<Zone::AddEffectEvent>(ObjectID(), *TargetPos, mDirection, Info->TargetEffect));
  }
}

// Null also when the object is known but no longer enabled. The motions that hang on an anchor
// then drift to the synced place instead.
LayerZoneObject* LayerSpell::Anchor() const {
  if (Info->IsLaunchSpellEventSyncPos()) return nullptr;
  const bool is_targets = Info->MType == Motion::BindingTarget || Info->MType == Motion::AOE_BindingTarget;
  LayerZoneObject* const anchor = is_targets ? Target.get() : Sender.get();
  return anchor && anchor->IsEnable() ? anchor : nullptr;
}

template <class T>
void LayerSpell::Renew(Ref<T>& known) const {
  // An object that left and came back under the same ID is another instance, so the reference is
  // exchanged for the present one. When none is found the old one stays, and its last position can
  // still be read.
  if (!known || known->IsEnable()) return;
  if (const auto now = Parent().Objects().GetObject<T>(known->ObjectID())) known = now;
}

void LayerSpell::PlaceAtAnchor() {
  // Without an anchor, mStartPos is still the synced position, and the launch offset is added to
  // that.
  if (const LayerZoneObject* anchor = Anchor()) mStartPos = anchor->WaistPosition();
  if (launch_ && Info->MType != Motion::Chain) {
    // The offset comes from the sender's own template when the launch asks for it and the sender
    // is a unit; otherwise from the launch data.
    const auto unit = launch_->FromUnitBody ? As<LayerUnit>(Sender) : nullptr;
    const Vector::Polar2 offset = unit ? Vector::Polar2(unit->Info->LaunchSpellAngle, unit->Info->LaunchSpellRadius)
                                       : Vector::Polar2(launch_->LaunchSpellAngle, launch_->LaunchSpellRadius);
    // Left unset for a zero offset, so updateBinding keeps the spell at the centre of its anchor.
    if (offset.direction != 0 || offset.distance != 0) mBindingOffset = offset;
    Geometry::VectorHelper::MovePolar(mStartPos, offset.direction + mStartDirection, offset.distance);
  }
  ForceSyncPos(mStartPos);
  mDirection = mStartDirection;
}

void LayerSpell::DoEvent(const Ref<Zone::ObjectEvent>& e) {
  if (const auto placed = As<Zone::ObjectForceSyncPosEvent>(e)) DoForceSyncPosEvent(*placed);
  if (const auto locked = As<Zone::SpellLockTargetEvent>(e)) {
    // An ID that the mirror does not know clears the target.
    Target = Parent().Objects().GetUnit(locked->target_obj_id);
    // updateMotion has no case for this kind, so the jump made here is what brings it to its
    // target.
    if (Target && Info->MType == Motion::SeekerSelectTarget && !Parent().IsForcedByServer())
      mLocalPos = Target->Position();
  }
}

// Without forced positions, only mPos follows the server here, and mLocalPos is left to
// updateMotion.
void LayerSpell::SyncPos(const Zone::UnitSyncPos& pos) {
  LayerZoneObject::SyncPos(pos);
  if (Parent().IsForcedByServer() && pos.HasModifer(Zone::UnitSyncModifer::Posistion)) mLocalPos = mPos;
}

void LayerSpell::Update() {
  // Renewed before the pause is checked, so a paused spell does not hold on to replaced objects.
  Renew(Sender);
  Renew(Launcher);
  Renew(Target);
  if (IsPaused()) return;
  const int32_t interval = Parent().CurrentIntervalMS();
  // Added in 64 bits and then clamped, so a very long life stays at the largest int and does not
  // wrap to a negative time.
  mPassTimeMS = ClampToInt(int64_t{mPassTimeMS} + interval);
  if (!Parent().IsForcedByServer()) {
    updateMotion(interval);
    updateFloatingZ();
  }
  // Comes ahead of the ray and the line, because both are cut off at mDistanceLimit, which this
  // may change.
  if (Info->IsAOE()) updateAOE(interval);
  if (Info->BodyShape == SpellShape::StripRayTouchEnd) updateRayTouchEnd();
  if (IsLine(*Info)) updateLineToTarget();
  // Changed after the motion and the growth, so the new speed counts from the next update.
  if (Info->IsMoveable()) Helper::MoveHelper::UpdateSpeed(interval, mSpeed, Info->MSpeedAdd, Info->MSpeedAcc);
  updateKeyFrames(interval);
}

// ---- Motion ----

void LayerSpell::PreFaceTo(float x, float y) {
  // Two equal points have no direction between them, so the old one is kept.
  if (x != X() || y != Y()) mDirection = CMath::GetDegree(X(), Y(), x, y);
}

void LayerSpell::PreFlyTo(const Vector3& target, float speedSEC, int32_t intervalMS) {
  Geometry::VectorHelper::MoveTo3D(mLocalPos, target, GetDistance(intervalMS, speedSEC));
}

void LayerSpell::FlyToTargetTunning(const Vector3& target, float speedSEC, float tunningSpeedSEC, int32_t intervalMS) {
  Helper::MoveHelper::MoveToTargetTunning(mLocalPos, mDirection, target, speedSEC, tunningSpeedSEC, intervalMS);
}

void LayerSpell::updateMotion(int32_t intervalMS) {
  const float step = GetDistance(intervalMS, mSpeed);
  switch (Info->MType) {
    case Motion::Immovability:
    case Motion::AOE:
      mLocalPos = mPos;
      break;
    case Motion::Straight:
    case Motion::Missile:
    case Motion::SeekerMissile:
      // With no target, a missile flies on along mStartDirection, as a straight spell does.
      // Turning mDirection for show does not bend that path.
      if (Target && Info->MType != Motion::Straight) {
        Home(intervalMS);
      } else {
        Geometry::VectorHelper::MovePolar(mLocalPos, mStartDirection, step);
      }
      break;
    case Motion::Binding:
    case Motion::AOE_Binding:
    case Motion::BindingTarget:
    case Motion::AOE_BindingTarget:
      if (Anchor()) {
        updateBinding(*Anchor());
      } else {
        adjustPos(step);
      }
      break;
    case Motion::Cannon:
      if (!TargetPos) {
        adjustPos(step);
      } else {
        // Moves over the ground only; the height of the flight comes from updateFloatingZ.
        Geometry::VectorHelper::MoveTo(mLocalPos.X, mLocalPos.Y, TargetPos->X, TargetPos->Y, step, 0);
      }
      break;
    case Motion::Chain:
      if (!Anchor()) {
        adjustPos(step);
      } else if (Target && Target->IsActive()) {
        // Starts at the anchor and looks at the target. Once the target is not active, the chain
        // stays as it last was.
        mLocalPos = Anchor()->Position();
        PreFaceTo(Target->Position());
      }
      break;
    default:
      break;
  }
  // A line is turned toward its end when it is measured.
  if (!IsLine(*Info) && Info->RotateSpeedSEC != 0 && Info->MType != Motion::SeekerMissile) {
    // A seeker is left out because Home already sets its direction.
    PreTurnTo(GetDistance(intervalMS, Info->RotateSpeedSEC));
  }
}

void LayerSpell::Home(int32_t intervalMS) {
  const Vector3 aim = Target->WaistPosition();
  const bool seeks = Info->MType == Motion::SeekerMissile;
  if (seeks && Info->SeekingTurningAngleSEC != 0)
    return FlyToTargetTunning(aim, mSpeed, Info->SeekingTurningAngleSEC, intervalMS);
  // A plain missile with a rotation speed is not faced to its target, since updateMotion spins it
  // and the two would fight over mDirection.
  if (seeks || Info->RotateSpeedSEC == 0) PreFaceTo(aim);
  PreFlyTo(aim, mSpeed, intervalMS);
}

// An orbit takes precedence over the launch offset. It runs along mDirection, so it follows the
// anchor's turning only if IsBindingDirection is set, and otherwise the spell's own rotation
// carries it round.
void LayerSpell::updateBinding(const LayerZoneObject& object) {
  if (Info->IsBindingDirection) mDirection = object.Direction();
  Vector2 place(object.Position());
  if (Info->IsBindingOrbit) {
    place += PolarStep(mDirection, Info->OrbitDistance);
  } else if (mBindingOffset) {
    place += PolarStep(mBindingOffset->direction + object.Direction(), mBindingOffset->distance);
  }
  const float heights[] = {object.WaistZ(), object.Z(), object.TopZ()};  // floating, on the floor, at the ceiling
  const auto anchor = static_cast<size_t>(Info->BodyVoxelAnchor);
  // The anchor value is an index into the heights: with 1, an object at Z 5 and a BindingOffsetZ
  // of 0.5, the spell is at 5.5. A value outside the array keeps the present height, without the
  // offset.
  mLocalPos = Vector3(place, anchor < std::size(heights) ? heights[anchor] + Info->BindingOffsetZ : mLocalPos.Z);
}

// Halves the gap to the synced place at each update, whatever the interval, and takes min_distance
// once the gap is smaller than that. With a minimum of 1, a gap of 8 shrinks to 4, 2, 1 and 0.5,
// and the next step is long enough to close it. Height is not adjusted.
void LayerSpell::adjustPos(float min_distance) {
  const float gap = Vector2::Distance(Vector2(mLocalPos), Vector2(mPos));
  Geometry::VectorHelper::MoveTo(mLocalPos.X, mLocalPos.Y, mPos.X, mPos.Y, gap < min_distance ? min_distance : gap / 2,
                                 0);
}

float LayerSpell::LifeArch() const {
  return Arch(ShareOf(mPassTimeMS, Info->LifeTimeMS));
}

void LayerSpell::updateFloatingZ() {
  // Without a parabola, mFloatZ is not touched at all.
  if (Info->ParabolaHeight == 0 || Info->MType == Motion::Chain) return;
  const bool homes = Info->MType == Motion::Missile || Info->MType == Motion::SeekerMissile;
  if (!homes && Info->MType != Motion::Cannon) {
    // What does not fly to an end rises and sinks with its lifetime, being highest halfway
    // through.
    mFloatZ = Info->ParabolaHeight * LifeArch();
  } else if (homes ? Target != nullptr : TargetPos.has_value()) {
    const Vector3 end = homes ? Target->WaistPosition() : *TargetPos;
    const float whole = Vector2::Distance(Vector2(mStartPos), Vector2(end));
    // A start right above or below the end has no length to divide by, and counts as share 0. The
    // upper limit keeps the arc from going below its end when the spell has flown past.
    const float share =
        whole == 0 ? 0 : std::min(Vector2::Distance(Vector2(mStartPos), Vector2(mLocalPos)) / whole, 1.0f);
    // For a cannon halfway from Z 0 to Z 4 with a ParabolaHeight of 6, this is 2 + 6 = 8.
    mFloatZ = (end.Z - mStartPos.Z) * share + Info->ParabolaHeight * Arch(share);
  }
}

// ---- Shape and effects ----

void LayerSpell::updateAOE(int32_t intervalMS) {
  const bool is_long = Info->GrowsInLength();
  // A reference, so that both ways of growing below write straight into the length or the size.
  float& grown = is_long ? mDistanceLimit : mDisplaySize;
  if (Info->AOEMType == Zone::SpellTemplate::AoeMotionType::Sine) {
    // Worked out from the template each time, whereas the other branch adds to the last value: a
    // size of 2 at speed 4 is 4 after 500 ms. A negative speed shrinks it, down to 0.
    grown = (is_long ? Info->Distance : Info->BodySize) * LifeArch();
  } else {
    grown = std::max(0.0f, grown + GetDistance(intervalMS, mSpeed));
  }
  if (is_long) mDisplayDistance = mDistanceLimit;
}

void LayerSpell::updateRayTouchEnd() {
  // Without a launcher nobody can be judged attackable, so the ray keeps its last length.
  if (!Launcher) return;
  const auto ray =
      Geometry::VoxelStripe::InitFromRay(mLocalPos, mDirection, Info->RectWide, mDistanceLimit, BodyHeight());
  const ObjectBodySorterNearest nearer{{mLocalPos}};
  LayerUnit* first = nullptr;
  // The rectangle only gathers candidates, and the stripe decides. Returning false visits them
  // all, which is needed because they come in no order of distance.
  Parent().Space().ForEachNearObjectsRect<LayerUnit>(
      ray.LineP.X, ray.LineP.Y, ray.LineQ.X, ray.LineQ.Y, [&](LayerUnit& unit) {
        const bool meets =
            Parent().IsAttackable(*Launcher, unit, Info->ExpectTarget) && unit.VoxelBody().Intersects(ray);
        if (meets && (!first || nearer(&unit, first) < 0)) first = &unit;
        return false;
      });
  // The nearest is chosen by body, but the ray is drawn to that unit's centre. With a limit of 10
  // and a centre 10.5 away, it still ends at 10.
  mDisplayDistance = first ? std::min(Vector2::Distance(Vector2(mLocalPos), Vector2(first->Position())), mDistanceLimit)
                           : mDistanceLimit;
}

void LayerSpell::updateLineToTarget() {
  // A line to a target that is not there ends at the spell itself and so has length 0.
  const Vector3 end = Info->BodyShape == SpellShape::LineToStart ? mStartPos : Target ? Target->Position() : mLocalPos;
  mDisplayDistance = std::min(Vector3::Distance(mLocalPos, end), mDistanceLimit);
  PreFaceTo(end);
}

// What flies to a target, or joins two points, has its effects when it hits, and the simulation sends those.
void LayerSpell::updateKeyFrames(int32_t intervalMS) {
  const Motion kind = Info->MType;
  if (kind == Motion::Missile || kind == Motion::Cannon || kind == Motion::SeekerMissile || kind == Motion::Chain ||
      IsLine(*Info))
    return;
  if (mKeyFrames.Count() > 0) {
    const auto due = ObjectPool().AllocList<Ref<Zone::SpellTemplate::KeyFrame>>();
    // A long interval can make several frames due at once, and all of them are played. Popping
    // them makes sure that none plays twice.
    mKeyFrames.PopKeyFrames(mPassTimeMS, *due);
    for (const auto& frame : *due) PlayEffect(frame->Effect);
  }
  // The ticker stands first in the condition, so that it advances even when no effect is to be
  // played.
  if (mHitIntervalTicker.Update(intervalMS) && !Info->HitOnExplosion && Info->HitIntervalKeyFrame) {
    PlayEffect(Info->HitIntervalKeyFrame->Effect);
  }
}

}  // namespace QuarnCore::Game3D::Slave
