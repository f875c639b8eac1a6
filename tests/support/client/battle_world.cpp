/*
 * Builds a small battle game out of the text literals below and zone data generated in code, then
 * starts a battle manager on it. The constructor installs the tables, points the path settings at
 * its own data folder, writes the unit, skill and scene files there, and only then packages
 * templates, runs the scripts and makes the field. Enter fires the event that opens a stage;
 * Simulation, Unit and View then look into the running battle. ZoneHostFactory's editor root is
 * shared by the process, so the destructor sets the earlier one again.
 */
#include "support/client/battle_world.h"

#include "client/battle/view/hollen_battle.h"
#include "client/config/data_path_helper.h"
#include "engine/scene/scene.h"
#include "engine/ui/packages/package.h"
#include "support/engine/flat_texture.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/host/runtime/zone_host_factory.h"

namespace Support {

using namespace QuarnCore;
using Game3D::Host::TestZone;
using Game3D::Host::ZoneHostFactory;

namespace {

namespace Zone = GameData::Zone;

// In each Lua table `_key_` names the columns of the rows after it. Stage 1 leads to template 11
// and the idle stages 7 and 8 to template 12, so these numbers must match the scene IDs set in
// WriteGameData. The prefixes and words of battleWord must likewise match the pictures made in
// AddHudPackages.
const FileTree kBattleAssets{
    {"pavui/mainInterface/mainInterface_fui.bytes", "<package name='mainInterface'><group name='Main'/></package>"},
    {"lua/Data/Stage.xlsx/stage.lua", R"(return {_key_ = {"Id", "TemplateId", "StageBackground"},
      {1, 11, "meadow"}, {2, "none", "void"}})"},
    {"lua/Data/idlereward.xlsx/idlereward.lua",
     R"(return {_key_ = {"StageId", "TemplateId", "StageBackground", "NpcGroup"},
      {7, 12, "road", {5, "x", 6}}, {8, 12, "road", {1, 2, 3, 4, 5}}})"},
    {"lua/Data/gameConfig.xlsx/gameConfig.lua", R"(return {_key_ = {"Name", "Value"},
      {"IdleHeroWalkSpeed", "2000"}, {"IdleNpcWalkSpeed", "500"}})"},
    {"lua/Data/battleWord.xlsx/battleWord.lua", R"(return {
      _key_ = {"ID", "Type", "Anim", "selfNumPrefix", "enemyNumPrefix", "enemyPrefix_CN", "enemyWord_CN", "enemySuffix_CN"},
      {1, 1, "rise", "hit", "hit", "", "", ""}, {3, 1, "rise", "heal", "heal", "", "", ""},
      {11, 2, "rise", "", "", "pre", "parry", "post"}})"},
};

// The functions read `heroes`, `monsters` and `settings` when they are called, so a test can
// assign new values between calls. By default template 2, the knight, is in slot 1 and template 3,
// the wolf, in slot 2. Each call makes new SlotUnits, and the monsters are the same whatever stage
// is asked for.
constexpr std::string_view kBattleScripts = R"(
  heroes, monsters = {{1, 2}}, {{2, 3}}
  settings = {battleShowHp = true, battleShowText = true}
  local function slots(list)
    local made = {}
    for i, entry in ipairs(list) do
      made[i] = BattleZone.SlotUnit()
      made[i].FightSlot, made[i].TemplateId = entry[1], entry[2]
    end
    return made
  end
  battleCtrl = {
    GetHeroesByArrangement = function() return slots(heroes) end,
    GetMonstersByStageId = function() return slots(monsters) end,
    GetStageIdByMod = function() return 7 end,
  }
  formationCtrl = {GetSlotUnit = function() return slots(heroes) end}
  loginCtrl = {GetGameSetting = function() return settings end})";

// It sees 40 units from bottom to top.
constexpr std::string_view kBattleField = R"(<object name="Field">
  <component class="BattleMgr" SceneRoot="Scene" UnitRoot="Units" UnitRoot_Auto="Idle" CameraRoot="Rig"
             BattleCamera="Rig" Num="Words"/>
  <object name="Scene">
    <component class="GuaJiScene"><Scenes><item value="Scene/Piece"/></Scenes></component>
    <object name="Piece"/>
  </object>
  <object name="Units"/><object name="Idle"/>
  <object name="Words"><component class="View.BattleView.BattleNumberMgr"/></object>
  <object name="Rig" position="0,0,-100"><component class="Camera" Orthographic="true" HalfHeight="20"/></object>
</object>)";

// The clip names are shared with the zone data: "stretch", "idle" and "walk" come from
// BattleAnimations and "slash" from the knight's skill. "rest" plays first and no action names it.
constexpr std::string_view kBattleRoot = R"(<object name="ObjectRoot"><object name="Body"><object name="Angle">
  <component class="ClipPlayer" FirstClip="rest"><Clips>
    <item Name="rest" Seconds="1"/><item Name="stretch" Seconds="1"/><item Name="idle" Seconds="1"/>
    <item Name="walk" Seconds="1"/><item Name="slash" Seconds="1"/><item Name="die" Seconds="1"/><item Name="win" Seconds="1"/>
  </Clips></component>
</object></object></object>)";

// The transition "rise" is the one named in battleWord's Anim column. It lifts the content by 100
// in one second, which is 20 frames of kFrameSeconds.
constexpr std::string_view kBattleHud = R"(<package name="battleMain">
  <group name="HeadBar" size="100,20">
    <bar name="playerhpbar" size="100,10"><shape name="fill" color="#00ff00"/></bar>
    <bar name="enemyhpbar" size="100,10"><shape name="fill" color="#ff0000"/></bar>
    <bar name="angerbar" at="0,10" size="100,10"><shape name="fill" color="#ffff00"/></bar>
  </group>
  <group name="jumpWord" size="300,40">
    <richLabel name="content"/>
    <transition name="rise"><step target="content" value="y" from="0" to="-100" seconds="1"/></transition>
  </group>
  <button name="Icon" size="20,20"><label name="buffCount"/></button>
</package>)";

// Number pictures are named by prefix and sign, as in "hit7" or "heal+". The 13 signs under two
// prefixes and the three words make 29 pictures.
void AddHudPackages() {
  std::string pictures;
  const auto add = [&](const std::string& name) { pictures += "<picture name='" + name + "' texture='all.png'/>"; };
  for (const char sign : std::string_view("0123456789+-K"))
    add(std::string("hit") + sign), add(std::string("heal") + sign);
  for (const char* word : {"pre", "parry", "post"}) add(word);
  // Ignores what it is asked for and returns a plain white texture, so "all.png" needs no file.
  const auto white = [](auto&, auto&, auto&) {
    return Engine::Ui::LoadedTexture{Engine::TwoColorTexture(20, 30, Engine::Color::White, Engine::Color::White), ""};
  };
  Engine::Ui::Package::Add("<package name='battleMain_res'>" + pictures + "</package>", white);
  Engine::Ui::Package::Add(kBattleHud, white);
}

// Maps unit states to queues of clips. Idle goes through two key frames, while Skill has an empty
// queue and so names no clip here; the knight's clip is set on its skill in MakeDuel.
Ref<Zone::UnitActionDefinitionMap> BattleAnimations() {
  using Map = Zone::UnitActionDefinitionMap;
  using enum GameData::Data::UnitActionStatus;
  const auto map = New<Map>();
  const auto define = [&](auto status, std::initializer_list<const char*> clips) {
    const auto action = New<Map::UnitAction>();
    action->Action = status;
    for (const char* clip : clips) {
      const auto frame = New<Map::UnitActionKeyFrame>();
      frame->ActionName = clip;
      // 200 ms is four frames of kFrameSeconds, so Idle's two clips take eight.
      frame->TimeMS = 200;
      action->ActionQueue->Add(frame);
    }
    map->ActionMap->Add(action);
  };
  define(Idle, {"stretch", "idle"});
  define(Move, {"walk"});
  define(Skill, {});
  return map;
}

// Fills in the templates first and then the scene that places them. The constructor calls it
// before `prepare`, so a test can change anything set here.
void MakeDuel(TestZone& data) {
  using World = BattleWorld;
  data.Unit(World::kActor).HealthPoint = 1'000'000;
  data.Unit(World::kNpc).BaseSkillID = data.MeleeSkill(World::kThrow, 10);  // only when it is told to
  // Uses the skill made on the line above, so the two must stay in this order.
  data.Unit(World::kNpc).GuardRange = data.Skill(World::kThrow).AttackRange = 12;

  auto& knight = data.Unit(World::kKnight, TestZone::UnitType::TYPE_MONSTER);
  knight.FileName = "Models/Knight";
  knight.GuardRange = 12;
  // The queue's first action is renamed next, so MeleeSkill has to leave at least one action in
  // it.
  knight.BaseSkillID = data.MeleeSkill(World::kSlash, 35);
  (*data.Skill(World::kSlash).ActionQueue)[0]->ActionName = "slash";

  auto& wolf = data.Unit(World::kWolf, TestZone::UnitType::TYPE_MONSTER);
  wolf.GuardRange = 12;
  // Ten frames of kFrameSeconds.
  wolf.DeadTimeMS = 500;
  wolf.BaseSkillID = data.MeleeSkill(World::kBite, 4);

  data.Scene->SetTerrain(New<Zone::ZoneInfo>(64, 64, 1, 1), true);
  // About 38 units from place "1", well outside the ranges of 12 used in the duel.
  data.StartRegion("stand", {2, 2, 0}, 2);
  // The two places are 9 apart in x and 3 in y, about 9.5 in all. That is less than the GuardRange
  // of 12, so units standing on them are within each other's range without walking. Moving them
  // further apart than 12 would change that.
  data.SceneUnit("1", World::kNpc, 1, {28, 30, 0});
  data.SceneUnit("2", World::kNpc, 2, {37, 33, 0});
}

// Gives the scene a region with four wolf entries. The delay of 1,000,000 ms is 20,000 frames of
// kFrameSeconds, so a shorter test meets none of these wolves.
void AddSpawner(TestZone& data) {
  const auto spawner = New<Zone::ZoneEditor::SpawnUnitAbilityData>();
  spawner->StartTimeDelayMS = 1'000'000;
  // Indexing by `entry` relies on the new spawner's list starting empty.
  for (int32_t entry = 0; entry < 4; ++entry) {
    spawner->UnitTemplates->Add(New<Zone::ZoneEditor::SpawnUnitAbilityData::SpawnUnit>());
    (*spawner->UnitTemplates)[entry]->UnitTemplateID = BattleWorld::kWolf;
  }
  data.Region("den", {50, 50, 0}, 2).Abilities->Add(spawner);
}

// Writes the templates, the animations and then one scene object twice, under two IDs. AddSpawner
// runs between the two writes, so scene 12 has the "den" and scene 11 does not.
void WriteGameData(TestZone& data, GameData::GameDataFolder& folder) {
  const auto all = data.DataRoot->AllTemplatesExcludeScenes();
  for (const auto& unit : all->Units.Values()) folder.AddWithTwin(unit);
  for (const auto& skill : all->Skills.Values()) folder.AddWithTwin(skill);
  for (const auto& spell : all->Spells.Values()) folder.AddWithTwin(spell);
  folder.WriteXml("unit_action_definition.xml", BattleAnimations());
  data.Prepare();
  // The same object is changed again below, so AddWithTwin has to write it out at once rather than
  // keep it for later.
  data.Scene->ID = 11;
  folder.AddWithTwin(data.Scene);
  AddSpawner(data);
  data.Scene->ID = 12;
  folder.AddWithTwin(data.Scene);
}

}  // namespace

// The earlier root is read in the initializer list, before the body replaces it.
BattleWorld::BattleWorld(const std::function<void(TestZone&)>& prepare)
    : StageWorld(kBattleAssets), earlierRoot_(ZoneHostFactory::GameEditorRoot()) {
  // The client's paths and the zone host keep separate roots, and both must lead to the folder
  // that WriteGameData fills.
  auto& paths = Client::DataPathHelper::Current();
  paths.GAME_EDITOR_ROOT = paths.GAME_EDITOR_DATA_ROOT = Data.Root();
  ZoneHostFactory::SetGameEditorRoot(Data.Root());
  {
    // The zone ends with this block; what stays for the battle is what was written to the folder.
    TestZone data;
    MakeDuel(data);
    if (prepare) prepare(data);
    WriteGameData(data, Data);
  }
  Package("Battle/ObjectRoot", kBattleRoot);
  Package("Models/Knight", R"(<object name="Knight"><component class="ShapeRenderer" Fill="0,0,1,1"/></object>)");
  Package("Spark", R"(<object name="Spark">
    <component class="ClipPlayer" FirstClip="burst"><Clips><item Name="burst" Seconds="0.5"/></Clips></component></object>)");
  AddHudPackages();
  Run(kBattleScripts);
  // Made last, when the data, templates, HUD packages and script controllers are all in place for
  // the manager to find.
  Manager = Make(kBattleField)->Get<Client::Battles::BattleMgr>();
  Frames();
}

BattleWorld::~BattleWorld() {
  ZoneHostFactory::SetGameEditorRoot(earlierRoot_);
}

// Goes through the script function `fire` that StageWorld defines. Enter(7, 2) runs
// fire('Event.Battle.EnterBattle', {id = 7, fightType = 2}).
void BattleWorld::Enter(int32_t stage, int32_t fightType) {
  Run("fire('Event.Battle.EnterBattle', {id = " + std::to_string(stage) + ", fightType = " + std::to_string(fightType) +
      "})");
  Frames();
}

// Follows the manager's current zone and battle, so a battle must be running.
Game3D::Host::EditorScene& BattleWorld::Simulation() const {
  return Manager->CurZone->CurBattle->Zone();
}

// Returns a reference, so the unit must exist; View is the one to use when it may be gone.
Game3D::Host::InstanceUnit& BattleWorld::Unit(const std::string& name) const {
  return Required(Simulation().Objects().GetUnitByName(name));
}

// Names are known to the simulation, so the unit is found there first and its ID then leads to the
// view.
Ref<Client::Battles::HollenBattleUnit> BattleWorld::View(const std::string& name) const {
  const auto* unit = Simulation().Objects().GetUnitByName(name);
  return unit ? Manager->CurBattle->GetUnit(static_cast<int32_t>(unit->ID())) : nullptr;
}

size_t BattleWorld::CountSceneObjects() {
  size_t count = 0;
  for (const auto& root : Engine::Scene::Current().Roots()) count += root->Tree().size();
  return count;
}

}  // namespace Support
