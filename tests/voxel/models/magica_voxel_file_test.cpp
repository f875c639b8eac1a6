/*
 * Builds voxel files in memory from small byte-writing helpers, loads them and checks what the
 * loader made of them. The helpers nest: numbers and dictionaries form the content, content and
 * children form a chunk, and FileOf wraps the chunks in a header and a MAIN chunk. Visits then
 * turns a loaded file into text, first the voxels with their colours, then the box of each model.
 * The later tests feed in broken scenes and damaged bytes, which must end in a load or in an
 * exception of the library's own.
 */
#include <gtest/gtest.h>

#include "core/text/text_arg.h"
#include "geometry/shapes/bounding_box.h"
#include "voxel/models/scene_graph.h"

namespace QuarnCore::Voxel::Extensions::MagicaVoxel {
namespace {

using File = MagicaVoxelFile;
using Dict = std::vector<std::pair<std::string, std::string>>;

std::string Ints(const std::vector<int32_t>& numbers) {
  std::string bytes;
  // Copies the number as it lies in memory, so the files come out right on a little-endian
  // machine.
  for (const int32_t& number : numbers) bytes.append(reinterpret_cast<const char*>(&number), 4);
  return bytes;
}
std::string SizeOf(const auto& items) {
  return Ints({static_cast<int32_t>(items.size())});
}
std::string DictOf(const Dict& dict) {
  std::string bytes = SizeOf(dict);
  for (const auto& [key, value] : dict) bytes += SizeOf(key) + key + SizeOf(value) + value;
  return bytes;
}
// Both sizes come before the content, and the size of the children includes their own headers.
std::string ChunkOf(const std::string& id, const std::string& content, const std::string& children = "") {
  return id + SizeOf(content) + SizeOf(children) + content + children;
}
// A cube with voxels of colours 1 and 2 in two opposite corners.
std::string ModelOf(int32_t size) {
  // A voxel is one number with x in the lowest byte and the colour in the highest. For size 3 the
  // second is 0x02020202: x, y and z 2, colour 2.
  return ChunkOf("SIZE", Ints({size, size, size})) +
         ChunkOf("XYZI", Ints({2, 1 << 24, (2 << 24) + (size - 1) * 0x10101}));
}
// The 0 after the id is an empty dictionary, and the last 1 announces the single frame that
// follows.
std::string TransformOf(int32_t id, int32_t child, const Dict& frame = {}) {
  return ChunkOf("nTRN", Ints({id, 0, child, -1, 0, 1}) + DictOf(frame));
}
std::string GroupOf(int32_t id, const std::vector<int32_t>& children) {
  return ChunkOf("nGRP", Ints({id, 0}) + SizeOf(children) + Ints(children));
}
std::string ShapeOf(int32_t id, int32_t model) {
  return ChunkOf("nSHP", Ints({id, 0, 1, model, 0}));
}
std::string FileOf(const std::string& children, const std::string& content = "") {
  return "VOX " + Ints({150}) + ChunkOf("MAIN", content, children);
}
Ref<File> LoadBytes(const std::string& bytes) {
  return File::Load(New<Array<uint8_t>>(bytes));
}

std::string Visits(const File& file) {
  std::string text;
  file.ForEachVoxels(
      [&](const File::VisitCube& c) { text += FormatText("{0},{1},{2}:{3} ", c.X, c.Y, c.Z, c.ColorIndex); });
  file.ForEachModels([&](const File::VisitModel& m) {
    text += FormatText("[{0},{1},{2} {3},{4},{5}]", m.X1, m.Y1, m.Z1, m.X2, m.Y2, m.Z2);
  });
  return text;
}

// Groups inside one another, each naming the next so many times.
std::string NestedGroups(int32_t levels, size_t times) {
  // Transforms get even ids and groups the odd ids after them; the last group is empty. With two
  // references each, every level doubles the visits: 16 levels store 32 nodes but lead to 65535
  // visits of transforms.
  std::string nodes;
  for (int32_t id = 0; id < 2 * levels; id += 2) {
    nodes += TransformOf(id, id + 1) + GroupOf(id + 1, std::vector<int32_t>(id + 2 < 2 * levels ? times : 0, id + 2));
  }
  return nodes;
}

TEST(MagicaVoxelFileTest, AnotherKindOfFileIsNoError) {
  const auto wrongHead = LoadBytes("VOXW" + Ints({150}));
  EXPECT_FALSE(wrongHead->Head || wrongHead->Main);
  const auto noMain = LoadBytes("VOX " + Ints({7}) + ModelOf(1));
  EXPECT_TRUE(noMain->Version == 7 && !noMain->Main);
  const auto empty = LoadBytes(FileOf(""));
  EXPECT_FALSE(empty->Main->Palette || empty->HasExtension());
  EXPECT_EQ(empty->GetAABB().Max.X, -2147483648.f);
}

TEST(MagicaVoxelFileTest, PairsModelsAndWalksThemFlat) {
  const std::string unknown = ChunkOf("rO\xE9J", "abc", ChunkOf("NOTE", "x"));
  // PACK announces one model, so the second SIZE and XYZI pair is left out of the count. The group
  // has no transform above it, and the models are walked without a scene.
  const auto file = LoadBytes(FileOf(ChunkOf("PACK", Ints({1})) + unknown + ModelOf(3) + ModelOf(2) + GroupOf(0, {})));
  EXPECT_EQ(file->Main->Children.size(), 7u);
  EXPECT_EQ(file->Main->Children[1]->ToString(), "rOéJ");
  EXPECT_EQ(file->Main->Children[1]->Children.size(), 1u);
  EXPECT_EQ(file->TotalVoxelCount, 2);
  // x and y are moved back by half the size, 3 / 2 = 1, but z is not, and the box keeps its corner
  // at 0.
  EXPECT_EQ(Visits(*file), "-1,-1,0:1 1,1,2:2 [0,0,0 2,2,2]");
  EXPECT_EQ(LoadBytes(FileOf(ModelOf(3) + ModelOf(2)))->TotalVoxelCount, 4);
  EXPECT_THROW(Visits(*LoadBytes(FileOf(ChunkOf("PACK", Ints({1}))))), NullReferenceError);
}

TEST(MagicaVoxelFileTest, ReadsPalettesMaterialsAndLayers) {
  const auto standard = LoadBytes(FileOf(ModelOf(1)))->Main->Palette;
  for (const auto& [index, rgba] :
       {std::pair(0, 0u), {2, 0xFFFFCCFFu}, {215, 0x000033FFu}, {226, 0x00EE00FFu}, {255, 0x111111FFu}}) {
    EXPECT_EQ(standard->GetColor(index).RGBA(), rgba);
  }
  const auto file = LoadBytes(FileOf(ChunkOf("RGBA", Ints(std::vector(256, 0x04030201))) +
                                     ChunkOf("MATT", Ints({5, 2, 0, 0x82, 0x3F800000, 0})) +
                                     ChunkOf("MATL", Ints({6}) + DictOf({{"_type", "_METAL"}, {"_ior", "0.5"}})) +
                                     ChunkOf("LAYR", Ints({7}) + DictOf({{"_hidden", "1"}}) + Ints({-1}))));
  EXPECT_EQ(file->Main->Palette->GetColor(0).ToString(), "[R:4 G:3 B:2 A:1]");
  // The number is stored as the bytes 1, 2, 3, 4 for red, green, blue and alpha, which as ARGB is
  // 0x04010203.
  EXPECT_EQ(file->Main->Palette->GetColor(1).ARGB(), 0x04010203u);
  const auto& old = *file->Main->Materials.at(0);
  // 0x82 sets bits 1 and 7, roughness and total power, so exactly two floats follow; 0x3F800000 is
  // 1.0.
  EXPECT_TRUE(old.MattType == File::MaterialType::_glass && !old.IsPlastic && old.IsRoughness && old.IsisTotalPower);
  EXPECT_EQ(old.NormalizedPropertyValue, (std::vector{1.f, 0.f}));
  const auto material = Cast<File::ChunkMaterial>(file->Main->Extensions.at(0));
  EXPECT_TRUE(material->_type == File::MaterialType::_metal && material->_ior == 0.5f && material->_flux == 0);
  const auto layer = Cast<File::ChunkLayer>(file->Main->Extensions.at(1));
  EXPECT_TRUE(layer->_hidden && !layer->_name);
}

TEST(MagicaVoxelFileTest, UnpacksRotations) {
  EXPECT_EQ(File::ReadRotation(4), File::Rotation::Identy);
  // 0x11 holds column 1 for the first row in bits 0 and 1, column 0 for the second in bits 2 and
  // 3, and the first row's minus sign in bit 4. The third row takes the column left over.
  EXPECT_EQ(File::ReadRotation(0x11), (File::Rotation{0, -1, 0, 1, 0, 0, 0, 0, 1}));
  // Both column fields hold 3, which is no column, so the first two rows stay zero.
  EXPECT_EQ(File::ReadRotation(0x5F), (File::Rotation{0, 0, 0, 0, 0, 0, -1, 0, 0}));
}

TEST(MagicaVoxelFileTest, PlacesModelsThroughTheScene) {
  // Rotation 17 turns x towards y, so the root's move of 10 along x ends up along y for both
  // copies. The fourth number in its translation has no effect, and 300 does not fit a byte and
  // leaves the first copy unturned.
  const auto file = LoadBytes(FileOf(ModelOf(2) + TransformOf(0, 1, {{"_t", "10 0 0 9"}, {"_r", "17"}}) +
                                     GroupOf(1, {2, 3}) + TransformOf(2, 4, {{"_t", "0 0 5"}, {"_r", "300"}}) +
                                     TransformOf(3, 4, {{"_r", "17"}}) + ShapeOf(4, 0)));
  EXPECT_EQ(file->TotalVoxelCount, 4);
  // A turned model keeps its two corners in turned order, so X1 can be greater than X2, as in the
  // second box.
  EXPECT_EQ(Visits(*file), "-1,9,4:1 0,10,5:2 0,9,-1:1 -1,10,0:2 [-1,9,4 1,11,6][1,9,-1 -1,11,1]");
  EXPECT_EQ(file->GetAABB(), Geometry::BoundingBox({-1, 9, -1}, {1, 11, 6}));
  // Trimmed to the voxels themselves, from the smallest coordinates visited to the largest.
  EXPECT_EQ(file->GetTrimAABB(), Geometry::BoundingBox({-1, 9, -1}, {0, 10, 5}));
}

TEST(MagicaVoxelFileTest, LeavesOutBranchesThatLeadNowhereOrBack) {
  // Of the six children only 2 leads to the model: 0 is the root again, 99 and the 98 behind 3 do
  // not exist, 4 is a shape without its transform, and 5 leads to another transform.
  const auto file = LoadBytes(FileOf(ModelOf(3) + TransformOf(0, 1) + GroupOf(1, {0, 99, 4, 2, 3, 5}) +
                                     TransformOf(2, 4) + TransformOf(3, 98) + ShapeOf(4, 0) + TransformOf(5, 2)));
  EXPECT_EQ(file->Main->SceneGraph->GroupChilds.size(), 3u);
  EXPECT_EQ(Visits(*file), "-1,-1,-1:1 1,1,1:2 [-1,-1,-1 1,1,1]");
}

TEST(MagicaVoxelFileTest, NamesTheChunksOfAFailure) {
  const std::string inMain = "LoadChunkChildrenError:MAIN Inner:";
  std::string deep;
  for (int i = 0; i < 40; ++i) deep = ChunkOf("NOTE", "", deep);
  // Each text need only occur somewhere in the message, which names the chunks from the outside
  // in. A MATT without property bits reads four numbers, hence 16 of its 19 bytes.
  const std::pair<std::string, std::string> cases[] = {
      {FileOf("", "ab"), "LoadChunkContentError:MAIN Inner:Validate BodySize Error : expect:2 != readed:0"},
      {FileOf(ChunkOf("XYZI", Ints({INT32_MAX}))), inMain + "LoadChunkContentError:XYZI Inner:EOF"},
      {FileOf(ChunkOf("XYZI", Ints({-1}))), "LoadChunkContentError:XYZI"},
      {FileOf("NOTE" + Ints({99, 0})), "LoadChunkContentError:NOTE Inner:EOF"},
      {FileOf(ChunkOf("MATT", std::string(19, 0))), "expect:19 != readed:16"},
      {FileOf(ChunkOf("PACK", Ints({2})) + ModelOf(1)), inMain},
      {FileOf(ChunkOf("PACK", Ints({INT32_MAX}))), inMain},
      {FileOf(TransformOf(0, 1, {{"_t", "1  2 3"}})), "LoadChunkContentError:nTRN"},
      {FileOf(TransformOf(0, 1, {{"_t", "1 2"}})), "LoadChunkContentError:nTRN"},
      {FileOf(TransformOf(0, 1, {{"a", ""}, {"a", ""}})), "LoadChunkContentError:nTRN"},
      {FileOf(TransformOf(0, 1) + ShapeOf(0, 0)), inMain},
      {FileOf(ModelOf(1) + TransformOf(0, 1) + ShapeOf(1, 1)), inMain},
      {FileOf(deep), "Nesting overflow : > 32"},
      {FileOf(NestedGroups(600, 1)), "Nesting overflow"},
      {FileOf(NestedGroups(60, 2)), "too many nodes"},
      {FileOf(ChunkOf("MAIN", "", NestedGroups(16, 2))), "too many nodes"},
  };
  for (const auto& [bytes, expected] : cases) {
    try {
      LoadBytes(bytes);
      ADD_FAILURE() << expected;
    } catch (const IOError& error) {
      EXPECT_NE(error.Message().find(expected), std::string::npos) << error.Message();
    }
  }
}

TEST(MagicaVoxelFileTest, DamagedFilesLoadOrFail) {
  const std::string whole = FileOf(ChunkOf("PACK", Ints({1})) + ModelOf(2) + TransformOf(0, 1, {{"_t", "1 2 3"}}) +
                                   GroupOf(1, {2}) + TransformOf(2, 3) + ShapeOf(3, 0));
  // Keeps what the loader prints about so many broken files out of the test log; it has to be
  // ended again after the loop.
  testing::internal::CaptureStdout();
  int loads = 0, failures = 0;
  for (size_t offset = 0; offset < whole.size(); ++offset) {
    for (const char byte : {'\0', '\x7F', '\xFF'}) {
      try {
        Visits(*LoadBytes(std::string(whole).replace(offset, 1, 1, byte)));
        ++loads;
      } catch (const Exception&) {
        ++failures;
      }
    }
  }
  testing::internal::GetCapturedStdout();
  EXPECT_TRUE(loads > 100 && failures > 100);
}

}  // namespace
}  // namespace QuarnCore::Voxel::Extensions::MagicaVoxel
