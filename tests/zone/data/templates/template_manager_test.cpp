/*
 * Tests the store of templates and some values derived from them. Templates are added by kind and
 * id, and a rehash then collects the numbered records inside them so they can be looked up by
 * class and serial number. A scene's records are hashed after the templates' and must not displace
 * them. The remaining tests cover actions by state, skill times, spell motions and colours.
 */
#include "zone/data/templates/template_manager.h"

#include <gtest/gtest.h>

#include "zone/data/scene/scene_data.h"

namespace QuarnCore::GameData::Zone {
namespace {

// Lifts the rehash steps into public members so a test can call them singly and see their counts.
struct OpenManager : TemplateManager {
  using TemplateManager::Rehash;
  using TemplateManager::RehashAll;
  using TemplateManager::RehashScene;
};

template <class T>
Ref<T> WithID(int32_t id) {
  auto made = New<T>();
  made->ID = id;
  return made;
}

// Replaces the serial number of a new record, which lets a test provoke equal numbers.
template <class T>
Ref<T> WithNumber(uint32_t number) {
  auto made = New<T>();
  made->SetSerialNumber(number);
  return made;
}

// The same id may occur in different kinds but not twice in one. A null entry and a scene are
// passed over without an error, and the scene cannot be found afterwards.
TEST(TemplateManager, KeepsTemplatesByKindAndId) {
  TemplateManager templates;
  const auto first = WithID<UnitInfo>(5);
  for (const auto& each : ArrayList<Ref<ITemplateData>>{WithID<SkillTemplate>(1), first, WithID<UnitInfo>(2), nullptr,
                                                        WithID<ZoneEditor::SceneData>(3)})
    templates.AddTemplateData(each);
  EXPECT_THROW(templates.AddTemplateData(WithID<UnitInfo>(5)), DuplicateKeyError);
  EXPECT_EQ(templates.GetUnit(5), first);
  EXPECT_FALSE(templates.GetSkill(5));

  Ref<ITemplateData> found;
  EXPECT_TRUE(templates.IsTemplateLoaded(TypeOf<SkillTemplate>(), 1, found));
  EXPECT_FALSE(templates.IsTemplateLoaded(TypeOf<ZoneEditor::SceneData>(), 3, found));
  // The handle still held the skill from the successful search, so a failed one has to clear it.
  EXPECT_FALSE(found);

  const auto ids = [&](bool sort) {
    std::string text;
    for (const auto& each : templates.AllTemplates(sort)) text += each->ToString();
    return text;
  };
  // The skill was added first but comes last, because units are listed before skills. Sorting
  // orders ids within a kind and leaves the kinds where they are.
  EXPECT_EQ(ids(false), "5-2-1-");
  EXPECT_EQ(ids(true), "2-5-1-");
}

// Number 42 is used by a skill and an effect without conflict, since the class is part of the key.
// Hashing the same unit again finds nothing new and returns 0.
TEST(TemplateManager, SerialNumbersAreUniqueWithinAClassAndTemplatesComeBeforeTheScene) {
  OpenManager templates;
  const auto unit = WithID<UnitInfo>(1);
  unit->BaseSkillID = WithNumber<LaunchSkill>(42);
  unit->DeadEffect = WithNumber<LaunchEffect>(42);
  templates.AddTemplateData(unit);
  EXPECT_EQ(templates.RehashAll(true), 2);
  EXPECT_EQ(templates.Rehash(unit, false), 0);

  const auto ofScene =
      New<ArrayList<Ref<ISNData>>>(ArrayList<Ref<ISNData>>{WithNumber<LaunchEffect>(42), WithNumber<LaunchEffect>(43)});
  EXPECT_EQ(templates.RehashScene(ofScene), 2);
  // The scene has its own effect 42, yet the lookup still returns the one from the unit.
  EXPECT_EQ(templates.GetSnData<LaunchEffect>(42), unit->DeadEffect);
  EXPECT_EQ(templates.GetSnData<LaunchEffect>(43), (*ofScene)[1]);
  EXPECT_FALSE(templates.GetSnData<LaunchSkill>(43));

  // Within a scene's list even a record of another class may not repeat a number: the buff
  // collides with the effect 43.
  ofScene->Add(WithNumber<LaunchBuff>(43));
  EXPECT_THROW(templates.RehashScene(ofScene), Exception);
  // A clone keeps its serial number. Being a second object of the same class with 42, it makes the
  // full rehash fail.
  unit->Skills->Add(unit->BaseSkillID->Clone());
  try {
    templates.RehashAll(true);
    ADD_FAILURE();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "SerialNumber 42 already in use ! 触发技能:0");
  }
}

// Both actions have the same default state, and the second replaces the first. A state without an
// action gives null.
TEST(TemplateManager, TheLaterActionOfAStateCounts) {
  auto definition = New<UnitActionDefinitionMap>();
  for (int i = 0; i < 2; ++i) definition->ActionMap->Add(New<UnitActionDefinitionMap::UnitAction>());
  TemplateManager templates;
  templates.SetUnitActionDefinition(definition);
  EXPECT_EQ(templates.GetDefinedUnitAction(Data::UnitActionStatus::Idle), (*definition->ActionMap)[1]);
  EXPECT_FALSE(templates.GetDefinedUnitAction(Data::UnitActionStatus::Move));
}

TEST(Templates, ASkillAddsUpItsActions) {
  SkillTemplate skill;
  skill.CoolDownMS = 1000;
  for (const int32_t time : {300, 450, 0}) {
    skill.ActionQueue->Add(New<UnitActionData>());
    skill.ActionQueue->end()[-1]->TotalTimeMS = time;
    skill.ActionQueue->end()[-1]->ActionName = "cut";
  }
  EXPECT_EQ(skill.ActionQueueTimeMS(), 750);
  EXPECT_EQ(*skill.ActionQueueTimeArray(), (Array<int32_t>{300, 450, 0}));
  // All three actions are called "cut", so the first match is returned, and the case of the name
  // matters.
  EXPECT_EQ(skill.GetActionByName("cut"), (*skill.ActionQueue)[0]);
  EXPECT_FALSE(skill.GetActionByName("Cut"));
  // The time is the cooldown times (1 - rate), never below zero: 1000 * 0.75 = 750, 1000 * -0.5
  // becomes 0, and a negative rate lengthens it to 1500. The 750 ms of actions set no lower bound.
  for (const auto& [rate, time] : {std::pair{0.25f, 750}, {1.5f, 0}, {-0.5f, 1500}})
    EXPECT_EQ(skill.ToUnitSkillTotalTime(rate), time);
}

TEST(Templates, ASpellsMotionDecidesHowItIsLaunched) {
  using enum SpellTemplate::MotionType;
  const std::pair<SpellTemplate::MotionType, std::string> cases[] = {{Straight, "mp"},       {Binding, "bt"},
                                                                     {AOE_Binding, "mba"},   {Chain, "t"},
                                                                     {SeekerMissile, "msp"}, {SelectLauncher, "p"}};
  for (const auto& [motion, expected] : cases) {
    SpellTemplate spell;
    spell.MType = motion;
    // One letter per property joins six answers into one string, so a failure shows the whole
    // combination at once.
    const auto letter = [](bool holds, const char* text) { return std::string(holds ? text : ""); };
    EXPECT_EQ(letter(spell.IsMoveable(), "m") + letter(spell.IsBinding(), "b") + letter(spell.IsAOE(), "a") +
                  letter(spell.IsSeekingTarget(), "s") + letter(spell.IsNeedTarget(), "t") +
                  letter(spell.IsLaunchSpellEventSyncPos(), "p"),
              expected);
  }
}

TEST(Settings, BrushesAndColours) {
  const auto block = TerrainDefinitionMap().GetMapBlockBrush(ColorValueAttribute::COLOR_GREEN);
  EXPECT_EQ(block->ToString(), "[Block] Block : FF00FF00");
  TerrainDefinitionMap::MapBlockBrush brush;
  brush.SetIsBlock(true);
  // SetIsBlock sets more than one bit: the flag of a new brush becomes 3.
  EXPECT_EQ(static_cast<int>(brush.Flag), 3);
  // Components are clamped to 0..255, so 300 becomes FF and -5 becomes 00.
  EXPECT_EQ(static_cast<uint32_t>(ColorValueAttribute::FromARGB(300, -5, 128, 0)), 0xFF008000);
  // Fractions are clamped to 0..1 first, then scaled and cut: 0.5 * 255 = 127.5 gives 7F.
  EXPECT_EQ(static_cast<uint32_t>(ColorValueAttribute::FromARGB(2.0f, -1.0f, 0.5f, 0.0f)), 0xFF007F00);
}

}  // namespace
}  // namespace QuarnCore::GameData::Zone
