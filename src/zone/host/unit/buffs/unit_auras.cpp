#include "zone/host/unit/buffs/unit_auras.h"

#include "zone/data/messages/events/buff_events.h"
#include "zone/host/combat/formula.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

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
  if ((old && old->Level >= level) || !zone.Formula().TryLaunchAura(unit_, *data, level)) return false;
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
    if (!aura->IsActive() || !aura->Update()) aura = nullptr;
  }
  for (const auto& aura : *ending) {
    if (aura && aura->IsActive()) unit_.RemoveAura(aura->ID());
  }
}

Ref<Array<Zone::ClientStruct::UnitAuraStatus>> UnitAuras::GetCurrentAuraStatus() const {
  auto all = New<Array<Zone::ClientStruct::UnitAuraStatus>>(mBindingAuras.Count());
  int32_t index = 0;
  for (const auto& aura : mBindingAuras.Values()) (*all)[index++] = aura->GetStatus();
  return all;
}

}  // namespace QuarnCore::Game3D::Host
