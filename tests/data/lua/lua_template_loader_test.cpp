/*
 * Loads Lua sheets from a folder in memory and checks how their cells become fields of described
 * C++ objects. The _key_ list of a sheet names a field for each column, the loader converts each
 * cell to the type of its field, and a callback receives the finished object with its key. Other
 * tests cover the messages for broken sheets and the raw view of a sheet, which needs no target
 * type. The resource loader is global, so the fixture swaps it in and puts the old one back.
 */
#include "data/lua/lua_template_loader.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/numbers/decimal.h"
#include "data/lua/lua_table_meta.h"
#include "data/lua/vexa_adapter.h"
#include "files/resource.h"
#include "reflection/desc_attributes.h"

using namespace QuarnCore;
using ClientLua::VexaAdapter;

namespace {

// The description "hot" serves as a second name for Fire: a cell may hold it instead of the
// value's own name.
enum class Element : uint8_t { Fire = 1, Water = 2 };
template <class D>
void Describe(D& d, Element*) {
  d.Enum("Tests.Element");
  d.Value("Fire", Element::Fire, Reflection::DescAttribute("hot"));
  d.Value("Water", Element::Water);
}

struct Part : Object {
  int32_t size = 1;
  const Type& RuntimeType() const override { return TypeOf<Part>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Tests.Part", Base<Object>);
    d.Field("size", &Part::size);
  }
};

// The defaults differ from what the sheets hold, so a field that no cell has filled can be
// recognized, such as an id that is still -1.
struct Sword : Object {
  int32_t id = -1;
  Text name = "none";
  Element element = Element::Fire;
  double weight = 0;
  Ref<Array<int32_t>> numbers;
  Ref<ArrayList<Text>> tags;
  Ref<HashMap<int32_t, Text>> map;
  Ref<Part> part;

  const Type& RuntimeType() const override { return TypeOf<Sword>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Tests.Sword", Base<Object>);
    d.Field("id", &Sword::id);
    d.Field("name", &Sword::name);
    d.Field("element", &Sword::element);
    d.Field("weight", &Sword::weight);
    d.Field("numbers", &Sword::numbers);
    d.Field("tags", &Sword::tags);
    d.Field("map", &Sword::map);
    d.Field("part", &Sword::part);
  }
};

// Serves a folder from memory.
class MemoryFolder : public IO::IResourceLoader {
 public:
  std::map<std::string, std::string> files;

  std::string PathRoot() const override { return {}; }
  void SetPathRoot(const std::string&) override {}
  bool ExistData(const std::string& path) override { return files.count(path) > 0; }
  bool TryOpenStream(const std::string&, IO::OpenStream&) override { return false; }
  bool TryLoadData(const std::string& path, Ref<IO::ByteArray>& data) override {
    const auto found = files.find(path);
    if (found == files.end()) return false;
    // Gives a copy, so the caller can't change the stored text through it.
    data = New<IO::ByteArray>(static_cast<int32_t>(found->second.size()));
    std::copy(found->second.begin(), found->second.end(), data->begin());
    return true;
  }
  IO::LoadTask LoadDataAsync(const std::string&) override { throw NotSupportedError("LoadDataAsync"); }
  bool TryListFiles(const std::string& path, Ref<Array<std::string>>& names) override {
    std::vector<std::string> found;
    for (const auto& [name, text] : files) {
      // The slash keeps out folders whose names merely start alike. For the path "items", the file
      // "items/a.lua" is listed as "a.lua".
      if (name.starts_with(path + "/")) found.push_back(name.substr(path.size() + 1));
    }
    names = New<Array<std::string>>(static_cast<int32_t>(found.size()));
    std::copy(found.begin(), found.end(), names->begin());
    // A folder without files counts as not found.
    return !found.empty();
  }
};

// The old loader is read by a member initializer, which runs before the constructor body installs
// the memory folder. The destructor can therefore restore the right one.
class LuaTemplateLoaderTest : public testing::Test {
 protected:
  LuaTemplateLoaderTest() {
    IO::Resource::SetLoader(folder);
    VexaAdapter::Host = {};
    adapter->ReStartMainState();
    loader = New<Lua::LuaTemplateLoader>(true, adapter);
  }
  ~LuaTemplateLoaderTest() override { IO::Resource::SetLoader(before); }

  // The rows by key, from one sheet or all.
  int32_t Load(const Text& sheet) {
    return loader->LoadTemplates(
        "items", sheet, TypeOf<Sword>(), "id", [] { return Any(New<Sword>()); },
        [this](const std::string&, const Any& key, const Any& data) {
          // A row without an id arrives with an empty key and is kept under 0. Rows stay in the
          // map from one load to the next.
          rows[key ? key.As<int32_t>() : 0] = data.As<Ref<Sword>>();
        });
  }
  // Gives the message of the exception, or "none" if the sheet loads, so a missing failure shows
  // up as a plain mismatch.
  std::string Failure(const std::string& sheet) {
    try {
      Load(sheet);
      return "none";
    } catch (const Exception& error) {
      return error.Message();
    }
  }

  Ref<IO::IResourceLoader> before = IO::Resource::CurrentLoader();
  Ref<MemoryFolder> folder = New<MemoryFolder>();
  Ref<VexaAdapter> adapter = New<VexaAdapter>();
  Ref<Lua::LuaTemplateLoader> loader;
  std::map<int32_t, Ref<Sword>> rows;
};

// The first row has well-typed cells, the second needs conversions ("2" to 2, 7 to "7", "WATER" to
// Water), and the third has no id. The column "odd" and the part's "other" match no field and are
// passed over.
TEST_F(LuaTemplateLoaderTest, FillsObjectsFromRows) {
  folder->files["items/a.lua"] =
      R"(return {_key_ = {"id", "name", "element", "weight", "numbers", "tags", "map", "part", "odd"},
      {1, "Axe", "hot", 2.5, {10, 20, 30}, {"x", "y"}, {["1"] = "a", ["2"] = 5, [3] = "b"}, {size = 4, other = 1}, 5},
      {"2", 7, "WATER", "3", {}, {}, {[1] = "a"}},
      [9] = {[2] = "Lost", [3] = 2}})";
  folder->files["items/B.LUA"] = "return {_key_ = {'id'}, {5}}";
  EXPECT_EQ(Load("a"), 3);
  const Sword& axe = *rows.at(1);
  EXPECT_EQ(axe.name, "Axe");
  EXPECT_EQ(axe.element, Element::Fire);
  EXPECT_EQ(axe.weight, 2.5);
  EXPECT_EQ(*axe.numbers, (Array<int32_t>{10, 20, 30}));
  EXPECT_EQ(*axe.tags, (ArrayList<Text>{"x", "y"}));
  // The map takes its entries from text keys: "1" and "2" become the numbers 1 and 2, while the
  // entry under the number 3 is left out. The second row has just a number key, so its map stays
  // empty.
  EXPECT_EQ(axe.map->Count(), 2);
  EXPECT_EQ(axe.map->Get(2), "5");
  EXPECT_EQ(axe.part->size, 4);
  const Sword& second = *rows.at(2);
  EXPECT_EQ(second.name, "7");
  EXPECT_EQ(second.element, Element::Water);
  EXPECT_EQ(second.weight, 3);
  EXPECT_EQ(second.map->Count(), 0);
  // The row's own key 9 isn't used as its id: the key comes from the id cell, which is missing
  // here.
  const Sword& lost = *rows.at(0);
  EXPECT_EQ(lost.id, -1);
  EXPECT_EQ(lost.element, Element::Water);
  // No sheet name means the whole folder: 3 rows of a and 1 of B, whose extension is in capitals.
  EXPECT_EQ(Load({}), 4);

  // Without a target type, text stays text, while numbers and booleans become decimals, with true
  // as 1.
  const Any untyped[] = {Any("x"), Any(2.5), Any(int64_t{7}), Any(true)};
  const Any expected[] = {Any("x"), Any(Decimal(2.5)), Any(Decimal(7)), Any(Decimal(1))};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(loader->LuaValueToObject(untyped[i]), expected[i]);
}

TEST_F(LuaTemplateLoaderTest, NamesWhatIsWrong) {
  folder->files = {{"items/nohead.lua", "return {{1}}"},
                   {"items/syntax.lua", "return {"},
                   {"items/cell.lua", "return {_key_ = {'id'}, {'x'}}"},
                   {"items/column.lua", "return {_key_ = {'id'}, {x = 5}}"},
                   {"items/fails.lua", "\nreturn nothing.at.all"},
                   {"items/head.lua", "return {_key_ = {x = 'id'}}"}};
  EXPECT_EQ(Failure("nowhere"), "Template File Not Found : items/nowhere.lua");
  EXPECT_EQ(Failure("nohead"), "No Key Field '_key_' : Sheet=nohead File=items");
  EXPECT_TRUE(Failure("syntax").starts_with("items/syntax.lua:1: unexpected symbol")) << Failure("syntax");
  EXPECT_EQ(Failure("cell"),
            "Load Lua Field Error : dataType=Tests.Sword field=id entry=1 cell=1 value=x file=items/cell.lua : "
            "LuaLoader error:");
  // The cell key x stands for no column, so the field name in the message is empty.
  EXPECT_EQ(Failure("column"),
            "Load Lua Field Error : dataType=Tests.Sword field= entry=1 cell=x value=5 file=items/column.lua : "
            "LuaLoader error:");
  EXPECT_TRUE(Failure("head").starts_with(
      "Load Lua Head Error : dataType=Tests.Sword field=id entry=x value=id file=items/head.lua : "))
      << Failure("head");

  // The fixture leaves LogError unset. It is needed here because a sheet that fails while running
  // is reported in two places: the script error goes to the log, and the loader says that it got
  // no table.
  std::string errors;
  VexaAdapter::Host.LogError = [&](const std::string& text) { errors += text; };
  adapter->ReStartMainState();
  loader = New<Lua::LuaTemplateLoader>(true, adapter);
  EXPECT_EQ(Failure("fails"), "The sheet gives no table : items/fails.lua");
  EXPECT_TRUE(errors.starts_with("items/fails.lua:2: attempt to index a nil value")) << errors;
}

TEST_F(LuaTemplateLoaderTest, ShowsRawSheets) {
  folder->files["items/a.lua"] = "return {_key_ = {'id', 'list'}, [7] = {1, {5, x = {6}}}, k = {2}}";
  int sheets = 0;
  loader->LoadLuaTable("items", [&](const std::string& name, const Ref<Lua::ILuaTable>& table) {
    ++sheets;
    EXPECT_EQ(name, "a");
    const Lua::LuaTableMeta meta(*loader, *table);
    // The head maps a column number to its name, and a cell is then read by that name.
    EXPECT_EQ(meta.HeadIndex().Get(2), "list");
    // Row keys are turned into text, so 7 is found as "7", and _key_ doesn't count as a row.
    EXPECT_EQ(meta.Rows().Count(), 2);
    EXPECT_EQ(meta.Rows().Get("k")->Get("list"), Any());
    const auto list = meta.Rows().Get("7")->Get("list").As<Ref<Lua::LuaTableMeta::ValueTable>>();
    EXPECT_EQ((*list)[1], Any(int64_t{5}));
    EXPECT_EQ((*list)["x"].As<Ref<Lua::LuaTableMeta::ValueTable>>()->FirstValue(), Any(int64_t{6}));
  });
  // Without this count the test would pass even if the callback, and the checks in it, never ran.
  EXPECT_EQ(sheets, 1);
  const auto clash = adapter->CreateLuaSystem(nullptr, nullptr, {});
  // The number 1 and the text '1' are two keys in Lua but give the same row key as text.
  const auto table = clash->CastToLuaTable(clash->DoString("return {_key_ = {'id'}, {1}, ['1'] = {2}}"));
  EXPECT_THROW(Lua::LuaTableMeta(*loader, *table), DuplicateKeyError);

  // A table that holds itself has no finite copy, so both ways of reading it must end with an
  // exception.
  const Any endless = clash->DoString("local t = {} t.t = t return {_key_ = {'id'}, {t}}");
  EXPECT_THROW(Lua::LuaTableMeta(*loader, *clash->CastToLuaTable(endless)), InvalidOperationError);
  EXPECT_THROW(loader->LuaValueToObject(Any(clash->CastToLuaTable(endless))), InvalidOperationError);
}

}  // namespace
