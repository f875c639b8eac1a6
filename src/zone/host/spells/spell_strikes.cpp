/*
 * Decides in each step whether a spell hits, whom, and with which frame, and hands the attacks to
 * the zone's combat. Update() chooses by motion type and body shape: missiles strike when they
 * touch their target, cannons when they arrive, chains and lines strike their one target, and the
 * rest search an area. These paths meet in affectToSingle() and affectToMulti(), which share the
 * hit count that MaxHitCount limits.
 */
#include "zone/host/spells/spell_strikes.h"

#include <algorithm>

#include "zone/data/messages/events/unit_events.h"
#include "zone/data/state/spell_chain.h"
#include "zone/host/combat/attack_range_helper.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/collider.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// Goes from the last entry to the first, so a removal never moves one that is still to be tested.
// Three units are tested as 2, 1, 0.
template <class Test>
void DropUnitsWhere(UnitList& list, Test test) {
  for (int32_t index = list.Count(); index-- > 0;) {
    if (test(*list[index])) list.RemoveAt(index);
  }
}

bool SkipsUnitsInChain(SpellTemplate::SeekingExpect expect) {
  using enum SpellTemplate::SeekingExpect;
  return expect == RandomIgnoreInChain || expect == NearestIgnoreInChain || expect == FarthestIgnoreInChain;
}

}  // namespace

SpellStrikes::SpellStrikes(InstanceSpell& spell, const SpellTemplate& info)
    : spell_(spell), info_(info), mHitIntervalTicker(info.HitIntervalMS) {
  if (info.KeyFrames) mKeyFrames.AddRange(info.KeyFrames);
}

// ---- When ----

void SpellStrikes::Update() {
  using enum SpellTemplate::MotionType;
  if (info_.MType == Missile || info_.MType == SeekerMissile) {
    UpdateMissile();
  } else if (info_.MType == Cannon) {
    UpdateCannon();
  } else if (info_.MType == Chain || info_.BodyShape == SpellTemplate::Shape::LineToTarget ||
             info_.BodyShape == SpellTemplate::Shape::LineToStart) {
    const bool contact = IsTargetInReach();
    // A chain breaks once its target is gone or out of reach. A line lives on and merely misses.
    if (info_.MType == Chain && !contact) return spell_.End();
    updateKeyFrameSingleTarget(contact);
  } else {
    updateKeyFramesRanged();
  }
}

bool SpellStrikes::IsTargetInReach() const {
  return spell_.Target() && Collider::Intersects(spell_, *spell_.Target(), spell_.Motion().Distance());
}

bool SpellStrikes::MayStrike(const InstanceUnit& target) const {
  return spell_.Parent().IsAttackable(spell_.LauncherOwner(), target, info_.ExpectTarget, AttackReason::Attack, &info_);
}

// The last step may reach beyond the spell's life. What would come due there no longer comes.
bool SpellStrikes::AdvanceInterval() {
  const int32_t stepMS = spell_.Parent().UpdateIntervalMS();
  // With a life of 1000 ms, 980 passed and a step of 50, the ticker advances by 20. Beyond the end
  // it advances by 0.
  return mHitIntervalTicker.Update(std::clamp(info_.LifeTimeMS - spell_.PassTimeMS(), 0, stepMS));
}

bool SpellStrikes::NoteFirstHit(const InstanceUnit& unit) {
  return mHittedUnits.TryAdd(unit.ID(), true);
}

void SpellStrikes::UpdateMissile() {
  InstanceUnit* const target = spell_.Target();
  if (!target || !Touches(*target)) return;
  // A target that is no longer active takes no hit, but the missile ends on it all the same.
  if (target->IsActive()) affectToSingle(*target, info_.HitOnExplosionKeyFrame);
  spell_.End();
}

// In the air it makes for the waist; along the floor it runs into the body.
bool SpellStrikes::Touches(const InstanceUnit& target) const {
  if (spell_.Motion().RidesFloor()) return target.VoxelBodyHit().Intersects(spell_.VoxelBodyHit());
  return Collider::Intersects(target.WaistPosition(), target.BodyHitSize(), spell_.Position(), spell_.BodyHitSize());
}

void SpellStrikes::UpdateCannon() {
  if (!spell_.Motion().Finish()) return;
  if (info_.HitOnExplosionKeyFrame) {
    const auto units = spell_.ObjectPool().AllocList<InstanceUnit*>();
    // The list may be empty: the explosion still shows its effect and launches its offspring.
    getShapeAttackable(*units, AttackReason::Attack);
    affectToMulti(*units, info_.HitOnExplosionKeyFrame, true);
  }
  spell_.End();
}

// Frames that come due without contact are lost.
void SpellStrikes::updateKeyFrameSingleTarget(bool contact) {
  const auto due = spell_.ObjectPool().AllocList<Frame>();
  mKeyFrames.PopKeyFrames(std::min(spell_.PassTimeMS(), info_.LifeTimeMS), *due);
  // Advanced before the early return, so the interval keeps running while there is no contact.
  const bool ticked = AdvanceInterval();
  const bool eachOnce = info_.HitIntervalMS == 0;
  // Contact implies a target, which the dereference below relies on. With an interval set, even an
  // explosion waits for a step with a tick or a due frame.
  if (!contact || (due->Count() == 0 && !ticked && !eachOnce)) return;

  InstanceUnit& target = *spell_.Target();
  for (const Frame& frame : *due) {
    if (MayStrike(target)) affectToSingle(target, frame);
  }
  // Asked again, because the timed frames above may have changed whether the target can be struck.
  if (!MayStrike(target)) return;
  if (info_.HitOnExplosion) {
    affectToSingle(target, info_.HitOnExplosionKeyFrame);
    spell_.End();
  } else if (eachOnce ? NoteFirstHit(target) : ticked) {
    affectToSingle(target, info_.HitIntervalKeyFrame);
  }
}

void SpellStrikes::updateKeyFramesRanged() {
  const auto due = spell_.ObjectPool().AllocList<Frame>();
  mKeyFrames.PopKeyFrames(std::min(spell_.PassTimeMS(), info_.LifeTimeMS), *due);
  const bool ticked = AdvanceInterval();
  const bool eachOnce = info_.HitIntervalMS == 0;
  // Spares the area search in steps where nothing is due. A spell that strikes each unit once has
  // to search in every step, since a newcomer may enter at any time.
  if (due->Count() == 0 && !ticked && !eachOnce) return;

  const auto units = spell_.ObjectPool().AllocList<InstanceUnit*>();
  getShapeAttackable(*units, AttackReason::Attack);
  for (const Frame& frame : *due) {
    affectToMulti(*units, frame, false);
    // The next frame gets only those who can still be struck. Units that affectToMulti() cut off
    // for the hit limit don't come back either.
    DropUnitsWhere(*units, [&](const InstanceUnit& unit) { return !MayStrike(unit); });
  }
  if (info_.HitOnExplosion) {
    // With nobody there the explosion is put off, and the spell lives on.
    if (units->Count() == 0) return;
    affectToMulti(*units, info_.HitOnExplosionKeyFrame, true);
    spell_.End();
  } else if (ticked) {
    // Spent first, then noted: see the branch below for units struck once; a tick strikes everyone
    // in the area again.
    affectToMulti(*units, info_.HitIntervalKeyFrame, false);
  } else if (eachOnce && !IsSpent(info_.HitIntervalKeyFrame)) {
    // Notes the newcomers and drops those struck before. If nobody is left, the frame is skipped
    // whole, or its offspring would be launched anew in every step.
    DropUnitsWhere(*units, [&](const InstanceUnit& unit) { return !NoteFirstHit(unit); });
    if (units->Count() > 0) affectToMulti(*units, info_.HitIntervalKeyFrame, true);
  }
}

// ---- Whom ----

// How far the base of the hit area lies below the spell.
float SpellStrikes::HitAreaDrop() const {
  using enum SpellTemplate::HitVoxelAnchor;
  SpellTemplate::HitVoxelAnchor anchor = info_.BodyHitVoxelAnchor;
  // Without an anchor of its own, the hit area takes one from the body: the middle for a floating
  // spell, down for one at the ceiling, up for the rest.
  if (anchor == NA) {
    using enum SpellTemplate::VoxelAnchor;
    anchor = info_.BodyVoxelAnchor == Floating ? Middle : info_.BodyVoxelAnchor == Ceiling ? Down : Up;
  }
  // For a height of 4 the drop is 2 from the middle, 4 for down and 0 for up.
  return anchor == Middle ? info_.BodyHeight / 2 : anchor == Down ? info_.BodyHeight : 0;
}

void SpellStrikes::getShapeAttackable(UnitList& list, AttackReason reason) {
  InstanceUnit& launcher = spell_.LauncherOwner();
  AttackRangeHelper range(launcher);
  // The cast relies on both enums giving a shape the same value.
  range.Shape = static_cast<Data::AttackShape>(info_.BodyShape);
  range.ExpectTarget = info_.ExpectTarget;
  range.BodySize = spell_.BodySize();
  range.Direction = spell_.Direction();
  range.Distance = spell_.Motion().Distance();
  range.FanAngle = info_.FanAngle;
  range.StripWide = info_.RectWide;
  range.Height = info_.BodyHeight;

  Vector3 pos = spell_.Position();
  // A straight spell is tested along the way from its previous position, so it can't jump over a
  // unit in a long step. The others pass the same point twice.
  Vector3 prevPos = info_.MType == SpellTemplate::MotionType::Straight ? spell_.Motion().PrevPos() : pos;
  pos.Z -= HitAreaDrop();
  prevPos.Z -= HitAreaDrop();
  range.GetShapeAttackable(list, reason, &info_, pos, prevPos);

  // Units out of sight or already in the chain go before the limit is applied, so they take no
  // places from others.
  DropUnitsWhere(list, [&](const InstanceUnit& unit) { return !spell_.Parent().IsVisibleAOI(launcher, &unit); });
  const Data::SpellChainLevelInfo* chain = spell_.ChainInfo().get();
  if (chain && SkipsUnitsInChain(spell_.LaunchData()->SeekingTargetExpect)) {
    DropUnitsWhere(list, [&](const InstanceUnit& unit) { return chain->ContainsTarget(unit); });
  }
  // A limit of 0 means no limit.
  if (info_.MaxAffectUnit > 0 && list.Count() > info_.MaxAffectUnit) {
    spell_.FilterAttackableMaxAffect(list, info_.MaxAffectUnit);
  }
}

// ---- With what ----

// It attacks, and the spell has dealt all its hits.
bool SpellStrikes::IsSpent(const Frame& frame) const {
  // A MaxHitCount of 0 never runs out, and a frame without an attack is never spent.
  return frame && frame->Attack && info_.MaxHitCount > 0 && mHittedCount >= info_.MaxHitCount;
}

void SpellStrikes::affectToSingle(InstanceUnit& target, const Frame& frame) {
  // A spent frame is dropped whole here, with its effect and offspring.
  if (!frame || IsSpent(frame)) return;
  ShowEffect(*frame);
  if (frame->Attack) {
    AttackSource attack(spell_, frame->Attack);
    if (spell_.Parent().Combat().unitAttackSingle(spell_.LauncherOwner(), attack, target, info_.ExpectTarget))
      ++mHittedCount;
  }
  LaunchOffspring(*frame, target.ID());
}

void SpellStrikes::affectToMulti(UnitList& list, const Frame& frame, bool showEffect) {
  if (!frame) return;
  if (showEffect) ShowEffect(*frame);
  if (info_.MaxHitCount > 0) {
    // With 5 hits allowed, 3 dealt and 4 units listed, the first 2 are kept. Once no hits are left
    // the list becomes empty and the attack is skipped, yet the offspring still comes. The
    // caller's list is shortened too.
    const int32_t kept = std::clamp(info_.MaxHitCount - mHittedCount, 0, list.Count());
    list.RemoveRange(kept, list.Count() - kept);
  }
  if (frame->Attack && list.Count() > 0) {
    AttackSource attack(spell_, frame->Attack);
    mHittedCount += spell_.Parent().Combat().unitAttackDirect(spell_.LauncherOwner(), attack, list);
  }
  // An area strike has no single victim, so the child spell gets 0 as its target id.
  LaunchOffspring(*frame, 0);
}

void SpellStrikes::affectToBlank(const Frame& frame) {
  if (!frame) return;
  ShowEffect(*frame);
  LaunchOffspring(*frame, 0);
}

void SpellStrikes::ShowEffect(const SpellTemplate::KeyFrame& frame) {
  if (frame.Effect) spell_.PostEvent(New<Zone::UnitEffectEvent>(spell_.ID(), frame.Effect));
}

void SpellStrikes::LaunchOffspring(const SpellTemplate::KeyFrame& frame, uint32_t targetID) {
  InstanceZone& zone = spell_.Parent();
  if (frame.Spell) zone.Spells().spellLaunchSpell(spell_, frame.Spell, {spell_.Position(), targetID});
  if (frame.Summon) zone.Summons().spellSummonUnit(spell_, *frame.Summon);
}

}  // namespace QuarnCore::Game3D::Host
