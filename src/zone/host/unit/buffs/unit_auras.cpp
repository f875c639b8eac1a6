/*
 * This part plays two roles for a unit: it keeps the auras the unit gives off, and the gifts it
 * got from auras it stands in. Launching, updating and removing work on mBindingAuras, while
 * Enter, Leave and Regain are driven by aura triggers and work on gifts_. A gift records who gave
 * which buff and when it runs out, so a buff that was displaced can be given again with the time
 * it has left. Expired gifts stay listed until their aura is left, and IsLasting filters them out.
 */
#include "zone/host/unit/buffs/unit_auras.h"

#include <algorithm>

#include "zone/data/messages/events/buff_events.h"
#include "zone/host/combat/formula.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {
// Whoever gives the next one, and at whatever level.
bool IsReplacedByNext(const BuffTemplate& data) {
  // An overlay builds on the old buff, a duplicating one stands beside those of other senders, and
  // one with ExclusiveLevel may refuse a lower level. For these the latest gift alone does not
  // decide what stands.
  return !data.IsOverlay && !data.IsDuplicating && !data.ExclusiveLevel;
}
}  // namespace

bool UnitAuras::LaunchAura(const Zone::LaunchAura& launch, int32_t fromSkillID) {
  return CUtils::RandomPercent(unit_.RandomN(), launch.LaunchPercent) &&
         unit_.LaunchAura(launch.AuraID, launch.AuraLevel, fromSkillID);
}

bool UnitAuras::LaunchAura(int32_t auraID, int32_t level, int32_t fromSkillID) {
  return LaunchAura(unit_.Cartridge().GetAura(auraID), level, fromSkillID);
}

bool UnitAuras::LaunchAura(const Ref<AuraTemplate>& data, int32_t level, int32_t fromSkillID) {
  InstanceZone& zone = unit_.Parent();
  if (!data || unit_.IsDisposed()) return false;
  const Ref<AuraState> old = mBindingAuras.Get(data->ID);
  // With level 3 running, a launch at 3 or 2 is refused and one at 4 replaces it.
  if ((old && old->Level >= level) || !zone.Formula().TryLaunchAura(unit_, *data, level)) return false;
  // The old aura must go first. Its leaving removes buffs by ID, and so could strip those that the
  // new one has just given under the same IDs.
  if (old) old->Dispose();
  const Ref<AuraState> aura = ZoneHostFactory::Factory().CreateUnitAuraState(unit_, data, level, fromSkillID);
  mBindingAuras.Put(data->ID, aura);
  zone.Reports().cb_OnUnitLaunchAura(unit_, *aura);
  unit_.PostEvent(New<Zone::UnitLaunchAuraEvent>(unit_.ID(), data->ID, data->LifeTimeMS, 0, data->Range));
  return true;
}

bool UnitAuras::RemoveAura(int32_t auraID) {
  const Ref<AuraState> aura = mBindingAuras.RemoveByKey(auraID);
  if (!aura) return false;
  unit_.PostEvent(New<Zone::UnitStopAuraEvent>(unit_.ID(), auraID));
  aura->Dispose();
  return true;
}

void UnitAuras::ClearAura() {
  // The map is emptied before the first Dispose, so calls made in the course of it find no aura
  // half removed.
  const auto all = std::exchange(mBindingAuras, {});
  for (const auto& aura : all.Values()) {
    aura->Dispose();
    unit_.PostEvent(New<Zone::UnitStopAuraEvent>(unit_.ID(), aura->ID()));
  }
}

void UnitAuras::updateAuras() {
  if (mBindingAuras.Count() == 0) return;
  const auto ending = unit_.ObjectPool().AllocList<Ref<AuraState>>(mBindingAuras.Values());
  for (Ref<AuraState>& aura : *ending) {
    // Those that go on are struck from the copy, and the removals wait until every aura has had
    // its update.
    if (!aura->IsActive() || !aura->Update()) aura = nullptr;
  }
  for (const auto& aura : *ending) {
    // Removal goes by ID. An aura that was replaced in the meantime is no longer active, and
    // without this check its successor would be removed in its stead.
    if (aura && aura->IsActive()) unit_.RemoveAura(aura->ID());
  }
}

void UnitAuras::ReleaseReferences() {
  // The unit holds its auras and each aura holds its owner, so this breaks the ring of references.
  // Nothing is disposed or announced here.
  mBindingAuras.Clear();
  gifts_.clear();
}

Ref<Array<Zone::ClientStruct::UnitAuraStatus>> UnitAuras::GetCurrentAuraStatus() const {
  auto all = New<Array<Zone::ClientStruct::UnitAuraStatus>>(mBindingAuras.Count());
  int32_t index = 0;
  for (const auto& aura : mBindingAuras.Values()) (*all)[index++] = aura->GetStatus();
  return all;
}

// ---- Those in which it stands ----

void UnitAuras::Enter(const Ref<const AuraState>& aura) {
  InstanceUnit& giver = aura->Owner();
  for (const auto& launch : *aura->Data()->BindingBuffs) {
    // Giving a buff can have effects that end the aura itself, so this is asked before each one.
    if (!aura->IsActive()) return;
    if (!CUtils::RandomPercent(unit_.RandomN(), launch->LaunchPercent)) continue;
    AddBuff add;
    add.template_ = giver.Cartridge().GetBuff(launch->BuffID, launch->BuffLevel);
    add.sender = &giver;
    add.buffLevel = launch->BuffLevel;
    add.from = aura->FromSkillTemplateID;
    if (!add.template_) continue;
    // The gift is stored before AddBuff, which writes to its record, and it counts even if the
    // buff is refused now. Entering at 60000 with a life time of 5000 ms gives an end at 65000.
    gifts_.push_back({aura, add, unit_.Parent().PassTimeMS() + add.template_->LifeTimeMS});
    unit_.Buffs().AddBuff(add);
  }
}

void UnitAuras::Leave(const AuraState& aura) {
  // The aura's gifts are dropped first, or IsStillGiven and Regain would still count them.
  std::erase_if(gifts_, [&](const Gift& gift) { return gift.from.get() == &aura; });
  for (const auto& launch : *aura.Data()->BindingBuffs) {
    const BuffState* const buff = unit_.Buffs().GetBuffByID(launch->BuffID);
    // Say auras A and B both gave the same plain buff, B last. Leaving A keeps it, as its sender
    // is B's owner; leaving B removes it, and Regain gives A's again.
    if (!buff || IsStillGiven(*buff)) continue;
    // RemoveBuff may destroy the buff, so its template is held for Regain.
    const Ref<BuffTemplate> lost = buff->Data();
    unit_.Buffs().RemoveBuff(lost->ID, BuffState::EndResult_ByCode);
    Regain(lost.get());
  }
}

// In the order in which they were given, so the same ones win again.
void UnitAuras::Regain(const BuffTemplate* lost) {
  if (!unit_.IsActive()) return;
  std::vector<Gift> missing;
  for (const Gift& gift : gifts_) {
    const BuffTemplate& data = *gift.add.template_;
    if (lost && !UnitBuffs::ShareAPlace(*lost, data)) continue;
    if (!IsLasting(gift) || unit_.Buffs().IsPlaceTaken(data)) continue;
    if (IsReplacedByNext(data))
      std::erase_if(missing, [&](const Gift& old) { return old.add.template_->ID == data.ID; });
    missing.push_back(gift);
  }
  // Giving happens after the search because AddBuff can lead to Enter or Leave, which change
  // gifts_.
  for (Gift& gift : missing) {
    if (!gift.from->IsActive()) continue;
    // A gift that ends at 65000 and is renewed at 62000 gets 3000 ms. IsLasting has ensured a
    // positive rest; at 0 the buff would fall back to its full life time.
    if (!gift.add.template_->IsEquip) gift.add.lifeTimeMS = ClampToInt(gift.endMS - unit_.Parent().PassTimeMS());
    unit_.Buffs().AddBuff(gift.add);
  }
}

bool UnitAuras::IsLasting(const Gift& gift) const {
  return gift.add.template_->IsEquip || unit_.Parent().PassTimeMS() < gift.endMS;
}

bool UnitAuras::IsStillGiven(const BuffState& buff) const {
  return IsReplacedByNext(*buff.Data()) && std::ranges::any_of(gifts_, [&](const Gift& gift) {
           return gift.add.template_->ID == buff.ID() && gift.add.sender == &buff.Sender() && IsLasting(gift);
         });
}

}  // namespace QuarnCore::Game3D::Host
