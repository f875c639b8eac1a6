/*
 * Runs a zone on templates, scene records and terrain that are made in code, and steps it by hand.
 * The methods for templates and scene write straight into DataRoot and Scene. The first call of
 * zone() registers the terrain, creates the zone from them and makes this object its listener.
 * From then on each step calls Update, and the events that are handed over pile up in Events. End
 * disposes the zone and drops the references held here, so that it can tell whether anything else
 * still holds the zone.
 */
#include "support/zone_host/test_zone.h"

#include <atomic>

#include "files/join_inside.h"
#include "reflection/access/reflection_util.h"
#include "voxel/world/voxel_world_manager.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/runtime/zone_host_types.h"

namespace QuarnCore::Game3D::Host {

namespace {

// Whatever scene a mirror asks for, it gets this one.
class OneSceneRoot : public Editor::EditorTemplates {
 public:
  OneSceneRoot() : EditorTemplates("", false) {}
  const Ref<Editor::SceneData> scene = New<Editor::SceneData>();

 protected:
  // The name and the flags are ignored. It is the same object as TestZone::Scene, so records
  // appended later show up in it too.
  Ref<Editor::SceneData> LoadScene(const std::string&, bool, bool) override { return scene; }
};

Ref<VoxelWorld> OpenGround() {
  // Made at the first call and shared by all zones that are given no world.
  static const Ref<VoxelWorld> ground = Voxel::TestWorlds::Flat(64, 64);
  return ground;
}

template <class T>
T& TemplateOf(Zone::TemplateManager& templates, Ref<T> known, int32_t id) {
  // A known template comes back as it is, so a test may call this again to set one more field.
  if (known) return *known;
  const auto made = New<T>();
  made->ID = id;
  templates.AddTemplateData(made);
  return *made;
}

template <class T>
T& Appended(const Ref<ArrayList<Ref<T>>>& list, const std::string& name, const Vector3& pos) {
  // The list holds the record, so the returned reference stays good as long as the record is
  // listed. Names are not checked for duplicates.
  const auto record = New<T>();
  record->Name = name;
  record->SetPosition(pos);
  list->Add(record);
  return *record;
}

}  // namespace

// The comma in DataRoot's initializer registers the zone's types before the templates are made.
// Scene is read out of DataRoot, which works because DataRoot is declared before it and members
// are initialized in that order.
TestZone::TestZone(Ref<VoxelWorld> world)
    : World(world ? std::move(world) : OpenGround()),
      DataRoot((Reflection::ReflectionUtil::RegistAssembly(ZoneHostTypes()), New<OneSceneRoot>())),
      Scene(static_cast<OneSceneRoot&>(*DataRoot).scene) {
  Scene->ID = 1;
  Scene->Name = "test";
  Scene->SpaceDiv = 8;
}

TestZone::~TestZone() {
  // The zone has this object as its listener, so it is disposed while the listener is still whole.
  // After an earlier End this does nothing.
  End();
}

// ---- Templates ----

UnitInfo& TestZone::Unit(int32_t id, UnitType type) {
  // Looked up before TemplateOf, whose result no longer tells whether the template is new. Only a
  // new one gets the type and the body sizes.
  const auto known = DataRoot->Templates()->GetUnit(id);
  UnitInfo& unit = TemplateOf(*DataRoot->Templates(), known, id);
  if (!known) {
    unit.UType = type;
    unit.BodySize = unit.BodyHitSize = 0.5f;
  }
  return unit;
}
SkillTemplate& TestZone::Skill(int32_t id) {
  return TemplateOf(*DataRoot->Templates(), DataRoot->Templates()->GetSkill(id), id);
}
SpellTemplate& TestZone::Spell(int32_t id) {
  return TemplateOf(*DataRoot->Templates(), DataRoot->Templates()->GetSpell(id), id);
}
BuffTemplate& TestZone::Buff(int32_t id) {
  return TemplateOf(*DataRoot->Templates(), DataRoot->Templates()->GetBuff(id), id);
}
AuraTemplate& TestZone::Aura(int32_t id) {
  return TemplateOf(*DataRoot->Templates(), DataRoot->Templates()->GetAura(id), id);
}
ItemTemplate& TestZone::Item(int32_t id) {
  return TemplateOf(*DataRoot->Templates(), DataRoot->Templates()->GetItem(id), id);
}
Zone::UnitEventTemplate& TestZone::UnitEvent(int32_t id) {
  return TemplateOf(*DataRoot->Templates(), DataRoot->Templates()->GetUnitEvent(id), id);
}

Zone::UnitActionData::KeyFrame& TestZone::AddAction(int32_t skillID, int32_t totalMS, int32_t frameMS) {
  const auto frame = New<Zone::UnitActionData::KeyFrame>();
  frame->FrameMS = frameMS;
  const auto action = New<Zone::UnitActionData>();
  action->TotalTimeMS = totalMS;
  action->KeyFrames->Add(frame);
  Skill(skillID).ActionQueue->Add(action);
  return *frame;
}

Ref<Zone::LaunchSkill> TestZone::MeleeSkill(int32_t id, int32_t damage) {
  // A second call with the same id adds another action to the skill instead of changing the first
  // one's damage.
  AddAction(id).Attack = Attack(damage);
  return New<Zone::LaunchSkill>(id);
}

Ref<Zone::AttackProp> TestZone::Attack(int32_t damage) {
  auto attack = New<Zone::AttackProp>();
  attack->Attack = damage;
  return attack;
}

Ref<Zone::LaunchSpell> TestZone::Launch(int32_t spellID) {
  auto launch = New<Zone::LaunchSpell>();
  launch->SpellID = spellID;
  return launch;
}

// ---- The scene ----

Editor::RegionData& TestZone::Region(const std::string& name, const Vector3& pos, float radius) {
  Editor::RegionData& region = Appended(Scene->Regions, name, pos);
  region.R = radius;
  return region;
}

Editor::RegionData& TestZone::StartRegion(const std::string& name, const Vector3& pos, int32_t force) {
  const auto start = New<Editor::PlayerStartAbilityData>();
  start->START_Force = force;
  Editor::RegionData& region = Region(name, pos, 2);
  region.Abilities->Add(start);
  return region;
}

Editor::PointData& TestZone::Point(const std::string& name, const Vector3& pos, const std::vector<std::string>& nexts) {
  Editor::PointData& point = Appended(Scene->Points, name, pos);
  // Stored as names, so a point may lead to one that is appended after it.
  for (const std::string& next : nexts) point.NextNames->Add(next);
  return point;
}

Editor::DecorationData& TestZone::Decoration(const std::string& name, const Vector3& pos, float radius) {
  Editor::DecorationData& decoration = Appended(Scene->Decorations, name, pos);
  decoration.R = radius;
  return decoration;
}

Editor::AreaData& TestZone::Area(const std::string& name, const Vector3& pos, float width, float depth) {
  Editor::AreaData& area = Appended(Scene->Areas, name, pos);
  area.W = width;
  area.H = depth;
  return area;
}

Editor::UnitData& TestZone::SceneUnit(const std::string& name, int32_t templateID, uint8_t force, const Vector3& pos) {
  Editor::UnitData& unit = Appended(Scene->Units, name, pos);
  unit.UnitTemplateID = templateID;
  unit.Force = force;
  return unit;
}

Editor::ItemData& TestZone::SceneItem(const std::string& name, int32_t templateID, const Vector3& pos) {
  Editor::ItemData& item = Appended(Scene->Items, name, pos);
  item.ItemTemplateID = templateID;
  return item;
}

// ---- The zone ----

void TestZone::Prepare() {
  // Numbers the worlds of the whole process, so that two zones never share a file name in the
  // cache. It is atomic so that zones made on several threads get different numbers too.
  static std::atomic<int32_t> worlds{0};
  const std::string name = "made-in-code-" + std::to_string(++worlds) + ".voxw";
  // The scene's name starts with a slash, as in "/made-in-code-1.voxw", while the cache is given
  // the editor root joined with the bare name.
  Scene->VoxelFileName = "/" + name;
  Voxel::Data::VoxelWorldManager::Instance().CacheAll(
      {{IO::JoinInside(ZoneHostFactory::GameEditorRoot(), name), World}});
}

EditorScene& TestZone::zone() {
  if (!zone_) {
    // Comes before Create, since it writes the terrain's file name into the scene from which the
    // zone is made.
    Prepare();
    zone_ = InstanceZone::Create<EditorScene>(DataRoot, Scene, Seed);
    zone_->SetListener(this);
  }
  return *zone_;
}

InstanceUnit& TestZone::Add(int32_t templateID, uint8_t force, const Vector3& pos, const std::string& name) {
  InstanceUnit& unit = Required(zone().Objects().AddUnit(templateID, name, force, 1, pos, 0));
  added_.push_back(Hold(unit));
  return unit;
}

InstancePlayer& TestZone::AddPlayer(int32_t templateID, uint8_t force, const Vector3& pos, const std::string& uuid) {
  // Makes a player's template when the id is new. One that exists keeps its type, so it must
  // already be a player's for the cast below.
  Unit(templateID, UnitType::TYPE_PLAYER);
  InstancePlayer& player = Required(Add(templateID, force, pos, uuid).AsKind<InstancePlayer>());
  Send(player, New<Zone::UnitReadyAction>());
  return player;
}

InstanceItem& TestZone::AddItem(int32_t templateID, uint8_t force, const Vector3& pos) {
  // Unlike Item, GetItem makes no template, so the test must have made the one of this id before.
  InstanceItem& item =
      Required(zone().Objects().AddItem(zone().Templates()->GetItem(templateID), "", pos, 0, force, nullptr));
  added_.push_back(Hold(item));
  return item;
}

void TestZone::Send(InstanceUnit& unit, Ref<Zone::ObjectAction> action) {
  // Replaces whatever id the action was made with, so callers may pass 0.
  action->object_id = unit.ID();
  zone().EnqueueAction(std::move(action));
}

void TestZone::RunFor(int32_t timeMS, int32_t intervalMS) {
  // Only whole steps are run, so the time is rounded up: 120 ms in steps of 50 takes three steps,
  // or 150 ms. The interval must be above zero for the loop to end.
  for (int32_t passed = 0; passed < timeMS; passed += intervalMS) Step(intervalMS);
}

bool TestZone::RunUntil(FunctionRef<bool()> done, int32_t mostMS) {
  // The condition is asked before the first step and once more after the last. With a limit of 100
  // ms it is asked at 0, 50 and 100, with two steps between.
  for (int32_t passed = 0; !done(); passed += kStepMS) {
    if (passed >= mostMS) return false;
    Step();
  }
  return true;
}

void TestZone::OnEventHandler(const EventQueue& events) {
  Events.insert(Events.end(), events.begin(), events.end());
}

bool TestZone::End() {
  if (!zone_) return true;
  const WeakRef<EditorScene> ended = zone_;
  // The member is emptied first, and the temporary gives up its reference at the end of this
  // statement. A later call of zone() would build a new zone.
  std::exchange(zone_, nullptr)->Dispose();
  // Cleared after Dispose, so that events posted during the disposal go as well. Objects in added_
  // hold the zone, and would keep it alive past the check below.
  Events.clear();
  added_.clear();
  return ended.expired();  // every object holds its zone
}

}  // namespace QuarnCore::Game3D::Host
