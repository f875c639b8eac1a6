/*
 * Picks start regions and test units for a scene. ForEachStart walks the regions and their
 * PlayerStartAbilityData, and the map by force, the list and the actor draw are built on it. The
 * two TryGet methods take candidates from ShuffledStartRegions, where a random source decides the
 * order and a null one keeps scene order.
 */
#include "core/cutils.h"
#include "core/numbers/random_utils.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {
namespace {

// The visit runs once per start ability, not per region, so a region with two of them is passed
// twice and listed twice.
template <class Visit>
void ForEachStart(const SceneData& scene, const Visit& visit) {
  for (const auto& region : *scene.Regions) {
    if (!region->Abilities) continue;
    for (const auto& ability : *region->Abilities) {
      if (const auto start = As<PlayerStartAbilityData>(ability)) visit(region, *start);
    }
  }
}

ArrayList<Ref<RegionData>> ShuffledStartRegions(const SceneData& scene, IRandom* random) {
  auto regions = scene.GetStartRegionsList();
  if (random) CUtils::RandomList(*random, regions);
  return regions;
}

}  // namespace

HashMap<int32_t, Ref<RegionData>> SceneData::GetStartRegions() const {
  HashMap<int32_t, Ref<RegionData>> regions;
  ForEachStart(*this, [&](const auto& region, const auto& start) {
    // Disabled regions are left out here, though GetStartRegionsList keeps them. The force is the
    // key, so two regions of one force cannot both stay in the map.
    if (region->Enable) regions.Put(start.START_Force, region);
  });
  return regions;
}

ArrayList<Ref<RegionData>> SceneData::GetStartRegionsList() const {
  ArrayList<Ref<RegionData>> regions;
  ForEachStart(*this, [&](const auto& region, const auto&) { regions.Add(region); });
  return regions;
}

int32_t SceneData::GetTestActorTemplateID(IRandom* random) const {
  ArrayList<int32_t> actors;
  ForEachStart(*this, [&](const auto&, const auto& start) { actors.Add(start.TestActorTemplateID); });
  // A null source still gives a random draw here, unlike in the TryGet methods, where it means
  // scene order.
  return CUtils::GetRandomInArray(random ? *random : *CUtils::Random(), actors);
}

bool SceneData::TryGetTestRegion(Ref<RegionData>& region, Ref<PlayerStartAbilityData>& start, IRandom* random) const {
  const auto regions = ShuffledStartRegions(*this, random);
  region = regions.Count() > 0 ? regions[0] : nullptr;
  start = region ? region->GetAbilityOf<PlayerStartAbilityData>() : nullptr;
  return region != nullptr;
}

bool SceneData::TryGetTestUnit(const TemplateManager& templates, Ref<RegionData>& region,
                               Ref<PlayerStartAbilityData>& start, Ref<UnitInfo>& info, IRandom* random) const {
  for (const auto& candidate : ShuffledStartRegions(*this, random)) {
    start = candidate->GetAbilityOf<PlayerStartAbilityData>();
    if (const Ref<UnitInfo> actor = templates.GetUnit(start->TestActorTemplateID)) {
      region = candidate;
      // The type is set on a clone, so the template keeps its own.
      info = actor->Clone();
      info->UType = UnitInfo::UnitType::TYPE_PLAYER;
      return true;
    }
  }
  // Failed candidates have already overwritten start, so the outputs are cleared together.
  region = nullptr;
  start = nullptr;
  info = nullptr;
  return false;
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
