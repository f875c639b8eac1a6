/*
 * Registers the nodes that yield buff, item, skill, spell and aura templates, and the integer and
 * boolean nodes built on them. For each of these kinds a TemplateWords entry supplies the texts, a
 * table of rows supplies lookups into the event's arguments or the zone's registers, and
 * AddTemplateFamily adds the node that finds a template by an id. AddIDsAndComparison works on top
 * of that: it adds a constant id, the id of a given template, and a comparison of two templates.
 * Items get further nodes that lead from an item in the scene to its template.
 */
#include "zone/data/templates/template_manager.h"
#include "zone/data/templates/unit_info.h"
#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/lookups.h"

// The values that name a template, compare two, or give the id of one.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// Each row pairs the texts of a node with a pointer to the member it reads, so one Lookup class
// serves the whole table and a new lookup needs only a row. The "Trigging" row has to stay:
// AddIDsAndComparison names it when it makes its operands.
constexpr LookupRow<BuffTemplateValue> kBuffLookups[] = {
    {{"Trigging", "触发的BUFF", "功能", "触发的BUFF"}, &EventArguments::TriggingBuffTemplate},
};
// The registers used here already give a template. A register that holds an item of the scene has
// another type and goes through TemplateOfItem instead.
constexpr LookupRow<ItemTemplateValue> kItemKindLookups[] = {
    {{"Trigging", "触发的物品模板", "功能", "触发的物品模板"}, &EventArguments::TriggingItemTemplate},
    {{"LastUsedItem", "最后使用的物品模板", "功能", "最后使用的物品模板"}, &ZoneRegisters::LastUnitUseItem},
    {{"LastGotInventoryItem", "单位最后进入背包的物品模板", "功能", "单位最后进入背包的物品模板"},
     &ZoneRegisters::LastUnitGotInventoryItem},
};
constexpr LookupRow<SkillTemplateValue> kSkillLookups[] = {
    {{"Trigging", "触发的技能", "功能", "触发的技能"}, &EventArguments::TriggingSkillTemplate},
    {{"LastLaunchSkill", "最后释放的技能", "功能", "最后释放的技能"}, &ZoneRegisters::LastLaunchSkill},
};
constexpr LookupRow<SpellTemplateValue> kSpellLookups[] = {
    {{"Trigging", "触发的法术", "功能", "触发的Spell"}, &EventArguments::TriggingSpellTemplate},
    {{"LastLaunchSpell", "最后释放的法术", "功能", "最后释放的法术"}, &ZoneRegisters::LastLaunchSpell},
};
constexpr LookupRow<AuraTemplateValue> kAuraLookups[] = {
    {{"Trigging", "触发的光环", "功能", "触发的光环"}, &EventArguments::TriggingAuraTemplate},
    {{"LastLaunchedAura", "最后释放的光环模板", "功能", "最后释放的光环模板"}, &ZoneRegisters::LastUnitLaunchAura},
    {{"LastEnterdAura", "最后进入的光环模板", "功能", "最后进入的光环模板"}, &ZoneRegisters::LastUnitEnterAura},
    {{"LastLeavedAura", "最后离开的光环模板", "功能", "最后离开的光环模板"}, &ZoneRegisters::LastUnitLeaveAura},
};

// A kind of template: its word in the names of classes, and in the editor.
struct TemplateWords {
  // Goes into the names of nodes and operands: "Item" becomes "ItemTemplateID",
  // "ValueItemTemplateID" and "ItemTemplateComparison".
  std::string_view name;
  // Goes into the texts that the editor shows: "物品" becomes the menu "物品模板".
  std::string_view word;
  // Name and label of the id field in AddTemplateFamily. It may stay empty for a kind that goes
  // through AddConstantID alone, where the field is named "ID".
  FieldTexts id{};
};
constexpr TemplateWords kBuffWords{"Buff", "BUFF", {"BuffTemplateID", "BUFF模板ID"}};
constexpr TemplateWords kItemWords{"Item", "物品", {"ItemTemplateID", "物品模板ID"}};
constexpr TemplateWords kSkillWords{"Skill", "技能", {"SkillTemplateID", "技能模板ID"}};
constexpr TemplateWords kSpellWords{"Spell", "法术", {"SpellTemplateID", "法术模板ID"}};
constexpr TemplateWords kAuraWords{"Aura", "光环", {"AuraTemplateID", "光环模板ID"}};

// The family's members: the template with an id, and the lookups.
template <class Value, const auto& kLookups, class Find>
void AddTemplateFamily(Catalogue& nodes, TemplateWords kind, Find) {
  // The template type is taken from the pointer that Value yields, so the id field and the node's
  // result cannot drift apart to different kinds.
  const auto id = TemplateID<typename Value::Result::element_type>(kind.id.name, kind.id.label);
  // Doubled braces come out of FormatText as single ones. For items "{0}模板:{{{1}}}" turns into
  // "物品模板:{ItemTemplateID}", and the braces that are left name the id field. Find is used as a
  // type only: Find() builds a new lambda inside the callback, which C++20 permits just for
  // lambdas without captures, so the callers must pass such a one.
  nodes
      .Nested<Value>(
          {"Template", FormatText("{0}模板", kind.word), "编辑器", FormatText("{0}模板:{{{1}}}", kind.word, id.name)},
          id)
      .Gives([](auto& scope, int32_t wanted) { return Find()(scope.Templates(), wanted); });
  AddFamily<Lookup<Value>, kLookups>(nodes.module);
}

// Template of an item that may be missing: a null item gives a null template. The two nodes below
// that read an item out of a register need this, since they fetch it themselves and not through an
// operand.
Ref<Zone::ItemTemplate> TemplateOfItem(const Ref<IZoneItem>& item) {
  return item ? item->TemplateData() : nullptr;
}

void AddTemplatesOfItems(Catalogue& nodes) {
  // The operand has no Later(), so the body gets the item itself and not the node that finds it.
  nodes
      .Nested<ItemTemplateValue>({"Instance", "物品实体模板", "编辑器", "物品实体模板:{Item}"},
                                 Given("Item", "物品实体", Make<ItemValue, "NA">))
      .Gives([](auto&, auto& item) { return item->TemplateData(); });
  nodes.Nested<ItemTemplateValue>({"LastCreatedItem", "最后创建的物品模板", "功能", "最后创建的物品模板"})
      .Gives([](auto& scope) { return TemplateOfItem(scope.Zone().Registers().LastCreatedZoneItem); });
  nodes
      .Nested<ItemTemplateValue>(
          {"LastGotIZoneItem", "单位最后从场景检取物品模板", "功能", "单位最后从场景检取物品模板"})
      .Gives([](auto& scope) { return TemplateOfItem(scope.Zone().Registers().LastUnitGotZoneItem); });
  // Yields the number and not the template, hence the integer family. Both the item and its
  // template data are dereferenced, so an item has to carry its template by the time this runs.
  nodes
      .Value<ZoneIntegerValue>({"IZoneItemTemplateID", "物品单位模板", "模板ID", "物品单位({Item})"},
                               Given("Item", "物品", Make<ItemValue, "Trigging">))
      .Gives([](auto&, auto& item) { return item->TemplateData()->ID; });
}

// An id that is picked from a list; it is not looked up.
template <class Template>
void AddConstantID(Catalogue& nodes, TemplateWords kind, std::string_view menu) {
  // For items this gives the node "ItemTemplateID" with the text "物品模板:{ID}", where {ID} refers to
  // the field made below.
  nodes
      .Value<ZoneIntegerValue>(
          {FormatText("{0}TemplateID", kind.name), menu, "模板ID", FormatText("{0}模板:{{ID}}", kind.word)},
          TemplateID<Template>("ID", "模板ID"))
      .Gives([](auto&, int32_t id) { return id; });
}

// Two templates with one id are equal, as are two that are missing.
template <class Value>
void AddIDsAndComparison(Catalogue& nodes, TemplateWords kind, std::string_view first, std::string_view second) {
  const std::string menu = FormatText("{0}模板", kind.word);
  // Starts each operand as the "Trigging" lookup of its kind, so every Value passed to this
  // function needs a row of that name.
  const auto operand = [](std::string_view name, std::string_view label) {
    return Given(name, label, Make<Value, "Trigging">);
  };

  AddConstantID<typename Value::Result::element_type>(nodes, kind, FormatText("{0}编辑器模板", kind.word));
  // The operand is named after the kind, and the text must use the same word: for items the format
  // yields "物品({Item})". The prefix "Value" keeps this node apart from the constant one, which is
  // also an integer node.
  nodes
      .Value<ZoneIntegerValue>({FormatText("Value{0}TemplateID", kind.name), menu, "模板ID",
                                FormatText("{0}({{{1}}})", kind.word, kind.name)},
                               operand(kind.name, kind.word))
      .Gives([](auto&, auto& found) { return found->ID; });
  // Later() hands over the nodes themselves, so the body evaluates them and can still give an
  // answer when a template is missing.
  nodes
      .Value<ZoneBooleanValue>(
          {FormatText("{0}TemplateComparison", kind.name), menu, "比较", "({Value1}){Op}({Value2})"},
          operand("Value1", first).Later(), Plain<Formula::ObjectComparisonOP>("Op", "比较符"),
          operand("Value2", second).Later())
      .Gives([](auto& scope, auto& leftNode, auto op, auto& rightNode) {
        // Ids are compared only if both templates are there, so two separate objects with ID 7
        // count as equal. Otherwise the pointers are compared: null equals null, and null differs
        // from a template that was found.
        const auto left = scope.Value(leftNode);
        const auto right = scope.Value(rightNode);
        return left && right ? Formula::FormulaHelper::Compare(left->ID, op, right->ID)
                             : Formula::FormulaHelper::Compare(left, op, right);
      });
}

}  // namespace

// Each lambda picks the getter of the template manager that fits its kind. It must stay free of
// captures, because AddTemplateFamily rebuilds it from its type.
void AddTemplateValues(Catalogue& nodes) {
  AddTemplateFamily<BuffTemplateValue, kBuffLookups>(nodes, kBuffWords,
                                                     [](auto& all, int32_t id) { return all.GetBuff(id); });
  AddTemplateFamily<ItemTemplateValue, kItemKindLookups>(nodes, kItemWords,
                                                         [](auto& all, int32_t id) { return all.GetItem(id); });
  AddTemplateFamily<SkillTemplateValue, kSkillLookups>(nodes, kSkillWords,
                                                       [](auto& all, int32_t id) { return all.GetSkill(id); });
  AddTemplateFamily<SpellTemplateValue, kSpellLookups>(nodes, kSpellWords,
                                                       [](auto& all, int32_t id) { return all.GetSpell(id); });
  AddTemplateFamily<AuraTemplateValue, kAuraLookups>(nodes, kAuraWords,
                                                     [](auto& all, int32_t id) { return all.GetAura(id); });
  AddTemplatesOfItems(nodes);

  AddIDsAndComparison<BuffTemplateValue>(nodes, kBuffWords, "物品1", "物品2");
  AddIDsAndComparison<ItemTemplateValue>(nodes, kItemWords, "物品1", "物品2");
  AddIDsAndComparison<SkillTemplateValue>(nodes, kSkillWords, "技能1", "技能2");
  AddIDsAndComparison<SpellTemplateValue>(nodes, kSpellWords, "法术1", "法术2");
  // These words carry no id texts, as AddConstantID reads only the name and the word.
  AddConstantID<Zone::UnitInfo>(nodes, {"Unit", "单位"}, "单位模板");
}

}  // namespace QuarnCore::GameData::EventTrigger
