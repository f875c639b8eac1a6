/*
 * Implements the finder interface without any nodes: queries answer null, enumeration visits
 * nothing, and combining a mesh or saving has no effect, so callers must take a null path as an
 * ordinary answer.
 */
#pragma once

#include "voxel/finders/voxel_path.h"

// The path finder of a world in which nothing needs a way: it finds none.
namespace QuarnCore::Voxel::Data::PathFinder {

// Has no neighbours and costs nothing; its position is all that can be set.
class DummyMapNode final : public IVoxelMapNode {
 public:
  void SetPosition(const Vector3& value) { position = value; }

  std::span<IMapNode* const> Nexts() const override { return {}; }
  float GetFatherG(const IMapNode&) const override { return 0; }
  float GetTargetH(const IMapNode&) const override { return 0; }
  Geometry::Rectangle Range() const override { return {}; }
  void ForEachNextLinks(LinkAction) const override {}
};

class DummyWayPoint final : public IVoxelWayPoint {
 public:
  DummyWayPoint() : IVoxelWayPoint(nullptr, {}) {}

  bool PosEquals(const IVoxelWayPoint*) const override { return false; }
  // Drops the point it is given, so no chain can grow from here.
  void LinkNext(Ref<IVoxelWayPoint>) override {}
  IVoxelMapNode* MapNode() const override { throw NotImplementedError("A dummy way point has no node"); }
  // A range-based for over such a point throws before its first turn.
  Astar::WayPointIterator<IVoxelWayPoint> begin() override {
    throw NotImplementedError("A dummy way point is no path");
  }
};

class DummyAstar final : public IVoxelAstar {
 public:
  void ForEachNodes(FunctionRef<void(IVoxelMapNode&)>) const override {}
  IVoxelMapNode* GetMapNode(const VoxelLayer*) const override { return nullptr; }
  // Unlike the queries this never answers null: the node is ignored and each call makes a new
  // point.
  Ref<IVoxelWayPoint> GenWayPoint(IVoxelMapNode&) override { return New<DummyWayPoint>(); }

  Ref<IVoxelWayPoint> FindPathByPos(const Vector3&, const Vector3&, const FindPathParams*) override { return nullptr; }
  Ref<IVoxelWayPoint> FindPathByLayer(const VoxelLayer*, const VoxelLayer*, const FindPathParams*) override {
    return nullptr;
  }
  Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer*, const Vector3&, const Vector3&,
                                         const FindPathParams*) override {
    return nullptr;
  }
  Ref<IVoxelWayPoint> FindPathByLayerPos(const VoxelLayer*, const Vector3&, const VoxelLayer*, const Vector3&,
                                         const FindPathParams*) override {
    return nullptr;
  }

  void CombineMesh(const Geometry::Triangles&, float) override {}
  // Writes nothing, not even a head, so there is nothing to read back.
  void Save(IO::IOutputStream&) const override {}
};

}  // namespace QuarnCore::Voxel::Data::PathFinder
