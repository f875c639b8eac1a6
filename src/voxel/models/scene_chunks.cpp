/*
 * Decodes the chunks that place models in a scene and those for materials and layers. The input
 * names no field, so each ReadContent must take its fields in exactly the stored order, and a node
 * lets its base class read the id and attributes first. Dictionaries are kept whole as text, and
 * the known keys are also parsed into members. Nodes keep the ids of their children as plain
 * numbers; none is looked up while reading.
 */
#include "voxel/models/scene_chunks.h"

#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "io/input_stream.h"

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {
namespace {

constexpr int32_t kNumberBytes = 4;  // also the least of a text and of a dictionary

// A missing key and a key without a value both give nullopt, so callers have one case to handle.
Text ValueOfKey(const Properties& dict, std::string_view key) {
  const Text* value = dict.Find(key);
  return value ? *value : std::nullopt;
}

template <class T>
T NumberOfKey(const Properties& dict, std::string_view key) {
  const Text text = ValueOfKey(dict, key);
  return text ? ParseNumber<T>(*text) : 0;
}

MagicaVoxelFile::Frame ReadFrame(IO::IInputStream& input) {
  MagicaVoxelFile::Frame frame{MagicaVoxelFile::ReadDict(input)};
  uint8_t packed = 0;
  const Text rotation = ValueOfKey(*frame.FrameAttributes, "_r");
  // Only a reading that ends in Done turns the frame; with any other text the identity set by
  // Frame stays.
  if (rotation && ReadNumber(*rotation, packed) == NumberReading::Done) {
    frame.Rotation = MagicaVoxelFile::ReadRotation(packed);
  }
  if (const Text translation = ValueOfKey(*frame.FrameAttributes, "_t")) {
    ArrayList<int32_t> values;
    // The text "10 -5 3" gives X 10, Y -5 and Z 3; further pieces are parsed but dropped.
    for (const std::string_view piece : CUtils::Split(*translation, ' ')) values.Add(ParseNumber<int32_t>(piece));
    frame.Translation = {values[0], values[1], values[2]};
  }
  return frame;
}

// An unknown name falls through to _diffuse, and so does the empty one passed for a missing key.
MagicaVoxelFile::MaterialType MaterialTypeOf(std::string_view name) {
  using enum MagicaVoxelFile::MaterialType;
  for (const auto& [text, type] : {std::pair("_metal", _metal), {"_glass", _glass}, {"_emit", _emit}}) {
    if (CUtils::StringEqualsIgnoreCase(name, text)) return type;
  }
  return _diffuse;
}

}  // namespace

// ---- What they are made of ----

std::string MagicaVoxelFile::ReadString(IO::IInputStream& input) {
  std::string text(ReadCount(input, 1), '\0');
  input.GetRawData({reinterpret_cast<uint8_t*>(text.data()), text.size()});
  return text;
}

Ref<Properties> MagicaVoxelFile::ReadDict(IO::IInputStream& input) {
  // A pair is two texts, each with at least its own 4-byte length, hence 8 bytes.
  const int32_t count = ReadCount(input, 2 * kNumberBytes);
  auto dict = New<Properties>(count);
  for (int32_t i = 0; i < count; ++i) {
    // The key needs its own statement: C++ leaves the order of arguments open, so two reads inside
    // one call could swap key and value.
    std::string key = ReadString(input);
    dict->Add(std::move(key), ReadString(input));
  }
  return dict;
}

// Two bits give the column of each of the first two rows, three more the signs of all rows.
auto MagicaVoxelFile::ReadRotation(uint8_t rotation) -> Rotation {
  // The third row takes the lowest column that the first two leave free, at most 2. With 17, or
  // binary 10001, the columns are 1, 0 and 2 and the first row is negative: [0 -1 0], [1 0 0], [0
  // 0 1], a quarter turn that carries x to y.
  int columns[3] = {rotation & 3, rotation >> 2 & 3, 0};
  while (columns[2] == columns[0] || columns[2] == columns[1]) ++columns[2];
  const auto at = [&](int row, int column) -> float {
    if (columns[row] != column) return 0;
    return rotation & (0x10 << row) ? -1 : 1;
  };
  return {at(0, 0), at(0, 1), at(0, 2), at(1, 0), at(1, 1), at(1, 2), at(2, 0), at(2, 1), at(2, 2)};
}

std::string MagicaVoxelFile::Rotation::ToString() const {
  return FormatText("\n[{0} {1} {2}]\n[{3} {4} {5}]\n[{6} {7} {8}]", M11, M12, M13, M21, M22, M23, M31, M32, M33);
}

std::string MagicaVoxelFile::Translation::ToString() const {
  return FormatText("[{0} {1} {2}]", X, Y, Z);
}

std::string MagicaVoxelFile::ShapeModel::ToString() const {
  return FormatText("[ModelID:{0}]", ModelID);
}

// ---- Nodes ----

void MagicaVoxelFile::ISceneGraphNode::ReadContent(IO::IInputStream& input) {
  NodeID = input.GetS32();
  NodeAttributes = ReadDict(input);
}

std::string MagicaVoxelFile::ISceneGraphNode::ToString() const {
  return FormatText("{0}:{1}", ChunkID, NodeID);
}

void MagicaVoxelFile::ChunkTransformNode::ReadContent(IO::IInputStream& input) {
  ISceneGraphNode::ReadContent(input);
  ChildNodeID = input.GetS32();
  ReservedID = input.GetS32();
  LayerID = input.GetS32();
  NumOfFrames = ReadCount(input, kNumberBytes);
  for (int32_t i = 0; i < NumOfFrames; ++i) Frames.push_back(ReadFrame(input));
}

auto MagicaVoxelFile::ChunkTransformNode::FirstFrame() const -> const Frame& {
  // A chunk may declare no frames, and front() on an empty vector is undefined.
  if (Frames.empty()) ContainerErrors::IndexOutOfRange();
  return Frames.front();
}

void MagicaVoxelFile::ChunkGroupNode::ReadContent(IO::IInputStream& input) {
  ISceneGraphNode::ReadContent(input);
  NumOfChildren = ReadCount(input, kNumberBytes);
  for (int32_t i = 0; i < NumOfChildren; ++i) ChildrenID.push_back(input.GetS32());
}

void MagicaVoxelFile::ChunkShapeNode::ReadContent(IO::IInputStream& input) {
  ISceneGraphNode::ReadContent(input);
  NumOfModels = ReadCount(input, 2 * kNumberBytes);
  // Braces evaluate from left to right, so the id is read before the dictionary.
  for (int32_t i = 0; i < NumOfModels; ++i) Models.push_back({input.GetS32(), ReadDict(input)});
}

// ---- Materials and layers ----

void MagicaVoxelFile::ChunkMaterial::ReadContent(IO::IInputStream& input) {
  MaterialID = input.GetS32();
  MaterialAttributes = ReadDict(input);
  const Properties& dict = *MaterialAttributes;
  _type = MaterialTypeOf(ValueOfKey(dict, "_type").value_or(""));
  _weight = NumberOfKey<float>(dict, "_weight");
  _rough = NumberOfKey<float>(dict, "_rough");
  _spec = NumberOfKey<float>(dict, "_spec");
  _ior = NumberOfKey<float>(dict, "_ior");
  _att = NumberOfKey<float>(dict, "_att");
  _flux = NumberOfKey<float>(dict, "_flux");
  _plastic = NumberOfKey<float>(dict, "_plastic");
}

std::string MagicaVoxelFile::ChunkMaterial::ToString() const {
  return FormatText("{0}:{1}", ChunkID, MaterialID);
}

void MagicaVoxelFile::ChunkLayer::ReadContent(IO::IInputStream& input) {
  LayerID = input.GetS32();
  LayerAtrribute = ReadDict(input);
  ReservedID = input.GetS32();
  _name = ValueOfKey(*LayerAtrribute, "_name");
  // Only the number 1 hides a layer; a missing key counts as 0 and leaves it visible.
  _hidden = NumberOfKey<int32_t>(*LayerAtrribute, "_hidden") == 1;
}

std::string MagicaVoxelFile::ChunkLayer::ToString() const {
  return FormatText("{0}:{1}", ChunkID, LayerID);
}

}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
