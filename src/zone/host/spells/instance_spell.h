#pragma once

#include <optional>

#include "zone/host/objects/instance_zone_object.h"
#include "zone/host/spells/spell_motion.h"
#include "zone/host/spells/spell_strikes.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::GameData::Zone {
struct SyncSpellInfo;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::Game3D::Host {

// A missile, an area effect, a beam or a chain. Each step its motion decides where it is, then its strikes whom it
// hits. One that ends leaves the zone at once and does nothing more, not even the rest of that step. What it does
// depends on its template and its own time, never on the length of a step.
class InstanceSpell : public InstanceZoneObject, public virtual IZoneSpell {
 public:
  static constexpr KindOf<InstanceSpell> kKind{ObjectKind::Spell};
  InstanceSpell(InstanceZone& zone, const AddSpell& add);
  ~InstanceSpell() override;

  const Ref<SpellTemplate>& Info() const { return mInfo; }
  const Ref<SpellTemplate>& TemplateData() const override { return mInfo; }
  const Ref<Zone::LaunchSpell>& LaunchData() const override { return mLaunchData; }
  int32_t TemplateID() const final { return mInfo->ID; }
  int32_t TemplageID() const { return TemplateID(); }
  const Text& Name() const final;
  const Host::Origin& Origin() const { return mOrigin; }
  // The skill that the line of launches began with, or 0.
  int32_t FromSkillTemplateID() const { return mOrigin.skillID; }
  // Its launcher's performance of that skill, which was under way when the spell began. None once that is over. What a
  // buff launches knows no skill: it goes with whichever was under way, and never ends that.
  StateSkill* BindingSkill() const;

  // Whose attack it is, what it came out of, and at whom it is aimed. Each may have left the zone.
  InstanceUnit& LauncherOwner() const { return *mLauncherUnit; }
  InstanceZoneObject* Sender() const { return mSender.get(); }
  InstanceUnit* Target() const { return mTarget.get(); }
  uint32_t LauncherID() const override;
  uint32_t SenderID() const override { return mSender ? mSender->ID() : 0; }
  uint32_t TargetID() const override;
  std::optional<Vector3> TargetPos() const override { return mTargetPos; }
  // None, and 0, for a spell that is no link of a chain.
  const Ref<Data::SpellChainLevelInfo>& ChainInfo() const { return mChainInfo; }
  int32_t ChainLevel() const;

  const SpellMotion& Motion() const { return motion_; }
  bool Moveable() const override { return true; }
  bool ClientVisible() const override { return mClientVisible; }
  float Weight() const override { return 0; }
  Ref<Zone::SyncSpellInfo> GenSyncSpellInfo();
  Ref<Zone::SyncObjectInfo> GenSyncInfo(bool net) final;

  // For the zone, before the spell is placed.
  void setTarget(InstanceUnit* target);
  void setTargetPos(const std::optional<Vector3>& pos) { mTargetPos = pos; }
  void setChainInfo(Ref<Data::SpellChainLevelInfo> chain) { mChainInfo = std::move(chain); }

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceSpell);

 protected:
  // False ends a spell that is bound to this unit.
  virtual bool CheckBinding(InstanceUnit& /*target*/) { return true; }
  // Leaves `max` of the units, by chance.
  virtual void FilterAttackableMaxAffect(UnitList& list, int32_t max);

  void onAdded() override;
  void onUpdate() override;
  void onRemoved() override;
  void EnterWorld(const Vector3& pos) final { mPos = pos; }
  void SetPosInternal(const Vector3& pos) final { mPos = pos; }

 private:
  friend class SpellMotion;
  friend class SpellStrikes;

  void SetBaseSize(float radius) { mBodySize = mBodyHitSize = radius; }
  void End();

  Vector3 mPos;
  const Ref<SpellTemplate> mInfo;
  const Ref<Zone::LaunchSpell> mLaunchData;
  const Ref<InstanceUnit> mLauncherUnit;
  const uint8_t mForce;
  const Host::Origin mOrigin;
  const bool mClientVisible;
  Ref<InstanceZoneObject> mSender;
  Ref<InstanceUnit> mTarget;
  std::optional<Vector3> mTargetPos;
  Ref<Data::SpellChainLevelInfo> mChainInfo;
  Ref<State> mBindingSkill;
  Ref<Zone::SyncSpellInfo> mSyncInfo;  // made when it is first asked for
  SpellMotion motion_;
  SpellStrikes strikes_;
};

}  // namespace QuarnCore::Game3D::Host
