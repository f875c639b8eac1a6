/*
 * Registers the actions that work on a unit already in the zone: life and money, buffs and auras,
 * items, skills and spells, movement. The short ones pair a list of arguments with a lambda that
 * receives them in the same order. An argument marked Later arrives as a node, which the lambda
 * evaluates through the scope; the others arrive as values. Item actions instead share one struct
 * driven by a table, and adding a buff has a struct of its own.
 */
#include "core/numbers/numbers.h"
#include "trigger/sentences/event_string_builder.h"
#include "zone/data/records/launches.h"
#include "zone/data/state/add_records.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// ---- Life and money ----

void AddLifeActions(Catalogue& nodes) {
  nodes.Action({"KillUnitAction", "杀死单位", "单位", "杀死({Unit})"}, Unit()).Does([](auto&, auto& unit) {
    unit->Kill();
  });
  nodes
      .Action({"UnitRebrithAction", "单位复活", "单位", "复活({Unit})"}, Unit(),
              Real("AddHPPct", "回复HP百分比", 20).Later(), Real("AddMPPct", "回复MP百分比", 20).Later())
      .Does([](auto& scope, auto& unit, auto& hp, auto& mp) {
        // Evaluated in a statement of its own so that HP always comes before MP; C++ does not fix
        // the order in which the arguments of one call are evaluated.
        const float hpPercent = scope.Value(hp);
        unit->Rebirth(hpPercent, scope.Value(mp));
      });

  // One argument description, used by both of the next two actions.
  const auto addHP = Integer("AddHP", "增加HP", 10).Later();
  nodes.Action({"UnitAddHPAction", "单位添加HP", "单位", "给({Unit})添加({AddHP})HP"}, Unit(), addHP)
      .Does([](auto& scope, auto& unit, auto& hp) { unit->AddHP(scope.Value(hp)); });
  // The sentence names the sender first, but the arguments begin with the receiver. The lambda has
  // to follow the arguments: both are units, so a swap would still compile and give the HP to the
  // wrong one.
  nodes
      .Action({"UnitAddHPToUnitAction", "单位给单位添加HP", "单位", "({Sender})给({Unit})添加({AddHP})HP"}, Unit(),
              Unit("Sender", "施放单位"), addHP)
      .Does([](auto& scope, auto& unit, auto& sender, auto& hp) { unit->AddHP(scope.Value(hp), sender); });
  // The unit is passed as the sender of its own HP.
  nodes
      .Action({"UnitAddHPPctAction", "单位添加HP百分比", "单位", "给({Unit})添加({AddHPPct})%HP"}, Unit(),
              Real("AddHPPct", "增加HP百分比", 20).Later())
      .Does([](auto& scope, auto& unit, auto& percent) { unit->AddHP_Pct(scope.Value(percent), unit); });
  nodes
      .Action({"UnitAddMPAction", "单位添加MP", "单位", "给({Unit})添加({AddMP})MP"}, Unit(),
              Integer("AddMP", "增加MP", 10).Later())
      .Does([](auto& scope, auto& unit, auto& mp) { unit->AddMP(scope.Value(mp)); });

  nodes
      .Action({"UnitAddMoneyAction", "单位增加金钱", "单位", "给({Unit})增加金钱({Money})"}, Unit().Later(),
              Integer("Money", "金钱", 100))
      .Does([](auto& scope, auto& unitNode, int32_t money) {
        // The unit is a Later argument, so the lambda evaluates it and checks for null itself.
        const auto unit = scope.Value(unitNode);
        // The sum is made in 64 bits so that it cannot overflow before it is clamped:
        // 2,147,483,600 plus 100 is 2,147,483,700, above the int32_t limit of 2,147,483,647. A
        // negative amount takes money away, and zero skips the write.
        if (unit && money != 0) unit->SetCurrentMoney(ClampToInt(int64_t{unit->CurrentMoney()} + money));
      });
}

// ---- Buffs and auras ----

struct UnitAddBuffAction final : ZoneAbstractAction {
  Ref<UnitValue> Sender;  // optional
  Ref<UnitValue> Unit = TriggingUnit();
  int32_t BuffTemplateID = 0;
  Ref<IntegerValue> BuffLevel = Literal(1);

  QUARN_NODE(UnitAddBuffAction) {
    d.Node("给单位添加BUFF", "单位");
    QUARN_FIELD(Sender, "添加BUFF的单位");
    QUARN_FIELD(Unit, "被添加BUFF的单位");
    QUARN_FIELD(BuffTemplateID, "Buff模板ID", Zone::TemplateIDAttribute(&TypeOf<Zone::BuffTemplate>));
    QUARN_FIELD(BuffLevel, "Buff等级");
  }
  // The node is described without a sentence, so its text is built here, and the sender appears
  // only when one is set.
  void ToFunctionText(EventStringBuilder& sw) const override {
    if (Sender) sw.Append(Sender);
    sw.AppendFormat("给({0})添加BUFF({1}))", {Unit, BuffTemplateID});
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto unit = scope.Value(Unit);
    const int32_t level = scope.Value(BuffLevel);
    // Null in two cases: no sender node is set, or the node gives no unit. Either way the buff is
    // added through the overload without a sender.
    const auto sender = Sender ? scope.Value(Sender) : nullptr;
    if (unit) sender ? unit->AddBuff(BuffTemplateID, level, sender) : unit->AddBuff(BuffTemplateID, level);
  }
};

void AddBuffActions(Catalogue& nodes) {
  AddNodes<UnitAddBuffAction>(nodes.module);
  nodes
      .Action({"UnitRemoveBuffAction", "给单位删除BUFF", "单位", "给({Unit})删除BUFF({Buff})"}, Unit(),
              Given("Buff", "Buff", Make<BuffTemplateValue, "Template">))
      .Does([](auto&, auto& unit, auto& buff) { unit->RemoveBuff(buff->ID); });
  nodes.Action({"UnitCleanBuffAction", "单位清除所有BUFF（Debuff）", "单位", "清理{Unit}所有的BUFF"}, Unit())
      .Does([](auto&, auto& unit) { unit->ClearBuffs(); });
  // The template ID is fixed in the node, while the level is evaluated on each run. The lambda
  // takes them in argument order, ID first, although the sentence puts the level first.
  nodes
      .Action({"UnitLaunchAuraAction", "给单位启动光环", "单位", "给({Unit})启动等级{AuraLevel}光环({AuraTemplateID})"},
              Unit(), TemplateID<Zone::AuraTemplate>("AuraTemplateID", "光环模板ID"),
              Integer("AuraLevel", "光环等级", 0).Later())
      .Does([](auto& scope, auto& unit, int32_t id, auto& level) { unit->LaunchAura(id, scope.Value(level), 0); });
  nodes
      .Action({"UnitRemoveAuraAction", "给单位删除光环", "单位", "给({Unit})删除光环({Aura})"}, Unit(),
              Given("Aura", "Aura", Make<AuraTemplateValue, "Template">))
      .Does([](auto&, auto& unit, auto& aura) { unit->RemoveAura(aura->ID); });
}

// ---- Items ----

using ItemKind = Ref<Zone::ItemTemplate>;

struct ItemActionRow : NodeTexts {
  // Decides only whether Count is offered as a field; apply is handed a count in either case.
  bool counted;
  // A plain function pointer, so the lambdas in the table cannot capture anything.
  void (*apply)(const Ref<IZoneUnit>& unit, const ItemKind& item, int32_t count);
};
// Each row is one action, with its texts and its effect. Using an item directly and adding one to
// the inventory pass the item template itself; the rows that drop, clear or use what is in the
// inventory pass only its ID.
constexpr ItemActionRow kItemActions[] = {
    {{"UnitUseItemAction", "单位直接使用物品", "单位", "给({Unit})使用物品({Item})"},
     false,
     [](auto& unit, auto& item, int32_t) { unit->UseItem(item, unit); }},
    {{"UnitAddInventoryItemAction", "给单位背包添加道具", "单位 - 背包", "给({Unit})背包添加{Count}个物品({Item})"},
     true,
     [](auto& unit, auto& item, int32_t count) { unit->AddItemToEmptyInventory(item, count); }},
    {{"UnitDropInventoryItemAction", "从单位背包丢弃道具", "单位 - 背包", "从({Unit})背包丢弃{Count}个物品({Item})"},
     true,
     [](auto& unit, auto& item, int32_t count) { unit->DropInventoryItemByType(item->ID, count); }},
    {{"UnitClearInventoryItemAction", "从单位背包清除道具", "单位 - 背包", "从({Unit})背包清除物品({Item})"},
     false,
     [](auto& unit, auto& item, int32_t) { unit->ClearInventoryItemByType(item->ID); }},
    {{"UnitUseInventoryItemAction", "使用背包内的道具", "单位 - 背包", "使用({Unit})背包内的{Count}个道具({Item})"},
     true,
     [](auto& unit, auto& item, int32_t count) { unit->UseInventoryItemByType(item->ID, count); }},
};

struct ItemAction : Family<ZoneAbstractAction, ItemActionRow> {
  Ref<UnitValue> Unit = TriggingUnit();
  Ref<ItemTemplateValue> Item = Make<ItemTemplateValue, "Template">();
  Ref<IntegerValue> Count = Literal(1);  // a field only of those that count

  static void DescribeRow(NodeBuilder& d, const Row& row) {
    row.Node(d);
    d.Field("Unit", &ItemAction::Unit, "单位");
    d.Field("Item", &ItemAction::Item, "物品");
    // Without the field, Count keeps its literal 1, which lets rows that do not count pass the
    // test in DoAction.
    if (row.counted) d.Field("Count", &ItemAction::Count, "数量");
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto item = scope.Value(Item);
    const auto unit = scope.Value(Unit);
    const int32_t count = scope.Value(Count);
    // A count of zero or less does nothing, so no row ever sees one.
    if (item && unit && count > 0) row->apply(unit, item, count);
  }
};

// ---- Skills and spells ----

void AddLaunchActions(Catalogue& nodes) {
  nodes
      .Action({"UnitLaunchSpellAction", "单位释放法术", "单位", "({Unit})释放法术({Spell})"}, Unit(),
              Record<Zone::LaunchSpell>("Spell", "释放法术"))
      .Does([](auto&, auto& unit, auto& spell) {
        // The record may be null. The spell is aimed at the place where the unit stands at that
        // moment.
        if (spell) unit->LaunchSpell(spell, unit->Position());
      });
  nodes
      .Action({"UnitLaunchSkillAction", "单位释放技能", "单位", "({Unit})释放技能({Skill})"}, Unit(),
              Record<Zone::LaunchSkill>("Skill", "释放技能"))
      .Does([](auto&, auto& unit, auto& skill) {
        // Only the skill's ID is taken from the record.
        if (skill) unit->LaunchSkill(skill->SkillID, {});
      });
}

// ---- Movement ----

void AddMovementActions(Catalogue& nodes) {
  nodes.Action({"UnitTransportAction", "单位传送", "单位", "{Unit}传送到{Pos}"}, Unit(), Position("Pos", "位置"))
      .Does([](auto&, auto& unit, auto& pos) {
        // NaN means that the node gave no position, and the unit then stays where it is.
        if (!pos.IsNaN()) unit->Transport(pos);
      });
  nodes
      .Action({"UnitPauseAction", "单位暂停/继续逻辑", "单位", "{Unit}.暂停逻辑={Pause}"}, Unit(),
              Boolean("Pause", "暂停/继续", true), Integer("PauseTimeMS", "暂停时长（毫秒）", 0))
      .Does([](auto&, auto& unit, bool pause, int32_t timeMS) { pause ? unit->Pause(timeMS) : unit->Resume(); });
  nodes
      .Action({"UnitEscapeAction", "单位开始逃跑", "单位", "单位({SrcUnit})开始逃跑"}, Unit("SrcUnit"),
              Integer("KeepTimeMS", "持续时间（ms）", 10000).Later(), Real("EscapeDistance", "逃跑距离", 20).Later())
      .Does([](auto& scope, auto& unit, auto& timeMS, auto& distanceNode) {
        // Evaluated ahead of the call to keep a fixed order, distance before time.
        const float distance = scope.Value(distanceNode);
        unit->StartEscape(scope.Value(timeMS), distance);
      });
}

}  // namespace

void AddUnitActions(Catalogue& nodes) {
  AddLifeActions(nodes);
  AddBuffActions(nodes);
  // Makes the item actions from the rows of the table, so a new row needs no registration of its
  // own.
  AddFamily<ItemAction, kItemActions>(nodes.module);
  AddLaunchActions(nodes);
  AddMovementActions(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
