/*
 * Carries a spell from its launch to its removal. In each update the motion places it, the strikes
 * then act from the new place, and last its age and its contact with the map are checked. Motion
 * and strikes can both end the spell partway, so Enable is asked again after each. Ending goes
 * through the zone's object list, and the removal may in turn stop the launcher's skill that was
 * noted when the spell was added.
 */
#include "zone/host/spells/instance_spell.h"

#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/state/spell_chain.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceSpell) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceSpell", Base<InstanceZoneObject>, Implements<IZoneSpell>);
  d.Property("TemplateID", &InstanceSpell::TemplateID);
  d.Property("FromSkillTemplateID", &InstanceSpell::FromSkillTemplateID);
  d.Property("LauncherID", &InstanceSpell::LauncherID);
  d.Property("SenderID", &InstanceSpell::SenderID);
  d.Property("TargetID", &InstanceSpell::TargetID);
  d.Property("ChainLevel", &InstanceSpell::ChainLevel);
}

// Members are built in the order of their declaration, so the template is held before the motion
// and the strikes take references to it. A launcher is required.
InstanceSpell::InstanceSpell(InstanceZone& zone, const AddSpell& add)
    : InstanceZoneObject(zone, &mPos),
      mInfo(add.template_),
      mLaunchData(add.launch),
      mLauncherUnit(Hold(Required(add.launcher))),
      mForce(add.launcher->Force()),
      mOrigin(add.from),
      mClientVisible(mInfo->ClientVisible),
      mSender(Hold(add.sender)),
      motion_(*this, *mInfo),
      strikes_(*this, *mInfo) {
  MarkKind(kKind.bit);
  SetBaseSize(mInfo->BodySize);
  mBodyHeight = mInfo->BodyHeight;
  mDirection = mLauncherUnit->Direction();
}

InstanceSpell::~InstanceSpell() = default;

const Text& InstanceSpell::Name() const {
  static const Text none;
  return none;
}

uint32_t InstanceSpell::LauncherID() const {
  return mLauncherUnit->ID();
}
uint32_t InstanceSpell::TargetID() const {
  return mTarget ? mTarget->ID() : 0;
}
int32_t InstanceSpell::ChainLevel() const {
  return mChainInfo ? mChainInfo->Level() : 0;
}

void InstanceSpell::setTarget(InstanceUnit* target) {
  mTarget = Hold(target);
}

Ref<Zone::SyncSpellInfo> InstanceSpell::GenSyncSpellInfo() {
  // One object is refilled and handed out on every call, so whoever keeps the result sees it
  // change with the next call.
  if (!mSyncInfo) mSyncInfo = New<Zone::SyncSpellInfo>();
  Zone::SyncSpellInfo& sync = *mSyncInfo;
  sync.ObjectID = ID();
  sync.TemplateID = mInfo->ID;
  sync.Force = mForce;
  sync.pos = mPos;
  sync.direction = mDirection;
  sync.CurSpeed = motion_.Speed();
  // The speed is flagged only when it differs from the template's: a moveable spell still at
  // MSpeedSEC sends no flag.
  sync.SetHasSpeed(mInfo->IsMoveable() && sync.CurSpeed != mInfo->MSpeedSEC);
  return mSyncInfo;
}
Ref<Zone::SyncObjectInfo> InstanceSpell::GenSyncInfo(bool) {
  return GenSyncSpellInfo();
}

void InstanceSpell::FilterAttackableMaxAffect(UnitList& list, int32_t max) {
  // Shuffling first makes cutting the tail a fair draw: of 5 units with a `max` of 2, the 3 from
  // index 2 on go. The list must hold at least `max` units.
  CUtils::RandomList(RandomN(), list);
  list.RemoveRange(max, list.Count() - max);
}

// ---- Its life ----

void InstanceSpell::onAdded() {
  auto* skill = mLauncherUnit->States().CurrentAs<StateSkill>();
  const int32_t own = FromSkillTemplateID();
  // A spell without a skill ID takes whichever skill is running; one with an ID takes it only if
  // the templates match.
  if (skill && (own == 0 || skill->SkillData().ID == own)) mBindingSkill = skill->shared_from_this();
  motion_.Place();
}

void InstanceSpell::onUpdate() {
  if (IsPaused() || !Enable()) return;
  motion_.Update();
  if (Enable()) strikes_.Update();
  if (!Enable()) return;
  // Age is tested first, so a spell that runs out of time in the same step as it meets the map
  // ends without the explosion hit.
  if (PassTimeMS() >= mInfo->LifeTimeMS) {
    End();
  } else if (mInfo->MapBlockExplosion && (motion_.IsBlocked() || Parent().Terrain().TouchMap(*this))) {
    // The hit comes before End, while the spell is still among the zone's objects.
    strikes_.affectToBlank(mInfo->HitOnExplosionKeyFrame);
    End();
  }
}

StateSkill* InstanceSpell::BindingSkill() const {
  auto* running = mLauncherUnit->States().CurrentAs<StateSkill>();
  // Compared by object and not by template ID. With nothing bound, the result is none whatever is
  // running.
  return running == mBindingSkill.get() ? running : nullptr;
}

void InstanceSpell::onRemoved() {
  const bool stops = mInfo->StopBindingSkillOnRemoved && FromSkillTemplateID() != 0;
  StateSkill* const skill = stops ? BindingSkill() : nullptr;
  // A launcher that has moved on to another skill is left alone. This needs the bound skill, so it
  // must run before ReleaseReferences drops it.
  if (!skill) return;
  skill->block(nullptr);
  mLauncherUnit->DoSomething();
}

// May be reached twice in one step, as a chain tests both of its ends without stopping at the
// first that fails.
void InstanceSpell::End() {
  Parent().Objects().RemoveObject(*this);
}

// The units stay, for a hit that is still at work on its victim reads them. They close no cycle, as a unit lets go of
// its attack sources. The sender goes, or spells that launch spells would keep all their forebears.
void InstanceSpell::ReleaseReferences() {
  mSender = nullptr;
  mBindingSkill = nullptr;
  InstanceZoneObject::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
