/*
 * Checks how CSV text turns into cells, rows of cells into described objects, and workbook XML
 * into sheets, rows and cells. Reward and Stage are the targets: their described field names are
 * matched with the header line of the CSV. The workbook test builds its XML around one row at a
 * time.
 */
#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "data/tables/csv_parser.h"
#include "data/tables/csv_table.h"
#include "data/tables/work_book.h"
#include "data/xml/xml_util.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::XCSV {
namespace {

struct Reward : Object {
  int32_t count = 0;
  Text what;
  QUARN_DESCRIBED(Reward);
};
struct Stage : Object {
  // The default of -1 shows later whether an empty cell left the field alone.
  int32_t id = -1;
  Text name;
  Ref<Array<int32_t>> waves;
  Ref<ArrayList<Ref<Reward>>> rewards;
  QUARN_DESCRIBED(Stage);
};
QUARN_DESCRIBE(Reward) {
  d.Class("Tests.Reward", Base<Object>);
  QUARN_FIELD(count);
  QUARN_FIELD(what);
}
QUARN_DESCRIBE(Stage) {
  d.Class("Tests.Stage", Base<Object>);
  QUARN_FIELD(id);
  QUARN_FIELD(name);
  QUARN_FIELD(waves);
  QUARN_FIELD(rewards);
}

TEST(CsvTable, QuotesKeepCommasButNoLineFeeds) {
  using Grid = ArrayList<ArrayList<std::string>>;
  // Cells are trimmed, and a final line feed leaves one more row with one empty cell. A line feed
  // ends the row even within quotes, but the quotation stays open: after "a" the next row still
  // keeps "b,c" as one cell.
  const std::pair<const char*, Grid> cases[] = {
      {"", Grid{{""}}},
      {"a, b \r\n", Grid{{"a", "b"}, {""}}},
      {"\"x,y\",z\"\"", Grid{{"x,y", "z"}}},
      {"\"a\nb,c\",d", Grid{{"a"}, {"b,c", "d"}}},
  };
  CsvTable table;
  for (const auto& [text, grid] : cases) {
    table.LoadFromText(text);
    EXPECT_EQ(table.Cells, grid) << text;
  }
  // The table still holds the last case. GetCell takes the column first: row 0 has just "a", so
  // its column 1 is missing.
  EXPECT_EQ(table.MaxColumn, 2);
  EXPECT_FALSE(table.GetCell(1, 0));
  EXPECT_EQ(table.GetColumnCount(-1), -1);
  EXPECT_TRUE(table.IsEmptyRow(2));
}

TEST(CsvParser, RowsBecomeObjects) {
  const LogRecorder log;
  const std::string text =
      "a title\n"
      "#,id,name,waves,rewards,other\n"
      "#,1,Gate,1;2;3,\"5,gold|1,key\",x\n"
      " , ,\n"
      "#,,Cave,4,7\n";
  // The two ones skip the title line and the # column. Semicolons split the waves and bars split
  // the rewards, whose own fields are split by commas; hence the quotes around that cell.
  const auto stages = CsvParser::LoadCSVObjectList<Stage>(text, 1, 1, ';', '|');
  ASSERT_EQ(stages.Count(), 2);
  EXPECT_EQ(*stages[0]->waves, (Array<int32_t>{1, 2, 3}));
  EXPECT_EQ((*stages[0]->rewards)[1]->what, "key");
  // The empty id cell keeps the default, and "7" has one field where Reward needs two, so rewards
  // stays null and the log tells why.
  EXPECT_EQ(stages[1]->id, -1);
  EXPECT_FALSE(stages[1]->rewards);
  EXPECT_TRUE(log.Contains("Too few fields"));

  const auto byId = [](const std::string& csv, const char* key) {
    return CsvParser::LoadCSVObjectMap<int32_t, Stage>(csv, key, 1, 1, ';', '|');
  };
  // The list has two stages, but the one without an id cell gets no entry in the map.
  EXPECT_EQ(byId(text, "id").Count(), 1);
  EXPECT_EQ(byId(text, "id").Get(1)->name, "Gate");
  EXPECT_THROW(byId(text, "ID"), ArgumentError);
  EXPECT_THROW(byId(text + "#,1", "id"), DuplicateKeyError);
  // The seventh cell of this row lies beyond the six header cells.
  EXPECT_THROW(byId(text + "#,2,,,,,headless", "id"), ArgumentNullError);
}

TEST(WorkBook, KeepsTheIndexesOfTheFile) {
  const auto load = [](const std::string& row) {
    return WorkBook::LoadFromXML(*Xml::XmlUtil::FromString("<b name='book'><s name='first'>" + row + "</s></b>"));
  };
  const auto book = load("<r r='3'><c r='9' c='2'>a<i>b</i></c></r>");
  // The cell sits at position 0 but keeps the row 9 written on it, not the 3 of its row element;
  // its text joins that of nested elements.
  const Cell& cell = book->Sheets[0]->Rows[0].Cells[0];
  EXPECT_EQ(std::tie(cell.RowIndex, cell.ColumnIndex, cell.Text), std::tuple(9, 2, "ab"));
  EXPECT_EQ(cell.OwnSheet->OwnWorkBook->Name + cell.OwnSheet->Name, "bookfirst");
  for (const char* row : {"<r/>", "<r r='x'/>", "<r r='1'>text</r>"}) EXPECT_THROW(load(row), Exception) << row;
}

}  // namespace
}  // namespace QuarnCore::XCSV
