/*
 * Tells of objects in a scene that have no fitting ground on its drawn terrain. The constructor
 * notes the source lines of the scene's size and of its named units, points and regions; Check
 * runs later, when the terrain is known, and uses these notes for its messages. It compares the
 * sizes, then looks up the place of each unit and region, and last tests the way points against
 * the largest body. Points that no unit is sent to are left out.
 */
#include "tools/pack_data/scene_ground.h"

#include <set>

#include "core/text/text_arg.h"
#include "data/xml/xml_nodes.h"
#include "reflection/access/property_util.h"
#include "zone/trigger/bases/zone_values.h"

using namespace QuarnCore;
using namespace GameData::Zone::ZoneEditor;
using GameData::EventTrigger::FlagValue;
using GameData::Zone::SceneObjectIDAttribute;
using Voxel::Data::VoxelCell;
using Voxel::Data::VoxelTerrain3D;

namespace {

// Those that units are sent to. Others may hang in the air, as positions for the scene's events.
std::set<std::string> PointsOfWays(const Ref<SceneData>& scene) {
  std::set<std::string> names;
  const auto add = [&](const Text& name) { names.insert(name.value_or("")); };
  for (const auto& point : *scene->Points) {
    if (point->NextNames->Count() > 0) add(point->Name);
    for (const Text& next : *point->NextNames) add(next);
  }
  // Serves only to fill names, from two kinds of fields: an EditorPoint, and a text marked as the
  // ID of a PointData. Marked texts in a FlagValue don't count.
  const auto addStart = [&](const Any& owner, const FieldInfo* field, const Any&, const Any& value) {
    if (!field) return false;
    const auto* mark = field->Get<SceneObjectIDAttribute>();
    Ref<FlagValue> node;
    Ref<FlagValue::EditorPoint> start;
    Text name;
    if (&field->FieldType() == &TypeOf<FlagValue::EditorPoint>() && value.TryGet(start) && start) {
      add(start->EditorName);
    } else if (mark && &mark->ObjectType() == &TypeOf<PointData>() && !owner.TryGet(node) && value.TryGet(name)) {
      add(name);
    }
    return false;
  };
  Reflection::PropertyUtil::CollectFieldValues(Any(scene), addStart);
  return names;
}

// Whether a unit that stands on one of the floors around a point touches it.
bool IsReached(const VoxelTerrain3D& terrain, const PointData& point, float body) {
  // For a point at 10, 10 and a body of 0.5, the cells between 9.5 and 10.5 both ways are asked.
  return terrain.ForEachCellsRectF(
      point.X - body, point.Y - body, point.X + body, point.Y + body,
      [&](const VoxelCell& cell) { return cell.FindNearAltitude(point.Z, body) != nullptr; });
}

}  // namespace

SceneGround::SceneGround(const SourceDocument& source, const pugi::xml_node& element, Ref<Scene> scene)
    : scene_(std::move(scene)) {
  const auto size = element.child("Terrain");
  size_place_ = source.PlaceOf(size ? size : element);
  for (const char* kind : {"Units", "Points", "Regions"}) {
    for (const pugi::xml_node list : element.children(kind)) {
      for (const pugi::xml_node object : list) {
        for (const pugi::xml_node name : object.children("Name")) {
          // Kind and name together form the key, as in Unitsguard, so that a unit and a region
          // with one name stay apart.
          places_[kind + Xml::XmlUtil::GetXmlNodeText(name)] = source.PlaceOf(object);
        }
      }
    }
  }
}

void SceneGround::Check(const VoxelTerrain3D& terrain, float largestBody, Mistakes& mistakes) const {
  const TerrainData& size = *scene_->Terrain;
  if (static_cast<float>(size.TotalWidth()) != terrain.TotalSizeX ||
      static_cast<float>(size.TotalHeight()) != terrain.TotalSizeY) {
    mistakes.Tell(size_place_,
                  FormatText("<Terrain> says {0} x {1}, but \"{2}\" is {3} x {4}", size.TotalWidth(),
                             size.TotalHeight(), *scene_->VoxelFileName, terrain.TotalSizeX, terrain.TotalSizeY));
  }
  for (const auto& unit : *scene_->Units) {
    const std::string name = unit->Name.value_or("");
    // A copy, because GetLayerByObject can change its Z. Only when that Z now lies above the
    // unit's own is the layer's color asked for, so the lookup has to come before the comparison.
    Geometry::Vector3 stand = unit->Position();
    const VoxelCell* cell = terrain.FindCellByPos(Geometry::Vector2(stand));
    if (!cell) {
      // at() throws for a name without an entry. DataPacker keeps only scenes without mistakes for
      // this check, and a unit without a Name is one.
      mistakes.Tell(places_.at("Units" + name), "The unit \"" + name + "\" is not on the terrain");
    } else if (const auto* layer = cell->GetLayerByObject(stand);
               stand.Z > unit->Z && !terrain.BuildConfig()->IsWalkableColor(layer->Color)) {
      mistakes.Tell(places_.at("Units" + name), "The unit \"" + name + "\" is on a wall");
    }
  }
  for (const auto& region : *scene_->Regions) {
    const std::string name = region->Name.value_or("");
    if (terrain.GetVoxelLayerByPos(region->Position())) continue;
    mistakes.Tell(places_.at("Regions" + name), "The region \"" + name + "\" is not on the terrain");
  }
  if (largestBody == 0) return;  // nobody walks
  const std::set<std::string> onWays = PointsOfWays(scene_);
  for (const auto& point : *scene_->Points) {
    const std::string name = point->Name.value_or("");
    if (!onWays.contains(name) || IsReached(terrain, *point, largestBody)) continue;
    mistakes.Tell(places_.at("Points" + name),
                  "The way point \"" + name + "\" is too far from the ground for any unit to reach it");
  }
}
