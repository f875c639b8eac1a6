/*
 * Turns a shape on the ground into grid cells and hands them one by one to a callback that can end
 * the walk. ForEachByShape picks the walk by the shape's kind. The walks for points and areas cut
 * a box to a CellRange and filter its cells with a test on their corners, while lines are sampled
 * step by step in ForEachTerrainRayStep. No state is kept between calls, and false says just that
 * no callback stopped the walk, even if no cell was visited.
 */
#include "zone/data/shapes/grid_terrain.h"

#include <algorithm>

#include "core/numbers/numbers.h"
#include "geometry/shapes/cmath_shapes.h"
#include "geometry/vectors/vector_helper.h"

namespace QuarnCore::GameData::Data {

namespace {

// The cells under a box, cut to the grid.
struct CellRange {
  CellRange(const GridTerrain& grid, float left, float bottom, float right, float top)
      : size(grid.GridSize),
        minX(TruncateToInt(left / size)),
        minY(TruncateToInt(bottom / size)),
        maxX(TruncateToInt(right / size)),
        maxY(TruncateToInt(top / size)) {
    // Both ends are inclusive. A box past the grid leaves an empty range, so the loops do not run:
    // with XCount 10, columns 12 to 14 become 12 to 9.
    grid.NormalizeTerrainRegionByBlock(minX, minY, maxX, maxY);
  }

  // Visits the cell if `test` accepts its corners.
  bool Offer(int32_t i, int32_t j, const auto& test, GridTerrain::Visit action) const {
    const auto at = [this](int32_t index) { return static_cast<float>(index) * size; };
    // The corners go in as low x, low y, high x, high y: with size 2, cell (3, 0) gives 6, 0, 8,
    // 2. A rejected cell yields false, so the walk goes on.
    return test(at(i), at(j), at(i + 1), at(j + 1)) && action(i, j);
  }
  bool ByColumns(const auto& test, GridTerrain::Visit action) const {
    for (int32_t i = minX; i <= maxX; ++i) {
      for (int32_t j = minY; j <= maxY; ++j) {
        if (Offer(i, j, test, action)) return true;
      }
    }
    return false;
  }
  bool ByRows(const auto& test, GridTerrain::Visit action) const {
    for (int32_t j = minY; j <= maxY; ++j) {
      for (int32_t i = minX; i <= maxX; ++i) {
        if (Offer(i, j, test, action)) return true;
      }
    }
    return false;
  }

  // Must stay declared before the bounds: members are initialised in this order, and the bounds
  // divide by it.
  float size;
  int32_t minX, minY, maxX, maxY;
};

}  // namespace

void GridTerrain::NormalizeTerrainRegionByBlock(int32_t& minX, int32_t& minY, int32_t& maxX, int32_t& maxY) const {
  minX = std::max(minX, 0);
  minY = std::max(minY, 0);
  maxX = std::min(maxX, XCount - 1);
  maxY = std::min(maxY, YCount - 1);
}

// A null shape fails each cast and ends in the last return, without a visit.
bool GridTerrain::ForEachByShape(const IZoneShape* shape, bool include, Visit action) const {
  if (auto* point = dynamic_cast<const ShapePoint*>(shape)) return !include && ForEachTerrainPoint(*point, action);
  if (auto* line = dynamic_cast<const ShapeLine*>(shape)) return !include && ForEachTerrainLine(*line, action);
  if (auto* ellipse = dynamic_cast<const ShapeEllipse*>(shape)) return ForEachTerrainEllipse(*ellipse, include, action);
  if (auto* rect = dynamic_cast<const ShapeRect*>(shape)) return ForEachTerrainRect(*rect, include, action);
  if (auto* round = dynamic_cast<const ShapeRound*>(shape)) return ForEachTerrainRound(*round, include, action);
  if (auto* strip = dynamic_cast<const ShapeStripWidth*>(shape))
    return ForEachTerrainStripWidth(*strip, include, action);
  return false;
}

bool GridTerrain::ForEachTerrainPoint(const ShapePoint& shape, Visit action) const {
  return CellRange(*this, shape.x, shape.y, shape.x, shape.y).ByColumns([](auto...) { return true; }, action);
}

bool GridTerrain::ForEachTerrainRect(const ShapeRect& shape, bool include, Visit action) const {
  const float right = shape.x + shape.w;
  const float top = shape.y + shape.h;
  // Without `include` the range itself is the answer, as the box is the shape. With cells of size
  // 1, a side from 0.5 to 2.5 touches columns 0 to 2 but covers just column 1.
  const auto test = [&](auto... cell) {
    return !include || CMath::IncludeRectRect(shape.x, shape.y, right, top, cell...);
  };
  return CellRange(*this, shape.x, shape.y, right, top).ByColumns(test, action);
}

bool GridTerrain::ForEachTerrainRound(const ShapeRound& shape, bool include, Visit action) const {
  const float x = shape.x;
  const float y = shape.y;
  const float r = shape.r;
  // The box has corners that the circle may not reach, so cells are tested in both modes. Note
  // that the cell comes last in one call and first in the other.
  const auto test = [&](auto... cell) {
    return include ? CMath::IncludeRoundRect(x, y, r, cell...) : CMath::IntersectRectRound(cell..., x, y, r);
  };
  return CellRange(*this, x - r, y - r, x + r, y + r).ByColumns(test, action);
}

bool GridTerrain::ForEachTerrainEllipse(const ShapeEllipse& shape, bool include, Visit action) const {
  // The centre and the radii are taken from the box again, and round as it does.
  const float left = shape.cx - shape.rx;
  const float bottom = shape.cy - shape.ry;
  const float width = shape.rx + shape.rx;
  const float height = shape.ry + shape.ry;
  const float rx = width * 0.5f;
  const float ry = height * 0.5f;
  const auto test = [&, x = left + rx, y = bottom + ry](auto... cell) {
    return include ? CMath::IncludeEllipseRect(x, y, rx, ry, cell...)
                   : CMath::IntersectRectEllipse(cell..., x, y, rx, ry);
  };
  return CellRange(*this, left, bottom, left + width, bottom + height).ByColumns(test, action);
}

bool GridTerrain::ForEachTerrainStripWidth(const ShapeStripWidth& shape, bool include, Visit action) const {
  const ShapeStripWidth::Corners corners = shape.ToPolyList();
  // The test uses the widened polygon, but the range below comes from the two end points, so cells
  // outside their box are not offered.
  const auto test = [&](auto... cell) {
    return include ? CMath::IncludePolygonRect(corners, cell...) : CMath::IntersectRectPolygon(cell..., corners);
  };
  // std::minmax gives references, here to fields of `shape`, which outlive the walk. Temporaries
  // in their place would dangle.
  const auto [left, right] = std::minmax(shape.sx, shape.dx);
  const auto [bottom, top] = std::minmax(shape.sy, shape.dy);
  return CellRange(*this, left, bottom, right, top).ByRows(test, action);
}

bool GridTerrain::ForEachTerrainLine(const ShapeLine& shape, Visit action) const {
  return ForEachTerrainRayStep(shape.sx, shape.sy, shape.dx, shape.dy, action);
}

bool GridTerrain::ForEachTerrainRayStep(float x0, float y0, float x1, float y1, Visit action) const {
  using namespace Geometry::VectorHelper;
  // Half a cell per step keeps each index from changing by more than one between samples, which
  // the corner filling below relies on.
  const float step = GridSize * 0.5f;
  const Geometry::Vector2 move = PolarStep(GetDegree(x0, y0, x1, y1), step);
  Geometry::Vector2 at(x0, y0);
  float left = GetDistance(x0, y0, x1, y1);
  // No cell has index -1, so the first sample counts as a new cell and has no previous cell to
  // join to.
  int32_t lastI = -1;
  int32_t lastJ = -1;
  do {
    const int32_t i = TruncateToInt(at.X / GridSize);
    const int32_t j = TruncateToInt(at.Y / GridSize);
    // Leaving the grid ends the walk for good, even if a later part of the segment would come back
    // in.
    if (i < 0 || i >= XCount || j < 0 || j >= YCount) return false;
    // From (0, 0) to (1, 1) the calls are (1, 1), (0, 1) and (1, 0). On a straight move the extra
    // calls repeat the old or the new cell.
    if (i != lastI || j != lastJ) {
      // The other two fill the corner between diagonal neighbours.
      if (action(i, j) || (lastI >= 0 && action(lastI, j)) || (lastJ >= 0 && action(i, lastJ))) return true;
    }
    lastI = i;
    lastJ = j;
    at = at + move;
    left -= step;
  } while (left > 0 && step > 0);  // cells without a size would never be left
  return false;
}

}  // namespace QuarnCore::GameData::Data
