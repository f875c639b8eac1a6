/*
 * Binding builds a group of event triggers for the unit, files it under the template's ID and then
 * tells the unit. The ways to remove differ in whom they tell: removal by template ID notifies the
 * unit once per group, while removal of a single group and the clearing of the whole map just
 * dispose.
 */
#include "zone/host/unit/bound_events.h"

#include "zone/data/scene/scene_events.h"
#include "zone/data/templates/unit_event_template.h"
#include "zone/host/triggers/trigger_collections.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"

namespace QuarnCore::Game3D::Host {

Ref<BoundEvents::Group> BoundEvents::BindUnitEvent(int32_t templateID) {
  return BindUnitEvent(unit_.Cartridge().GetUnitEvent(templateID));
}

Ref<BoundEvents::Group> BoundEvents::BindUnitEvent(const Ref<Zone::UnitEventTemplate>& bound) {
  if (!bound || unit_.IsDisposed()) return nullptr;
  const auto* groups = mBindEvents.Find(bound->ID);
  // RemoveBindEvent can leave an empty list under its key, so the count decides here and not the
  // key alone.
  if (groups && groups->Count() > 0 && !bound->IsDuplicating) return nullptr;
  const auto group = New<Group>(unit_, bound->ID);
  group->Bind(bound->Events);
  mBindEvents.TryAdd(bound->ID, {});
  mBindEvents.At(bound->ID).Add(group);
  unit_.OnBindUnitEvt(unit_, bound);
  return group;
}

void BoundEvents::RemoveBindEvent(int32_t templateID) {
  for (const auto& group : mBindEvents.RemoveByKey(templateID)) {
    group->Dispose();
    unit_.OnUnBindUnitEvt(unit_, templateID);
  }
}

bool BoundEvents::RemoveBindEvent(const Ref<Group>& group) {
  auto* groups = group ? mBindEvents.Find(group->ID) : nullptr;
  if (!groups) return false;
  // The argument may refer to an element of the very list that Remove shrinks, so a copy keeps the
  // group alive for Dispose.
  const Ref<Group> removed = group;
  const bool wasBound = groups->Remove(removed);
  removed->Dispose();
  return wasBound;
}

void BoundEvents::ClearBindEvents() {
  const auto all = std::exchange(mBindEvents, {});
  for (const auto& groups : all.Values()) {
    for (const auto& group : groups) group->Dispose();
  }
}

}  // namespace QuarnCore::Game3D::Host
