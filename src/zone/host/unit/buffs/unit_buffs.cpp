/*
 * Here buffs are put on a unit, stepped and taken off. The AddBuff overloads fill in one record
 * and end in the overload that takes it, which asks the combat rules, clears rivals of the same
 * category, replaces an older buff and starts the new one. Removal passes through End, which takes
 * the buff out of the map before OnEnd runs. Requests from outside go through EndIfAllowed, where
 * the combat rules may refuse, while expiry, replacement and exclusion end a buff without asking.
 * Since OnStart, OnUpdate and OnEnd can add or end other buffs, loops that do so run over copies.
 */
#include "zone/host/unit/buffs/unit_buffs.h"

#include <algorithm>

#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/formula.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void UnitBuffs::updateBuffs() {
  for (const Ref<BuffState>& listed : mBuffs.Refresh()) {
    // One that another has just given again goes on in this step, or its beat would lag.
    BuffState* const now = listed->HasEnded() ? mBuffs.GetObject(listed->ID(), listed->SenderID()) : listed.get();
    if (!now) continue;
    // The list may not contain this buff if it was given during the loop, so a reference keeps it
    // alive should its own update remove it.
    const Ref<BuffState> buff = now->shared_from_this();
    buff->OnUpdate();
    if (buff->IsEnd()) End(*buff, BuffState::EndResult_ByTimeUp);
  }
}

// ---- Adding ----

bool UnitBuffs::AddBuff(const Zone::LaunchBuff& launch, InstanceUnit& sender, Origin from) {
  Host::AddBuff add;
  add.sender = &sender;
  add.from = from;
  return Launch(launch, std::move(add));
}

bool UnitBuffs::AddBuff(const AttackSource& source, InstanceUnit& attacker) {
  if (!source.Attack->Buff) return false;
  Host::AddBuff add;
  add.sender = &attacker;
  add.from = source.Origin();
  // This marks buffs that reach a unit already dead, which is what ClearBuffs looks for with
  // ofDeathOnly.
  add.ofDeath = unit_.IsDead();
  return Launch(*source.Attack->Buff, std::move(add));
}

bool UnitBuffs::Launch(const Zone::LaunchBuff& launch, Host::AddBuff add) {
  // The draw uses the receiver's random source, and the sender's template is looked up only after
  // it succeeds.
  if (!CUtils::RandomPercent(unit_.RandomN(), launch.LaunchPercent)) return false;
  add.template_ = add.sender->Cartridge().GetBuff(launch.BuffID, launch.BuffLevel);
  add.buffLevel = launch.BuffLevel;
  return AddBuff(add);
}

bool UnitBuffs::AddBuff(int32_t buffID, int32_t level, InstanceUnit& sender, Origin from) {
  return AddBuff(sender.Cartridge().GetBuff(buffID, level), level, sender, from);
}

bool UnitBuffs::AddBuff(Ref<BuffTemplate> buff, int32_t level, InstanceUnit& sender, Origin from) {
  Host::AddBuff add;
  add.template_ = std::move(buff);
  add.sender = &sender;
  add.buffLevel = level;
  add.from = from;
  return AddBuff(add);
}

bool UnitBuffs::AddBuff(Host::AddBuff& add) {
  // A missing template is a plain refusal, so the overloads can pass on a lookup without checking
  // it.
  if (!add.template_ || unit_.Parent().IsDisposed()) return false;
  add.unit = &unit_;
  if (!add.sender) add.sender = &unit_;
  if (!unit_.Parent().Formula().TryAddBuff(add)) return false;
  const BuffTemplate& data = *add.template_;
  // A buff that is not permanent needs a positive life time in its template, even when the record
  // brings its own.
  if ((!data.IsEquip && data.LifeTimeMS <= 0) || !unit_.TryRemoveExclusiveBuff(add)) return false;

  // The old buff is looked up after the rivals are gone, because their ending can change what is
  // in the map.
  BuffState* const old = mBuffs.GetObject(data.ID, add.sender->ID());
  if (old && data.IsOverlay)
    add.overLayLevel = static_cast<uint8_t>(std::max(0, std::min(old->OverlayLevel() + 1, data.MaxOverlay - 1)));
  const Ref<BuffState> buff = ZoneHostFactory::Factory().CreateUnitBuffState(unit_, add);
  buff->Tag = add.tag;
  if (old) {
    // The beat is taken over while the old buff still stands, before its end can set anything off.
    buff->GoOnFrom(*old);
    End(*old, BuffState::EndResult_ByReplaced, &add);
    // In that case the buff made above is dropped without having been added or started, and the
    // call still counts as a success.
    if (mBuffs.GetObject(data.ID, add.sender->ID())) return true;  // its end has put the buff on again
  }
  // It must be in the map before it starts, as OnStart works out body and skills from the map, and
  // End finds nothing to end otherwise.
  mBuffs.AddObject(buff);
  buff->OnStart();
  return true;
}

bool UnitBuffs::ShareAPlace(const BuffTemplate& one, const BuffTemplate& other) {
  // Category 0 means none: two templates without a category share a place only when their IDs are
  // equal.
  return one.ID == other.ID || (one.ExclusiveCatgory != 0 && one.ExclusiveCatgory == other.ExclusiveCatgory);
}

bool UnitBuffs::IsPlaceTaken(const BuffTemplate& data) const {
  return mBuffs.ForEachRead([&](const BuffState& buff) { return ShareAPlace(*buff.Data(), data); }) != nullptr;
}

// Within a category the higher priority stands, and of equal ones the newer.
bool UnitBuffs::TryRemoveExclusiveBuff(const Host::AddBuff& add) {
  const BuffTemplate& data = *add.template_;
  if (data.ExclusiveLevel) {
    const BuffState* same = mBuffs.GetObject(data.ID, add.sender->ID());
    // An equal level passes and goes on to replace the old buff; just a lower one is refused.
    if (same && add.buffLevel < same->BuffLevel()) return false;
  }
  if (data.ExclusiveCatgory == 0) return true;
  const auto isRival = [&](const BuffState& other) {
    return other.ID() != data.ID && ShareAPlace(*other.Data(), data);
  };
  const auto outranks = [&](const BuffState& other) {
    return isRival(other) && other.Data()->ExclusivePriority > data.ExclusivePriority;
  };
  // This is settled before any rival is ended, so a refusal leaves the unit as it was. Against a
  // standing priority of 5, a new buff with 4 is refused and one with 5 ends the old.
  if (mBuffs.ForEachRead(outranks)) return false;

  const auto all = unit_.ObjectPool().AllocList<Ref<BuffState>>();
  mBuffs.ToList(*all);
  for (const auto& other : *all) {
    if (isRival(*other)) End(*other, BuffState::EndResult_ByCatgoryExclusive, &add);
  }
  return true;
}

// ---- Removing ----

void UnitBuffs::End(BuffState& buff, std::string_view reason, const Host::AddBuff* successor) {
  // The map may own the last reference, and RemoveObject drops it before OnEnd is called.
  const Ref<BuffState> held = buff.shared_from_this();
  // If the buff ends again from within its own OnEnd, RemoveObject finds nothing and the second
  // call does nothing.
  if (mBuffs.RemoveObject(buff)) buff.OnEnd(reason, successor);
}

void UnitBuffs::EndIfAllowed(BuffState& buff, std::string_view reason) {
  const Ref<BuffState> held = buff.shared_from_this();
  // The combat rules may end the buff while they are asked; End then has no effect.
  if (!buff.HasEnded() && unit_.Parent().Formula().TryRemoveBuff(buff)) End(buff, reason);
}

void UnitBuffs::RemoveBuff(int32_t buffID, std::string_view reason) {
  const auto group = unit_.ObjectPool().AllocList<Ref<BuffState>>();
  mBuffs.GetObjects(buffID, *group);
  for (const auto& buff : *group) EndIfAllowed(*buff, reason);
}

void UnitBuffs::RemoveBuffBySender(int32_t buffID, uint32_t senderID, std::string_view reason) {
  if (BuffState* buff = mBuffs.GetObject(buffID, senderID)) EndIfAllowed(*buff, reason);
}

void UnitBuffs::ClearBuffs(std::string_view reason, bool ofDeathOnly) {
  const auto all = unit_.ObjectPool().AllocList<Ref<BuffState>>();
  mBuffs.ToList(*all);
  for (const auto& buff : *all) {
    const BuffTemplate& data = *buff->Data();
    // Passive and permanent buffs are never cleared here. For a death, those stay whose template
    // does not ask for removal, and with ofDeathOnly those that were given in life stay too.
    const bool stays = data.IsPassive || data.IsEquip || (ofDeathOnly && !buff->IsOfDeath()) ||
                       (reason == BuffState::EndResult_ByDead && !data.IsRemoveOnOwnerDead);
    if (!stays) EndIfAllowed(*buff, reason);
  }
}

// ---- Reading ----

BuffState* UnitBuffs::GetChangeSkillBuff() const {
  BuffState* newest = nullptr;
  mBuffs.ForEachRead([&](BuffState& buff) {
    // The least time passed counts as newest, and of equals the later in order wins: 300, 100, 100
    // gives the third. The predicate returns false so that the walk goes through to the end.
    if (buff.Data()->UnitChangeSkills && !(newest && newest->PassTimeMS() < buff.PassTimeMS())) newest = &buff;
    return false;
  });
  return newest;
}

void UnitBuffs::FitBody() {
  const auto largest = [&](float BuffTemplate::*size, float own) {
    float most = 0;
    mBuffs.ForEachRead([&](const BuffState& buff) {
      most = std::max(most, buff.Data().get()->*size);
      return false;
    });
    // A size from a buff replaces the unit's own even when it is smaller: an own size of 1 with
    // buffs of 0 and 0.5 gives 0.5. Starting from the unit's own data each time is what restores
    // the body once such buffs are gone.
    return most > 0 ? most : own;
  };
  unit_.SetBodySize(largest(&BuffTemplate::BodySize, unit_.Info()->BodySize));
  unit_.SetBodyHitSize(largest(&BuffTemplate::BodyHitSize, unit_.Info()->BodyHitSize));
}

Ref<Array<Zone::ClientStruct::UnitBuffStatus>> UnitBuffs::GetCurrentBuffStatus() const {
  const auto shown = unit_.ObjectPool().AllocList<Zone::ClientStruct::UnitBuffStatus>();
  mBuffs.ForEachRead([&](const BuffState& buff) {
    if (buff.Data()->ClientVisible) shown->Add(buff.GetStatus());
    return false;
  });
  return New<Array<Zone::ClientStruct::UnitBuffStatus>>(*shown);
}

}  // namespace QuarnCore::Game3D::Host
