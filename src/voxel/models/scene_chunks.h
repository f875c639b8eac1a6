/*
 * Declares what the scene, material and layer chunks hold after reading. Each chunk fills itself
 * in through the protected ReadContent that it overrides, and keeps its dictionary as it was read.
 * Nodes refer to each other by id alone, so they stay a flat list until the scene graph links
 * them.
 */
#pragma once

#include "files/properties.h"
#include "voxel/models/chunks.h"

// The chunks of newer files: the nodes that place models in a scene, and materials and layers as keys and values.
namespace QuarnCore::Voxel::Extensions::MagicaVoxel {

// Row by row; it applies to a column vector.
struct MagicaVoxelFile::Rotation {
  // The new x is M11 * x + M12 * y + M13 * z, and the next two rows give y and z likewise.
  float M11, M12, M13, M21, M22, M23, M31, M32, M33;

  static const Rotation Identy;
  bool operator==(const Rotation&) const = default;
  std::string ToString() const;
};
// Defined out here because the struct is still incomplete inside its own body; inline lets all
// sources that include this share one object.
inline constexpr MagicaVoxelFile::Rotation MagicaVoxelFile::Rotation::Identy{1, 0, 0, 0, 1, 0, 0, 0, 1};

struct MagicaVoxelFile::Translation {
  int32_t X, Y, Z;

  static const Translation Zero;
  std::string ToString() const;
};
inline constexpr MagicaVoxelFile::Translation MagicaVoxelFile::Translation::Zero{0, 0, 0};

struct MagicaVoxelFile::Frame {
  Ref<Properties> FrameAttributes;
  // The member shares its type's name, so the type is written in full. The default stands when the
  // dictionary gives no rotation.
  MagicaVoxelFile::Rotation Rotation = MagicaVoxelFile::Rotation::Identy;
  MagicaVoxelFile::Translation Translation = MagicaVoxelFile::Translation::Zero;
};

struct MagicaVoxelFile::ShapeModel {
  // An index into the models of the main chunk, kept as read; its range is checked when the scene
  // is linked.
  int32_t ModelID = 0;
  Ref<Properties> NodeAttributes;

  std::string ToString() const;
};

struct MagicaVoxelFile::ISceneGraphNode : ExtensionChunk {
  // The number by which other nodes refer to this one. The scene starts at node 0.
  int32_t NodeID = 0;
  Ref<Properties> NodeAttributes;

  std::string ToString() const override;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::ChunkTransformNode final : ISceneGraphNode {
  int32_t ChildNodeID = 0;
  int32_t ReservedID = 0;
  int32_t LayerID = 0;
  int32_t NumOfFrames = 0;
  std::vector<Frame> Frames;

  // Those of the first frame; an error without one.
  const MagicaVoxelFile::Translation& Translation() const { return FirstFrame().Translation; }
  const MagicaVoxelFile::Rotation& Rotation() const { return FirstFrame().Rotation; }

 protected:
  void ReadContent(IO::IInputStream& input) override;

 private:
  const Frame& FirstFrame() const;
};

struct MagicaVoxelFile::ChunkGroupNode final : ISceneGraphNode {
  int32_t NumOfChildren = 0;
  // Ids of transform nodes; linking logs and skips an id of another kind.
  std::vector<int32_t> ChildrenID;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::ChunkShapeNode final : ISceneGraphNode {
  int32_t NumOfModels = 0;
  std::vector<ShapeModel> Models;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

// The members with an underscore are the values of the keys of those names.
struct MagicaVoxelFile::ChunkMaterial final : ExtensionChunk {
  int32_t MaterialID = 0;
  Ref<Properties> MaterialAttributes;
  MaterialType _type = MaterialType::_diffuse;
  float _weight = 0;
  float _rough = 0;
  float _spec = 0;
  float _ior = 0;
  float _att = 0;
  float _flux = 0;
  float _plastic = 0;

  std::string ToString() const override;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::ChunkLayer final : ExtensionChunk {
  int32_t LayerID = 0;
  Ref<Properties> LayerAtrribute;
  int32_t ReservedID = 0;
  Text _name;
  bool _hidden = false;

  std::string ToString() const override;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
