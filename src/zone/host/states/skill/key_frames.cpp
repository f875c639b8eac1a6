/*
 * Carries out the key frames of the running action. RunKeyFrames takes those that are due by
 * current_pass_time, and doKeyFrame applies each in a fixed order: target, status, effect, attack,
 * spell, and then what the unit does to itself. Attacks and spells read the targets in param,
 * which the zone's formula is given first. Some of these steps also set targetUnit, by which the
 * unit later turns, or start_move, which doMove follows.
 */
#include "geometry/vectors/vector_helper.h"
#include "zone/host/combat/attack_range_helper.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/formula.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// To where the line from the caster to the point leaves the range. From farther away than any scene is wide, the way
// back would be lost to rounding.
void PullIntoRange(Vector3& point, Vector2 caster, float range) {
  constexpr float kWidestScene = 1e5f;
  // With a range of 20 and a point 30 away, 10 is beyond, and the point moves back by 10 along the
  // same line.
  const float beyond = Vector2::Distance(caster, point) - range;
  // Written this way round so that a distance that is NaN also leaves the point alone.
  if (!(beyond > 0)) return;
  const float angle = CMath::GetDegree(point.X - caster.X, point.Y - caster.Y);
  if (beyond < kWidestScene) {
    Geometry::VectorHelper::MovePolar(point, angle, -beyond);
  } else {
    // Measured from the caster instead: near 1e9 a float moves in steps of 64, too coarse for
    // walking back. The height stays as it was.
    point = {Geometry::VectorHelper::vectorAdd(caster, angle, range), point.Z};
  }
}

}  // namespace

void StateSkill::RunKeyFrames() {
  if (current_frames.Count() == 0) return;
  const auto due = zone.ObjectPool().AllocList<Ref<KeyFrame>>();
  // The due frames get a list of their own, which holds them, so that current_frames is not walked
  // while they take effect.
  current_frames.PopKeyFrames(current_pass_time, *due);
  for (const Ref<KeyFrame>& frame : *due) doKeyFrame(*frame);
}

void StateSkill::doKeyFrame(const KeyFrame& frame) {
  if (frame.ChangeTarget) {
    zone.Formula().TryFindTarget(unit, SkillData(), frame.Properties, param);
  } else {
    zone.Formula().TryLaunchSkill(unit, *skill, param);
  }
  // Replaces all the flags at once: whatever the frame leaves false is switched off, even if the
  // action had allowed it.
  if (frame.ChangeStatus) TakeStatus(*frame.ChangeStatus);
  unit.ShowEffect(frame.Effect);
  if (frame.Attack) doHitAttack(frame.Attack);
  if (frame.Spell) {
    if (!param.TargetUnitIDs.empty()) return LaunchAtListed(frame.Spell);
    LaunchAtTarget(frame.Spell);
  }
  if (frame.SelfBuff) unit.Buffs().AddBuff(*frame.SelfBuff, unit, skill->ID());
  if (frame.SelfAura) unit.Auras().LaunchAura(*frame.SelfAura, skill->ID());
  if (frame.Move) StartDash(*frame.Move);
  if (frame.Blink) Blink(*frame.Blink);
}

// The first case that fits decides: listed targets unless the launch is for a group, then the
// action's own shape, then the skill's fan, and last the single target. An action with its own
// shape therefore ignores an AttackAngle of the skill.
void StateSkill::doHitAttack(const Ref<Zone::AttackProp>& attack) {
  const SkillTemplate& data = SkillData();
  AttackSource source(*skill, attack);
  if (!param.TargetUnitIDs.empty() && !param.IsGroup) {
    AttackListed(source);
  } else if (current_action->OverrideAttackShape) {
    AttackInShape(*current_action->OverrideAttackShape, source);
  } else if (data.AttackAngle != 0) {
    zone.Combat().unitAttackFan(unit, source, unit.Direction(), unit.Caster().GetSkillAttackRange(data),
                                data.AttackAngle, data.ExpectTarget);
  } else if (skill->checkTargetRange(TargetUnit(), true)) {
    zone.Combat().unitAttackSingle(unit, source, *targetUnit, data.ExpectTarget);
  }
}

void StateSkill::AttackInShape(const Action::AttackShape& shape, AttackSource& source) {
  AttackRangeHelper range(unit);
  range.Shape = static_cast<Data::AttackShape>(shape.AShape);
  range.Direction = unit.Direction();
  range.ExpectTarget = SkillData().ExpectTarget;
  // One size of the data serves for both measures of the helper.
  range.Distance = range.BodySize = shape.AttackRange;
  range.FanAngle = shape.AttackAngle;
  range.StripWide = shape.StripWide;
  Vector3 centre = unit.Position();
  // Moved along the unit's facing: an offset of 2 puts the centre 2 ahead of it, a negative one
  // behind.
  if (shape.OffsetRadius != 0) Geometry::VectorHelper::MovePolar(centre, unit.Direction(), shape.OffsetRadius);

  const auto found = zone.ObjectPool().AllocList<InstanceUnit*>();
  range.GetShapeAttackable(*found, AttackReason::Attack, &SkillData(), centre);
  zone.Combat().unitAttackDirect(unit, source, *found);
}

// The range of the first decides for all.
void StateSkill::AttackListed(AttackSource& source) {
  // The first listed unit also becomes the state's target, so the unit will turn towards it from
  // now on.
  targetUnit = Hold(zone.Objects().GetUnit(param.TargetUnitIDs.front()));
  for (const uint32_t id : param.TargetUnitIDs) {
    InstanceUnit* const listed = zone.Objects().GetUnit(id);
    // An id whose unit is gone is skipped, and the others are still struck.
    if (listed && skill->checkTargetRange(TargetUnit(), true)) {
      zone.Combat().unitAttackSingle(unit, source, *listed, SkillData().ExpectTarget);
    }
  }
}

void StateSkill::LaunchAtListed(const Ref<Zone::LaunchSpell>& spell) {
  targetUnit = Hold(zone.Objects().GetUnit(param.TargetUnitIDs.front()));
  for (const uint32_t id : param.TargetUnitIDs) {
    // One launch for each id, all from the unit's own position and without a range check here. An
    // id listed twice gets two.
    zone.Spells().unitLaunchSpell(unit, spell, skill->ID(), {unit.Position(), id, param.SpellTargetPos});
  }
}

// A point beyond the skill's range is pulled back, for the rest of the launch.
void StateSkill::LaunchAtTarget(const Ref<Zone::LaunchSpell>& spell) {
  Vector3 start = unit.Position();
  // A reference, so that the pulled point is written back into param and later frames see it too.
  if (auto& point = param.SpellTargetPos) {
    PullIntoRange(*point, start, SkillData().AttackRange);
    // A spell that does not leave from the body starts over the point, at the caster's height:
    // with the caster at height 2 and the point at (7, 3, 0), it starts at (7, 3, 2).
    if (!SkillData().IsLaunchBody) start = {point->X, point->Y, start.Z};
  }
  zone.Spells().unitLaunchSpell(unit, spell, skill->ID(), {start, param.TargetUnitID, param.SpellTargetPos});
}

// A client that steers the skill moves the unit itself.
void StateSkill::StartDash(const Zone::StartMove& move) {
  // For a client that steers, the dash gets only a direction and a time. It still has to exist, as
  // IsStartMove and the target below rely on it.
  start_move = unit.IsSkillControllableByServer()
                   ? unit.StartHitMove(move)
                   : unit.StartHitMove({.direction = unit.Direction(), .timeMS = move.KeepTimeMS});
  // Never aimed at the caster itself, since OtherTarget is null then.
  if (const float keep = SkillData().AttackBodyTouchRange; OtherTarget() && keep > 0) {
    start_move->SetMoveTarget(*targetUnit, true, keep);
  }
}

void StateSkill::Blink(const Zone::BlinkMove& blink) {
  unit.ShowEffect(blink.BeginEffect);
  unit.Movement().MoveBlink(blink, param.SpellTargetPos, TargetUnit());
  // Between the two effects, so that the first is shown before the unit leaves and the second once
  // the new position has been sent.
  unit.SendForceSync();
  unit.ShowEffect(blink.TargetEffect);
}

}  // namespace QuarnCore::Game3D::Host
