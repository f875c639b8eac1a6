/*
 * Adds the nodes that answer with a unit. Units that the event or the zone already holds come from
 * a table, where a row pairs a node's texts with the field to read; the others get a lambda that
 * searches the zone or follows a reference. An answer can be null, for instance when
 * LastLaunchSkillUnit is empty, so nodes that build on a unit must reckon with none.
 */
#include "zone/data/scene/scene_objects.h"
#include "zone/data/templates/unit_info.h"
#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/lookups.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// The second column points to a field of EventArguments, which come with the evaluation, or of
// ZoneRegisters, which belong to the zone. The "NA" row has no field and stands for no unit. The
// first string is the name by which other code picks a node, as in Make<UnitValue, "NA">, so
// renaming it breaks such uses.
constexpr LookupRow<UnitValue> kUnitLookups[] = {
    {{"NA", "值 - 没有单位", "值", "没有单位"}},
    {{"PickedUnit", "（废弃）遍历迭代中的 - 单位", "（废弃）", "遍历迭代中的单位"}, &EventArguments::IteratingUnit},
    {{"PickingIteratingUnit", "遍历迭代中的 - 单位", "循环迭代", "遍历迭代中的单位"}, &EventArguments::IteratingUnit},
    {{"Trigging", "功能 - 触发的单位", "功能", "触发的单位"}, &EventArguments::TriggingUnit},
    {{"BuffSender", "功能 - 触发的BUFF施放者", "功能", "触发的BUFF施放者"}, &EventArguments::TriggingBuffSender},
    {{"TriggingAuraOwner", "功能 - 触发的光环持有者", "功能", "触发的光环持有者"}, &EventArguments::TriggingAuraOwner},
    {{"LastAdded", "功能 - 最后添加的单位", "功能", "最后添加的单位"}, &ZoneRegisters::LastAddedUnit},
    {{"LastActivated", "功能 - 最后激活的单位", "功能", "最后激活的单位"}, &ZoneRegisters::LastActivatedUnit},
    {{"LastRebirth", "功能 - 最后复活的单位", "功能", "最后复活的单位"}, &ZoneRegisters::LastRebirthUnit},
    {{"LastAttack", "功能 - 最后发动攻击的单位", "功能", "最后发动攻击的单位"}, &ZoneRegisters::LastAttackUnit},
    {{"LastHitted", "功能 - 最后被打的单位", "功能", "最后被打的单位"}, &ZoneRegisters::LastHittedUnit},
    {{"LastKilled", "功能 - 最后被杀死的单位", "功能", "最后被杀死的单位"}, &ZoneRegisters::LastKilledUnit},
    {{"LastPickingItemUnit", "检取物品中的单位", "功能", "检取物品中的单位"}, &ZoneRegisters::LastPickingItemUnit},
    {{"LastPickableUnit", "最后被点选的单位", "功能", "最后被点选的单位"}, &ZoneRegisters::LastPickableUnit},
    {{"LastLaunchSkillUnit", "最后释放的技能的单位", "功能", "最后释放的技能的单位"},
     &ZoneRegisters::LastLaunchSkillUnit},
};

}  // namespace

void AddUnitValues(Catalogue& nodes) {
  AddFamily<Lookup<UnitValue>, kUnitLookups>(nodes.module);
  nodes.Nested<UnitValue>({"UnitAPI", "绑定的单位", "单位触发器", "单位触发器绑定的单位"}).Gives([](auto& scope) {
    return scope.Adapter().UnitAPI();
  });

  // Here the name is a fixed text in the node, marked as the ID of a UnitData object in the scene.
  // NamedUnit below evaluates its name instead; both end in the same GetUnitByName().
  nodes
      .Nested<UnitValue>({"Editor", "编辑器 - 单位", "编辑器", "单位:<c color='{COLOR_CONST}'>{EditorName}</c>"},
                         Plain<Text>("EditorName", "场景中的名字")
                             .Marked(Zone::SceneObjectIDAttribute(&TypeOf<Zone::ZoneEditor::UnitData>)))
      .Gives([](auto& scope, auto& name) { return scope.Zone().GetUnitByName(name); });
  nodes.Nested<UnitValue>({"NamedUnit", "指定名字的单位", "功能", "名字为\"{Name}\"的单位"}, String("Name", "名字", ""))
      .Gives([](auto& scope, auto& name) { return scope.Zone().GetUnitByName(name.AsText()); });
  nodes
      .Nested<UnitValue>({"TemplateUnit", "指定模板的单位", "功能", "模板为\"{TemplateID}\"的单位"},
                         TemplateID<Zone::UnitInfo>("TemplateID", "模板ID"))
      .Gives([](auto& scope, int32_t id) { return scope.Zone().GetUnitByTemplate(id); });

  nodes.Nested<UnitValue>({"RandomUnit", "场景 - 随机单位", "场景", "随机单位"}).Gives([](auto& scope) {
    // Accepts each candidate, so the choice is left to SelectRandomUnit() alone.
    return scope.Zone().SelectRandomUnit([](auto&) { return true; });
  });
  // The whole integer is compared: 256 is no force.
  nodes
      .Nested<UnitValue>({"RandomForceUnit", "场景 - 随机阵营单位", "场景", "阵营{Force}随机单位"},
                         Integer("Force", "阵营", 0))
      .Gives([](auto& scope, int32_t force) {
        return scope.Zone().SelectRandomUnit([force](auto& unit) { return unit->Force() == force; });
      });

  nodes.Nested<UnitValue>({"LastLaunchSkillTarget", "最后释放的技能的单位的目标", "功能", "最后释放的技能的单位的目标"})
      .Gives([](auto& scope) {
        // The register may be empty, so the launcher is checked before its target is asked for.
        const auto& launcher = scope.Zone().Registers().LastLaunchSkillUnit;
        return launcher ? launcher->LastLaunchSkillTargetUnit() : nullptr;
      });
  // Later() hands over the node instead of its unit, which lets the lambda itself decide what a
  // missing owner gives.
  nodes.Nested<UnitValue>({"UnitTarget", "单位的目标", "功能", "({Owner})的目标"}, Unit("Owner").Unlabelled().Later())
      .Gives([](const ZoneScope& scope, auto& ownerNode) {
        // Either there is no node, or the node yields no unit; both end in null before
        // CurrentTargetID() is read.
        const auto owner = ownerNode ? scope.Value(ownerNode) : nullptr;
        return owner ? scope.Zone().GetObject<IZoneUnit>(owner->CurrentTargetID()) : nullptr;
      });
}

}  // namespace QuarnCore::GameData::EventTrigger
