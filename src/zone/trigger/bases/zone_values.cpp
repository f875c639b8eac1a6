/*
 * Describes the families of the zone's values to the reflection system and builds new nodes by
 * name. The describing functions give each family its stored name, parent and label.
 * NestedNodeType joins a family's full name with a nested name and looks the class up; Make in the
 * header creates the object from it, and TriggingUnit and Origin wrap that for common defaults.
 */
#include "zone/trigger/bases/zone_values.h"

#include "reflection/access/reflection_util.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/trigger/zone_trigger_types.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

template <class B>
void DescribeFamily(TypeBuilder& d, std::string_view name, std::string_view label) {
  d.Class(ZoneNodeName(name), Base<B>, DescAttribute(label));
}

// Kind is the interface that the node looks up at run time, Placed the class of the scene data
// whose names the field takes; the two must mean the same sort of object. With the word "区域" the
// menu reads "编辑器 - 区域".
template <class Kind, class Placed>
void DescribeNamedFlag(NodeBuilder& d, std::string_view name, std::string_view word) {
  d.Named(name).Nested(d.Join({"编辑器 - ", word}), "编辑器",
                       d.Join({word, ":<c color='{COLOR_CONST}'>{EditorName}</c>"}));
  d.Field("EditorName", &FlagValue::Editor<Kind>::EditorName, "场景中的名字",
          Zone::SceneObjectIDAttribute(&TypeOf<Placed>));
}

}  // namespace

QUARN_DESCRIBE(ZoneBooleanValue) {
  DescribeFamily<BooleanValue>(d, "ZoneBooleanValue", "布尔型");
}
QUARN_DESCRIBE(ZoneIntegerValue) {
  DescribeFamily<IntegerValue>(d, "ZoneIntegerValue", "整形");
}
QUARN_DESCRIBE(ZoneRealValue) {
  DescribeFamily<RealValue>(d, "ZoneRealValue", "小数点型");
}
QUARN_DESCRIBE(ZoneStringValue) {
  DescribeFamily<StringValue>(d, "ZoneStringValue", "字符串");
}
QUARN_DESCRIBE(UnitValue) {
  DescribeFamily<ZoneAbstractValue>(d, "UnitValue", "场景-单位");
}
QUARN_DESCRIBE(ItemValue) {
  DescribeFamily<ZoneAbstractValue>(d, "ItemValue", "场景-物品");
}
QUARN_DESCRIBE(FlagValue) {
  DescribeFamily<ZoneAbstractValue>(d, "FlagValue", "场景-Flag");
}
QUARN_DESCRIBE(PositionValue) {
  DescribeFamily<ZoneAbstractValue>(d, "PositionValue", "场景-坐标");
}
QUARN_DESCRIBE(BuffTemplateValue) {
  DescribeFamily<ZoneAbstractValue>(d, "BuffTemplateValue", "模板-BUFF模板");
}
QUARN_DESCRIBE(ItemTemplateValue) {
  DescribeFamily<ZoneAbstractValue>(d, "ItemTemplateValue", "模板-物品模板");
}
QUARN_DESCRIBE(SkillTemplateValue) {
  DescribeFamily<ZoneAbstractValue>(d, "SkillTemplateValue", "模板-技能模板");
}
QUARN_DESCRIBE(SpellTemplateValue) {
  DescribeFamily<ZoneAbstractValue>(d, "SpellTemplateValue", "模板-法术模板");
}
QUARN_DESCRIBE(AuraTemplateValue) {
  DescribeFamily<ZoneAbstractValue>(d, "AuraTemplateValue", "模板-光环模板");
}

// These specializations are declared in the header, so that code using an Editor node doesn't
// instantiate DescribeNode from the general template. A new kind of flag needs both the
// declaration there and a definition here.
template <>
void FlagValue::EditorRegion::DescribeNode(NodeBuilder& d) {
  DescribeNamedFlag<IEditRegion, Zone::ZoneEditor::RegionData>(d, "EditorRegion", "区域");
}
template <>
void FlagValue::EditorPoint::DescribeNode(NodeBuilder& d) {
  DescribeNamedFlag<IEditWayPoint, Zone::ZoneEditor::PointData>(d, "EditorPoint", "路点");
}
template <>
void FlagValue::EditorDecoration::DescribeNode(NodeBuilder& d) {
  DescribeNamedFlag<IEditDecoration, Zone::ZoneEditor::DecorationData>(d, "EditorDecoration", "装饰物");
}
template <>
void FlagValue::EditorArea::DescribeNode(NodeBuilder& d) {
  DescribeNamedFlag<IEditArea, Zone::ZoneEditor::AreaData>(d, "EditorArea", "Area");
}

// For UnitValue and "Trigging" the name looked up ends in "UnitValue+Trigging", with "+" before
// the nested class. Make keeps the result in a static, so the lookup runs once for each pair of
// family and name.
const Type& NestedNodeType(const Type& family, std::string_view name) {
  // Comes before the lookup, so that a default node can be made even if nothing else has
  // registered the zone's types yet.
  Reflection::ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
  return Required(Reflection::ReflectionUtil::GetDataType(FormatText("{0}+{1}", family.FullName(), name), &family));
}

Ref<UnitValue> TriggingUnit() {
  return Make<UnitValue, "Trigging">();
}

Ref<PositionValue> Origin() {
  return Make<PositionValue, "VALUE">();
}

}  // namespace QuarnCore::GameData::EventTrigger
