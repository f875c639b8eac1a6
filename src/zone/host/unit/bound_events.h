#pragma once

#include "core/collections/hash_map.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

namespace ZoneEditor {
class UnitEventTriggerCollection;
}

// The designers' scripts that run for one unit: a group of them for each time a template was bound.
class BoundEvents {
 public:
  using Group = ZoneEditor::UnitEventTriggerCollection;

  explicit BoundEvents(InstanceUnit& unit) : unit_(unit) {}

  // None without a template, and when it is bound already and does not duplicate.
  Ref<Group> BindUnitEvent(int32_t templateID);
  Ref<Group> BindUnitEvent(const Ref<Zone::UnitEventTemplate>& bound);
  // Tells nobody.
  bool RemoveBindEvent(const Ref<Group>& group);

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  void RemoveBindEvent(int32_t templateID);
  void ClearBindEvents();

  InstanceUnit& unit_;
  HashMap<int32_t, ArrayList<Ref<Group>>> mBindEvents;
};

}  // namespace QuarnCore::Game3D::Host
