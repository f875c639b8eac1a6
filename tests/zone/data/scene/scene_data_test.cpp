/*
 * Checks how a scene and its parts are stored, searched and merged. Most tests build a scene in
 * memory through Place, push it through a stream, a text grid or Combine, and compare the result
 * with the source. The byte tests take their codec from the current factory, while the terrain
 * stream test works on plain numbers without one. Failures are tested along with results: damaged
 * grids and counts must throw, and a refused merge must leave its target as it was.
 */
#include "zone/data/scene/scene_data.h"

#include <gtest/gtest.h>

#include "io/memory_streams.h"
#include "support/zone_data/random_records.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/scene/scene_merge.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/data/templates/template_manager.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {
namespace {

const IO::IExternalizableFactory* SceneCodec() {
  return &ZoneDataFactory::Factory().PersistCodec();
}

// Adds a new record to the list and returns the list's own handle to it, so later changes through
// the result also change the scene.
template <class T>
Ref<T> Place(const Ref<ArrayList<Ref<T>>>& list, const char* name) {
  list->Add(New<T>());
  list->end()[-1]->Name = name;
  return list->end()[-1];
}

// Writes the scene in both forms, then reads the full bytes with the client's reader. That works
// only while the client's fields come first in the full form, so a field added for the server has
// to go behind them.
TEST(SceneData, TheClientsFormIsTheBeginningOfTheFullOneAndKnowsAllNumberedRecords) {
  const auto scene = RandomRecords(3).Make<SceneData>();
  const auto spawner = New<SpawnUnitAbilityData>();
  spawner->SpawnEffect = New<LaunchEffect>();
  Place(scene->Regions, "nest")->Abilities->Add(spawner);
  IO::MemoryOutputStream full(SceneCodec()), client(SceneCodec());
  scene->WriteExternal(full);
  scene->WriteExternalByClient(client);

  IO::MemoryStream bytes(full.Buffer()->ToArray());
  IO::InputStream input(&bytes, SceneCodec());
  SceneData read;
  read.ReadExternalByClient(input);
  // The reader must stop within the longer bytes exactly where the client's form would have ended.
  EXPECT_EQ(input.Position(), client.Length());
  EXPECT_EQ(AllFieldsOf(read.Regions), AllFieldsOf(scene->Regions));
  EXPECT_EQ(read.Events->Count(), 0);
  EXPECT_EQ(read.Terrain->TerrainTextData, "");
  // The height comes from the stored counts and cell size, so it is known although no cell matrix
  // was read.
  EXPECT_EQ(read.ZoneData()->TotalHeight(), scene->Terrain->TotalHeight());
  EXPECT_FALSE(read.ZoneData()->TerrainMatrix());
  // The effect sits two levels below its region, in an ability's field, so the collection of
  // numbered records has to descend that far.
  EXPECT_EQ(read.GetSerialDatas()->end()[-1]->SerialNumber(), spawner->SpawnEffect->SerialNumber());
}

// A new event already holds entries. Reading must replace them: if the clone kept its
// constructor's actions, the cleared list would come back filled.
TEST(SceneData, AReadEventHoldsOnlyWhatWasStored) {
  ZoneEvent event;
  EXPECT_EQ(event.EventConditions()->Count(), 1);
  event.EventActions()->Clear();
  EXPECT_EQ(event.Clone()->EventActions()->Count(), 0);
}

// Two enabled regions start force 1, and the later one wins. Force 2 has just a disabled region,
// so the map by force has one entry. The plain list filters nothing: early gives 1, late gives 2
// for its doubled ability and off gives 1, together 4.
TEST(SceneData, StartRegions) {
  SceneData scene;
  EXPECT_EQ(scene.GetTestActorTemplateID(nullptr), 0);
  const auto startAt = [&](const char* name, int32_t force, int32_t actor) {
    auto start = New<PlayerStartAbilityData>();
    start->START_Force = force;
    start->TestActorTemplateID = actor;
    Place(scene.Regions, name)->Abilities->Add(start);
    return scene.Regions->end()[-1];
  };
  startAt("early", 1, 7);
  const auto late = startAt("late", 1, 8);
  startAt("off", 2, 8)->Enable = false;
  late->Abilities->Add((*late->Abilities)[0]);
  EXPECT_EQ(scene.GetStartRegions().Count(), 1);
  EXPECT_EQ(scene.GetStartRegions().Get(1), late);
  EXPECT_EQ(scene.GetStartRegionsList().Count(), 4);

  TemplateManager templates;
  Ref<RegionData> region;
  Ref<PlayerStartAbilityData> start;
  Ref<UnitInfo> info;
  // No template is loaded yet, so the search fails and leaves the start handle null.
  EXPECT_FALSE(scene.TryGetTestUnit(templates, region, start, info, nullptr));
  EXPECT_FALSE(start);
  const auto actor = New<UnitInfo>();
  actor->ID = 8;
  templates.AddTemplateData(actor);
  ASSERT_TRUE(scene.TryGetTestUnit(templates, region, start, info, nullptr));
  EXPECT_EQ(region, late);
  // The result is a changed copy: it becomes a player, while the stored template stays a monster.
  EXPECT_EQ(info->UType, UnitInfo::UnitType::TYPE_PLAYER);
  EXPECT_EQ(actor->UType, UnitInfo::UnitType::TYPE_MONSTER);
}

TEST(SceneObjects, AreFoundAndChangedByName) {
  SceneData scene;
  Place(scene.Points, "twin");
  const auto wall = Place(scene.Decorations, "twin");
  // Both a point and a decoration are called "twin", and the decoration is the one found. Names
  // are compared with their case.
  EXPECT_EQ(scene.GetFlagByName("twin"), wall);
  EXPECT_FALSE(scene.GetFlagByName("Twin"));
  EXPECT_TRUE(wall->SetObjectField("X", 2.5f));
  // A value of the wrong type is refused and the field keeps 2.5, as the read below shows.
  EXPECT_FALSE(wall->SetObjectField("X", "far"));
  EXPECT_FALSE(wall->SetObjectField("Nothing", 1));
  EXPECT_EQ(wall->GetObjectField("X"), Any(2.5f));
  EXPECT_FALSE(wall->GetAbilitiesOf<AbilityData>());
}

// With X 1, W 4 and a height of 10, the rectangle runs from 1 - 2 = -1 and from -5. The strip
// instead lays the 10 along x, from -4 to 6, and takes half of W as its r_wide.
TEST(SceneObjects, ADecorationHasAShapeAndTiles) {
  DecorationData wall;
  wall.X = 1;
  wall.W = 4;
  wall.GridSizeW = wall.GridSizeH = 2;
  const auto tiles = [&](DecorationData::Shape shape) {
    wall.RegionType = shape;
    ArrayList<Geometry::Vector2> points;
    wall.GetResourcePoints(points);
    return points;
  };
  EXPECT_EQ(tiles(DecorationData::Shape::ROUND).Count(), 21);
  // Tiles run along x first. With tiles of 2 the first row has centres (0, -4) and (2, -4), so the
  // third tile opens the next row at (0, -2).
  EXPECT_EQ(tiles(DecorationData::Shape::RECTANGLE)[2], Geometry::Vector2(0, -2));
  const auto rect = Cast<Data::ShapeRect>(wall.ToZoneShape());
  EXPECT_EQ(std::tie(rect->x, rect->y, rect->w, rect->h), std::tuple(-1, -5, 4, 10));
  EXPECT_EQ(tiles(DecorationData::Shape::STRIP)[2], Geometry::Vector2(-2, 0));
  const auto strip = Cast<Data::ShapeStripWidth>(wall.ToZoneShape());
  EXPECT_EQ(std::tie(strip->sx, strip->dx, strip->r_wide), std::tuple(-4, 6, 2));
  // The count of such thin tiles is far beyond 32 bits and must throw before it is used as a
  // number of steps.
  wall.GridSizeH = 1e-30f;
  EXPECT_THROW(tiles(DecorationData::Shape::STRIP), OverflowError);
}

// The matrix is stored column by column, the text row by row. The cells 1, 10, 2, -1 are therefore
// written as {1,2} and {A,FFFFFFFF}, with -1 as its unsigned 32-bit pattern.
TEST(TerrainData, TheGridIsATextOfHexadecimalRows) {
  auto grid = New<ZoneInfo>(2, 2, 10, 10);
  std::ranges::copy(std::array{1, 10, 2, -1}, grid->mTerrainMatrix->begin());
  TerrainData terrain;
  terrain.SetTerrain(grid, false);
  EXPECT_FALSE(terrain.TerrainTextData);
  terrain.SetTerrain(grid, true);
  EXPECT_EQ(terrain.TerrainTextData, "\n{1,2},\n{A,FFFFFFFF},\n");
  EXPECT_EQ(*terrain.ToZoneData(false)->TerrainMatrix(), *grid->TerrainMatrix());
  // Positions are cut toward zero: -0.5 / 10 gives column 0 and 19.9 / 10 gives row 1, whose cell
  // is 10. Column 2 is outside and yields 0.
  EXPECT_EQ(grid->GetFlagByPos(-0.5f, 19.9f), 10);
  EXPECT_EQ(grid->GetFlagByPos(20, 0), 0);

  // Blanks around a number and empty cells are accepted.
  terrain.TerrainTextData = "\n{, 2 },{3,}";
  EXPECT_EQ(terrain.ToZoneData(false)->GetFlagByPos(10, 0), 2);
  // In turn: a missing row, a letter that is no hexadecimal digit, a minus sign, and nine digits
  // that need more than 32 bits.
  for (const char* damaged : {"\n{1,2},", "\n{1,x},{3,4}", "\n{1,-2},{3,4}", "\n{1,100000000},{3,4}"}) {
    terrain.TerrainTextData = damaged;
    EXPECT_THROW(terrain.ToZoneData(false), FormatError) << damaged;
  }
}

// The body is six numbers followed by the cells. Counts are checked one by one and not just by
// their product, since -2 * -2 is a harmless looking 4 and 0 * INT32_MAX is 0.
TEST(TerrainData, AGridMayPassTheCollectionLimitButNotTheBytesLeft) {
  const auto read = [](int32_t xCount, int32_t yCount, int32_t cells) {
    IO::MemoryStream bytes;
    IO::OutputStream output(&bytes, nullptr);
    for (const int32_t number : {xCount, yCount, 1, 1, 0, 0}) output.PutS32(number);
    for (int32_t i = 0; i < cells; ++i) output.PutS32(i);
    bytes.SetPosition(0);
    IO::InputStream input(&bytes, nullptr);
    ZoneInfo().ReadExternal(input);
  };
  EXPECT_NO_THROW(read(300, 300, 90000));
  EXPECT_NO_THROW(read(0, 5, 0));
  // Nine cells are announced and eight are there. The second pair's product also has to be
  // computed without overflowing 32 bits.
  for (const auto& [x, y] : {std::pair{3, 3}, {INT32_MAX, INT32_MAX}}) EXPECT_THROW(read(x, y, 8), EOFException);
  for (const auto& [x, y] : {std::pair{-2, -2}, {0, INT32_MAX}}) EXPECT_THROW(read(x, y, 8), ArgumentOutOfRangeError);

  TerrainData fromXml;
  // 1.6 billion cells still fit a 32-bit product, and XML offers no remaining byte count to
  // compare with, so a separate limit must refuse them.
  fromXml.XCount = fromXml.YCount = 40000;
  EXPECT_THROW(fromXml.ZoneData(), ArgumentOutOfRangeError);
}

// Rows of no cells leave nothing to write, so the row count has to survive in its own field.
TEST(TerrainData, RowsWithoutCellsHaveNoText) {
  TerrainData terrain;
  terrain.SetTerrain(New<ZoneInfo>(0, 60000, 1, 1), true);
  EXPECT_EQ(terrain.TerrainTextData, "");
  EXPECT_EQ(terrain.ToZoneData(false)->YCount(), 60000);
}

// Combine replaces the target's lists, which is why the area "gone" disappears, but appends
// attributes to its own without removing duplicates.
TEST(SceneMerge, EqualElementsAreTakenOnceAndAFailureChangesNothing) {
  const ArrayList<Ref<SceneData>> sources{New<SceneData>(), New<SceneData>()};
  for (const auto& source : sources) {
    Place(source->Points, "P1");
    Place(source->Events, "start");
    source->Attributes = New<Array<Text>>(Array<Text>{"a=1"});
  }
  SceneData merged;
  merged.Attributes = New<Array<Text>>(Array<Text>{"own"});
  Place(merged.Areas, "gone");
  merged.Combine(sources);
  EXPECT_EQ(*merged.Points, *sources[0]->Points);
  EXPECT_EQ(merged.Areas->Count(), 0);
  EXPECT_EQ(*merged.Attributes, (Array<Text>{"own", "a=1", "a=1"}));

  (*sources[1]->Points)[0]->X = 5;
  (*sources[1]->Events)[0]->EventActions()->Clear();
  try {
    merged.Combine(sources);
    ADD_FAILURE();
  } catch (const SceneData::CombineDataException& error) {
    // Conflicts are gathered before the throw, points ahead of events. Side A is the later source
    // and side B the earlier one it disagrees with.
    ASSERT_EQ(error.Conflicts.Count(), 2);
    EXPECT_EQ(error.Conflicts[0].SceneA, sources[1]);
    EXPECT_EQ(error.Conflicts[1].DataB, Any((*sources[0]->Events)[0]));
  }
  EXPECT_EQ(merged.Points->Count(), 1);
  // A merge that had begun to write before it found the conflicts would have left five attributes
  // here.
  EXPECT_EQ(merged.Attributes->Length(), 3);
}

}  // namespace
}  // namespace QuarnCore::GameData::Zone::ZoneEditor
