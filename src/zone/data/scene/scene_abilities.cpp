/*
 * Describes the ability settings of scene_abilities.h for reflection, editing and streaming.
 * Abstract classes come first and add no message number; the concrete abilities and the entries of
 * their spawn lists follow with numbers of their own. Attributes on the fields tell what an id or
 * a name refers to, such as a unit template or a scene object. Where a class lists a wire order,
 * that list and not the order of the fields sets the layout of the stream.
 */
#include "zone/data/scene/scene_abilities.h"

#include "zone/data/records/describe.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/item_template.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

QUARN_DESCRIBE_STREAMED(AbilityData) {
  // Marked abstract and without a message number, so only derived classes can stand in a stream as
  // objects. The name is the column that TableClassAttribute points at, so renaming the field
  // means changing that text too.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.AbilityData", Base<FuncRecord>, Mark::Abstract,
          TableClassAttribute("Name"));
  QUARN_FIELD(Name);
}

// This class and the six after it add no fields. They exist so that lists and references can be
// typed by the kind of owner, and each passes on the name from AbilityData.
QUARN_DESCRIBE_STREAMED(SceneAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneAbilityData", Base<AbilityData>, Mark::Abstract);
}
QUARN_DESCRIBE_STREAMED(UnitAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.UnitAbilityData", Base<AbilityData>, Mark::Abstract);
}
QUARN_DESCRIBE_STREAMED(ItemAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.ItemAbilityData", Base<AbilityData>, Mark::Abstract);
}
QUARN_DESCRIBE_STREAMED(RegionAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.RegionAbilityData", Base<AbilityData>, Mark::Abstract);
}
QUARN_DESCRIBE_STREAMED(DecorationAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.DecorationAbilityData", Base<AbilityData>, Mark::Abstract);
}
QUARN_DESCRIBE_STREAMED(PointAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.PointAbilityData", Base<AbilityData>, Mark::Abstract);
}
QUARN_DESCRIBE_STREAMED(AreaAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.AreaAbilityData", Base<AbilityData>, Mark::Abstract);
}

QUARN_DESCRIBE_STREAMED(PlayerStartAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.PlayerStartAbilityData", Base<RegionAbilityData>,
          IO::MessageTypeAttribute(0x4401), DescAttribute("玩家出生点"));
  QUARN_FIELD(START_Force);
  // The id refers to a UnitInfo template; the level that follows belongs to that same template.
  QUARN_FIELD(TestActorTemplateID, TemplateIDAttribute(&TypeOf<UnitInfo>));
  QUARN_FIELD(TestActorLevel, TemplateLevelAttribute());
  QUARN_FIELD(Direction);
  QUARN_FIELD(FlyOpt);
}

QUARN_DESCRIBE_STREAMED(SpawnUnitAbilityData) {
  using Self = SpawnUnitAbilityData;
  // The wire order differs from the field list below: UnitName is streamed before UnitTag, and
  // ResetOnWithoutAlive comes last although it is described right after UnitName. A new field has
  // to be entered in both lists, and moving an entry in the wire order makes data already written
  // unreadable.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SpawnUnitAbilityData", Base<RegionAbilityData>,
          IO::MessageTypeAttribute(0x4402), DescAttribute("怪物刷新点"),
          IO::WireOrder(&Self::UnitTemplates, &Self::UnitTemplatesID, &Self::UnitLevel, &Self::StartTimeDelayMS,
                        &Self::IntervalMS, &Self::OnceCount, &Self::TotalLimit, &Self::AliveLimit, &Self::WithoutAlive,
                        &Self::Force, &Self::UnitName, &Self::UnitTag, &Self::StartPointName,
                        &Self::StartPathHoldMinTimeMS, &Self::StartPathHoldMaxTimeMS, &Self::CopyDecorationShape,
                        &Self::StartDirection, &Self::SpawnEffect, &Self::TFormation, &Self::ResetOnWithoutAlive));
  QUARN_FIELD(UnitTemplates);
  // These are bare template ids, so a single UnitLevel is described beside them, whereas an entry
  // of UnitTemplates has a level of its own.
  QUARN_FIELD(UnitTemplatesID, TemplatesIDAttribute(&TypeOf<UnitInfo>));
  QUARN_FIELD(UnitLevel, TemplateLevelAttribute());
  QUARN_FIELD(StartTimeDelayMS);
  QUARN_FIELD(IntervalMS);
  QUARN_FIELD(OnceCount);
  QUARN_FIELD(TotalLimit);
  QUARN_FIELD(AliveLimit);
  QUARN_FIELD(WithoutAlive);
  QUARN_FIELD(Force);
  QUARN_FIELD(UnitTag);
  QUARN_FIELD(UnitName, NewUnitNameAttribute());
  QUARN_FIELD(ResetOnWithoutAlive);
  // The name has to be that of a way point, while CopyDecorationShape below has to name a
  // decoration. Renaming such an object in the scene means changing these texts as well.
  QUARN_FIELD(StartPointName, SceneObjectIDAttribute(&TypeOf<PointData>));
  QUARN_FIELD(StartPathHoldMinTimeMS);
  QUARN_FIELD(StartPathHoldMaxTimeMS);
  QUARN_FIELD(CopyDecorationShape, SceneObjectIDAttribute(&TypeOf<DecorationData>));
  QUARN_FIELD(StartDirection);
  QUARN_FIELD(SpawnEffect);
  QUARN_FIELD(TFormation);
  // A second name for the list in UnitTemplatesID. The getter returns the same reference, so a
  // change made through one shows in the other. It is not in the wire order, so the list is not
  // streamed twice.
  d.Property("UnitTemplatesGroupID", &Self::UnitTemplatesGroupID, &Self::SetUnitTemplatesGroupID);
}

QUARN_DESCRIBE_STREAMED(SpawnUnitAbilityData::SpawnUnit) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SpawnUnitAbilityData+SpawnUnit", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x4403), DescAttribute("怪物刷新ID和等级"), Implements<FuncData::IFuncData>);
  // The function id is described but not written, so an entry read from a stream does not get it
  // from there.
  DescribeFuncID<SpawnUnit>(d, Mark::NotWritten);
  QUARN_FIELD(UnitTemplateID, TemplateIDAttribute(&TypeOf<UnitInfo>));
  QUARN_FIELD(UnitLevel, TemplateLevelAttribute());
  QUARN_FIELD(Percent);
}

QUARN_DESCRIBE_STREAMED(UnitTransportAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.UnitTransportAbilityData", Base<RegionAbilityData>,
          IO::MessageTypeAttribute(0x4404), DescAttribute("传送点功能"));
  // Any kind of scene object can be the target, as the attribute names their common base; the
  // start point of the unit spawner accepts only PointData.
  QUARN_FIELD(NextPosition, SceneObjectIDAttribute(&TypeOf<SceneObjectData>));
  QUARN_FIELD(AcceptUnitType);
  QUARN_FIELD(AcceptUnitTypeForAll);
  QUARN_FIELD(AcceptForce);
  QUARN_FIELD(AcceptForceForAll);
  QUARN_FIELD(AcceptAoiStatus);
  QUARN_FIELD(TransportEffect);
}

QUARN_DESCRIBE_STREAMED(SceneTransportAbilityData) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneTransportAbilityData", Base<RegionAbilityData>,
          IO::MessageTypeAttribute(0x4405), DescAttribute("跨场景传送点功能"));
  QUARN_FIELD(NextSceneID, TemplateIDAttribute(&TypeOf<SceneData>));
  // Carries no scene object attribute, unlike NextPosition above: the point lies in the scene
  // given by NextSceneID, so its name cannot be looked up among the objects of this one.
  QUARN_FIELD(NextScenePosition);
  QUARN_FIELD(AcceptForce);
  QUARN_FIELD(AcceptForceForAll);
  QUARN_FIELD(AcceptAoiStatus);
  QUARN_FIELD(TransportEffect);
}

QUARN_DESCRIBE_STREAMED(SpawnItemAbilityData) {
  using Self = SpawnItemAbilityData;
  // Only UnitName and UnitTag trade places against the field list here. SpawnEffect comes before
  // StartDirection, the reverse of the unit spawner, so the two wire orders cannot be copied from
  // each other.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SpawnItemAbilityData", Base<RegionAbilityData>,
          IO::MessageTypeAttribute(0x4406), DescAttribute("物品刷新点"),
          IO::WireOrder(&Self::ItemTemplates, &Self::StartTimeDelayMS, &Self::IntervalMS, &Self::OnceCount,
                        &Self::TotalLimit, &Self::AliveLimit, &Self::WithoutAlive, &Self::Force, &Self::UnitName,
                        &Self::UnitTag, &Self::SpawnEffect, &Self::StartDirection, &Self::ResetOnWithoutAlive));
  QUARN_FIELD(ItemTemplates);
  QUARN_FIELD(StartTimeDelayMS);
  QUARN_FIELD(IntervalMS);
  QUARN_FIELD(OnceCount);
  QUARN_FIELD(TotalLimit);
  QUARN_FIELD(AliveLimit);
  QUARN_FIELD(WithoutAlive);
  QUARN_FIELD(Force);
  QUARN_FIELD(UnitTag);
  QUARN_FIELD(UnitName);
  QUARN_FIELD(SpawnEffect);
  QUARN_FIELD(StartDirection);
  QUARN_FIELD(ResetOnWithoutAlive);
}

// An entry has an id and a chance but no level, in contrast to SpawnUnit.
QUARN_DESCRIBE_STREAMED(SpawnItemAbilityData::SpawnItem) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SpawnItemAbilityData+SpawnItem", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x4407), DescAttribute("物品刷新ID"), Implements<FuncData::IFuncData>);
  DescribeFuncID<SpawnItem>(d, Mark::NotWritten);
  QUARN_FIELD(ItemTemplateID, TemplateIDAttribute(&TypeOf<ItemTemplate>));
  QUARN_FIELD(Percent);
}

std::string AbilityData::ToString() const {
  // An unset name and an empty one are treated alike, and the first test also guards the access.
  // An unnamed unit spawner thus shows the full name of its own class, not that of AbilityData.
  return Name && !Name->empty() ? *Name : RuntimeType().FullName();
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
