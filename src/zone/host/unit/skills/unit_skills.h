#pragma once

#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {

// The list of a unit's skills, and the operations on their cooldowns. Every change reaches the client. An id that the
// unit does not have changes nothing.
//
// While a buff has changed the skills, the unit's own list lies aside as it is, and goes on cooling down; what is added
// meanwhile goes with the buff.
class UnitSkills {
 public:
  using Launches = ArrayList<Ref<Zone::LaunchSkill>>;

  explicit UnitSkills(InstanceUnit& unit) : unit_(unit) {}

  // In the order they were added.
  const ArrayList<Ref<SkillState>>& SkillStatus() const { return mSkillStatus; }
  int32_t SkillCount() const { return mSkillStatus.Count(); }
  bool IsNoneSkill() const { return SkillCount() == 0; }
  SkillState* GetSkillState(int32_t skillID) const;
  // Whether that one is still in the list.
  bool Has(const SkillState& skill) const { return GetSkillState(skill.ID()) == &skill; }
  Ref<SkillTemplate> GetSkill(int32_t skillID) const;
  // None for a unit without a base skill.
  SkillState* DefaultSkillState() const { return mDefaultSkill.get(); }
  Ref<SkillTemplate> DefaultSkill() const { return mDefaultSkill ? mDefaultSkill->Data() : nullptr; }

  // ---- Changing the list. A skill that is vetoed, unknown or there already is left out. ----

  void InitSkills(const Ref<SkillTemplate>& baseSkill, const ArrayList<Ref<SkillTemplate>>& skills);
  // Back to the template's, if the combat rules agree.
  void ResetSkills();
  Ref<SkillState> AddSkill(Ref<SkillTemplate> skill, bool isDefault);
  Ref<SkillState> RemoveSkill(int32_t skillID);
  // Makes the list from the newest buff that changes the skills, or else the unit's own, unless it is that already.
  void FollowBuffs();

  void SetSkillActive(int32_t skillID, Data::SkillActiveState state);
  void SetSkillActive(int32_t skillID, bool active, bool pauseOnDeactive);
  // The listed skills become active with `start`, and inactive without; all others that are not kept do the opposite.
  void BuffActiveSkill(bool start, const Launches* listed, const ArrayList<int32_t>* keeps);

  // ---- Choosing ----

  // The first for that kind of target that the unit launches by itself, and that is active and ready.
  SkillState* getAvailableSkill(CastTarget expectTarget) const;
  // Offers every skill once, backwards from a random one, until one is accepted; one draw, also without skills.
  SkillState* PickRandom(FunctionRef<bool(SkillState&)> accept) const;

  // ---- Cooldowns ----

  void ClearSkillCD(int32_t skillID);
  void ClearAllSkillCD();
  void DecreaseSkillCD(int32_t skillID, int32_t timeMS);
  void DecreaseAllSkillCD(int32_t timeMS);
  void DecreaseSkillCD_Pct(int32_t skillID, float fraction);
  void DecreaseAllSkillCD_Pct(float fraction);
  void SetSkillPassTime(int32_t skillID, int32_t timeMS);
  void StartSkillCD(int32_t skillID, int32_t totalMS);

  // ---- For the client ----

  Ref<Zone::PlayerSkillChangedEvent> GetSkillEvent() const;
  Ref<Array<Zone::ClientStruct::UnitSkillStatus>> GetCurrentSkillStatus() const;
  Ref<Zone::PlayerSkillActiveChangedEvent> GetSyncSkillActives() const;
  void MarkActivesChanged() { mSyncSkillActivesChanged = true; }

  void updateSkills();
  void updateSyncSkillActives();

 private:
  // What the unit lets its kinds replace.
  friend class InstanceUnit;
  void InitSkills(const Ref<Zone::LaunchSkill>& baseSkill, const Ref<Launches>& skills);
  void clearSkills();
  SkillState* GetRandomLaunchableSkill() const;
  SkillState* GetRandomLaunchableExpectSkill(CastTarget expectTarget) const;
  SkillState* GetRandomLaunchableExpectSkill(const InstanceUnit& target, CastTarget expectTarget, AttackReason reason,
                                             bool checkRange) const;

  struct List {
    ArrayList<Ref<SkillState>> skills;
    Ref<SkillState> base;
  };

  // Also those that lie aside.
  template <class Action>
  void ForEachSkill(const Action& act) const {
    for (const auto& skill : mSkillStatus) act(*skill);
    for (const auto& own : mOwnSkills.skills) {
      if (!Has(*own)) act(*own);
    }
  }
  void TakeSkillsOf(const BuffTemplate& buff);
  void TakeOwnSkills();
  void Replace(FunctionRef<void()> addAll);
  Ref<SkillState> Append(Ref<SkillTemplate> skill, Ref<Zone::LaunchSkill> launch, bool isDefault);
  void RaiseChanged();
  // Of one skill, or without an id of all.
  void ChangeCD(std::optional<int32_t> skillID, Ref<Zone::PlayerCDEvent> change);

  InstanceUnit& unit_;
  ArrayList<Ref<SkillState>> mSkillStatus;
  Ref<SkillState> mDefaultSkill;
  Ref<BuffState> mForm;  // the buff that has made the list, or none
  List mOwnSkills;       // laid aside for it
  bool mIsFollowing = false;
  bool mSyncSkillActivesChanged = false;
};

}  // namespace QuarnCore::Game3D::Host
