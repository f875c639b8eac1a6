/*
 * Generates nodes that read a named member by reflection, from owners such as the configuration,
 * the zone, a unit, an item or a template. Each owner is described by its texts and a small
 * lambda, the reach, that gets from the scope or an operand to the object. AddFieldsOf expands
 * that into four nodes, one per result type, and AddTemplateFields does so twice, for a template
 * and for its extra properties. The owner is reached anew at each evaluation, so no node holds on
 * to it.
 */
#include "trigger/nodes/object_field_values.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/settings/config.h"
#include "zone/data/templates/template_manager.h"
#include "zone/data/templates/unit_info.h"
#include "zone/trigger/bases/catalogue.h"

// The values that read a member by its name: for each owner one node for texts, integers, reals and booleans.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// `reach` leads from the scope, and from what the operand gives if there is one, to the owner of the member.
template <class Family, class Owner, class Reach, class... Operands>
void AddFieldValue(Catalogue& nodes, const NodeTexts& owner, const Operands&... operand) {
  using Result = typename Family::Result;
  // The mark carries the owner's type and the result type, so the choice of names depends on both.
  // The field starts out empty.
  const auto member =
      Plain<Text>("FieldName", "字段名", "").Marked(ObjectMemberNameAttribute(&TypeOf<Owner>, &TypeOf<Result>));
  // The owner's texts are the stems of the node's texts. Doubled braces come out single, and
  // braces within an inserted text stay as they are: "({Unit})" becomes "({Unit}).{FieldName}".
  // The stored name is built from owner.name, so two owners must not share one.
  nodes
      .Value<Family>({FormatText("{0}Field{1}Value", owner.name, kFieldKindWords<Result>.name),
                      FormatText("{0}{1}", owner.menu, kFieldKindWords<Result>.menu), owner.category,
                      FormatText("{0}.{{FieldName}}", owner.sentence)},
                     member, operand...)
      .Gives([](auto& scope, auto& name, auto&... object) {
        // Reach() makes the lambda anew from its type, which works only for lambdas without
        // captures.
        return ReadMember<Result>(scope.api, Any(Reach()(scope, object...)), name);
      });
}

// The lambda is passed as an argument just so that its type can be deduced; AddFieldValue then
// gets that type explicitly.
template <class Owner, class Reach, class... Operands>
void AddFieldsOf(Catalogue& nodes, const NodeTexts& owner, Reach, const Operands&... operand) {
  AddFieldValue<ZoneStringValue, Owner, Reach>(nodes, owner, operand...);
  AddFieldValue<ZoneIntegerValue, Owner, Reach>(nodes, owner, operand...);
  AddFieldValue<ZoneRealValue, Owner, Reach>(nodes, owner, operand...);
  AddFieldValue<ZoneBooleanValue, Owner, Reach>(nodes, owner, operand...);
}

// Returns a copy of the reference, because a plain `auto` return type drops the reference of the
// parameter. It is the reach for operands that are the owner themselves.
constexpr auto kItself = [](auto&, auto& object) { return object; };

// A kind of template, and the properties that the game adds to it.
template <class Value, class Properties>
void AddTemplateFields(Catalogue& nodes, std::string_view name, std::string_view word) {
  // One operand serves both sets of nodes, so the template's own fields and its extra ones use the
  // same field name and the same default, the nested node "Template" of the family.
  const auto operand = Given(name, word, Make<Value, "Template">);
  // Three braces on each side are an escaped one and the placeholder's own: with the name "Item"
  // the sentence is "({Item})", which refers to the operand's field. The names start with
  // "ItemTemplate" here and with "ItemProperties" below, which keeps the two sets apart.
  AddFieldsOf<typename Value::Result>(nodes,
                                      {FormatText("{0}Template", name), FormatText("{0}模板字段", word),
                                       FormatText("字段 - {0}模板", word), FormatText("({{{0}}})", name)},
                                      kItself, operand);
  AddFieldsOf<Properties>(
      nodes,
      {FormatText("{0}Properties", name), FormatText("{0}扩展字段", word), FormatText("扩展字段 - {0}模板", word),
       FormatText("({{{0}}}).扩展", name)},
      [](auto&, auto& kind) { return kind->Properties; }, operand);
}

}  // namespace

void AddFieldValues(Catalogue& nodes) {
  // The owners without an operand are reached through the scope alone. Templates() and Zone() need
  // the executor of a zone, and raise an error under another.
  AddFieldsOf<Zone::Config>(nodes, {"Config", "配置字段", "字段 - 配置", "(配置)"},
                            [](auto& scope) { return scope.Templates().CFG; });
  AddFieldsOf<ICommonConfig>(nodes, {"ExtConfig", "配置扩展字段", "扩展字段 - 配置模板", "(配置扩展)"},
                             [](auto& scope) { return scope.Templates().ExtConfig; });

  // Not counted: a zone that is still being built reads its own members for its variables.
  AddFieldsOf<IZone>(nodes, {"Zone", "场景字段", "字段 - 场景", "(场景)"},
                     [](auto& scope) { return Ref<IZone>(Ref<void>(), &scope.Zone()); });
  // Data() may be null, so it is tested before its properties are read; the owner is then null.
  AddFieldsOf<ISceneProperties>(
      nodes, {"ZoneProperties", "场景扩展字段", "扩展字段 - 场景模板", "(场景扩展)"},
      [](auto& scope) { return scope.Zone().Data() ? scope.Zone().Data()->Properties : nullptr; });

  AddFieldsOf<IZoneUnit>(nodes, {"Unit", "单位字段", "字段 - 单位", "({Unit})"}, kItself, Unit());
  // The menu text is the same as for the unit's own fields above. Only the category and the
  // sentence tell the two apart.
  AddFieldsOf<IZoneUnitVirtual>(
      nodes, {"VirtualUnit", "单位字段", "字段 - 单位Virtual", "({Unit}).Virtual"},
      [](auto&, auto& unit) { return unit->Virtual(); }, Unit());
  AddFieldsOf<Zone::UnitInfo>(
      nodes, {"UnitTemplate", "单位模板字段", "字段 - 单位模板", "({Unit}).模板"},
      [](auto&, auto& unit) { return unit->TemplateData(); }, Unit());
  AddFieldsOf<IUnitProperties>(
      nodes, {"UnitProperties", "单位扩展字段", "扩展字段 - 单位模板", "({Unit}).扩展"},
      [](auto&, auto& unit) { return unit->TemplateData()->Properties; }, Unit());
  // An item has no triggering default as a unit does; the field starts with the family's nested
  // node "NA".
  AddFieldsOf<IZoneItem>(nodes, {"Item", "物品字段", "字段 - 物品", "({Item})"}, kItself,
                         Given("Item", "物品", Make<ItemValue, "NA">));

  // The name becomes part of stored node names and also names the operand's field, so changing it
  // would break both in existing data. The last argument is only a word for the menus.
  AddTemplateFields<ItemTemplateValue, IItemProperties>(nodes, "Item", "物品");
  AddTemplateFields<SkillTemplateValue, ISkillProperties>(nodes, "Skill", "技能");
  AddTemplateFields<SpellTemplateValue, ISpellProperties>(nodes, "Spell", "法术");
  AddTemplateFields<BuffTemplateValue, IBuffProperties>(nodes, "Buff", "BUFF");
  AddTemplateFields<AuraTemplateValue, IAuraProperties>(nodes, "Aura", "光环");
}

}  // namespace QuarnCore::GameData::EventTrigger
