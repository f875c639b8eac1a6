#pragma once

#include <array>
#include <vector>

#include "voxel/models/magica_voxel_file.h"

// The chunks that every ".vox" file may have: the frame of all chunks, the models, the palette and the old materials.
namespace QuarnCore::Voxel::Extensions::MagicaVoxel {

// Four letters, the sizes of its content and of its children, then both. Each must take exactly its size.
struct MagicaVoxelFile::Chunk {
  static constexpr int32_t kDeepest = 32;  // each level repeats the whole message of a failure

  virtual ~Chunk() = default;
  virtual std::string ToString() const { return ChunkID; }

  MagicaVoxelFile* Owner = nullptr;
  int32_t Depth = 0;  // the number of chunks around it
  std::string ChunkID;
  int32_t ContentBytes = 0;
  int32_t ChildrenBytes = 0;
  std::vector<Ref<Chunk>> Children;
  std::vector<Ref<ExtensionChunk>> Extensions;  // those of the children

  // Takes an id and makes its chunk, unread. False when no id is left.
  static bool TryPickChunk(IO::IInputStream& input, Ref<Chunk>& chunk);
  // All that follows the id.
  void Read(MagicaVoxelFile& meta, IO::IInputStream& input, int32_t depth = 0);
  // Takes nothing when the next chunk is no T.
  template <class T>
  static bool TryLoadChunkAs(IO::IInputStream& input, MagicaVoxelFile& file, Ref<T>& chunkT) {
    const auto isT = [](const Chunk& chunk) { return dynamic_cast<const T*>(&chunk) != nullptr; };
    chunkT = As<T>(LoadChunkIf(input, file, isT));
    return chunkT != nullptr;
  }

  // The children of a class in file order, and the first of them.
  template <class T>
  bool TryGetChildTypes(std::vector<Ref<T>>& values) const {
    values.clear();
    for (const Ref<Chunk>& child : Children) {
      if (Ref<T> value = As<T>(child)) values.push_back(std::move(value));
    }
    return !values.empty();
  }
  template <class T>
  bool TryGetChildAs(Ref<T>& value) const {
    std::vector<Ref<T>> values;
    value = TryGetChildTypes(values) ? values.front() : nullptr;
    return value != nullptr;
  }

 protected:
  // Each is called only when its size is above 0.
  virtual void ReadContent(IO::IInputStream&) {}
  virtual void InitChildren() {}

 private:
  static Ref<Chunk> LoadChunkIf(IO::IInputStream& input, MagicaVoxelFile& file, bool (*wanted)(const Chunk&));
  void ReadChildren(IO::IInputStream& input);
};

// Stands for every id that is not known.
struct MagicaVoxelFile::DummyChunk final : Chunk {
 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::ExtensionChunk : Chunk {};

struct MagicaVoxelFile::ChunkPack final : Chunk {
  int32_t NumModels = 0;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::ChunkSize final : Chunk {
  int32_t SizeX = 0;
  int32_t SizeY = 0;
  int32_t SizeZ = 0;

  std::string ToString() const override;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::Cube {
  uint8_t X, Y, Z, ColorIndex;

  std::string ToString() const;
};

struct MagicaVoxelFile::ChunkXYZI final : Chunk {
  int32_t NumVoxels = 0;
  std::vector<Cube> Voxels;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::Color {
  uint8_t R, G, B, A;

  uint32_t RGBA() const;
  uint32_t ARGB() const;
  void SetRGBA(uint32_t value);
  void SetARGB(uint32_t value);
  std::string ToString() const;
};

struct MagicaVoxelFile::ChunkRGBA final : Chunk {
  // The format's own, as ABGR words.
  static const std::array<uint32_t, 256> DefaultPalette;
  static Ref<ChunkRGBA> Default();

  // By colour index. Entry 0 is the last colour of the file, with its channels in reverse.
  std::array<Color, 256> Palette{};

  Color GetColor(int32_t index) const;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

struct MagicaVoxelFile::ChunkMATT final : Chunk {
  int32_t ID = 0;
  MaterialType MattType = MaterialType::_diffuse;  // as stored, also when it is none of the four
  float MaterialWeight = 0;
  bool IsPlastic = false;
  bool IsRoughness = false;
  bool IsSpecular = false;
  bool IsIOR = false;
  bool IsAttenuation = false;
  bool IsPower = false;
  bool IsGlow = false;
  bool IsisTotalPower = false;
  std::vector<float> NormalizedPropertyValue;

  std::string ToString() const override;

 protected:
  void ReadContent(IO::IInputStream& input) override;
};

// What its children make together. Without children all of it is none or empty.
struct MagicaVoxelFile::ChunkMain final : Chunk {
  Ref<ChunkPack> Pack;
  std::vector<Model> Models;
  Ref<ChunkRGBA> Palette;  // the default one when the file has none
  std::vector<Ref<ChunkMATT>> Materials;
  Ref<MagicaVoxelFile::SceneGraph> SceneGraph;

 protected:
  void InitChildren() override;

 private:
  void PairModels();
};

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
