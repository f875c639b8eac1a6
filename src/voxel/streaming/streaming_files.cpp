/*
 * Registers the streamed chunk and mesh types in one codec, built on first use and shared by both
 * file classes.
 */
#include "voxel/streaming/streaming_files.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data {

Codec::Codec() {
  RegistExternalizable(TypeOf<StreamingChunk>());
  RegistExternalizable(TypeOf<StreamingCube>());
  RegistExternalizable(TypeOf<StreamingCubeTemplate>());
  RegistExternalizable(TypeOf<StreamingTouchLayer>());
  RegistExternalizable(TypeOf<StreamingMesh>());
}

const Codec& Codec::Instance() {
  // Never deleted, so it outlives other statics.
  static const Codec& instance = *new Codec();
  return instance;
}

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
