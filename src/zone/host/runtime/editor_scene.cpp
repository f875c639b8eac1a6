/*
 * Turns a scene's data into a running zone. Init works in two passes: the first creates flags,
 * items and units from their records, the second finds the flags again by name to link way points,
 * give regions their abilities and bind areas to the map. Variables follow, and scripts come last.
 * Start regions found in the second pass are kept by force for whoever places players. The scene
 * data may be shared between zones, so the step that writes to it takes a process-wide lock.
 */
#include "zone/host/runtime/editor_scene.h"

#include <mutex>

#include "reflection/access/property_util.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/flags/zone_decoration.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/flags/zone_way_point.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/triggers/trigger_collections.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/trigger/adapter/event_trigger_adapter.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(EditorScene) {
  d.Class("QuarnCore.Game3D.Host.ZoneEditor.EditorScene", Base<InstanceZone>);
}

EditorScene::EditorScene(Ref<Editor::EditorTemplates> dataRoot, Ref<Editor::SceneData> data, int32_t randomSeed)
    : InstanceZone(std::move(dataRoot), std::move(data), randomSeed) {}
EditorScene::~EditorScene() = default;

void EditorScene::Init() {
  InstanceZone::Init();
  // Must come before AddSceneObjects, which passes each unit record's level on to AddUnit: a level
  // filled in later would miss the units already made.
  SyncSceneLevel();
  mZoneEvents = New<ZoneEditor::ZoneEventTriggerCollection>(*this);
  OnBeginInit();
  BindAttributes(Data()->Attributes);
  AddSceneObjects();
  // Needs all flags in place, since a way point may name a successor that stands later in the
  // list.
  BindAbilities();
  BindZoneVars();
  mZoneEvents->Bind(Data()->Events);
}

void EditorScene::Disposing() {
  // Keeps the zone alive to the end of this method, even if the base's clean-up lets go of the
  // last other reference.
  const Ref<EditorScene> self = Hold(*this);
  InstanceZone::Disposing();
  // The map holds bare pointers to regions, so it is emptied with the zone and no later lookup can
  // return one.
  mStartRegions.Clear();
  // Null if the zone is disposed of before Init got as far as making it.
  if (mZoneEvents) mZoneEvents->Dispose();
}

// Gives every level that is 0 the scene's default. Zones on other threads may share the scene; once one of them has
// been here, there is nothing left to write.
void EditorScene::SyncSceneLevel() {
  const int32_t level = Data()->DefaultUnitLevel;
  if (level < 1) return;
  // One lock for all scenes in the process, held over both the test for 0 and the write.
  static std::mutex balancing;
  const std::lock_guard guard(balancing);
  const Ref<Log::Logger> sceneLog = Log::LoggerFactory::GetLogger("EditorScene");
  for (const auto& found :
       Reflection::PropertyUtil::CollectFieldAttributeValues<Zone::TemplateLevelAttribute, int32_t>(Data())) {
    // With a default of 10, a level of 0 becomes 10 and a level of 5 stays 5.
    if (found.FieldValue != 0) continue;
    found.Field->SetValue(found.FieldOwner.Address(), level);
    sceneLog->InfoFormat("配平单位等级: {0} {1} {2}", found.FieldOwner.ToString(), found.Field->Name, level);
  }
}

// ---- The scene's objects ----

void EditorScene::AddSceneObjects() {
  const Editor::SceneData& scene = *Data();
  // Flags go in before units, because AddEditUnit looks up its start point and the decoration it
  // copies by name.
  for (const auto& region : *scene.Regions) AddEditRegion(region);
  for (const auto& point : *scene.Points) AddEditPoint(point);
  for (const auto& decoration : *scene.Decorations) AddEditDecoration(decoration);
  for (const auto& area : *scene.Areas) AddEditArea(area);
  for (const auto& item : *scene.Items) AddEditItem(*item);
  for (const auto& unit : *scene.Units) AddEditUnit(*unit);
}

void EditorScene::AddEditFlag(const Ref<InstanceFlag>& flag) {
  // The four kinds of flag share one set of names, so a region and a way point both called A stop
  // the creation here.
  if (!Flags().addFlag(flag)) throw DuplicateKeyError("Already Have Flag : " + *flag->Name());
  flag->SetEnable(flag->EditorData()->Enable);
}

void EditorScene::AddEditRegion(const Ref<Editor::RegionData>& data) {
  AddEditFlag(New<ZoneRegion>(*this, data));
}
void EditorScene::AddEditPoint(const Ref<Editor::PointData>& data) {
  AddEditFlag(New<ZoneWayPoint>(*this, data));
}
void EditorScene::AddEditDecoration(const Ref<Editor::DecorationData>& data) {
  AddEditFlag(New<ZoneDecoration>(*this, data));
}
void EditorScene::AddEditArea(const Ref<Editor::AreaData>& data) {
  AddEditFlag(New<ZoneArea>(*this, data));
}

void EditorScene::AddEditItem(const Editor::ItemData& data) {
  const Ref<ItemTemplate> info = Templates()->GetItem(data.ItemTemplateID);
  InstanceItem* const item =
      info ? Objects().AddItem(info, data.Name, data.Position(), data.Direction, data.Force, nullptr) : nullptr;
  if (!item) return;
  item->SetAlias(data.Alias);
  item->BindAttributes(data.Attributes);
}

void EditorScene::AddEditUnit(const Editor::UnitData& data) {
  InstanceUnit* const unit =
      Objects().AddUnit(data.UnitTemplateID, data.Name, data.Force, data.UnitLevel, data.Position(), data.Direction);
  if (!unit) return;
  unit->BindAttributes(data.Attributes);
  unit->SetAlias(data.Alias);
  unit->UnitTag = data.UnitTag;
  unit->Pause(!data.Enable, 0);

  auto* const guard = dynamic_cast<IZoneNPC*>(unit);
  if (InstanceFlag* start = Flags().getFlag(data.StartPointName); guard && start && !data.StartPointName->empty()) {
    // Waits for the activation: at this point InitEditPoint has not linked the way points yet. The
    // lambda keeps bare pointers to the unit and the flag.
    unit->OnActivated.Subscribe(
        [guard, start](InstanceUnit&) { guard->AttackTo(Hold(start->AsKind<ZoneWayPoint>())); });
  }
  if (const auto* decoration = Flags().getFlagAs<ZoneDecoration>(data.CopyDecorationShape))
    decoration->LendShapeTo(*unit);
}

// ---- What ties them together ----

void EditorScene::BindAbilities() {
  const auto bind = [this](const auto& records) {
    for (const auto& record : *records) BindEditAbility(record);
  };
  const Editor::SceneData& scene = *Data();
  bind(scene.Regions);
  bind(scene.Points);
  bind(scene.Decorations);
  bind(scene.Areas);
  bind(scene.Items);
  bind(scene.Units);
}

void EditorScene::BindEditAbility(const Ref<Editor::SceneObjectData>& data) {
  // Decorations, items and units match none of the three tests, but an override of this method
  // still gets to see them.
  if (const auto point = As<Editor::PointData>(data)) InitEditPoint(*point);
  if (const auto region = As<Editor::RegionData>(data)) InitEditRegion(*region);
  if (const auto area = As<Editor::AreaData>(data)) InitEditArea(*area);
}

void EditorScene::InitEditPoint(const Editor::PointData& data) {
  auto* const point = Flags().getFlagAs<ZoneWayPoint>(data.Name);
  if (!point || !data.NextNames) return;
  for (const Text& name : *data.NextNames) {
    auto* const next = Flags().getFlagAs<ZoneWayPoint>(name);
    if (!next) throw KeyNotFoundError("can not find next point : " + *data.Name + " -> " + name.value_or(""));
    point->AddNext(*next);
  }
}

void EditorScene::InitEditRegion(const Editor::RegionData& data) {
  auto* const region = Flags().getFlagAs<ZoneRegion>(data.Name);
  if (!region || !data.Abilities) return;
  region->AddAbilities(*data.Abilities);
  for (const auto& ability : *data.Abilities) {
    // A region with start abilities for forces 1 and 2 is entered twice, once under each.
    if (const auto start = As<Editor::PlayerStartAbilityData>(ability)) mStartRegions.Put(start->START_Force, region);
  }
}

void EditorScene::InitEditArea(const Editor::AreaData& data) {
  if (auto* const area = Flags().getFlagAs<ZoneArea>(data.Name)) area->BindMapBlock();
}

// A variable is a value node, or an array of them that gives "key[0]", "key[1]" and so on.
void EditorScene::BindZoneVars() {
  GameData::EventTrigger::BindValuesAdapter adapter(*this, mZoneEvents);
  for (const auto& var : *Data()->EnvironmentVars) {
    const Text key = var ? var->GetKey() : std::nullopt;
    if (!key || key->empty()) continue;
    const auto declare = [&](const Text& name, const Any& value) {
      Ref<EventTrigger::IEventValue> node;
      // A value that isn't an event value node is dropped silently. The node is evaluated once,
      // here, and its result is what gets stored.
      if (value.TryGet(node) && node) AddEnvironmentVar(name, node->GetEnvValue(adapter), var->GetSyncToClient());
    };
    const Any value = var->GetValue();
    if (!value || value.GetType()->Kind() != TypeKind::Array) {
      declare(key, value);
      continue;
    }
    const ListOps& array = *value.GetType()->List();
    // Key wave with three nodes gives wave[0], wave[1] and wave[2] but no plain wave; an empty
    // array gives no variable.
    for (int32_t index = 0; index < array.count(value.Address()); ++index) {
      declare(*key + "[" + std::to_string(index) + "]", array.get(value.Address(), index));
    }
  }
}

// ---- For its owner ----

void EditorScene::GetEditStartRegions(ArrayList<std::pair<int32_t, ZoneRegion*>>& list) const {
  // Appends to what the list already holds, disabled regions included.
  for (const auto& [force, region] : mStartRegions) list.Add({force, region});
}

void EditorScene::ForEachEditStartRegions(FunctionRef<void(int32_t, ZoneRegion&)> action) const {
  for (const auto& [force, region] : mStartRegions) {
    if (region->Enable()) action(force, *region);
  }
}

bool EditorScene::TryGetTestRegion(Ref<Editor::RegionData>& region, Ref<Editor::PlayerStartAbilityData>& start,
                                   IRandom* random) const {
  return Data()->TryGetTestRegion(region, start, random);
}

bool EditorScene::TryGetTestUnit(Ref<Editor::RegionData>& region, Ref<Editor::PlayerStartAbilityData>& start,
                                 Ref<UnitInfo>& info, IRandom* random) const {
  return Data()->TryGetTestUnit(*Templates(), region, start, info, random);
}

void EditorScene::SetEnableEditEvent(const Text& eName, bool val) {
  // Needs the collection that Init makes, so it can't be called earlier.
  val ? mZoneEvents->EventActive(eName) : mZoneEvents->EventDeactive(eName);
}

}  // namespace QuarnCore::Game3D::Host
