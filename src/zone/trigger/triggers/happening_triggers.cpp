/*
 * Turns tables of hooks into trigger nodes. A row holds the texts of a node and a pointer to one
 * listen method of EventTriggerAdapter. The struct that belongs to the table describes the node
 * from its row and, when Listen runs, calls that method with the event's arguments and the thing
 * to watch. The structs differ in where that thing comes from: the scope's zone, the node's own
 * Unit field, or the adapter of the scope. The tables for units share many of their hooks, so what
 * separates those nodes is the unit and not the way of listening.
 */
#include "zone/trigger/bases/catalogue.h"

// The triggers that are one hook of the executor and nothing else, in three scopes: the whole zone, a unit that a node
// names, and the unit that the event is bound to.
namespace QuarnCore::GameData::EventTrigger {
namespace {

using Hooks = EventTriggerAdapter;

// A row is the node's texts with a hook added: the inner braces in the tables fill the NodeTexts
// base, the pointer after them fills the hook. Watched fixes the hook's second parameter, so a
// hook that takes a unit does not compile in the zone's table.
template <class Watched>
struct HookRow : NodeTexts {
  // Only listen methods with exactly this signature fit. One that needs more, as
  // listen_EnvironmentVarChange needs a key, has to have a trigger of its own.
  void (Hooks::*hook)(const EventArguments&, Watched&);
};

// Categories shared by the rows, so that changing one moves its whole group. This one is also the
// description of the Unit field in SpecifiedHappening, which changes along with it.
constexpr std::string_view kAnyUnit = "单位 - 某个单位";
constexpr std::string_view kOneUnit = "单位 - 指定单位";
constexpr std::string_view kBoundUnit = "单位触发器 - 绑定的单位";
// Groups the stages of an attack and the start and end of a skill, apart from the other happenings
// of the bound unit.
constexpr std::string_view kBoundSettlement = "单位触发器(结算) - 绑定的单位";

// The texts are, in order, the node's name, its title, its category and its sentence. The name
// need not match the hook: "GenericUnitGotItem" listens for items that reach the inventory, while
// "GenericUnitGotIZoneItem" listens for items picked up from the scene. Go by the hook when
// choosing between the two.
constexpr HookRow<IZone> kZoneHappenings[] = {
    {{"SceneInitialized", "场景初始化", "场景", "当场景初始化时"}, &Hooks::listen_SceneInit},
    {{"RecvMessageFromGS", "当从游戏服收到消息", "游戏服", "当从游戏服收到消息"}, &Hooks::listen_RecvMessageFromGS},
    {{"AddedItem", "某个道具添加到场景", "道具", "当某个道具添加到场景"}, &Hooks::listen_ItemAdded},

    {{"GenericUnitAdded", "某个单位进入场景", kAnyUnit, "当某个单位进入场景"}, &Hooks::listen_GenericUnitAdded},
    {{"GenericUnitRemoved", "某个单位离开场景（被删除）", kAnyUnit, "当某个单位离开场景"},
     &Hooks::listen_GenericUnitRemoved},
    {{"GenericUnitActivated", "某个单位被激活", kAnyUnit, "当某个单位被激活"}, &Hooks::listen_GenericUnitActivated},
    {{"GenericUnitDamaged", "某个单位受到伤害", kAnyUnit, "当某个单位受到伤害"}, &Hooks::listen_GenericUnitDamaged},
    {{"GenericUnitGotBuff", "某个单位中了Buff", kAnyUnit, "当某个单位中了Buff"}, &Hooks::listen_GenericUnitGotBuff},
    {{"GenericUnitLoseBuff", "某个单位失去了Buff", kAnyUnit, "当某个单位失去了Buff"},
     &Hooks::listen_GenericUnitLoseBuff},
    {{"GenericUnitDead", "某个单位死亡", kAnyUnit, "当某个单位死亡"}, &Hooks::listen_GenericUnitDead},
    {{"GenericUnitRebirth", "某个单位复活", kAnyUnit, "当某个单位复活"}, &Hooks::listen_GenericUnitRebirth},
    {{"GenericUnitGotItem", "某个单位获取物品到背包", kAnyUnit, "当某个单位获取物品到背包"},
     &Hooks::listen_GenericUnitGotInventoryItem},
    {{"GenericUnitLostItem", "某个单位失去物品从背包", kAnyUnit, "当某个单位失去物品从背包"},
     &Hooks::listen_GenericUnitLostInventoryItem},
    {{"GenericUnitGotIZoneItem", "某个单位检取场景物品", kAnyUnit, "当某个单位检取场景物品"},
     &Hooks::listen_GenericUnitGotZoneItem},
    {{"GenericUnitUseItem", "某个单位使用物品", kAnyUnit, "当某个单位使用物品"}, &Hooks::listen_GenericUnitUseItem},
    {{"GenericUnitPickUnit", "某个单位点选其他单位", kAnyUnit, "当某个单位点选其他单位"},
     &Hooks::listen_GenericUnitPickUnit},
    {{"GenericUnitLaunchSkill", "某个单位释放技能", kAnyUnit, "当某个单位释放技能"},
     &Hooks::listen_GenericUnitLaunchSkill},
    {{"GenericPlayReady", "某个玩家准备完毕", kAnyUnit, "当某个玩家准备完毕"}, &Hooks::listen_GenericPlayerReady},
    {{"GenericUnitLaunchAura", "某个单位释放光环", kAnyUnit, "当某个单位释放光环"},
     &Hooks::listen_GenericUnitLaunchAura},
    {{"GenericUnitEnterAura", "某个单位进入光环", kAnyUnit, "当某个单位进入光环"}, &Hooks::listen_GenericUnitEnterAura},
    {{"GenericUnitLeaveAura", "某个单位离开光环", kAnyUnit, "当某个单位离开光环"}, &Hooks::listen_GenericUnitLeaveAura},

    {{"OnQuestAccepted", "某个单位任务已接受", "任务", "某个单位任务已接受"}, &Hooks::listen_GenericUnitQuestAccepted},
    {{"OnQuestCommitted", "某个单位任务已完成", "任务", "某个单位任务已完成"},
     &Hooks::listen_GenericUnitQuestCompleted},
    {{"OnQuestDropped", "某个单位任务已放弃", "任务", "某个单位任务已放弃"}, &Hooks::listen_GenericUnitQuestDropped},
    {{"OnQuestStateUpdated", "某个单位任务状态已更新", "任务", "某个单位任务状态已更新"},
     &Hooks::listen_GenericUnitQuestStatusChanged},

    {{"UnitEnterAOI", "单位进入位面", kAnyUnit, "单位进入位面"}, &Hooks::listen_AOIStatusEntered},
    {{"UnitLeaveAOI", "单位离开位面", kAnyUnit, "单位离开位面"}, &Hooks::listen_AOIStatusLeft},
};

// One class serves every row of the table; what differs between its nodes comes through the row
// pointer, so a special case for one happening does not belong in Listen.
struct ZoneHappening : Family<ZoneAbstractTrigger, HookRow<IZone>> {
  static void DescribeRow(NodeBuilder& d, const Row& row) { row.Node(d); }
  // The parentheses around the hook are needed: a call binds tighter than ".*", so without them
  // the compiler would try to call row->hook itself before joining it to the adapter.
  void Listen(const ZoneScope& scope) const override { (scope.Hooks().*row->hook)(scope.args, scope.Zone()); }
};

// The sentences refer to {Unit}, the field that SpecifiedHappening adds to each row, so that name
// must be the same in both places. The hooks take the one unit to watch where those of the zone's
// table take the zone.
constexpr HookRow<IZoneUnit> kSpecifiedHappenings[] = {
    {{"SpecifyUnitActivated", "指定单位被激活", kOneUnit, "当({Unit})被激活"}, &Hooks::listen_SpecifyUnitActivated},
    {{"SpecifyUnitAttack", "指定单位攻击目标", kOneUnit, "当({Unit})攻击目标"}, &Hooks::listen_SpecifyUnitAttack},
    {{"SpecifyUnitDamaged", "指定单位受到伤害", kOneUnit, "当({Unit})受到伤害"}, &Hooks::listen_SpecifyUnitDamaged},
    {{"SpecifyUnitDead", "指定单位死亡", kOneUnit, "当({Unit})死亡"}, &Hooks::listen_SpecifyUnitDead},
    {{"SpecifyUnitRebirth", "指定单位复活", kOneUnit, "当({Unit})复活"}, &Hooks::listen_SpecifyUnitRebirth},
    {{"SpecifyUnitGotItem", "指定单位获取物品到背包", kOneUnit, "当({Unit})获取物品到背包"},
     &Hooks::listen_SpecifyUnitGotInventoryItem},
    {{"SpecifyUnitLostItem", "指定单位失去物品从背包", kOneUnit, "当({Unit})失去物品从背包"},
     &Hooks::listen_SpecifyUnitLostInventoryItem},
    {{"SpecifyUnitUseItem", "指定单位使用物品", kOneUnit, "当({Unit})使用物品"}, &Hooks::listen_SpecifyUnitUseItem},
    {{"SpecifyUnitGotIZoneItem", "指定单位检取场景物品", kOneUnit, "当({Unit})检取场景物品"},
     &Hooks::listen_SpecifyUnitGotZoneItem},
    {{"SpecifyUnitGotBuff", "指定单位中了BUFF", kOneUnit, "当({Unit})中了BUFF"}, &Hooks::listen_SpecifyUnitGotBuff},
    {{"SpecifyUnitLoseBuff", "指定单位失去了BUFF", kOneUnit, "当({Unit})失去了BUFF"},
     &Hooks::listen_SpecifyUnitLoseBuff},
    {{"SpecifyUnitLaunchSkill", "指定单位释放技能", kOneUnit, "当({Unit})释放技能"},
     &Hooks::listen_SpecifyUnitLaunchSkill},
    {{"SpecifyUnitLaunchAura", "指定单位释放光环", kOneUnit, "当({Unit})释放光环"},
     &Hooks::listen_SpecifyUnitLaunchAura},
    {{"SpecifyUnitEnterAura", "指定单位进入光环", kOneUnit, "当({Unit})进入光环"}, &Hooks::listen_SpecifyUnitEnterAura},
    {{"SpecifyUnitLeaveAura", "指定单位离开光环", kOneUnit, "当({Unit})离开光环"}, &Hooks::listen_SpecifyUnitLeaveAura},
    {{"SpecifyUnitEnvironmentVarChange", "指定单位环境变量改变", kOneUnit, "当({Unit})环境变量改变"},
     &Hooks::listen_SpecifyUnitEnvironmentVarChange},
};

// Watches the unit that the node gives when the trigger listens; not one that takes its name later.
struct SpecifiedHappening : Family<ZoneAbstractTrigger, HookRow<IZoneUnit>> {
  // The member's name is also the field's name in DescribeRow and the placeholder in the
  // sentences.
  Ref<UnitValue> Unit = Make<UnitValue, "Editor">();

  // The field is the same for all rows, so it is added here after the row's own texts and not
  // repeated in the table.
  static void DescribeRow(NodeBuilder& d, const Row& row) {
    row.Node(d);
    d.Field("Unit", &SpecifiedHappening::Unit, DescAttribute(kAnyUnit));
  }
  void Listen(const ZoneScope& scope) const override {
    // If the node gives no unit, no hook is called and the trigger stays silent. The unit is
    // looked up once; should the node give another one later, the trigger still watches the first.
    if (const auto unit = scope.Value(Unit)) (scope.Hooks().*row->hook)(scope.args, *unit);
  }
};

// The sentences have no placeholder, since these nodes have no field for the unit. By their texts
// the attack rows are stages in time: before the damage is worked out, after that but before
// health is taken, after health is taken, and on a kill. Choose the row by the moment at which the
// event has to act. "BindingUnitAttack" shares its hook with "SpecifyUnitAttack", so both fire at
// the same stage.
constexpr HookRow<IZoneUnit> kBoundHappenings[] = {
    {{"BindingUnitActivated", "绑定的单位被激活", kBoundUnit, "当(绑定的单位)被激活"},
     &Hooks::listen_SpecifyUnitActivated},
    {{"BindingUnitAttackPrepare", "绑定的单位攻击目标_准备伤害计算", kBoundSettlement,
      "当(绑定的单位)攻击目标_准备伤害计算"},
     &Hooks::listen_SpecifyUnitAttack_Prepare},
    {{"BindingUnitAttackCalculation", "绑定的单位攻击目标_伤害计算完成准备扣血", kBoundSettlement,
      "当(绑定的单位)攻击目标_伤害计算完成准备扣血"},
     &Hooks::listen_SpecifyUnitAttack_Calculation},
    {{"BindingUnitAttack", "绑定的单位攻击目标_扣血完成", kBoundSettlement, "当(绑定的单位)攻击目标_扣血完成"},
     &Hooks::listen_SpecifyUnitAttack},
    {{"BindingUnitAttackKill", "绑定的单位攻击目标_击杀目标", kBoundSettlement, "当(绑定的单位)攻击目标_击杀目标"},
     &Hooks::listen_SpecifyUnitAttack_Kill},
    {{"BindingUnitDamaged", "绑定的单位受到伤害", kBoundUnit, "当(绑定的单位)受到伤害"},
     &Hooks::listen_SpecifyUnitDamaged},
    {{"BindingUnitDead", "绑定的单位死亡", kBoundUnit, "当(绑定的单位)死亡"}, &Hooks::listen_SpecifyUnitDead},
    {{"BindingUnitRebirth", "绑定的单位复活", kBoundUnit, "当(绑定的单位)复活"}, &Hooks::listen_SpecifyUnitRebirth},
    {{"BindingUnitGotItem", "绑定的单位获取物品到背包", kBoundUnit, "当(绑定的单位)获取物品到背包"},
     &Hooks::listen_SpecifyUnitGotInventoryItem},
    {{"BindingUnitLostItem", "绑定的单位失去物品从背包", kBoundUnit, "当(绑定的单位)失去物品从背包"},
     &Hooks::listen_SpecifyUnitLostInventoryItem},
    {{"BindingUnitUseItem", "绑定的单位使用物品", kBoundUnit, "当(绑定的单位)使用物品"},
     &Hooks::listen_SpecifyUnitUseItem},
    {{"BindingUnitGotIZoneItem", "绑定的单位检取场景物品", kBoundUnit, "当(绑定的单位)检取场景物品"},
     &Hooks::listen_SpecifyUnitGotZoneItem},
    {{"BindingUnitGotBuff", "绑定的单位中了BUFF", kBoundUnit, "当(绑定的单位)中了BUFF"},
     &Hooks::listen_SpecifyUnitGotBuff},
    {{"BindingUnitLoseBuff", "绑定的单位失去了BUFF", kBoundUnit, "当(绑定的单位)失去了BUFF"},
     &Hooks::listen_SpecifyUnitLoseBuff},
    {{"BindingUnitLaunchSkill", "绑定的单位开始释放技能", kBoundSettlement, "当(绑定的单位)释放技能"},
     &Hooks::listen_SpecifyUnitLaunchSkill},
    {{"BindingUnitSkillEnd", "绑定的单位结束释放技能", kBoundSettlement, "当(绑定的单位)技能结束"},
     &Hooks::listen_SpecifyUnitSkillEnd},
    {{"BindingUnitLaunchAura", "绑定的单位释放光环", kBoundUnit, "当(绑定的单位)释放光环"},
     &Hooks::listen_SpecifyUnitLaunchAura},
    {{"BindingUnitEnterAura", "绑定的单位进入光环", kBoundUnit, "当(绑定的单位)进入光环"},
     &Hooks::listen_SpecifyUnitEnterAura},
    {{"BindingUnitLeaveAura", "绑定的单位离开光环", kBoundUnit, "当(绑定的单位)离开光环"},
     &Hooks::listen_SpecifyUnitLeaveAura},
    {{"BindingUnitFallDown", "绑定的单位击飞落地", kBoundUnit, "当(绑定的单位)击飞落地"},
     &Hooks::listen_SpecifyUnitFallDown},
};

// Never fires an event of the scene.
struct BoundHappening : Family<ZoneAbstractTrigger, HookRow<IZoneUnit>> {
  // Adds no field, unlike SpecifiedHappening: the unit comes from what the event is attached to
  // and cannot be chosen in the node.
  static void DescribeRow(NodeBuilder& d, const Row& row) { row.Node(d); }
  void Listen(const ZoneScope& scope) const override {
    // UnitAPI() gives the unit that the event belongs to. Where there is none the test fails and
    // nothing is listened to, which is what keeps these triggers silent in the scene's own events.
    if (const auto& unit = scope.Adapter().UnitAPI()) (scope.Hooks().*row->hook)(scope.args, *unit);
  }
};

}  // namespace

// Each table is passed as a template argument together with the struct that understands its rows.
// The pairing matters: the row type of the struct has to be that of the table. A new happening
// with a fitting hook needs a row and no change here.
void AddHappeningTriggers(Catalogue& nodes) {
  AddFamily<ZoneHappening, kZoneHappenings>(nodes.module);
  AddFamily<SpecifiedHappening, kSpecifiedHappenings>(nodes.module);
  AddFamily<BoundHappening, kBoundHappenings>(nodes.module);
}

}  // namespace QuarnCore::GameData::EventTrigger
