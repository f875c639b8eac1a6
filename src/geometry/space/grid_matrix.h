#pragma once

#include "core/collections/array.h"
#include "core/collections/support/present.h"
#include "core/pools/collection_pool.h"
#include "geometry/shapes/ray_cast.h"
#include "geometry/vectors/location.h"
#include "geometry/vectors/vector_helper.h"

// Walks of a ray over a grid of equal cells. The cells it passes are offered to a callback until that answers true.
// A cell may be offered more than once. Cell sizes are positive.
namespace QuarnCore::Space::GridMatrix {

using Geometry::Location3D;
using Geometry::RayCast;
using Geometry::Vector2;
using Geometry::Vector3;

namespace Detail {

// Steps of half a cell. At each new cell three are offered: it, and the two that join the previous cell's column with
// its row and the other way round, so that a diagonal step slips between no two cells.
template <bool EmptyToo, class T, class Advance, class Action>
T WalkCells(const Array2D<T>& grid, float gridSize, Vector2 position, float remaining, bool breakOutBounds,
            Advance advance, Action action) {
  const int32_t width = grid.Length(0);
  const int32_t height = grid.Length(1);
  const float half = gridSize * 0.5f;
  int32_t lastX = -1;
  int32_t lastY = -1;
  bool wasInside = false;
  const T* accepted = nullptr;
  const auto offer = [&](int32_t x, int32_t y) {
    const T& item = grid.begin()[x * height + y];
    if ((EmptyToo || item) && action(item, x, y, position)) accepted = &item;
    return accepted != nullptr;
  };
  for (int64_t pass = 0; pass <= grid.TotalLength(); ++pass) {
    const int32_t x = CMath::CycDiv(position.X, gridSize);
    const int32_t y = CMath::CycDiv(position.Y, gridSize);
    if (x < 0 || y < 0 || x >= width || y >= height) {
      if (remaining <= 0 || wasInside || breakOutBounds) break;
    } else {
      if (x != lastX || y != lastY) {
        if (offer(x, y) || (lastX >= 0 && offer(lastX, y)) || (lastY >= 0 && offer(x, lastY))) return *accepted;
        lastX = x;
        lastY = y;
      }
      if (remaining <= 0) break;
      wasInside = true;
    }
    const float step = CMath::Min(half, remaining);
    advance(position, step);
    remaining -= step;
  }
  return T();
}

constexpr bool Moved(float from, float to) {
  return from != to && (from == from || to == to);
}

}  // namespace Detail

// From (x0, y0) along an angle over a length. `matrix2D` is an Array2D of nullable items, or a reference to one; empty
// cells are offered only with EmptyToo. `action(item, x, y, px, py)` gets the cell's indices and the position of that
// moment. The result is the accepted item, or none. Once outside again, or at once with breakOutBounds, the walk ends.
template <bool EmptyToo = false, class Matrix, class Action>
auto ForEachCellsRayStepPloar(const Matrix& matrix2D, float x0, float y0, float dir, float len, float gridSize,
                              Action&& action, bool breakOutBounds) {
  RequireCallback(action);
  const double cosine = Cos(double{dir});
  const double sine = Sin(double{dir});
  return Detail::WalkCells<EmptyToo>(
      Present(matrix2D), gridSize, {x0, y0}, len, breakOutBounds,
      [&](Vector2& position, float step) {
        position.X += static_cast<float>(cosine * step);
        position.Y += static_cast<float>(sine * step);
      },
      [&](const auto& item, int32_t x, int32_t y, const Vector2& p) { return action(item, x, y, p.X, p.Y); });
}

// The same from one point to another; `action(item, x, y, position)`.
template <class Matrix, class Action>
auto ForEachCellsRayStepPloar(const Matrix& matrix2D, float gridSize, const Vector2& center, const Vector2& target,
                              Action&& action, bool breakOutBounds) {
  RequireCallback(action);
  const Vector2 direction = Vector2::Normalize(target - center);
  return Detail::WalkCells<false>(
      Present(matrix2D), gridSize, center, Vector2::Distance(center, target), breakOutBounds,
      [&](Vector2& position, float step) { position = position + direction * step; }, action);
}

// A cell that the ray touched: its centre, its indices and what the grid gave for it.
template <class T>
struct TryRayCast3DElement {
  Vector3 pos;
  Location3D loc;
  T data;
};

// Casts a ray through a sparse grid. `matrix3D(x, y, z, T& data)` answers whether a cell holds something; only it knows
// the grid's extent. At every crossing the new cell and those that share the crossed edge or corner are offered to
// `action(data, loc, pos)`, nearest to the start first; pos is the position of that moment. True with `touch` when one
// was accepted. A ray of any length ends, at the latest where its steps no longer change the position.
template <class T, class Matrix, class Action>
bool TryRayCast3D(AbstractCollectionPool& pool, Matrix&& matrix3D, const Vector3& gridSize, const RayCast& ray,
                  Action&& action, T& touch) {
  RequireCallback(matrix3D);
  RequireCallback(action);
  const Vector3 direction = Vector3::Normalize(ray.normal);
  const Vector3 halfCell = gridSize / 2;
  const float stepLength = CMath::Min(gridSize.X, gridSize.Y, gridSize.Z) * 0.5f;
  const auto cellOf = [&](const Vector3& p) {
    return Location3D(CMath::CycDiv(p.X, gridSize.X), CMath::CycDiv(p.Y, gridSize.Y), CMath::CycDiv(p.Z, gridSize.Z));
  };
  const auto isTouched = [&](const Location3D& loc, const Vector3& position) {
    T data{};
    if (!matrix3D(loc.X, loc.Y, loc.Z, data) || !action(data, loc, position)) return false;
    touch = data;
    return true;
  };

  touch = T();
  Vector3 position = ray.center;
  Location3D cell = cellOf(position);
  if (isTouched(cell, position)) return true;

  const auto offered = pool.AllocMap<Location3D, T>();
  const auto candidates = pool.AllocList<TryRayCast3DElement<T>>();
  const auto addCandidate = [&](const Location3D& loc) {
    T data{};
    if (!matrix3D(loc.X, loc.Y, loc.Z, data) || !offered->TryAdd(loc, data)) return;
    const Vector3 centre = gridSize * Vector3(loc) + halfCell;
    const float distance = Vector3::DistanceSquared(centre, ray.center);
    int32_t index = candidates->Count();
    while (index > 0 && distance < Vector3::DistanceSquared((*candidates)[index - 1].pos, ray.center)) --index;
    candidates->Insert(index, {centre, loc, data});
  };

  for (float remaining = ray.distance; remaining > 0;) {
    const float step = CMath::Min(stepLength, remaining);
    const Vector3 before = position;
    position = position + direction * step;
    if (!Detail::Moved(before.X, position.X) && !Detail::Moved(before.Y, position.Y) &&
        !Detail::Moved(before.Z, position.Z))
      break;
    const Location3D next = cellOf(position);
    if (next != cell) {
      const bool changed[] = {next.X != cell.X, next.Y != cell.Y, next.Z != cell.Z};
      // Each keeps the previous cell's index on the axes named.
      constexpr struct {
        bool x, y, z;
      } kKept[] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}, {1, 0, 1}, {0, 1, 1}};
      for (const auto& kept : kKept) {
        if ((kept.x && !changed[0]) || (kept.y && !changed[1]) || (kept.z && !changed[2])) continue;
        addCandidate({kept.x ? cell.X : next.X, kept.y ? cell.Y : next.Y, kept.z ? cell.Z : next.Z});
      }
      for (const auto& candidate : *candidates) {
        if (isTouched(candidate.loc, position)) return true;
      }
      candidates->Clear();
      cell = next;
    }
    remaining -= step;
  }
  return false;
}

}  // namespace QuarnCore::Space::GridMatrix
