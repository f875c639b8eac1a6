/*
 * Takes the node classes of the trigger scripts from reflection and checks that they lose nothing
 * in storage. A node is created from its type, given default or random values, then copied through
 * the binary form, XML and a clone; each copy must match in class, XML and sentence. As the
 * classes come from a query, a new one is covered without a change here. The last tests compare
 * chosen sentences and default nodes with fixed texts.
 */
#include <gtest/gtest.h>

#include "core/numbers/random.h"
#include "data/xml/xml_util.h"
#include "io/memory_streams.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "support/trigger/scripts.h"
#include "support/zone_trigger/node_classes.h"
#include "trigger/sentences/event_string_builder.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/scene/scene_events.h"
#include "zone/trigger/adapter/zone_event_name_space.h"
#include "zone/trigger/bases/zone_values.h"
#include "zone/trigger/zone_trigger_types.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

using namespace Scripts;

// What is none does not come back as it was, and a list of texts that is empty prints nothing.
void CompleteDefaults(const Any& node) {
  // Fields are found by name, so one that is renamed in a node class loses its filling here
  // without any notice.
  for (const FieldInfo& field : node.GetType()->OwnFields()) {
    const Any value = field.GetValue(node.Address());
    if (field.Name == "array") SetField(node, {"array", ListOf({"text"})});
    if (field.Name == "UnitName" && value) SetField(value, {"Value", "wall"});
    if (field.Name == "EditorName" && !value) SetField(node, {"EditorName", "gate"});
    // Goes down only where the value has exactly the declared class and that class is a FlagValue.
    // A field declared by a base type but holding a derived node is left as it is.
    if (value && value.GetType() == &field.FieldType() && TypeOf<FlagValue>().Accepts(field.FieldType())) {
      CompleteDefaults(value);
    }
  }
}

// Fills the fields of nodes and their plain records. Below `depth`, nodes keep their defaults.
class NodeFiller {
 public:
  void Fill(const Any& object, int depth) {
    for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(*object.GetType(), false)) {
      // No value means that the field keeps its default, as for the game data records that ValueOf
      // passes over.
      if (const Any value = ValueOf(field->FieldType(), depth)) field->SetValue(object.Address(), value);
    }
  }

 private:
  Any ValueOf(const Type& type, int depth) {
    if (&type == &TypeOf<bool>()) return random_.Next(2) == 0;
    if (&type == &TypeOf<int32_t>()) return random_.Next(-1000, 1000);
    // Eighths are exact in binary and need at most three decimals, so 137 / 8 = 17.125 comes back
    // from XML text unchanged.
    if (&type == &TypeOf<float>()) return static_cast<float>(random_.Next(-1000, 1000)) / 8;
    if (type.IsString()) return FormatText("名{0}", random_.Next(1000));
    if (type.IsEnum()) return Any(type, static_cast<uint64_t>(Pick(type.EnumValues()).Value));
    if (const ListOps* list = type.List()) {
      const Any items = type.Create();
      for (int i = 0; i < 2; ++i) list->add(items.Address(), ValueOf(list->element(), depth));
      return items;
    }
    if (!type.IsAbstract() && type.FindMark<IO::MessageTypeAttribute>()) return Any();  // a record of the game data
    if (!classes_.ContainsKey(&type)) classes_.Add(&type, NodeClasses(type));
    const Any object = Pick(classes_.At(&type))->Create();
    // Bounds the recursion. Starting from Fill(node, 1), the children are filled at depth 0 and
    // the grandchildren get CompleteDefaults instead, so a class that can contain itself still
    // comes to an end.
    depth > 0 ? Fill(object, depth - 1) : CompleteDefaults(object);
    return object;
  }

  template <class List>
  const typename List::value_type& Pick(const List& list) {
    // The list must not be empty, as there would be no element to refer to.
    return *(list.begin() + random_.Next(static_cast<int32_t>(list.end() - list.begin())));
  }

  // A fixed seed repeats the same draws in each run, so a failure can be reproduced.
  PseudoRandom random_{7};
  HashMap<const Type*, ArrayList<const Type*>> classes_;
};

std::string XmlOf(const Any& node) {
  return Xml::XmlUtil::ObjectToXmlString(node);
}

Any ThroughStoredForm(const Any& node) {
  const auto& codec = ZoneDataFactory::Factory().PersistCodec();
  IO::MemoryOutputStream output(&codec);
  output.PutObj(node);
  // Writing leaves the position behind the data; reading has to begin at 0.
  output.Buffer()->SetPosition(0);
  return IO::MemoryInputStream(output.Buffer(), &codec).GetExtAny();
}

// XML text serves as the measure of equality for the fields. A copy of the wrong class ends only
// this function, so the calling loop still goes on to the next class.
void ExpectToSurvive(const Any& node) {
  const auto original = node.As<Ref<EventExternalizable>>();
  const std::string xml = XmlOf(node);
  const Any copies[] = {ThroughStoredForm(node), Xml::XmlUtil::XmlTextToObject(TypeOf<EventExternalizable>(), xml),
                        original->CloneObject()};
  for (const Any& copy : copies) {
    ASSERT_EQ(copy.GetType(), node.GetType());
    EXPECT_EQ(XmlOf(copy), xml);
    EXPECT_EQ(SentenceOf(copy), original->ToString());
  }
}

TEST(Catalogue, EveryNewNodeHasAMenuAndASentenceAndSurvivesEveryForm) {
  const auto classes = NodeClasses(TypeOf<EventExternalizable>());
  // Without this an empty catalogue would pass, since the loop would check nothing.
  ASSERT_GT(classes.Count(), 0);
  for (const Type* type : classes) {
    SCOPED_TRACE(type->FullName());
    EXPECT_EQ(Reflection::ReflectionUtil::GetType(type->FullName()), type) << "two classes have this name";
    EXPECT_NE(Required(FindAttribute<DescAttribute>(type->OwnMarks())).Category, "");
    const Any node = type->Create();
    CompleteDefaults(node);
    EXPECT_NO_THROW(EventStringBuilder::FunctionDocument(node.As<Ref<EventExternalizable>>()));
    EXPECT_NE(SentenceOf(node), "");
    ExpectToSurvive(node);
  }
}

TEST(Catalogue, EveryFilledNodeSurvivesEveryForm) {
  // One filler serves all classes, so the values that a class gets depend on the draws before it.
  // A class added early in the list changes them for those that follow.
  NodeFiller filler;
  for (const Type* type : NodeClasses(TypeOf<EventExternalizable>())) {
    SCOPED_TRACE(type->FullName());
    const Any node = type->Create();
    filler.Fill(node, 1);
    ExpectToSurvive(node);
  }
}

TEST(Catalogue, ACloneSharesNothingAndKeepsTheFunctionTable) {
  Reflection::ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
  const auto node = Node("AddUnitEffect").As<Ref<EventExternalizable>>();
  node->SetFuncID(New<FuncData::FuncTable>(New<FuncData::FuncTable::FuncFields>()));
  ExpectToSurvive(node);
  const auto clone = As<EventExternalizable>(node->CloneObject());
  // Required insists that the clone has a table at all; the comparison insists that its FuncID is
  // not the original's.
  EXPECT_NE(Required(clone->GetFuncID().get()).FuncID, node->GetFuncID()->FuncID);
  // Compares addresses, not contents: the values should be equal but live in objects of the
  // clone's own.
  for (const FieldInfo& field : node->RuntimeType().OwnFields()) {
    EXPECT_NE(field.GetValue(clone.get()).Address(), field.GetValue(node.get()).Address());
  }
}

TEST(Catalogue, SentencesOfTheZone) {
  Reflection::ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
  // Fields not set here print their defaults: the first case shows the point (0,0,0), a radius of
  // 10 and an action that does nothing. Line breaks count too, so a changed default or wording in
  // a node class shows up here.
  const std::pair<Any, std::string> cases[] = {
      {Node("EveryRangedUnitDoAction"), "FOR IN 坐标(坐标(0,0,0))半径(10)范围内的单位 DO\n{\n    什么都不做\n}"},
      {Node("WhenUnitLeaveAreaOnceDo"), "WHEN 触发的单位离开Area:NULL一次 DO\n{\n    什么都不做}"},
      {Node("ForceUnitControlQueue", {{"Actions", ListOf({Node("ForceUnitDoAction", {{"ActionName", "bow"}})})}}),
       "(触发的单位)执行序列\n{\n    强制动作(触发的单位)做动作bow\n}"},
      {Node("UnitAddBuffAction", {{"Sender", Node("UnitValue.NA")}}), "没有单位给(触发的单位)添加BUFF(0))"},
      {Node("UnitLaunchSkillAction"), "(触发的单位)释放技能(触发技能:0)"},
      {Node("EnvironmentVarChange", {{"VarKey", "Wave"}}), "场景变量\"Wave\"发生变化"},
      {Node("ZoneIntegerValue.RegionForceTypeUnitCount"), "区域(区域:NULL)内阵营0的类型为TYPE_PLAYER单位数量"},
      {Node("BuffPropertiesFieldRealValue", {{"FieldName", "Rate"}}), "(BUFF模板:0).扩展.Rate"},
      {Node("SetUnitPositionStringValueKey"), "单位(触发的单位)设置变量\"\"VarName\"\"=坐标(0,0,0)"},
      {Node("UpdateQuestStatusVar"), "(触发的单位)更新任务(触发的任务)状态(\"key\")=(\"value\")"},
  };
  for (const auto& [node, text] : cases) EXPECT_EQ(SentenceOf(node), text);
}

TEST(Catalogue, NewEventsAndNewArgumentsStartWithTheirDefaultNodes) {
  Reflection::ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
  EXPECT_EQ((*Zone::ZoneEditor::ZoneEvent().EventTriggers())[0]->ToString(), "当场景初始化时");
  const Zone::ZoneEditor::UnitEvent ofUnit;
  EXPECT_EQ((*ofUnit.EventTriggers())[0]->RuntimeType().Name(), "BindingUnitDamaged");
  EXPECT_EQ((*ofUnit.EventActions())[0]->RuntimeType().Name(), "UnitAddBuffAction");

  const ValueNameSpace& names = ZoneEventNameSpace::Instance();
  // Asked for nothing more precise than a FlagValue, the name space offers the region that
  // triggered the event.
  EXPECT_EQ(names.MakeDefault(TypeOf<FlagValue>())->ToString(), "触发的区域");
}

}  // namespace
}  // namespace QuarnCore::GameData::EventTrigger
