/*
 * Links the flat node chunks into a tree and walks that tree to place models in the world.
 * InitSceneGraph indexes the nodes by id, starts at node 0 and lets a Linker follow the ids
 * downwards, counting the voxels of each model shown. The tree holds bare pointers into the main
 * chunk, which must have read its nodes and models before and must outlive the tree. Both walks
 * share WalkScene, which carries the position down, and differ in what they report for a model.
 */
#include "voxel/models/scene_graph.h"

#include <algorithm>

#include "core/log/logger.h"
#include "core/nesting.h"
#include "geometry/vectors/location.h"

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {
namespace {

using Geometry::Location3D;
using Geometry::Matrix;
using Geometry::Vector3;
using PlaceModel = FunctionRef<void(const MagicaVoxelFile::Model& model, const Vector3& centre, const Matrix& turn)>;

void WalkScene(const MagicaVoxelFile::SceneGraph& node, Matrix& world, PlaceModel place) {
  const auto& t = node.Transform->Translation();
  const auto& r = node.Transform->Rotation();
  // Transposed, because our matrices apply to row vectors.
  const Matrix turn{r.M11, r.M21, r.M31, 0, r.M12, r.M22, r.M32, 0, r.M13, r.M23, r.M33, 0, 0, 0, 0, 1};
  // With row vectors the right-hand factor applies last, so this node's own translation is added
  // unturned.
  world = world * Matrix::CreateTranslation(Location3D(t.X, t.Y, t.Z));
  for (const auto& model : node.ShapeModels) place(model, world.Translation(), turn);
  for (const auto& child : node.GroupChilds) {
    // Each child gets a fresh copy, since the call writes its translation into it; sharing one
    // would shift later siblings. A root at (10, 0, 0) that turns x to y puts a child with
    // translation (0, 0, 5) at (0, 10, 5).
    Matrix inner = world * turn;
    WalkScene(*child, inner, place);
  }
}

Vector3 HalfSizeOf(const MagicaVoxelFile::Model& model) {
  return Vector3(Location3D(model.Size->SizeX, model.Size->SizeY, model.Size->SizeZ)) * 0.5f;
}

Location3D TruncatedPoint(const Vector3& point) {
  return {TruncateToInt(point.X), TruncateToInt(point.Y), TruncateToInt(point.Z)};
}

}  // namespace

// ---- Linking ----

class MagicaVoxelFile::SceneGraph::Linker {
 public:
  // With a ChildrenBytes of 1,000 the outermost chunk may follow 65,536 + 1,000 = 66,536
  // references, an inner one only 1,000.
  Linker(const ChunkMain& main, const Nodes& nodes)
      : main_(main), nodes_(nodes), references_left_((main.Depth == 0 ? kSpareReferences : 0) + main.ChildrenBytes) {}

  Ref<SceneGraph> Link(const ChunkTransformNode& transform) {
    auto node = New<SceneGraph>();
    node->Transform = &transform;
    const ISceneGraphNode* child = nodes_.Get(transform.ChildNodeID);
    // A dynamic_cast of null gives null, so a missing child ends in the last branch. The node
    // itself is still returned, with nothing below it.
    node->Group = dynamic_cast<const ChunkGroupNode*>(child);
    node->Shape = dynamic_cast<const ChunkShapeNode*>(child);
    if (node->Group) {
      LinkGroup(*node);
    } else if (node->Shape) {
      LinkShape(*node);
    } else if (child) {
      log().ErrorFormat("Unknow Vorn : {0}", *child);
    } else {
      log().ErrorFormat("Unknow Transform NodeID : {0}", transform.ChildNodeID);
    }
    return node;
  }

 private:
  // Groups that share their children double the scene with each level of a small file. Only the outermost main
  // chunk gets this allowance: a file may hold any number of inner ones.
  static constexpr int64_t kSpareReferences = 1 << 16;

  void Follow(size_t references) {
    references_left_ -= static_cast<int64_t>(references);
    if (references_left_ < 0) throw IOError("The scene has too many nodes");
  }

  void LinkGroup(SceneGraph& node) {
    CheckNesting<IOError>(static_cast<int32_t>(ancestors_.size()));
    // Paid for the whole list before a child is linked, and again at each visit, so a shared group
    // costs its full unfolded size.
    Follow(node.Group->ChildrenID.size());
    // Goes in before the children, so that a group that lists its own transform is caught too.
    ancestors_.push_back(node.Transform);
    for (const int32_t id : node.Group->ChildrenID) {
      const ISceneGraphNode* child = nodes_.Get(id);
      const auto* transform = dynamic_cast<const ChunkTransformNode*>(child);
      if (!child) {
        log().ErrorFormat("Unknow Child Transform NodeID : {0}", id);
      } else if (!transform) {
        log().ErrorFormat("Unknow Child Transform : {0}", *child);
      } else if (std::find(ancestors_.begin(), ancestors_.end(), transform) != ancestors_.end()) {
        log().ErrorFormat("Child Transform Is Its Own Ancestor : {0}", *child);
      } else {
        node.GroupChilds.push_back(Link(*transform));
      }
    }
    // Only the path from the root counts as ancestors: the same transform may appear again in
    // another branch.
    ancestors_.pop_back();
  }

  void LinkShape(SceneGraph& node) {
    Follow(node.Shape->Models.size());
    for (const ShapeModel& shown : node.Shape->Models) {
      // The cast turns a negative id into a huge one, so one comparison covers both ends.
      if (static_cast<size_t>(shown.ModelID) >= main_.Models.size()) ContainerErrors::IndexOutOfRange();
      main_.Owner->CountVoxels(node.ShapeModels.emplace_back(main_.Models[shown.ModelID]));
    }
  }

  const ChunkMain& main_;
  const Nodes& nodes_;
  std::vector<const ChunkTransformNode*> ancestors_;
  int64_t references_left_;
};

auto MagicaVoxelFile::LoadSceneGraph(const ChunkMain& main) -> Ref<SceneGraph> {
  return SceneGraph::InitSceneGraph(main);
}

auto MagicaVoxelFile::SceneGraph::InitSceneGraph(const ChunkMain& main) -> Ref<SceneGraph> {
  Nodes nodes;
  for (const auto& extension : main.Extensions) {
    if (const auto node = As<ISceneGraphNode>(extension)) nodes.Add(node->NodeID, node.get());
  }
  const auto* root = dynamic_cast<const ChunkTransformNode*>(nodes.Get(0));
  if (!root) return nullptr;
  // Linking counts afresh what the scene shows. Without a root this is not reached, and the
  // earlier total stands.
  main.Owner->TotalVoxelCount = 0;
  return CreateSceneGraph(main, *root, nodes);
}

auto MagicaVoxelFile::SceneGraph::CreateSceneGraph(const ChunkMain& main, const ChunkTransformNode& root,
                                                   const Nodes& exts) -> Ref<SceneGraph> {
  return Linker(main, exts).Link(root);
}

// ---- Walks ----

void MagicaVoxelFile::SceneGraph::ForEachVoxels(CubeAction action) const {
  Matrix world = IdentyMatrix;
  ForEachVoxels(*this, world, action);
}

void MagicaVoxelFile::SceneGraph::ForEachModels(ModelAction action) const {
  Matrix world = IdentyMatrix;
  ForEachModels(*this, world, action);
}

void MagicaVoxelFile::SceneGraph::ForEachVoxels(const SceneGraph& currentNode, Matrix& matrix, CubeAction action) {
  WalkScene(currentNode, matrix, [&](const Model& model, const Vector3& centre, const Matrix& turn) {
    const Location3D half = TruncatedPoint(HalfSizeOf(model));
    const Vector3 toMiddle(0.5f);  // a voxel turns with its middle, and is named by its corner
    for (const Cube& cube : model.XYZI->Voxels) {
      const Vector3 local = Vector3(Location3D(cube.X - half.X, cube.Y - half.Y, cube.Z - half.Z)) + toMiddle;
      // A voxel at -2 has its middle at -1.5; a turn that flips the axis takes that to 1.5, and
      // taking off the half gives 1. Turning the corner itself would give 2, one cell off.
      const Location3D at = TruncatedPoint(Vector3::Transform(local, turn) + centre - toMiddle);
      action({at.X, at.Y, at.Z, cube.ColorIndex, model});
    }
  });
}

void MagicaVoxelFile::SceneGraph::ForEachModels(const SceneGraph& currentNode, Matrix& matrix, ModelAction action) {
  WalkScene(currentNode, matrix, [&](const Model& model, const Vector3& centre, const Matrix& turn) {
    const Location3D a = TruncatedPoint(Vector3::Transform(-HalfSizeOf(model), turn) + centre);
    const Location3D b = TruncatedPoint(Vector3::Transform(HalfSizeOf(model), turn) + centre);
    action({a.X, a.Y, a.Z, b.X, b.Y, b.Z});
  });
}

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
