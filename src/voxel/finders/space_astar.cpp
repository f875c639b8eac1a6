/*
 * Builds a graph of rectangular regions over the walkable layers and finds paths in it. The
 * generator cuts the terrain into rectangles, each becomes a node, and nodes are linked where a
 * layer of one leads to a layer of another. The overloads of a query funnel into the one that
 * takes both layers and both positions; it answers with a straight line where it can and otherwise
 * searches and fits the result to the real ends. Region weights can be changed later, under the
 * lock that searches use.
 */
#include "voxel/finders/space_astar.h"

#include "core/collections/hash_map.h"
#include "geometry/shapes/cmath_shapes.h"
#include "geometry/shapes/triangle.h"
#include "voxel/finders/space_astar_generator.h"

namespace QuarnCore::Voxel::Data::PathFinder {
namespace {

// The centre in x and y, with the floor of the layer at the middle index as altitude. With cell
// size 0.5, start 4 and count 3 the middle is 2 + 0.75 = 2.75, and the layer is taken from index
// 1.
Vector3 CentreOfSpace(const SpaceAstarGenerator::SpaceInfo& space, float cellSize) {
  const Geometry::Rectangle range = space.Range();
  const auto middle = [&](int32_t start, int32_t count) {
    return cellSize * static_cast<float>(start) + cellSize * static_cast<float>(count) * 0.5f;
  };
  return {middle(range.X, range.Width), middle(range.Y, range.Height),
          space.Matrix()(range.Width / 2, range.Height / 2)->Upward};
}

// A region of 3 by 4 gives 25. It is 64 bits wide because the sum for two very large regions does
// not fit in 32.
int64_t SquaredDiagonal(const SpaceMapNode& region) {
  return int64_t{region.XCount()} * region.XCount() + int64_t{region.YCount()} * region.YCount();
}

}  // namespace

SpaceAstar::SpaceAstar(Ref<VoxelTerrain3D> ground, Concurrent::IRangeValue* progress)
    : TerrainAstar(std::move(ground)) {
  MakeRegions(progress);
  // Linking looks up the region of the layer beyond, so all layers must have been assigned by now.
  for (SpaceMapNode* region : graph.GetMapNodes()) LinkRegion(*region);
  InitGraph(graph);
  InitCloseArea(graph);
}

void SpaceAstar::MakeRegions(Concurrent::IRangeValue* progress) {
  const VoxelTerrain3D& ground = Terrain3D();
  SpaceAstarGenerator generator(ground);
  const auto& spaces = generator.RunToMatrix(progress);
  // The spaces die with the generator at the end of this method; the nodes keep only the root, the
  // size and the centre.
  HashMap<const SpaceAstarGenerator::SpaceInfo*, SpaceMapNode*> regions;
  for (const VoxelLayer& layer : ground.Layers()) {
    const auto* space = spaces[ground.IndexOf(layer)];
    if (!space) continue;
    SpaceMapNode* region = nullptr;
    const bool known = regions.TryGetOrCreate(space, region, [&](const auto*) {
      return &graph.MakeNode(space->Root(), static_cast<int16_t>(space->Range().Width),
                             static_cast<int16_t>(space->Range().Height), CentreOfSpace(*space, ground.GridCellSize));
    });
    // The first layer met of a region also gives it its place in the node order.
    graph.Assign(layer, *region, !known);
  }
}

void SpaceAstar::LinkRegion(SpaceMapNode& region) {
  const auto plane = Terrain3D().GetVoxelLayersPlane(region.Root(), region.XCount(), region.YCount());
  if (!plane) return;
  for (const VoxelLayer* layer : *plane) {
    layer->ForEachNextCrossNodes([&](const VoxelLayer& beyond) {
      SpaceMapNode* next = graph.GetMapNode(&beyond);
      // Links inside the region are skipped. A neighbour is offered again for each pair of layers
      // that joins the two.
      if (next && next != &region) region.OfferAnchor(*next, {layer, &beyond});
    });
  }
}

Ref<IVoxelWayPoint> SpaceAstar::FindPathByPos(const Vector3& srcP, const Vector3& dstP, const FindPathParams* args) {
  return FindPathByLayerPos(Terrain3D().GetVoxelLayerByPos(srcP), srcP, dstP, args);
}

Ref<IVoxelWayPoint> SpaceAstar::FindPathByLayer(const VoxelLayer* src, const VoxelLayer* dst,
                                                const FindPathParams* args) {
  return src && dst ? FindPathByLayerPos(src, src->UpwardCenterPos(), dst, dst->UpwardCenterPos(), args) : nullptr;
}

Ref<IVoxelWayPoint> SpaceAstar::FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const Vector3& dstP,
                                                   const FindPathParams* args) {
  return FindPathByLayerPos(src, srcP, Terrain3D().GetVoxelLayerByPos(dstP), dstP, args);
}

Ref<IVoxelWayPoint> SpaceAstar::FindPathByLayerPos(const VoxelLayer* src, const Vector3& srcP, const VoxelLayer* dst,
                                                   const Vector3& dstP, const FindPathParams* args) {
  SpaceMapNode* from = graph.GetMapNode(src);
  SpaceMapNode* to = graph.GetMapNode(dst);
  // Also covers a null layer, which has no node, so both layers can be dereferenced below.
  if (!from || !to) return nullptr;

  // Keeps the line test for short trips: regions of 3 by 4 and 6 by 8 allow a squared distance of
  // up to 25 + 100 = 125, after truncation.
  const bool near =
      TruncateToInt(Vector2::DistanceSquared(srcP, dstP)) <= SquaredDiagonal(*from) + SquaredDiagonal(*to);
  if (from == to || (near && Terrain3D().IsFreeLine(*src, srcP, *dst, dstP))) {
    Ref<IVoxelWayPoint> straight = TwoPoints(*from, *to);
    straight->SetPosition(srcP);
    straight->Next()->SetPosition(dstP);
    return straight;
  }

  Ref<IVoxelWayPoint> path = FindPath(*from, *to, args);
  if (path) static_cast<SpaceWayPoint&>(*path).Optimize(*src, srcP, *dst, dstP, *to);
  return path;
}

void SpaceAstar::CombineMesh(const Geometry::Triangles& trangles, float weight) {
  const std::lock_guard lock(search_lock);
  // Starts afresh, so the weights of an earlier mesh do not remain.
  for (SpaceMapNode* region : graph.GetMapNodes()) region->weight = 1;
  trangles.ForEachTrangles([&](const Geometry::Triangle& triangle) {
    const Geometry::BoundingBox bounds = triangle.AABB();
    Terrain3D().ForEachCellsRectF(bounds.Min.X, bounds.Min.Y, bounds.Max.X, bounds.Max.Y, [&](const VoxelCell& cell) {
      for (const VoxelLayer& layer : cell.Layers()) {
        SpaceMapNode* region = graph.GetMapNode(&layer);
        const Geometry::BoundingBox box = layer.GetFullBoundingBox();
        // The boxes are compared first, as a cheap test before the exact one. A single touched
        // layer gives the weight to its whole region.
        if (region && box.Intersects(bounds) &&
            CMath::IntersectRectTriangle(box.Min, box.Max, triangle.A, triangle.B, triangle.C)) {
          region->weight = weight;
        }
      }
      return false;
    });
  });
}

}  // namespace QuarnCore::Voxel::Data::PathFinder
