/*
 * Keeps the units that an owner hates, ranked so that the first is the preferred target. Each
 * entry sits in both unitMap, for lookup by id, and unitList, which holds the order; the two must
 * change together. Sort ranks through the virtual Compare, so the distance variant at the end only
 * replaces the measure. Units that are disabled or inactive are dropped lazily, in Update and when
 * a target or the list is asked for.
 */
#include "zone/host/combat/hate_system.h"

#include <algorithm>

#include "core/algorithms/sort.h"
#include "zone/data/settings/config.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

bool CanBeHated(const InstanceUnit& unit) {
  return unit.Enable() && unit.IsActive();
}

}  // namespace

HateSystem::HateSystem(InstanceUnit& owner)
    : HateSystem(owner, owner.Parent().CFG().AI_HATE_SYSTEM_CAPACITY_MS,
                 owner.Parent().CFG().AI_NPC_CHECK_IN_GUARD_LIMIT_TIME_MS) {}

HateSystem::HateSystem(InstanceUnit& owner, int32_t capacity, int32_t updateIntervalMS)
    : owner(owner), m_Timer(updateIntervalMS), m_Capacity(capacity) {}

HateSystem::~HateSystem() = default;

bool HateSystem::Contains(const InstanceUnit& unit) const {
  return ContainsID(unit.ID());
}

bool HateSystem::ContainsID(uint32_t id) const {
  return unitMap.ContainsKey(id);
}

Ref<HateSystem::HateInfo> HateSystem::OnHitted(InstanceUnit& attacker, AttackSource&, int32_t reduceHP) {
  return Add(attacker, AttackReason::Attack, reduceHP);
}

Ref<HateSystem::HateInfo> HateSystem::Add(InstanceUnit& unit, AttackReason reason, int32_t hateValue) {
  Ref<HateInfo> entry = unitMap.Get(unit.ID());
  if (!entry) {
    entry = New<HateInfo>();
    entry->Unit = Hold(unit);
    unitMap.Add(unit.ID(), entry);
    unitList.Add(entry);
    // Called once per new entry, before the hate is applied; the handler gets the value as an
    // argument.
    onTargetAdded(*entry, reason, hateValue);
  }
  // A value of zero only makes sure that the unit is listed, at the end if it is new.
  if (hateValue != 0) {
    // Summed in 64 bits, so that 2,000,000,000 plus 1,000,000,000 is clamped instead of
    // overflowing.
    entry->HateValue = ClampToInt(int64_t{entry->HateValue} + hateValue);
    Sort();
  }
  return entry;
}

void HateSystem::Remove(InstanceUnit& unit) {
  if (const Ref<HateInfo> entry = unitMap.Get(unit.ID())) RemoveAt(unitList.IndexOf(entry));
}

void HateSystem::RemoveAt(int32_t index) {
  // Held here so that the entry outlives its removal; onTargetRemoved runs when both containers
  // are already without it.
  const Ref<HateInfo> entry = std::move(unitList[index]);
  unitList.RemoveAt(index);
  unitMap.Remove(entry->Unit->ID());
  onTargetRemoved(*entry);
}

void HateSystem::Reset() {
  for (const auto& entry : unitList) entry->HateValue = 0;
  Sort();
}

void HateSystem::Clear() {
  // The list is still full during these calls, unlike in RemoveAt, and the extra reference keeps
  // the entry alive through its own.
  for (int32_t index = 0; index < Count(); ++index) onTargetRemoved(*Ref<HateInfo>(unitList[index]));
  ReleaseReferences();
}

void HateSystem::ReleaseReferences() {
  unitMap.Clear();
  unitList.Clear();
}

void HateSystem::Sort() {
  const auto before = [this](const Ref<HateInfo>& x, const Ref<HateInfo>& y) { return Compare(*x, *y) < 0; };
  // Most hits leave the order as it is, and the sort would allocate.
  if (!std::is_sorted(unitList.begin(), unitList.end(), before)) StableSort(unitList, before);
}

int32_t HateSystem::Compare(const HateInfo& x, const HateInfo& y) const {
  // Negative puts x first, so the greater hate leads: 30 against 10 gives -20.
  return ClampToInt(int64_t{y.HateValue} - x.HateValue);
}

void HateSystem::Update() {
  if (!m_Timer.Update(owner.Parent().UpdateIntervalMS())) return;
  Sort();
  // Not whom it fights: the others may all be out of its reach.
  for (int32_t index = Count(); Count() > std::max(m_Capacity, 0) && index-- > 0;) {
    // Goes from the least hated upwards and skips the current target. With a capacity of 3 and
    // five entries, the target being last, the fourth and the third go.
    if (unitList[index]->Unit->ID() != owner.CurrentTargetID()) RemoveAt(index);
  }
  DropInactive();
}

void HateSystem::DropInactive() {
  for (int32_t index = 0; index < Count();) {
    if (CanBeHated(*unitList[index]->Unit)) {
      ++index;
    } else {
      // The index stays, as the next entry has moved into this slot.
      RemoveAt(index);
    }
  }
}

InstanceUnit* HateSystem::GetHated() {
  // Unfit units at the front are removed for good until a fit one leads.
  for (; Count() > 0; RemoveAt(0)) {
    if (InstanceUnit& first = *unitList[0]->Unit; CanBeHated(first)) return &first;
  }
  return nullptr;
}

InstanceUnit* HateSystem::FindHated(FunctionRef<bool(InstanceUnit&)> suits) {
  // Called for its effects too: it clears the front and, in the distance variant, renews the
  // order.
  if (!GetHated()) return nullptr;
  for (const auto& entry : unitList) {
    if (CanBeHated(*entry->Unit) && suits(*entry->Unit)) return entry->Unit.get();
  }
  return nullptr;
}

int32_t HateSystem::GetHateList(ArrayList<Ref<HateInfo>>& list) {
  DropInactive();
  list.AddRange(unitList);
  return Count();
}

InstanceUnit* SimpleDistanceHateSystem::GetHated() {
  // Distances change as units move, without any change of hate, so the order is renewed at each
  // request.
  Sort();
  return HateSystem::GetHated();
}

int32_t SimpleDistanceHateSystem::Compare(const HateInfo& x, const HateInfo& y) const {
  const Vector3 here = Owner().Position();
  // Nearer comes first, by squared distance in the plane: 3 against 5 gives 9 - 25 = -16.
  return TruncateToInt(Vector2::DistanceSquared(x.Unit->Position(), here) -
                       Vector2::DistanceSquared(y.Unit->Position(), here));
}

}  // namespace QuarnCore::Game3D::Host
