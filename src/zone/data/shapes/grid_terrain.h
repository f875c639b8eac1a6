#pragma once

#include "core/algorithms/break_predicate.h"
#include "zone/data/shapes/zone_shapes.h"

namespace QuarnCore::GameData::Data {

// A grid of square cells over the ground, and walks over those that a shape touches or, with `include`, wholly covers.
// A coordinate's cell is its quotient truncated toward zero. Each walk gives true when its callback stopped it.
struct GridTerrain {
  using Visit = BreakPredicate<int32_t, int32_t>;

  int32_t XCount = 0;
  int32_t YCount = 0;
  float GridSize = 0;

  // Points and lines cover no cell.
  bool ForEachByShape(const IZoneShape* shape, bool include, Visit action) const;
  bool ForEachTerrainPoint(const ShapePoint& shape, Visit action) const;
  bool ForEachTerrainLine(const ShapeLine& shape, Visit action) const;
  bool ForEachTerrainEllipse(const ShapeEllipse& shape, bool include, Visit action) const;
  bool ForEachTerrainRect(const ShapeRect& shape, bool include, Visit action) const;
  bool ForEachTerrainRound(const ShapeRound& shape, bool include, Visit action) const;
  // Row by row, unlike the others, and only within the box of the bare segment.
  bool ForEachTerrainStripWidth(const ShapeStripWidth& shape, bool include, Visit action) const;
  // A chain of cells that share edges, until the segment or the grid ends. A cell may come more than once.
  bool ForEachTerrainRayStep(float x0, float y0, float x1, float y1, Visit action) const;

  // Cuts a range of cells to the grid.
  void NormalizeTerrainRegionByBlock(int32_t& minX, int32_t& minY, int32_t& maxX, int32_t& maxY) const;
};

}  // namespace QuarnCore::GameData::Data
