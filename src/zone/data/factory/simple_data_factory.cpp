/*
 * Supplies the plainest set of game data: a config and nine property classes without fields of
 * their own, and the factory methods that make them. The property classes have consecutive message
 * ids, from 0xF100 to 0xF108. ZoneDataFactory::Factory falls back on this factory while no other
 * is current, so these are then the types that records are given.
 */
#include "zone/data/factory/simple_data_factory.h"

#include "data/xml/xml_util.h"

namespace QuarnCore::GameData::Simple {

QUARN_DESCRIBE(SimpleCFG) {
  // Has no message id, unlike the property classes below, and no function table, as its base is
  // not a FuncRecord.
  d.Class("QuarnCore.GameData.Simple.SimpleCFG", Base<ICommonConfig>);
}
QUARN_DESCRIBE(SimpleUnitProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleUnitProperties", Base<IUnitProperties>, IO::MessageTypeAttribute(0xF100));
}
QUARN_DESCRIBE(SimpleAttackProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleAttackProperties", Base<IAttackProperties>,
          IO::MessageTypeAttribute(0xF101));
}
QUARN_DESCRIBE(SimpleBuffProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleBuffProperties", Base<IBuffProperties>, IO::MessageTypeAttribute(0xF102));
}
QUARN_DESCRIBE(SimpleItemProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleItemProperties", Base<IItemProperties>, IO::MessageTypeAttribute(0xF103));
}
QUARN_DESCRIBE(SimpleSkillProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleSkillProperties", Base<ISkillProperties>, IO::MessageTypeAttribute(0xF104));
}
QUARN_DESCRIBE(SimpleSpellProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleSpellProperties", Base<ISpellProperties>, IO::MessageTypeAttribute(0xF105));
}
QUARN_DESCRIBE(SimpleSceneProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleSceneProperties", Base<ISceneProperties>, IO::MessageTypeAttribute(0xF106));
}
QUARN_DESCRIBE(SimpleAuraProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleAuraProperties", Base<IAuraProperties>, IO::MessageTypeAttribute(0xF107));
}
QUARN_DESCRIBE(SimpleEffectProperties) {
  d.Class("QuarnCore.GameData.Simple.SimpleEffectProperties", Base<IEffectProperties>,
          IO::MessageTypeAttribute(0xF108));
}

// Null stays null, so properties without a function table can be cloned too. The body is here so
// that the template in the header, SimpleProperties, can call it without including xml_util.h.
Ref<FuncData::FuncTable> CopyWhole(const Ref<FuncData::FuncTable>& table) {
  return table ? Xml::XmlUtil::CloneObject(table) : nullptr;
}

// Like the methods after it, this makes a new object on each call and keeps no reference, so a
// caller may change its result without touching another's.
Ref<ICommonConfig> SimpleDataFactory::CreateCommonCFG() {
  return New<SimpleCFG>();
}
Ref<IUnitProperties> SimpleDataFactory::CreateUnitProperties() {
  return New<SimpleUnitProperties>();
}
Ref<IAttackProperties> SimpleDataFactory::CreateAttackProperties() {
  return New<SimpleAttackProperties>();
}
Ref<IBuffProperties> SimpleDataFactory::CreateBuffProperties() {
  return New<SimpleBuffProperties>();
}
Ref<IItemProperties> SimpleDataFactory::CreateItemProperties() {
  return New<SimpleItemProperties>();
}
Ref<ISkillProperties> SimpleDataFactory::CreateSkillProperties() {
  return New<SimpleSkillProperties>();
}
Ref<ISpellProperties> SimpleDataFactory::CreateSpellProperties() {
  return New<SimpleSpellProperties>();
}
Ref<ISceneProperties> SimpleDataFactory::CreateSceneProperties() {
  return New<SimpleSceneProperties>();
}
Ref<IAuraProperties> SimpleDataFactory::CreateAuraProperties() {
  return New<SimpleAuraProperties>();
}
Ref<IEffectProperties> SimpleDataFactory::CreateEffectProperties() {
  return New<SimpleEffectProperties>();
}

}  // namespace QuarnCore::GameData::Simple
