#pragma once

#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/unit/buffs/buff_state.h"

namespace QuarnCore::Game3D::Host {

// The buffs on a unit. Additions answer whether the buff now stands.
class UnitBuffs {
 public:
  explicit UnitBuffs(InstanceUnit& unit) : unit_(unit) {}

  bool AddBuff(Host::AddBuff& add);
  // With the template from the sender's cartridge.
  bool AddBuff(int32_t buffID, int32_t level, InstanceUnit& sender, int32_t fromSkillID = 0);
  // Draws the record's chance first.
  bool AddBuff(const Zone::LaunchBuff& launch, InstanceUnit& sender, int32_t fromSkillID = 0);
  // Of every sender.
  void RemoveBuff(int32_t buffID, std::string_view reason);
  // The latest of that template, or none.
  BuffState* GetBuffByID(int32_t buffID) const;
  Ref<Array<Zone::ClientStruct::UnitBuffStatus>> GetCurrentBuffStatus() const;

 private:
  InstanceUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host
