/*
 * Turns the arguments of a simulation event into fields of EventArguments, with one small lambda
 * for each shape of event. The adapter's Watch takes a fill by its type alone and
 * default-constructs it for each event, so a fill must stay free of captures. The larger ones are
 * put together from kUnit, kFlag and kItem. A trailing auto&... swallows further arguments; a fill
 * without it fits just the arguments that it lists.
 */
#pragma once

#include "zone/host/combat/attack_source.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/space/object_aoi_status.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/triggers/zone_event_trigger_adapter.h"
#include "zone/host/unit/buffs/aura_state.h"
#include "zone/host/unit/buffs/buff_state.h"
#include "zone/host/unit/skills/skill_state.h"
#include "zone/host/zone/instance_zone.h"

// What the events of the simulation write into the arguments of a firing. What they carry beyond that is not recorded.
namespace QuarnCore::Game3D::Host::ZoneEditor {

// For events whose firing needs no more than the arguments given at listening.
inline constexpr auto kNothing = [](EventArguments&, auto&...) {};

inline constexpr auto kUnit = [](EventArguments& args, InstanceUnit& unit, auto&...) {
  args.TriggingUnit = Hold<IZoneUnit>(unit);
};

inline constexpr auto kFlag = [](EventArguments& args, InstanceFlag& flag) {
  args.TriggingFlag = Hold<IEditFlag>(flag);
};

inline constexpr auto kCrossing = [](EventArguments& args, InstanceFlag& flag, InstanceUnit& unit) {
  kFlag(args, flag);
  kUnit(args, unit);
};

// `unit` is the watched one: the attacker for the stages of an attack, the target for damage.
inline constexpr auto kHit = [](EventArguments& args, InstanceUnit& unit, auto&, int32_t hp, AttackSource& source) {
  // Built once and never freed, so no static destructor can take the key away at exit.
  static const Any& damageKey = *new Any("UnitDamage");
  kUnit(args, unit);
  args.TriggingSpell = source.FromSpellUnit;
  args.TriggingSkillTemplate = source.FromSkill;
  args.TriggingSpellTemplate = source.FromSpell;
  args.TriggingBuffTemplate = source.FromBuff;
  // A hit with an hp of 120 leaves 120 under UnitDamage, and a later hit on the same attributes
  // replaces it.
  args.Attributes().Put(damageKey, hp);
};

inline constexpr auto kItem = [](EventArguments& args, InstanceItem& item, auto&...) {
  args.TriggingItem = Hold<IZoneItem>(item);
  args.TriggingItemTemplate = item.Info();
};

inline constexpr auto kGroundItem = [](EventArguments& args, InstanceUnit& unit, InstanceItem& item) {
  kUnit(args, unit);
  kItem(args, item);
};

// The event brings a template and no item of the zone, so TriggingItem keeps what the arguments
// already held.
inline constexpr auto kInventory = [](EventArguments& args, InstanceUnit& unit, const Ref<ItemTemplate>& item,
                                      auto&...) {
  kUnit(args, unit);
  args.TriggingItemTemplate = item;
};

inline constexpr auto kBuff = [](EventArguments& args, InstanceUnit& unit, BuffState& buff) {
  kUnit(args, unit);
  args.TriggingBuffTemplate = buff.Data();
  args.TriggingBuffSender = Hold<IZoneUnit>(buff.Sender());
};

inline constexpr auto kSkill = [](EventArguments& args, InstanceUnit& unit, SkillState& skill) {
  kUnit(args, unit);
  args.TriggingSkillTemplate = skill.Data();
};

inline constexpr auto kAura = [](EventArguments& args, InstanceUnit& unit, AuraState& aura) {
  kUnit(args, unit);
  args.TriggingAuraTemplate = aura.Data();
  args.TriggingAuraOwner = Hold<IZoneUnit>(aura.Owner());
};

inline constexpr auto kQuest = [](EventArguments& args, InstancePlayer& player, const Text& quest, auto&...) {
  kUnit(args, player);
  args.TriggingQuestID = quest;
};

inline constexpr auto kLayer = [](EventArguments& args, InstanceUnit& unit, ObjectAoiStatus& layer) {
  kUnit(args, unit);
  // Shares the layer's reference count but points at its IAoiStatus part, so the firing keeps the
  // whole layer alive.
  args.TriggerAoiStatus = Ref<IAoiStatus>(layer.shared_from_this(), &layer);
};

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
