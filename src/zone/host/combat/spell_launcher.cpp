/*
 * Turns a launch record into spells in the zone. Each road rolls the record's chance, fills one
 * AddSpell with sender, launcher, start and aim, has the template allowed by the launcher's
 * cartridge and the zone's formula, and joins the chain. AddPattern then adds that record to the
 * zone once for each spell of the pattern. A failed roll, a refused template or a refusing chain
 * ends the launch with nothing added. The sender gives the facing when there is no target point,
 * while the launcher is the unit whose cartridge must know the spell.
 */
#include "zone/host/combat/spell_launcher.h"

#include "geometry/cmath_random.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/data/state/spell_chain.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/combat/formula.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/unit/unit_cartridge.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

using Pattern = Zone::LaunchSpell::PosType;
using SenderUnit = Zone::LaunchSpell::LaunchSpllSenderUnit;

// The spell as it is without a pattern: toward the target point if there is one, else as its sender faces.
AddSpell AimedSpell(const SpellLauncher::Launch& launch, InstanceZoneObject& sender, InstanceUnit& launcher,
                    const Origin& from, const SpellLauncher::Aim& aim) {
  AddSpell spell;
  spell.launch = launch;
  spell.sender = &sender;
  spell.launcher = &launcher;
  spell.from = from;
  spell.target_obj_id = aim.targetUnitID;
  spell.startPos = aim.start;
  spell.targetPos = aim.targetPos;
  spell.direction =
      aim.targetPos ? Atan2(aim.targetPos->Y - aim.start.Y, aim.targetPos->X - aim.start.X) : sender.Direction();
  return spell;
}

// The spell goes on with the chain of the one before, or begins one when its launch says so. False when that chain may
// not go on with it. The chain knows spells by what their launches ask for, since the game's rules may have replaced
// the template.
bool JoinChain(AddSpell& spell, const InstanceSpell* before) {
  const Zone::LaunchSpell& launch = *spell.launch;
  if (before) spell.chain = before->ChainInfo();
  // A chain set by now was taken from `before`, so `before` is not null in this call.
  if (spell.chain) return spell.chain->TryLaunch(launch.SpellID, before->LaunchData()->SpellID);
  // A first spell with a ChainLevel of 0 or less stays without a chain, and so do the spells that
  // follow from it until a record asks for one.
  if (launch.ChainLevel >= 1) spell.chain = New<Data::SpellChainLevelInfo>(launch);
  return true;
}

}  // namespace

bool SpellLauncher::RollChance(const Zone::LaunchSpell& launch) {
  return CUtils::RandomPercent(zone_.RandomN(), launch.LaunchPercent);
}

// Null when the cartridge lacks the spell, the count is below 1 or the formula refuses. The
// formula is asked last, so it is not consulted about a launch that could not happen anyway.
// `spell` is read again after that call, so a template replaced by it is the one returned.
Ref<SpellTemplate> SpellLauncher::AllowedSpell(InstanceUnit& launcher, const Zone::LaunchSpell& launch) {
  Ref<SpellTemplate> spell = launcher.Cartridge().GetSpell(launch.SpellID);
  return spell && launch.Count >= 1 && zone_.Formula().TryLaunchSpell(launcher, spell) ? spell : nullptr;
}

// Patterns are laid around `base`; without one the spell goes as it is.
void SpellLauncher::AddPattern(AddSpell spell, float base, float scatterRadius) {
  const Zone::LaunchSpell& launch = *spell.launch;
  IRandom& random = zone_.RandomN();
  const Vector3 start = spell.startPos;
  const auto count = static_cast<float>(launch.Count);
  for (int32_t i = 0; i < launch.Count; ++i) {
    const auto index = static_cast<float>(i);
    if (launch.PType == Pattern::POS_TYPE_CYCLE) {
      // Dividing by the count, not by one less, keeps the last spell off the first: 4 spells fly a
      // quarter turn apart, at 0, 90, 180 and 270 degrees from base + StartAngle.
      spell.direction = base + launch.StartAngle + CMath::PI_MUL_2 / count * index;
    } else if (launch.PType == Pattern::POS_TYPE_FAN && launch.Count > 1) {
      // The fan is centred on base + StartAngle with a spell on both edges: 3 spells over 90
      // degrees fly at -45, 0 and +45. The division by count - 1 is why a fan of one is kept out
      // of this branch; it flies in the direction the record came with.
      spell.direction = launch.StartAngle + (base - launch.Angle / 2) + launch.Angle / (count - 1) * index;
    } else if (launch.PType == Pattern::POS_TYPE_RANDOM_DIRECTION) {
      spell.direction = CMath::RandomRadians(random);
    } else if (launch.PType == Pattern::POS_TYPE_RANDOM_FOR_SPELL) {
      const float distance = CUtils::NextFloat(random) * scatterRadius;
      // Back to the common start first, or the offsets of the spells would add up.
      spell.startPos = start;
      Geometry::VectorHelper::MovePolar(spell.startPos, CMath::RandomRadians(random), distance);
      spell.direction = CMath::RandomRadians(random);
    } else if (i > 0) {
      // Without a pattern one spell is added, whatever the count: the first turn falls through to
      // AddSpell and the second ends here.
      return;
    }
    zone_.Objects().AddSpell(spell);
  }
}

void SpellLauncher::unitLaunchSpell(InstanceUnit& launcher, const Launch& launch, Origin from, const Aim& aim,
                                    const InstanceSpell* before) {
  if (!RollChance(*launch)) return;
  AddSpell spell = AimedSpell(launch, launcher, launcher, from, aim);
  spell.template_ = AllowedSpell(launcher, *launch);
  if (!spell.template_) return;
  // This pattern scatters over the body of a sending spell, and this road has none to measure. It
  // is refused before the chain is joined.
  if (launch->PType == Pattern::POS_TYPE_RANDOM_FOR_SPELL) {
    zone_.Log().ErrorFormat("Can not launch [POS_TYPE_RANDOM_FOR_SPELL] spell from unitLaunchSpell: {0} {1}",
                            spell.template_->ToString(), launcher.Info()->ToString());
    return;
  }
  if (!JoinChain(spell, before)) return;
  // The patterns add StartAngle to the base themselves, so the base is taken before the lone spell
  // gets it. Aimed at 1.0 with a StartAngle of 0.5, a single spell and the first of a cycle both
  // fly at 1.5.
  const float base = spell.direction;
  spell.direction += launch->StartAngle;
  AddPattern(std::move(spell), base, 0);
}

void SpellLauncher::spellLaunchSpell(InstanceSpell& sender, const Launch& launch, const Aim& aim) {
  InstanceUnit& launcher = sender.LauncherOwner();
  // This must come before the roll, since unitLaunchSpell rolls too: a chance of 50 percent rolled
  // twice would be 25.
  if (launch->SenderUnit == SenderUnit::Launcher) {
    return unitLaunchSpell(launcher, launch, sender.Origin(), aim, &sender);
  }
  if (!RollChance(*launch)) return;
  AddSpell spell = AimedSpell(launch, sender, launcher, sender.Origin(), aim);
  if (!JoinChain(spell, &sender)) return;
  spell.template_ = AllowedSpell(launcher, *launch);
  if (spell.template_) AddPattern(spell, spell.direction, sender.BodyBlockSize());
}

void SpellLauncher::attackLaunchSpell(InstanceUnit& attacker, InstanceUnit& damaged, const AttackSource& source) {
  const Launch launch = source.Attack->Spell;
  if (!launch || !RollChance(*launch)) return;
  InstanceSpell* const fromSpell = source.FromSpellUnit.get();
  // The attacker sends unless the hit came from a spell, which then sends in its place if the
  // record does not ask for the launcher. A record that asks for the damaged unit overrides both.
  InstanceZoneObject* sender = &attacker;
  if (fromSpell && launch->SenderUnit != SenderUnit::Launcher) sender = fromSpell;
  if (launch->SenderUnit == SenderUnit::DamagedUnit) sender = &damaged;

  // No target point is given, so the spell flies as the chosen sender faces, though it starts at
  // the damaged unit. The attacker stays the launcher in each case.
  AddSpell spell = AimedSpell(launch, *sender, attacker, source.Origin(), {damaged.Position(), damaged.ID()});
  spell.template_ = AllowedSpell(attacker, *launch);
  if (!spell.template_) return;
  if (!JoinChain(spell, fromSpell)) return;
  // The scatter radius is the body of the spell that hit, so a hit without one cannot use this
  // pattern.
  if (launch->PType == Pattern::POS_TYPE_RANDOM_FOR_SPELL && !fromSpell) {
    zone_.Log().ErrorFormat("Can not launch [POS_TYPE_RANDOM_FOR_SPELL] spell from Unit Attack : {0} {1}",
                            spell.template_->ToString(), source.Attack->ToString());
    return;
  }
  AddPattern(spell, spell.direction, fromSpell ? fromSpell->BodyBlockSize() : 0);
}

void SpellLauncher::BuffLaunchSpell(InstanceUnit& launcher, InstanceUnit& owner, const Launch& launch, const Aim& aim) {
  // With DamagedUnit, `owner` becomes the launcher in full: its cartridge must know the spell and
  // its facing counts. No spell goes before, so a chain can only begin here.
  unitLaunchSpell(launch->SenderUnit == SenderUnit::DamagedUnit ? owner : launcher, launch, 0, aim);
}

}  // namespace QuarnCore::Game3D::Host
