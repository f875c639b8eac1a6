#pragma once

#include "zone/data/records/launch_effect.h"

namespace QuarnCore::GameData::Zone {

// A skill granted to a unit.
struct LaunchSkill : ISNData {
  int32_t SkillID = 0;
  int32_t Priority = 0;    // only kept: weight when a skill is picked
  bool AutoLaunch = true;  // the AI casts it by itself

  LaunchSkill() = default;
  explicit LaunchSkill(int32_t skillID) : SkillID(skillID) {}
  std::string ToString() const override;

  QUARN_RECORD(LaunchSkill);
};

// How a spell picks its target. Also known as SpellTemplate::SeekingExpect.
enum class SeekingExpect : uint8_t {
  Random,
  Nearest,
  Farthest,
  RandomIgnoreInChain,
  NearestIgnoreInChain,
  FarthestIgnoreInChain
};
QUARN_DESCRIBED_ENUM(SeekingExpect);

// One spell, or several in a pattern.
struct LaunchSpell : ISNData {
  enum class PosType : uint8_t {
    POS_TYPE_DEFAULT_SINGLE,
    POS_TYPE_RANDOM_FOR_SPELL,
    POS_TYPE_CYCLE,
    POS_TYPE_FAN,
    POS_TYPE_RANDOM_DIRECTION
  };
  enum class LaunchSpllSenderUnit : uint8_t { Sender, Launcher, DamagedUnit };

  int32_t SpellID = 0;
  float LaunchPercent = 100;
  PosType PType = PosType::POS_TYPE_DEFAULT_SINGLE;
  int32_t Count = 1;
  float Angle = 0;                                                 // width of a fan pattern
  float StartAngle = 0;                                            // start angle of the pattern
  LaunchSpllSenderUnit SenderUnit = LaunchSpllSenderUnit::Sender;  // who counts as the spell's sender
  bool FromUnitBody = true;  // from the unit's muzzle, and not from the three below
  float LaunchSpellHeight = 0;
  float LaunchSpellAngle = 0;
  float LaunchSpellRadius = 0;
  int32_t ChainLevel = 0;            // begins a chain, in which each spell may come again so often
  bool IsAutoSeekingTarget = false;  // lock onto a target in range
  float SeekingTargetRange = 10;
  SeekingExpect SeekingTargetExpect = SeekingExpect::Random;  // how the target is picked

  bool MultiLaunch() const { return PType != PosType::POS_TYPE_DEFAULT_SINGLE; }
  std::string ToString() const override;

  QUARN_RECORD(LaunchSpell);
};
QUARN_DESCRIBED_ENUM(LaunchSpell::PosType);
QUARN_DESCRIBED_ENUM(LaunchSpell::LaunchSpllSenderUnit);

// A buff given, with a chance.
struct LaunchBuff : ISNData {
  int32_t BuffID = 0;
  int32_t BuffLevel = 0;
  float LaunchPercent = 100;

  LaunchBuff() = default;
  explicit LaunchBuff(int32_t buffID) : BuffID(buffID) {}
  std::string ToString() const override;

  QUARN_RECORD(LaunchBuff);
};

// An aura opened, with a chance.
struct LaunchAura : ISNData {
  int32_t AuraID = 0;
  int32_t AuraLevel = 0;
  float LaunchPercent = 100;

  LaunchAura() = default;
  explicit LaunchAura(int32_t auraID) : AuraID(auraID) {}
  std::string ToString() const override;

  QUARN_RECORD(LaunchAura);
};

// Units called into the zone.
struct SummonUnit : ISNData {
  int32_t UnitTemplateID = 0;
  int32_t UnitLevel = 0;
  int32_t Count = 1;
  Ref<LaunchEffect> Effect;

  SummonUnit() = default;
  explicit SummonUnit(int32_t unitTemplateID) : UnitTemplateID(unitTemplateID) {}
  std::string ToString() const override;

  QUARN_RECORD(SummonUnit);
};

}  // namespace QuarnCore::GameData::Zone
