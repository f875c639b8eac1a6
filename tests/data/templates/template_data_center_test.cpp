/*
 * Loads skills from memory instead of a workbook to check typed loading, sorting and the caches of
 * the data center. Loader passes its rows to the callback it is given, and the code under test
 * turns them into maps and lists by key. The center's caches are filled by Reload and ReloadAll,
 * which then tell the listeners.
 */
#include "data/templates/template_data_center.h"

#include <gtest/gtest.h>

#include "data/samples.h"

namespace QuarnCore {
namespace {

using Samples::Skill;

// A workbook in memory: skills by sheet.
struct Loader : TemplateLoader {
  explicit Loader() : TemplateLoader(true) {}

  std::vector<std::pair<std::string, Skill>> rows;
  std::string lastFile;

  using TemplateLoader::LoadTemplates;
  // Each row gets a new object from createNew, is copied into it and is handed to onLoad with its
  // key. The key is the number for "ID", the name for another key field, and empty for a null one.
  // The using line above keeps the typed overloads of the base visible, which this override would
  // otherwise hide.
  int32_t LoadTemplates(const std::string& xlsFile, const Text& sheetName, const Type&, const Text& keyField,
                        const CreateData& createNew, const OnLoadTempaletData& onLoad) override {
    lastFile = xlsFile;
    int32_t count = 0;
    for (const auto& [sheet, row] : rows) {
      // A null or empty sheet name lets the rows of all sheets through.
      if (!sheetName.value_or("").empty() && sheet != *sheetName) continue;
      const Any data = createNew();
      *data.As<Ref<Skill>>() = row;
      onLoad(sheet, keyField == "ID" ? Any(row.ID) : keyField ? Any(row.Name) : Any(), data);
      ++count;
    }
    return count;
  }
  void AddRow(const std::string& sheet, int32_t id, Text name) {
    Skill skill;
    skill.ID = id;
    skill.Name = std::move(name);
    rows.emplace_back(sheet, skill);
  }
};

std::string Names(const ArrayList<Ref<Skill>>& skills) {
  std::string names;
  for (const auto& skill : skills) names += skill->Name.value_or("null") + " ";
  return names;
}

TEST(TemplateLoaderTest, TypedLoads) {
  Loader loader;
  loader.AddRow("A", 3, "b");
  loader.AddRow("A", 1, std::nullopt);
  loader.AddRow("B", 2, "a");
  // The list is ordered by key, not by load: the rows came as 3, 1, 2 and come out as 1, 2, 3.
  EXPECT_EQ((Names(*loader.LoadTemplatesAsList<int32_t, Skill>("book", "ID"))), "null a b ");
  const auto byId = loader.GetLoader("book").LoadTemplates<int32_t, Skill>("ID", "A");
  EXPECT_EQ(byId.Count(), 2);
  EXPECT_EQ(byId.At(3)->Name, "b");
  EXPECT_THROW((loader.LoadTemplatesAsList<int32_t, Skill>("book", "Nothing")), Exception);

  // Row 1 had no name and gets one before the name serves as key.
  loader.rows[1].second.Name = "c";
  EXPECT_EQ((Names(*loader.LoadTemplatesAsList<std::string, Skill>("book", "Name"))), "a b c ");
  // ID 3 already exists in sheet A; loading both sheets must fail and name the file, sheet and
  // key.
  loader.AddRow("B", 3, "again");
  try {
    loader.LoadTemplates<int32_t, Skill>("book", "ID");
    FAIL();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(),
              "OnLoad Error: Convert Error: Type=Samples.Skill Xls=book Sheet=B KeyField=3 "
              "模板Key冲突 : book : Sheet : B : Key Already Exist : 3");
  }
}

TEST(TemplateLoaderTest, SortsNoneLast) {
  Loader loader;
  auto list = New<ArrayList<Ref<Skill>>>();
  // The empty string stands for a skill without a name.
  for (const char* name : {"", "b", "A"}) {
    list->Add(New<Skill>());
    (*list)[list->Count() - 1]->Name = *name ? Text(name) : std::nullopt;
  }
  loader.SortTemplateList(Any(list), "Name");
  EXPECT_EQ(Names(*list), "A b null ");
  // Power is 0 in each skill, so the order from the sort before must remain.
  loader.SortTemplateList(Any(list), "Power");
  EXPECT_EQ(Names(*list), "A b null ");
}

TEST(TemplateDataCenterTest, ReloadsWhatIsRegistered) {
  // The center is not handed this loader, yet its loads arrive here.
  Loader loader;
  loader.AddRow("A", 2, "two");
  loader.AddRow("B", 1, "one");
  TemplateDataCenter center("root");
  std::string told;
  Ref<TemplateDataCenter::CacheDataOf<int32_t, Skill>> all = center.GetOrCreateCache<int32_t, Skill>("Book", {}, "ID");
  // The listener reads the other cache through all, so the count it reports shows whether that one
  // was already filled when the call came.
  center.Listen("book", "A", [&](TemplateDataCenter::CacheData& data) {
    told += data.ToString() + " with " + std::to_string(all->GetTemplates().Count());
  });
  center.ListenLoader("other", [&](const TemplateLoader::XLSLoader& book) { told += book.File(); });

  // File and sheet names match without regard to case, but the file is opened as first spelled,
  // "Book". The cache of the whole book is reloaded as well, hence "with 2".
  center.Reload("BOOK", "a");
  EXPECT_EQ(loader.lastFile, "root/Book");
  EXPECT_EQ(told, "CacheData : Key=:: File=book SheetName=A with 2");
  EXPECT_EQ(Names(all->GetTemplatesAsList()), "one two ");
  EXPECT_EQ(Names(all->GetSheetTemplatesAsList("A")), "two ");
  EXPECT_EQ(all->Key, "int:Samples.Skill:ID");

  // Drops the row of sheet B; the reload must forget its old skill instead of keeping it beside
  // the new data.
  loader.rows.pop_back();
  told.clear();
  center.ReloadAll();
  EXPECT_EQ(all->GetTemplates().Count(), 1);
  EXPECT_EQ(all->GetSheetTemplates("B").Count(), 0);
  EXPECT_EQ(told, "CacheData : Key=:: File=book SheetName=A with 1root/other");

  told.clear();
  // A second cache on the same book with a key field that Skill lacks makes the reload fail. No
  // listener may be told then, and the loading thread mark must be back at 0.
  center.GetOrCreateCache<int32_t, Skill>("book", {}, "Nothing");
  EXPECT_THROW(center.Reload("book"), Exception);
  EXPECT_EQ(told, "");
  EXPECT_EQ(center.LoadingThreadID, 0);
}

}  // namespace
}  // namespace QuarnCore
