/*
 * A sphere trigger follows the owner and reports who enters and leaves, and each report is passed
 * on to that unit's own aura part, which adds or takes back the buffs. Update runs the checks for
 * the end first and moves the sphere only if the aura goes on. Disposal plays the leaving through
 * for those still inside.
 */
#include "zone/host/unit/buffs/aura_state.h"

#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

AuraState::AuraState(InstanceUnit& owner, Ref<AuraTemplate> data, int32_t level, int32_t fromSkillTemplateID)
    : Level(level),
      FromSkillTemplateID(fromSkillTemplateID),
      data_(std::move(data)),
      owner_(Hold(owner)),
      mViewTrigger(owner.Parent(), owner.Position(), data_->Range) {
  mViewTrigger.SetListener(this);
  // With a life time of 0 or less there is no timer: the aura lasts until something else ends it,
  // and GetStatus reports 0 for both times.
  if (data_->LifeTimeMS > 0) mExpire.emplace(data_->LifeTimeMS);
}

AuraState::~AuraState() = default;

Zone::ClientStruct::UnitAuraStatus AuraState::GetStatus() const {
  return {ID(), mExpire ? mExpire->TotalTimeMS() : 0, mExpire ? mExpire->PassTimeMS() : 0, data_->Range};
}

bool AuraState::Update() {
  if (data_->RemoveOnSkillDeactivated && FromSkillTemplateID != 0) {
    const SkillState* skill = Owner().Skills().GetSkillState(FromSkillTemplateID);
    if (!skill || !skill->IsActive()) return true;
  }
  if (mExpire && mExpire->Update(Owner().Parent().UpdateIntervalMS())) return true;
  mViewTrigger.LookUpdate(Owner().Position());
  return false;
}

bool AuraState::Select(ViewTrigger&, InstanceUnit& unit) {
  return Owner().Parent().IsExpectTarget(Owner(), unit, data_->ExpectTarget) && unit.IsActive();
}

void AuraState::OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) {
  unit.Auras().Enter(shared_from_this());
  Owner().Parent().Reports().cb_OnUnitEnterAura(unit, *this);
}

void AuraState::OnObjectLeaveView(ViewTrigger&, InstanceUnit& unit) {
  unit.Auras().Leave(*this);
  Owner().Parent().Reports().cb_OnUnitLeaveAura(unit, *this);
}

void AuraState::Disposing() {
  // The units are copied out before the trigger is disposed. They have all lost the aura before
  // the first report goes out, so a listener finds none of them still holding its gifts.
  const ArrayList<Ref<InstanceUnit>> inside = mViewTrigger.InViewed();
  mViewTrigger.Dispose();
  for (const auto& unit : inside) unit->Auras().Leave(*this);
  for (const auto& unit : inside) Owner().Parent().Reports().cb_OnUnitLeaveAura(*unit, *this);
}

}  // namespace QuarnCore::Game3D::Host
