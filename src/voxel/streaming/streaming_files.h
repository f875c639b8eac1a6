/*
 * Gives chunks and meshes a file format each. Both file classes only supply a head text and the
 * shared codec to their base, which does the streaming; the chunk or mesh to save is handed over
 * in the constructor through SetChunk.
 */
#pragma once

#include <string_view>

#include "io/files/file_head_struct.h"
#include "io/registry/message_factory_generator.h"
#include "voxel/streaming/streaming_chunk.h"
#include "voxel/streaming/streaming_mesh.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data {

// The registry of chunks, meshes and their parts.
class Codec final : public IO::MessageFactoryGenerator {
 public:
  // The message type of a mesh is this plus 0x80.
  static constexpr int32_t SCVX_MSGID = 0xFC0000;
  static const Codec& Instance();

 private:
  // Private, so that Instance is the one way to a codec.
  Codec();
};

// Both are saved and loaded as IO::FileHeadStruct says.
class StreamingVoxChunkFile final : public IO::ExternalizableFileHeadStruct<StreamingChunk> {
 public:
  static constexpr std::string_view FILE_HEAD = "SCVX";
  static constexpr std::string_view FILE_EXT = ".scvx";

  explicit StreamingVoxChunkFile(const Ref<StreamingChunk>& chunk = nullptr) { SetChunk(chunk); }

  // The qualified name is needed, since Codec alone means this method here.
  const IO::IExternalizableFactory* Codec() const override { return &Data::Codec::Instance(); }
  std::string Head() const override { return std::string(FILE_HEAD); }
};

class StreamingMeshFile final : public IO::ExternalizableFileHeadStruct<StreamingMesh> {
 public:
  static constexpr std::string_view FILE_HEAD = "SOBJ";
  static constexpr std::string_view FILE_EXT = ".sobj";

  explicit StreamingMeshFile(const Ref<StreamingMesh>& mesh = nullptr) { SetChunk(mesh); }

  const IO::IExternalizableFactory* Codec() const override { return &Data::Codec::Instance(); }
  std::string Head() const override { return std::string(FILE_HEAD); }
};

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
