#pragma once

#include <string>

#include "core/collections/array.h"
#include "files/properties.h"
#include "geometry/vectors/location.h"
#include "io/serializable.h"

// Voxel scenery as tools store it. X and Y run over the ground, Z is up.
namespace QuarnCore::Voxel::StreamingVoxel::Data {

struct StreamingCubeTemplate : IO::IExternalizable {
  uint32_t ColorRGBA = 0;
  Text Material;
  Text AppendData;

  QUARN_STREAMED(StreamingCubeTemplate);
};

struct StreamingCube : IO::IExternalizable {
  uint8_t X = 0;
  uint8_t Y = 0;
  uint8_t Z = 0;
  int32_t CubeTemplateID = 0;               // an index into the templates of its chunk
  Ref<StreamingCubeTemplate> OverrideCube;  // only carried along

  std::string ToString() const;
  QUARN_STREAMED(StreamingCube);
};

// A solid span of a column, in world units.
struct StreamingTouchLayer : IO::IExternalizable {
  float Upward = 0;
  float Downward = 0;

  QUARN_STREAMED(StreamingTouchLayer);
};

// A block of cells, each empty or holding one cube.
struct StreamingChunk : IO::IExternalizable {
  static constexpr int32_t kMostCells = 256;  // along an axis: a cube's coordinates have 8 bits
  using TouchColumn = Array<Ref<StreamingTouchLayer>>;
  using TouchGrid = Array2D<Ref<TouchColumn>>;

  Text UUID = "";
  float GridCellSize = 1;
  Geometry::Size3D ChunkSize;
  Geometry::Vector3 AnchorPoint;
  Ref<Array<Ref<StreamingCubeTemplate>>> Templates;
  Ref<Array<Ref<StreamingCube>>> Cubes;
  // The spans of each column, lowest first; none for a column without cubes. It must be of the chunk's size.
  Ref<TouchGrid> TouchGrids;
  Ref<QuarnCore::Properties> Properties = New<QuarnCore::Properties>();

  // Makes TouchGrids from the cubes, if there are any. One empty cell between two cubes does not part their span.
  void InitTouchGrids();

  QUARN_STREAMED(StreamingChunk);
};

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
