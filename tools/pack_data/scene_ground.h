#pragma once

#include <map>
#include <string>

#include "tools/pack_data/mistakes.h"
#include "tools/pack_data/source_document.h"
#include "voxel/terrain/voxel_terrain.h"
#include "zone/data/scene/scene_data.h"

// A scene and the lines of what lies on its terrain, which may be drawn in a later source. A battle moves units that
// have no place to the next one, or lets others wait for them, and does not begin with a region that has none.
class SceneGround {
 public:
  using Scene = QuarnCore::GameData::Zone::ZoneEditor::SceneData;

  // `element` is what the scene was read from.
  SceneGround(const SourceDocument& source, const pugi::xml_node& element, QuarnCore::Ref<Scene> scene);

  const Scene& Data() const { return *scene_; }
  // `largestBody` is the radius of the largest unit that could walk there, or 0.
  void Check(const QuarnCore::Voxel::Data::VoxelTerrain3D& terrain, float largestBody, Mistakes& mistakes) const;

 private:
  QuarnCore::Ref<Scene> scene_;
  std::string size_place_;
  std::map<std::string, std::string> places_;  // of its objects, by their kinds and names
};
