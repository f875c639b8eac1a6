#pragma once

#include <deque>
#include <string>
#include <vector>

#include "core/collections/list_2d.h"
#include "geometry/shapes/rectangle.h"
#include "voxel/terrain/voxel_terrain.h"

namespace QuarnCore::Voxel::Data {
class Progress;
}

namespace QuarnCore::Voxel::Data::PathFinder {

// Cuts the walkable layers of a terrain into rectangles of linked layers, one layer to a cell. They grow one at a time
// from the lowest y and x, by rows and columns in turn, so that they stay nearly square. Made for one run; the regions
// live as long as it does.
class SpaceAstarGenerator {
 public:
  class SpaceInfo {
   public:
    explicit SpaceInfo(const VoxelLayer& root) : layers(1) { layers.Add(0, 0, &root); }

    // The layer at its lowest x and y.
    const VoxelLayer& Root() const { return *layers(0, 0); }
    int32_t Count() const { return layers.TotalCount(); }
    Geometry::Rectangle Range() const { return {Root().X(), Root().Y(), layers.XCount(), layers.YCount()}; }
    Array2D<const VoxelLayer*> Matrix() const { return layers.ToArray(); }
    std::string ToString() const;

   private:
    friend class SpaceAstarGenerator;

    List2D<const VoxelLayer*> layers;
  };

  explicit SpaceAstarGenerator(const VoxelTerrain3D& ground);

  // The region of each layer, in the order of VoxelTerrain3D::Layers; null for those that are not walkable.
  const std::vector<SpaceInfo*>& RunToMatrix(Concurrent::IRangeValue* progress);
  // Each region once, by the y, the x and the layer index of its root.
  std::vector<const SpaceInfo*> RunToArray(Concurrent::IRangeValue* progress);
  const SpaceInfo* GetSpaceInfo(int32_t x, int32_t y, int32_t layer) const;

 private:
  enum class Side { Bottom, Right };

  SpaceInfo* SpaceOf(const VoxelLayer* layer) const { return layer ? matrix[terrain.IndexOf(*layer)] : nullptr; }
  bool Eat(SpaceInfo& hunter, const Progress& progress);
  bool EatSide(SpaceInfo& hunter, Side side, const Progress& progress);

  const VoxelTerrain3D& terrain;
  std::deque<SpaceInfo> seeds_;  // one for each walkable layer, in the order in which they may grow
  std::vector<SpaceInfo*> matrix;
  std::vector<const VoxelLayer*> templist;  // the row or column being tried
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
