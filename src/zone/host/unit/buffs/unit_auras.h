#pragma once

#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/unit/buffs/aura_state.h"

namespace QuarnCore::Game3D::Host {

// The auras that a unit gives off, at most one a template.
class UnitAuras {
 public:
  explicit UnitAuras(InstanceUnit& unit) : unit_(unit) {}

  Ref<Array<Zone::ClientStruct::UnitAuraStatus>> GetCurrentAuraStatus() const;

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
