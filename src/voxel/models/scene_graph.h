#pragma once

#include "geometry/vectors/matrix.h"
#include "voxel/models/scene_chunks.h"

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {

// One transform node of the scene, with the group or the shape below it. It refers to the chunks of its file.
//
// A node lies at the position of the one above, turned by that one's rotation, plus its own translation. A shape is
// centred there and turned by its own rotation alone.
struct MagicaVoxelFile::SceneGraph {
  using Nodes = HashMap<int32_t, const ISceneGraphNode*>;
  static constexpr Geometry::Matrix IdentyMatrix = Geometry::Matrix::Identity;

  const ChunkTransformNode* Transform = nullptr;
  const ChunkGroupNode* Group = nullptr;
  const ChunkShapeNode* Shape = nullptr;
  std::vector<Model> ShapeModels;
  std::vector<Ref<SceneGraph>> GroupChilds;

  // None unless node 0 is a transform. A node that is missing, misplaced or its own ancestor is logged and left out. A
  // scene that is too deep, or unfolds to far more nodes than its file holds, is an error.
  static Ref<SceneGraph> InitSceneGraph(const ChunkMain& main);
  static Ref<SceneGraph> CreateSceneGraph(const ChunkMain& main, const ChunkTransformNode& root, const Nodes& exts);

  void ForEachVoxels(CubeAction action) const;
  void ForEachModels(ModelAction action) const;
  // `matrix` takes on the node's translation.
  static void ForEachVoxels(const SceneGraph& currentNode, Geometry::Matrix& matrix, CubeAction action);
  static void ForEachModels(const SceneGraph& currentNode, Geometry::Matrix& matrix, ModelAction action);

 private:
  class Linker;
};

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
