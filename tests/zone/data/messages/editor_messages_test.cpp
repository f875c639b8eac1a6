/*
 * Checks the messages between editor and scene: their Base64 text in XML or binary form, the
 * classes XML may name, the layout and limits of height maps, and the arithmetic of brush colours
 * and flag bounds. The text tests go through EditorMessageDecoder, whose UseXML is shared static
 * state, while the height map is written and read directly.
 */
#include <gtest/gtest.h>

#include "core/text/encoding.h"
#include "zone/data/editor/editor_message_decoder.h"
#include "zone/data/editor/editor_to_scene.h"
#include "zone/data/editor/scene_to_editor.h"
#include "zone/data/messages/message_bytes.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

namespace {

TEST(EditorMessages, TravelAsXmlOrAsBytes) {
  const auto message = Made<EditorToScene::MsgSetScene>([](auto& m) { m.FileName = "场景"; });
  for (const bool xml : {false, true}) {
    // The flag is static and the loop ends with it true, so that value stays set for whatever runs
    // next in this process.
    EditorMessageDecoder::UseXML = xml;
    const std::string text = EditorMessageDecoder::EncodeMessage(message);
    EXPECT_TRUE(CUtils::FromBase64(text).starts_with(xml ? "<" : "\x01\x11"));
    EXPECT_EQ(Cast<EditorToScene::MsgSetScene>(EditorMessageDecoder::DecodeMessage(text))->FileName, "场景");
  }
}

TEST(EditorMessages, XmlCreatesOnlyWhatTheFactoryRegisters) {
  for (const std::string name : {"QuarnCore.FuncData.AffectBindings", "No.Such.Class"}) {
    EXPECT_THROW(EditorMessageDecoder::DecodeMessage(CUtils::ToBase64("<a type=\"" + name + "\"/>")), IOError);
  }
}

TEST(EditorMessages, AHeightMapGoesRowByRowAndIsBoundedByItsBytes) {
  using HeightMap = SceneToEditor::RspZoneHeightMapDataChanged;
  HeightMap map;
  map.HeightMapData = New<Array2D<float>>(2, 2);
  (*map.HeightMapData)(1, 0) = 2;
  // Two sizes come first, then the cells. Cell (1, 0) is the second one written, so the first
  // index runs fastest.
  EXPECT_EQ(BodyOf(map), "02 00 00 00 02 00 00 00 00 00 00 00 00 00 00 40 00 00 00 00 00 00 00 00");
  map.HeightMapData = New<Array2D<float>>(300, 300);
  (*map.HeightMapData)(299, 1) = 2;
  EXPECT_EQ(*Travelled(map)->HeightMapData, *map.HeightMapData);
  map.HeightMapData = New<Array2D<float>>(0, 5);
  // A map with a size of 0 has no cells and comes back as null.
  EXPECT_EQ(Travelled(map)->HeightMapData, nullptr);
  // The sizes promise 1.6 billion cells, 6.4 GB of floats, but no cell bytes follow, so reading
  // must end with the input.
  EXPECT_THROW(ReadFrom<HeightMap>([](auto& output) { output.PutS32(40000), output.PutS32(40000); }), EOFException);
}

TEST(EditorMessages, BrushColoursAndBounds) {
  using Brush = EditorToScene::MsgSetTerrainBrush;
  // The channels run red, green, blue, alpha, so the default colour is 0x7F00FF00.
  EXPECT_EQ(Brush::ToRGBA_F(Brush().ARGB), (Brush::Channels{0, 1, 0, 127.f / 255}));
  for (int32_t level = 0; level < 256; ++level) {
    // Alpha and blue climb while red falls, so these three pass through all 256 levels and none
    // may be lost to rounding.
    const int32_t colour = level << 24 | (255 - level) << 16 | level;
    ASSERT_EQ(Brush::FromRGBA_F(Brush::ToRGBA_F(colour)), colour);
  }

  SceneToEditor::RspZoneFlagBathChanged painted;
  int32_t minX, minY, maxX, maxY;
  EXPECT_FALSE(painted.TryGetBounds(minX, minY, maxX, maxY));
  *painted.Flags = {New<SceneToEditor::RspZoneFlagChanged>(4, -2, 0), New<SceneToEditor::RspZoneFlagChanged>(1, 3, 0)};
  EXPECT_TRUE(painted.TryGetBounds(minX, minY, maxX, maxY));
  // The bounds include the painted cells, and each limit is found on its own: the corner (1, -2)
  // joins values of two cells.
  EXPECT_EQ(std::tuple(minX, minY, maxX, maxY), std::tuple(1, -2, 4, 3));
}

}  // namespace

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
