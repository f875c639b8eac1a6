#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/array.h"
#include "core/numbers/numbers.h"
#include "voxel/terrain/voxel_build_config.h"
#include "voxel/terrain/voxel_cell.h"

namespace QuarnCore {
class IRandom;
}
namespace QuarnCore::Concurrent {
class IRangeValue;
}
namespace QuarnCore::IO {
class IInputStream;
class IOutputStream;
}  // namespace QuarnCore::IO

namespace QuarnCore::Voxel::Data {

struct VoxelNodeData;
struct VoxelTerrainData;

// The ground of a zone: a grid of square cells, each with floors stacked by altitude (z). It does not change once it is
// built, so any number of zones and threads share it. Cells and layers are null for none.
//
// A position lies in the cell of its truncated quotients, so -0.4 is still in column 0. Only the line walks floor.
class VoxelTerrain3D {
 public:
  static constexpr std::string_view FILE_EXT = ".voxt";
  static constexpr std::string_view FILE_HEAD = "VOXT";
  // Of cells along an axis, and of layers in a cell: their indices have 16 bits.
  static constexpr int32_t kMostIndices = 32767;

  // Each answers true to stop a walk, whose result is then the element that it stopped at.
  using VoxelCellBreakPredicate = FunctionRef<bool(const VoxelCell&)>;
  using VoxelLayerBreakPredicate = FunctionRef<bool(const VoxelLayer&)>;
  using RayStepPredicate = FunctionRef<bool(const VoxelCell&, int32_t x, int32_t y, float sampleX, float sampleY)>;
  using MoveAction = FunctionRef<void(const VoxelCell&, const VoxelLayer* src, const VoxelLayer& current)>;

  // Builds it from columns of voxels. The settings may clip and thicken the spans of `data` in place.
  VoxelTerrain3D(const VoxelTerrainData& data, Ref<VoxelBuildConfig> cfg, Concurrent::IRangeValue* progress = nullptr);
  // Reads what Save wrote. A damaged block is an IOError.
  explicit VoxelTerrain3D(IO::IInputStream& inputT);
  void Save(IO::IOutputStream& outputT) const;

  VoxelTerrain3D(const VoxelTerrain3D&) = delete;
  VoxelTerrain3D& operator=(const VoxelTerrain3D&) = delete;
  virtual ~VoxelTerrain3D() = default;

  // Set by the constructors alone.
  float GridCellSize = 0;
  float GridCellRadius = 0;
  int32_t XCount = 0;
  int32_t YCount = 0;
  float TotalSizeX = 0;
  float TotalSizeY = 0;
  int32_t TotalLayerCount = 0;
  int32_t TotalCellCount = 0;

  // From the lowest bottom to the highest floor, altitude 0 always included.
  Geometry::BoundingBox AABB() const;
  // Never null.
  const Ref<VoxelBuildConfig>& BuildConfig() const { return mCFG; }
  float StepIntercept() const { return mCFG->StepIntercept; }
  std::string ToString() const;

  // ---- By cell indices. The forms that begin with Get need a cell, and a layer, that are there. ----

  const VoxelCell* FindCell(int32_t x, int32_t y) const {
    return x >= 0 && y >= 0 && x < XCount && y < YCount ? GetVoxelCell(x, y) : nullptr;
  }
  const VoxelLayer* FindLayer(int32_t x, int32_t y, int32_t layer) const;
  const VoxelCell* GetVoxelCell(int32_t x, int32_t y) const { return mCellGrid.begin()[x * YCount + y]; }
  const VoxelLayer* GetVoxelLayer(int32_t x, int32_t y, int32_t layer) const {
    return GetVoxelCell(x, y)->GetLayer(layer);
  }
  const VoxelLayer* GetVoxelLayerByAltitude(int32_t x, int32_t y, float z) const {
    return GetVoxelCell(x, y)->GetLayerByAltitude(z);
  }
  bool TryGetVoxelCell(int32_t x, int32_t y, const VoxelCell*& cell) const {
    return (cell = FindCell(x, y)) != nullptr;
  }
  bool TryGetVoxelLayer(int32_t x, int32_t y, int32_t layerIndex, const VoxelCell*& cell,
                        const VoxelLayer*& layer) const;
  // Falls back to the ground layer.
  bool TryGetVoxelLayerByAltitude(int32_t x, int32_t y, float z, const VoxelCell*& cell,
                                  const VoxelLayer*& layer) const;
  // True when it changed something.
  bool TryClampVoxelPos(int32_t& x, int32_t& y) const;
  // The w x h layers that links along +y and then +x reach from `start`; none when a link is missing.
  Ref<Array2D<const VoxelLayer*>> GetVoxelLayersPlane(const VoxelLayer& start, int32_t w, int32_t h) const;

  // It has a link and a walkable colour.
  virtual bool IsWalkable(const VoxelLayer& layer) const;

  // ---- By position ----

  void WorldPosToVoxel(float x, float y, int32_t& bx, int32_t& by) const {
    bx = TruncateToInt(x / GridCellSize);
    by = TruncateToInt(y / GridCellSize);
  }
  // Rounded up.
  void WorldSizeToVoxel(float radius, int32_t& size) const;
  const VoxelCell* FindCellByPos(Vector2 pos) const;

  // The layer by altitude; with `ground`, the ground layer for a position below all.
  const VoxelLayer* GetVoxelLayerByPos(const Vector3& pos, bool ground = false) const;
  bool TryGetVoxelLayerByPos(const Vector3& pos, const VoxelCell*& cell, const VoxelLayer*& layer,
                             bool ground = false) const;
  // Where an object stands: one outside the grid moves to the centre of the nearest cell, one below its floor onto it.
  // Over a hole there is none, and the position stays.
  const VoxelLayer* GetVoxelLayerByObject(Vector3& pos) const;
  bool TryGetVoxelLayerByObject(Vector3& pos, const VoxelCell*& cell, const VoxelLayer*& layer) const;
  // Lifts a position onto its floor if that is within the step. `layer` is set also when it is not.
  bool TryUpdatePos(Vector3& pos, const VoxelLayer*& layer) const;
  // Whether the position is inside solid ground.
  bool TryIntersectMapByPos(const Vector3& pos, const VoxelLayer*& layer) const;
  // Whether it is above a floor. Below all layers the answer is false, with the ground layer.
  bool TryTestInAirByPos(const Vector3& pos, const VoxelLayer*& layer) const;

  // ---- Walks ----

  // All layers in the order of files and path finders: x falling, within it y falling, each cell's lowest first.
  std::span<const VoxelLayer> Layers() const { return layers_; }
  // The place of a layer among them; -1 for a layer of another terrain.
  int32_t IndexOf(const VoxelLayer& layer) const {
    return layer.OwnerCell->Terrain == this ? static_cast<int32_t>(&layer - layers_.data()) : -1;
  }
  // In that order.
  const VoxelCell* ForEachCells(VoxelCellBreakPredicate predicate) const;
  const VoxelLayer* ForEachLayers(VoxelLayerBreakPredicate predicate) const;
  // The cells of a rectangle with its edges, x rising and within it y; by indices, and by positions.
  const VoxelCell* ForEachCellsRect(int32_t x1, int32_t y1, int32_t x2, int32_t y2,
                                    VoxelCellBreakPredicate predicate) const;
  const VoxelCell* ForEachCellsRectF(float x1, float y1, float x2, float y2, VoxelCellBreakPredicate predicate) const;
  // The cells along a line, as geometry/space/grid_matrix.h offers them: each when it is entered, and after it the two
  // that join it to the one before. Holes are passed over.
  const VoxelCell* ForEachCellsRayStep(float x0, float y0, float x1, float y1, RayStepPredicate predicate,
                                       bool breakOutBounds) const;
  const VoxelCell* ForEachCellsRayStepPloar(float x0, float y0, float dir, float len, RayStepPredicate predicate,
                                            bool breakOutBounds) const;
  // Walks a body of that height along a line. The result is the layer, by altitude, of the cell that stopped it, or
  // none. `action` is told of every layer other than `src` that it steps on.
  const VoxelLayer* ForEachMoveLinearTo2D(const VoxelLayer& src, const VoxelLayer& dst, float height,
                                          MoveAction action = Unwatched) const;
  const VoxelLayer* ForEachMoveLinearTo2D(const VoxelLayer* src, const Vector3& srcP, const VoxelLayer* dst,
                                          const Vector3& dstP, float height, MoveAction action = Unwatched) const;
  // Whether single steps lead straight from one layer to the other: there is no wall, ledge or hole between.
  bool IsFreeLine(const VoxelLayer& src, Vector2 srcP, const VoxelLayer& dst, Vector2 dstP) const;

  // ---- Random picks. Each draws twice whatever it finds, and once more to choose among the layers of a cell. ----

  const VoxelCell* GetRandomCell(IRandom& random) const;
  const VoxelLayer* GetRandomLayer(IRandom& random) const;
  // In the square that reaches from a cell, or a position, toward +x and +y.
  const VoxelLayer* GetRandomLayer(IRandom& random, int32_t x, int32_t y, int32_t distance) const;
  const VoxelLayer* GetRandomLayerByPos(IRandom& random, const Vector3& pos, float radius) const;
  Vector3 GetUpwardRandomPos(const VoxelLayer& src, IRandom& random) const;

  // ---- For tools ----

  // Sorts, clips, thickens and merges the spans of one column. False when the column is to be dropped.
  bool CombineLayers(std::vector<Ref<VoxelNodeData>>& layers) const;
  // The lowest layer of a neighbour cell whose floor is within the step.
  bool TryGetNextStep(const VoxelLayer& current, int32_t ox, int32_t oy, const VoxelLayer*& next) const;
  // One of its layers, to change its links.
  VoxelLayer& Edit(const VoxelLayer& layer) { return layers_.at(IndexOf(layer)); }

 private:
  static void Unwatched(const VoxelCell&, const VoxelLayer*, const VoxelLayer&) {}

  // Both constructors: the grid, then its cells in the order of Layers, each followed by its layers; then FinishCells.
  void InitGrid(float cellSize, int32_t xCount, int32_t yCount);
  void AddCell(int32_t x, int32_t y);
  VoxelLayer& AddLayer(float upward, float downward, uint32_t color);
  void FinishCells();

  void VoxelLayerInit(VoxelLayer& layer);
  void ReadCells(IO::IInputStream& input);
  void ReadLinks(IO::IInputStream& input);

  Ref<VoxelBuildConfig> mCFG;
  Array2D<const VoxelCell*> mCellGrid;
  std::vector<VoxelCell> cells_;
  std::vector<VoxelLayer> layers_;
  float lowest_ = 0;
  float highest_ = 0;
};

}  // namespace QuarnCore::Voxel::Data
