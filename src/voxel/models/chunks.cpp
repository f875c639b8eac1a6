/*
 * Reads the tree of chunks in a ".vox" file and fills in models, palette and old materials. An id
 * picks the class, Read takes both sizes, then the content, then the children, which go through
 * Read in turn. Once all children of a chunk are read, InitChildren lets it combine them; the main
 * chunk does so to pair sizes with voxels and to build its scene graph.
 */
#include "voxel/models/chunks.h"

#include "core/nesting.h"
#include "core/numbers/colors.h"
#include "core/text/text_arg.h"
#include "io/input_stream.h"
#include "io/io_util.h"

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {
namespace {

constexpr int32_t kIdBytes = 4;

// Reads a block of a declared size, and names the chunk in any failure.
void ReadSizedBlock(IO::IInputStream& input, int32_t size, const char* failure, const std::string& id,
                    FunctionRef<void()> read) {
  // A size of 0 or less skips the block, and `read` is not called.
  if (size <= 0) return;
  try {
    input.Demand(size);
    const auto check = IO::IOUtil::BeginValidateBodySize(input, size);
    read();
    // Ended inside the try, so that a wrong size is also reported with the chunk's id.
    check.Dispose();
  } catch (const std::exception& error) {
    // Each enclosing chunk wraps the message again, so it names the chunks from the outermost
    // inwards.
    throw IOError(failure + id + " Inner:" + error.what(), std::current_exception());
  }
}

// Nothing, a cube of colours without black, then ramps of red, green, blue and grey.
constexpr std::array<uint32_t, 256> MakeDefaultPalette() {
  constexpr uint32_t kOpaque = 0xFF000000;
  std::array<uint32_t, 256> palette{};
  size_t next = 1;
  // Counts down in base 6, with red as the highest digit but the lowest byte. 215 is 5, 5, 5 and
  // gives white at index 1; 214 gives 0xFFCCFFFF at index 2. Stopping before 0 leaves out black.
  for (uint32_t i = 215; i > 0; --i) palette[next++] = kOpaque | (i / 36 | (i / 6 % 6) << 8 | (i % 6) << 16) * 0x33;
  for (const uint32_t channels : {0x000001, 0x000100, 0x010000, 0x010101}) {
    // The product copies the level into each chosen byte: 0x010101 * 0xEE = 0xEEEEEE. The four
    // ramps of ten fill indexes 216 to 255.
    for (const uint32_t level : {0xEE, 0xDD, 0xBB, 0xAA, 0x88, 0x77, 0x55, 0x44, 0x22, 0x11}) {
      palette[next++] = kOpaque | channels * level;
    }
  }
  return palette;
}

}  // namespace

// ---- The frame ----

bool MagicaVoxelFile::Chunk::TryPickChunk(IO::IInputStream& input, Ref<Chunk>& chunk) {
  chunk = nullptr;
  if (input.Length() - input.Position() < kIdBytes) return false;
  std::string id = ReadLetters(input);
  const auto create = CHUNK_TYPES().Get(id);
  // An unknown id still counts as picked, so that its chunk can be read past.
  chunk = create ? create() : Ref<Chunk>(New<DummyChunk>());
  chunk->ChunkID = std::move(id);
  return true;
}

auto MagicaVoxelFile::Chunk::LoadChunkIf(IO::IInputStream& input, MagicaVoxelFile& file, bool (*wanted)(const Chunk&))
    -> Ref<Chunk> {
  const int64_t start = input.Position();
  Ref<Chunk> chunk;
  if (!TryPickChunk(input, chunk) || !wanted(*chunk)) {
    // The id has been taken by now, so the position goes back for the caller to try something
    // else.
    input.SetPosition(start);
    return nullptr;
  }
  chunk->Read(file, input);
  return chunk;
}

void MagicaVoxelFile::Chunk::Read(MagicaVoxelFile& meta, IO::IInputStream& input, int32_t depth) {
  Owner = &meta;
  Depth = depth;
  ContentBytes = input.GetS32();
  ChildrenBytes = input.GetS32();
  ReadSizedBlock(input, ContentBytes, "LoadChunkContentError:", ChunkID, [&] { ReadContent(input); });
  ReadSizedBlock(input, ChildrenBytes, "LoadChunkChildrenError:", ChunkID, [&] { ReadChildren(input); });
}

void MagicaVoxelFile::Chunk::ReadChildren(IO::IInputStream& input) {
  // Tested before any child is read, which bounds the recursion through Read.
  CheckNesting<IOError>(Depth + 1, kDeepest);
  const int64_t end = input.Position() + ChildrenBytes;
  // One to three bytes at the end cannot hold an id; they stay unread and are left to the size
  // check around this call.
  for (Ref<Chunk> child; end - input.Position() >= kIdBytes && TryPickChunk(input, child);) {
    child->Read(*Owner, input, Depth + 1);
    Children.push_back(child);
  }
  TryGetChildTypes(Extensions);
  InitChildren();
}

void MagicaVoxelFile::DummyChunk::ReadContent(IO::IInputStream& input) {
  // Moves over the content so that the size check holds. Children of an unknown chunk are still
  // read as usual.
  input.SetPosition(input.Position() + ContentBytes);
}

// ---- Models ----

void MagicaVoxelFile::ChunkMain::InitChildren() {
  PairModels();
  if (!TryGetChildAs(Palette)) Palette = ChunkRGBA::Default();
  TryGetChildTypes(Materials);
  // Comes last because it is given this chunk, whose models, palette and materials are set by
  // then.
  SceneGraph = LoadSceneGraph(*this);
}

void MagicaVoxelFile::ChunkMain::PairModels() {
  if (TryGetChildAs(Pack)) {
    // A loose limit, as a model takes more than one byte of the children; it keeps a wild count
    // from reaching resize.
    if (Pack->NumModels < 0 || Pack->NumModels > ChildrenBytes) ContainerErrors::WrongLength();
    Models.resize(Pack->NumModels);
  }
  std::vector<Ref<ChunkSize>> sizes;
  std::vector<Ref<ChunkXYZI>> voxels;
  if (!TryGetChildTypes(sizes) || !TryGetChildTypes(voxels)) return;
  if (!Pack) Models.resize(sizes.size());
  // Surplus chunks are ignored but missing ones fail: a pack of 2 accepts 3 sizes, a pack of 3
  // does not accept 2. The pairing goes by file order.
  if (Models.size() > sizes.size() || Models.size() > voxels.size()) ContainerErrors::IndexOutOfRange();
  for (size_t i = 0; i < Models.size(); ++i) {
    Models[i] = {sizes[i].get(), voxels[i].get()};
    Owner->CountVoxels(Models[i]);
  }
}

void MagicaVoxelFile::ChunkPack::ReadContent(IO::IInputStream& input) {
  NumModels = input.GetS32();
}

void MagicaVoxelFile::ChunkSize::ReadContent(IO::IInputStream& input) {
  for (int32_t* size : {&SizeX, &SizeY, &SizeZ}) *size = input.GetS32();
}

std::string MagicaVoxelFile::ChunkSize::ToString() const {
  return FormatText("{0}:{1} {2} {3}", ChunkID, SizeX, SizeY, SizeZ);
}

void MagicaVoxelFile::ChunkXYZI::ReadContent(IO::IInputStream& input) {
  NumVoxels = ReadCount(input, sizeof(Cube));
  Voxels.resize(NumVoxels);
  for (Cube& cube : Voxels) cube = input.GetFixed<Cube>();
}

std::string MagicaVoxelFile::Cube::ToString() const {
  return FormatText("[X:{0} Y:{1} Z:{2} C:{3}]", X, Y, Z, ColorIndex);
}

// ---- Colours and materials ----

uint32_t MagicaVoxelFile::Color::RGBA() const {
  return Colors::EncodeRGBA(R, G, B, A);
}

uint32_t MagicaVoxelFile::Color::ARGB() const {
  return Colors::EncodeARGB(R, G, B, A);
}

void MagicaVoxelFile::Color::SetRGBA(uint32_t value) {
  Colors::DecodeRGBA(value, R, G, B, A);
}

void MagicaVoxelFile::Color::SetARGB(uint32_t value) {
  Colors::DecodeARGB(value, R, G, B, A);
}

std::string MagicaVoxelFile::Color::ToString() const {
  return FormatText("[R:{0} G:{1} B:{2} A:{3}]", R, G, B, A);
}

constinit const std::array<uint32_t, 256> MagicaVoxelFile::ChunkRGBA::DefaultPalette = MakeDefaultPalette();

auto MagicaVoxelFile::ChunkRGBA::Default() -> Ref<ChunkRGBA> {
  auto chunk = New<ChunkRGBA>();
  for (size_t i = 0; i < DefaultPalette.size(); ++i) {
    Color& color = chunk->Palette[i];
    // The default words hold red in the lowest byte, hence ABGR here.
    Colors::DecodeABGR(DefaultPalette[i], color.R, color.G, color.B, color.A);
  }
  return chunk;
}

auto MagicaVoxelFile::ChunkRGBA::GetColor(int32_t index) const -> Color {
  if (static_cast<size_t>(index) >= Palette.size()) ContainerErrors::IndexOutOfRange();
  return Palette[index];
}

void MagicaVoxelFile::ChunkRGBA::ReadContent(IO::IInputStream& input) {
  // The first colour in the file belongs to index 1, so a voxel's colour index can be used as it
  // is.
  for (size_t i = 1; i < Palette.size(); ++i) Palette[i] = input.GetFixed<Color>();
  Palette[0].SetRGBA(input.GetU32());
}

void MagicaVoxelFile::ChunkMATT::ReadContent(IO::IInputStream& input) {
  // The four fields below, at 4 bytes each.
  constexpr int32_t kFixedBytes = 16;
  ID = input.GetS32();
  MattType = static_cast<MaterialType>(input.GetS32());
  MaterialWeight = input.GetF32();
  uint32_t bits = input.GetU32();
  // The order of this list is the order of the bits, lowest first: 0x05 sets IsPlastic and
  // IsSpecular.
  for (bool* flag :
       {&IsPlastic, &IsRoughness, &IsSpecular, &IsIOR, &IsAttenuation, &IsPower, &IsGlow, &IsisTotalPower}) {
    *flag = bits & 1;
    bits >>= 1;
  }
  // The number of values comes from the size, not from the flags: 24 bytes of content leave 2.
  for (int32_t left = (ContentBytes - kFixedBytes) / 4; left > 0; --left) {
    NormalizedPropertyValue.push_back(input.GetF32());
  }
}

std::string MagicaVoxelFile::ChunkMATT::ToString() const {
  return FormatText("{0}:{1}", ChunkID, ID);
}

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
