/*
 * Builds a terrain from columns of spans. The first pass clips, thickens and merges the spans of
 * each source column and adds a cell with its layers. After FinishCells, a second pass gives each
 * layer its ceiling and its links, which have to wait because they look up layers in neighbouring
 * cells that the first pass may not have reached.
 */
#include <algorithm>

#include "geometry/cmath.h"
#include "voxel/terrain/progress.h"
#include "voxel/terrain/voxel_terrain.h"
#include "voxel/terrain/voxel_terrain_data.h"

namespace QuarnCore::Voxel::Data {
namespace {

// None where the settings keep the two apart.
Ref<VoxelNodeData> MergeSpans(const VoxelNodeData& lower, const VoxelNodeData& upper, VoxelCombineDirection direction) {
  using enum VoxelCombineDirection;
  // UpSameColor joins two spans only if their colours match. Down keeps the lower colour, the
  // others the upper one.
  const bool merges = direction == Up || direction == Down || (direction == UpSameColor && lower.Color == upper.Color);
  if (!merges) return nullptr;
  return New<VoxelNodeData>(direction == Down ? lower.Color : upper.Color, upper.Upward, lower.Downward);
}

void MergeCloseSpans(std::vector<Ref<VoxelNodeData>>& spans, const VoxelBuildConfig& cfg) {
  const float minDistance = CMath::Max(cfg.VoxelMinDistance, 0.f);
  for (size_t i = 0; i + 1 < spans.size();) {
    const VoxelNodeData& lower = *spans[i];
    const VoxelNodeData& upper = *spans[i + 1];
    const bool close = upper.Downward <= lower.Upward + minDistance;
    // The distance is never below 0, so ordered numbers cannot fail here; a NaN height does.
    if (!close && !(lower.Upward <= upper.Downward)) throw Exception("层级错误[]");
    // After a merge `i` stays, so that the grown span meets the next one. With Up and a distance
    // of 0.5, spans 0 to 1, 1.3 to 2 and 2.4 to 3 end as 0 to 3.
    if (Ref<VoxelNodeData> merged = close ? MergeSpans(lower, upper, cfg.CombineDir) : nullptr) {
      spans[i] = std::move(merged);
      spans.erase(spans.begin() + static_cast<ptrdiff_t>(i) + 1);
    } else {
      ++i;
    }
  }
}

}  // namespace

VoxelTerrain3D::VoxelTerrain3D(const VoxelTerrainData& data, Ref<VoxelBuildConfig> cfg,
                               Concurrent::IRangeValue* progress)
    : mCFG(std::move(cfg)) {
  const bool flip = mCFG->FlipY;
  InitGrid(data.GridSize, data.XCount(), data.YCount());
  const Progress report(progress, int64_t{2} * XCount * YCount);

  std::vector<Ref<VoxelNodeData>> spans;
  // Save and the file reader go through the cells in this same order, on which the stored links
  // depend.
  for (int32_t x = XCount - 1; x >= 0; --x) {
    for (int32_t y = YCount - 1; y >= 0; --y, report.Step()) {
      const auto& column = (*data.Grids)(x, flip ? YCount - 1 - y : y);
      if (!column || column->Length() == 0) continue;
      spans.assign(column->begin(), column->end());
      if (!CombineLayers(spans)) continue;
      AddCell(x, y);
      for (const auto& span : spans) AddLayer(span->Upward, span->Downward, span->Color);
    }
  }
  FinishCells();

  for (const VoxelCell* cell : mCellGrid) {
    if (cell) cell->ForEachLayers([&](const VoxelLayer& layer) { VoxelLayerInit(Edit(layer)); });
    report.Step();
  }
}

bool VoxelTerrain3D::CombineLayers(std::vector<Ref<VoxelNodeData>>& layers) const {
  // An ignored colour drops a column only when it is the sole span.
  if (layers.size() == 1 && mCFG->IsIgnoreColor(layers[0]->Color)) return false;
  std::stable_sort(layers.begin(), layers.end(), [](const auto& a, const auto& b) { return a->Upward < b->Upward; });
  const float minHeight = CMath::Max(mCFG->VoxelMinHeight, 0.f);
  for (const auto& span : layers) {
    if (mCFG->ClipHorizon) {
      span->Upward = CMath::Max(span->Upward, mCFG->ClipHorizonAltitude);
      span->Downward = CMath::Max(span->Downward, mCFG->ClipHorizonAltitude);
    }
    // The top stays and the bottom gives way. With a horizon of 0 and a least height of 0.5, a
    // span from -3 to -1 is clipped to 0 and ends as -0.5 to 0.
    if (span->Upward - span->Downward < minHeight) span->Downward = span->Upward - minHeight;
  }
  MergeCloseSpans(layers, *mCFG);
  return true;
}

bool VoxelTerrain3D::TryGetNextStep(const VoxelLayer& current, int32_t ox, int32_t oy, const VoxelLayer*& next) const {
  const VoxelCell* cell = FindCell(current.X() + ox, current.Y() + oy);
  next = cell ? cell->GetLayerByStep(current.Upward, StepIntercept()) : nullptr;
  return next != nullptr;
}

void VoxelTerrain3D::VoxelLayerInit(VoxelLayer& layer) {
  if (const VoxelLayer* above = layer.UpLayer()) layer.top = above->Downward;
  if (!(StepIntercept() > 0)) return;
  for (const auto [ox, oy] : VoxelLayer::NEXT_INDEX_TABLE) {
    const VoxelLayer* next;
    if (TryGetNextStep(layer, ox, oy, next)) layer.Link(ox, oy) = next->Layer;
  }
}

}  // namespace QuarnCore::Voxel::Data
