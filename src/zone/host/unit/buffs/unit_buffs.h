#pragma once

#include "zone/host/unit/buffs/buff_map.h"

namespace QuarnCore::Game3D::Host {

// The buffs on a unit. Additions answer whether the buff was put on; removals ask the combat rules.
//
// A buff writes nothing into its bearer: his body and skills are made anew from his own and the buffs that stand,
// whenever one comes or goes. Only its flags are countdowns in his time lines, which have other causes too, and tell
// also the clients that don't see the buff.
class UnitBuffs {
 public:
  explicit UnitBuffs(InstanceUnit& unit) : unit_(unit) {}

  // It replaces the one of its template, and those of its exclusive category that don't keep it out.
  bool AddBuff(Host::AddBuff& add);
  bool AddBuff(Ref<BuffTemplate> buff, int32_t level, InstanceUnit& sender, Origin from = {});
  // With the template from the sender's cartridge.
  bool AddBuff(int32_t buffID, int32_t level, InstanceUnit& sender, Origin from = {});
  // Draws the record's chance first.
  bool AddBuff(const Zone::LaunchBuff& launch, InstanceUnit& sender, Origin from = {});
  // The one that the attack carries, if any. Given to a corpse, it ends with the death.
  bool AddBuff(const AttackSource& source, InstanceUnit& attacker);

  // Of every sender.
  void RemoveBuff(int32_t buffID, std::string_view reason);
  void RemoveBuffBySender(int32_t buffID, uint32_t senderID, std::string_view reason);
  // But those that are passive or of equipment; at a death only those that end with their owner.
  void ClearBuffs(std::string_view reason, bool ofDeathOnly = false);

  // The latest of that template, or none.
  BuffState* GetBuffByID(int32_t buffID) const { return mBuffs.GetObject(buffID); }
  BuffState* GetBuffByIDAndSender(int32_t buffID, uint32_t senderID) const {
    return mBuffs.GetObject(buffID, senderID);
  }
  // Buffs of one template, or of one exclusive category, share a place.
  static bool ShareAPlace(const BuffTemplate& one, const BuffTemplate& other);
  bool IsPlaceTaken(const BuffTemplate& data) const;
  void GetAllBuffStatus(BuffMap::Buffs& list) const { mBuffs.ToList(list); }
  // The newest of those that change the skills.
  BuffState* GetChangeSkillBuff() const;
  bool IsBuffChangeSkills() const { return GetChangeSkillBuff() != nullptr; }
  // Of those that the client sees.
  Ref<Array<Zone::ClientStruct::UnitBuffStatus>> GetCurrentBuffStatus() const;

  // Gives the bearer the largest size that any of them has, or else his template's.
  void FitBody();
  void updateBuffs();
  void ReleaseReferences() { mBuffs.Clear(); }

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  bool TryRemoveExclusiveBuff(const Host::AddBuff& add);

  bool Launch(const Zone::LaunchBuff& launch, Host::AddBuff add);
  void End(BuffState& buff, std::string_view reason, const Host::AddBuff* successor = nullptr);
  void EndIfAllowed(BuffState& buff, std::string_view reason);

  InstanceUnit& unit_;
  BuffMap mBuffs;
};

}  // namespace QuarnCore::Game3D::Host
