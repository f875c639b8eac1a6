#pragma once

#include "core/collections/array_list.h"
#include "geometry/vectors/vector4.h"
#include "io/serializable.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data {

// Coloured triangles, with the second axis up.
struct StreamingMesh : IO::IExternalizable {
  Text UUID;
  // One entry in each for every vertex.
  Ref<ArrayList<Geometry::Vector3>> vertices;
  Ref<ArrayList<Geometry::Vector4>> colors;
  Ref<ArrayList<int32_t>> colorsID;
  Ref<ArrayList<Geometry::Vector2>> uv;
  Ref<ArrayList<Geometry::Vector3>> normals;
  // Three indices of vertices for every triangle.
  Ref<ArrayList<int32_t>> triangles;

  QUARN_STREAMED(StreamingMesh);
};

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
