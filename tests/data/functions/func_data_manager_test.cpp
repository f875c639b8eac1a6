/*
 * Tests how rows of function data, read from Lua sheets, fill the fields of objects that refer to
 * them. The fixture writes a small workbook folder, loads it into a manager and offers CharmWith
 * and Filled to build an object and fill it at a given level. The tests then follow the data from
 * rows to single objects, to nested and listed ones, and through generated bindings that are
 * saved, loaded and applied to clones. Decimal addition is checked separately at the end.
 */
#include <gtest/gtest.h>

#include "core/numbers/decimal.h"
#include "data/functions/lua_func_data_manager.h"
#include "data/lua/lua_template_loader.h"
#include "data/lua/vexa_adapter.h"
#include "files/temp_directory.h"
#include "io/codec/streamed.h"
#include "reflection/access/reflection_util.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::FuncData {
namespace {

using enum FuncTable::FieldOperation;

// One type for all cases: a key field, numbers to fill, a nested object, a list, and the table
// that says which function applies and with which operations.
struct Charm : IO::IExternalizable, IFuncData, IFuncTemplateData {
  int32_t ID = 0;
  Text Source;
  int32_t Hp = 10;
  float Speed = 0.1f;
  Ref<Charm> Inner;
  Ref<ArrayList<Ref<Charm>>> Others;
  Ref<FuncTable> table;

  const Ref<FuncTable>& GetFuncID() const override { return table; }
  void SetFuncID(Ref<FuncTable> value) override { table = std::move(value); }
  Text TemplateIDText() const override { return std::to_string(ID); }
  Text TemplateName() const override { return "charm"; }
  QUARN_STREAMED(Charm);
};
QUARN_DESCRIBE_STREAMED(Charm) {
  d.Class("Tests.Charm", Base<IO::IExternalizable>, Implements<IFuncData, IFuncTemplateData>);
  QUARN_FIELD(ID);
  QUARN_FIELD(Source, FuncKeyFieldAttribute());
  QUARN_FIELD(Hp);
  QUARN_FIELD(Speed);
  QUARN_FIELD(Inner);
  QUARN_FIELD(Others);
  QUARN_PRIVATE_FIELD(table);
}

class FuncDataManagerTest : public testing::Test {
 protected:
  FuncDataManagerTest() {
    // The fixture is built anew for each test, but the module is created once and is not
    // destroyed.
    static const Module& module = *new Module{"Tests.Charms", {&TypeOf<Charm>}};
    Reflection::ReflectionUtil::RegistAssembly(module);
    ClientLua::VexaAdapter::Host = {};
    adapter->ReStartMainState();
    manager.emplace(&codec, New<Lua::LuaTemplateLoader>(false, adapter));
    // The folder named like a workbook stands for it, and each file in it is a sheet. A column
    // with a dot fills a field, and one with @ does so for the named type alone, so 99 is not
    // meant for Charm. Icon has no dot and becomes an attribute, and .Absent matches no field. Row
    // two holds a list in its Hp cell.
    folder.Put("deep/talents.xlsx/fire.lua", R"(return {
      _key_ = {"FuncID", "FuncLevel", ".Hp@Other", ".Hp", ".Speed@Charm", ".Absent", "Icon"},
      one = {"F", 1, 99, 3, 0.2, 1, "flame"},
      two = {"F", 2, 99, {4, 5}, 0.5, 1, "flame"}})");
    // This folder is not named like a workbook; running its script would raise an error.
    folder.Put("deep/notes/skipped.lua", "error()");
    manager->LoadAllTemplates(folder.path, nullptr);
  }

  // Names the function F at level 1, with one operation on one field.
  static Ref<Charm> CharmWith(const std::string& field, FuncTable::FieldOperation op, int32_t index = -1,
                              bool exclude = false) {
    auto operation = New<FuncTable::FuncFieldIndex>();
    operation->OP = op;
    // An index of 0 or more picks one element of a list cell; -1 leaves the choice open.
    operation->IsInclude = index >= 0;
    operation->Index = index;
    operation->IsExclude = exclude;
    auto reference = New<FuncTable::FuncFields>();
    reference->ID = "F";
    reference->Level = 1;
    reference->Fields = New<FuncTable::FieldMap>();
    reference->Fields->Put(field, operation);
    auto charm = New<Charm>();
    charm->table = New<FuncTable>(reference);
    return charm;
  }
  Ref<Charm> Filled(const Ref<Charm>& charm, int32_t level) {
    manager->FillData(charm, {{"F", level}});
    return charm;
  }

  LogRecorder log;
  TempDirectory folder;
  IO::MessageFactoryGenerator codec;
  Ref<ClientLua::VexaAdapter> adapter = New<ClientLua::VexaAdapter>();
  // Declared last and so destroyed first, while the codec and adapter it was built with still
  // exist.
  std::optional<InForce<LuaFuncDataManager>> manager;
};

TEST_F(FuncDataManagerTest, RowsComeFromWorkbookFolders) {
  EXPECT_EQ(&FuncDataManager::Instance(), &*manager);
  ASSERT_EQ(manager->GetAllTemplates().Count(), 2);
  const auto row = manager->GetTemplate("F", 2);
  EXPECT_EQ(*row->FileName + " " + *row->SheetName + " " + row->ToString(), "talents.xlsx fire F(F)");
  EXPECT_EQ(row->Attributes.Get("Icon"), Any("flame"));
  const auto made = manager->CreateData<Charm>(*row);
  // Row two has {4, 5} for Hp, and a plain fill takes the first element. Source receives the
  // function's ID through its key attribute.
  EXPECT_EQ(std::tie(made->Source, made->Hp), std::tuple("F", 4));
  EXPECT_EQ(manager->LoadTemplatesDataAsList<Charm>(*row->FilePath, "fire").Count(), 2);
  // Both rows make a Charm with the same ID and Source, so the map keeps one entry where the list
  // has two.
  EXPECT_EQ(manager->LoadTemplatesDataAsMap<Charm>(*row->FilePath, std::nullopt).Count(), 1);

  std::vector<int32_t> indexes;
  // Element 0 of the Hp columns is the one for Other, and element 1 is the plain one. The indexes
  // handed over count from 0, although Lua counts from 1.
  EXPECT_TRUE(manager->ForEachFuncCellData(*(*row->FieldsTable.Get("Hp"))[1],
                                           [&](int32_t index, const Any&) { indexes.push_back(index); }));
  EXPECT_EQ(indexes, (std::vector{0, 1}));

  EXPECT_THROW(manager->LoadTemplates({*row->FilePath}), Exception) << "every row is there already";
  folder.Put("bad/sheet.lua", R"(return {_key_ = {"FuncLevel"}, one = {1}})");
  EXPECT_THROW(manager->LoadTemplates({folder.path + "bad"}), Exception);
}

TEST_F(FuncDataManagerTest, TheOwnersLevelFillsWithTheReferencesOperations) {
  EXPECT_EQ(Filled(CharmWith("Hp", ADD), 1)->Hp, 13);
  // The reference names level 1, but the owner's level 2 decides. Index 1 picks the 5 from {4, 5},
  // and 10 - 5 = 5.
  EXPECT_EQ(Filled(CharmWith("Hp", SUB, 1), 2)->Hp, 5);
  EXPECT_EQ(Filled(CharmWith("Hp", SET, -1, true), 1)->Hp, 10);
  EXPECT_EQ(Filled(CharmWith("Speed", ADD), 1)->Speed, 0.3f);
  // There is no row for level 3, so nothing is filled, not even the key field.
  EXPECT_EQ(Filled(CharmWith("Speed", SET), 3)->Source, std::nullopt);

  const auto full = CharmWith("Hp", ADD);
  full->Hp = INT32_MAX;
  EXPECT_THROW(Filled(full, 1), OverflowError);
  // The overflow is found before anything is written, so the field keeps its value.
  EXPECT_EQ(full->Hp, INT32_MAX);

  const auto own = CharmWith("Hp", ADD);
  manager->FillFromFuncID(own);
  // Here the level comes from the object's own reference. Speed takes the 0.2 of that row, while
  // Hp, which has an ADD operation, keeps its 10.
  EXPECT_EQ(std::tie(own->Hp, own->Speed), std::tuple(10, 0.2f));
}

TEST_F(FuncDataManagerTest, WhatAListHoldsIsFilled) {
  const auto owner = New<Charm>(), plain = New<Charm>();
  owner->Others =
      New<ArrayList<Ref<Charm>>>(ArrayList<Ref<Charm>>{CharmWith("Hp", ADD), nullptr, plain, CharmWith("Hp", SUB)});
  manager->FillData(owner, {{"F", 1}});
  const ArrayList<Ref<Charm>>& others = *owner->Others;
  // The owner's level reaches the list elements that have a table, giving 10 + 3 and 10 - 3. The
  // null entry is passed over, and the elements without a table stay at 10.
  EXPECT_EQ(std::tuple(others[0]->Hp, others[2]->Hp, others[3]->Hp, owner->Hp), std::tuple(13, 10, 7, 10));
}

TEST_F(FuncDataManagerTest, AnObjectThatHoldsItselfIsFilledOnce) {
  const auto charm = CharmWith("Hp", ADD);
  charm->Inner = charm;
  // A second visit through Inner would add 3 again and give 16.
  EXPECT_EQ(Filled(charm, 1)->Hp, 13);
  EXPECT_EQ(manager->GetFuncUsageVersionText({charm}), "Charm[0]:F-Lv1(Hp[+])\n");
  EXPECT_TRUE(manager->GenAffectBindings({charm})->FuncIDAffects->ContainsKey("F"));
  // The object holds a counted reference to itself and would not be freed without this.
  charm->Inner = nullptr;
}

TEST_F(FuncDataManagerTest, GeneratedBindingsThatWereSavedAndLoadedFillClones) {
  const auto bound = New<Charm>(), other = New<Charm>();
  bound->ID = 7;
  bound->Inner = CharmWith("Hp", ADD);
  const std::string file = folder.path + "affects.xml";
  manager->SavingFromEditor({bound, other}, file);
  manager->LoadAffects(file);
  EXPECT_FALSE(manager->GetTemplate("F"));
  // No row for F is found after the bindings were saved and loaded, so the rows are loaded again
  // before anything is filled.
  manager->LoadAllTemplates(folder.path, nullptr);

  const auto usage = manager->GetAffectBinding("F")->TypeTemplateIDAffects->Get(&TypeOf<Charm>())->Get("7");
  EXPECT_EQ(usage->TemplateID, 7);
  // Each entry gives the path to the field, then the source column with its operation or type.
  EXPECT_EQ(*usage->FieldsUsage, (ArrayList<Text>{"Inner;Hp <- Hp+", "Inner;Speed <- Speed@Charm"}));

  FuncDataManager::TemplatesByType cartridges;
  manager->FillTemplates({{"F", 1}, {"unknown", 1}}, {bound, other}, cartridges);
  ASSERT_EQ(cartridges.At(&TypeOf<Charm>()).Count(), 1);
  // The filled object is a clone: it has 13, while the template it was made from keeps 10. The
  // unknown function is passed over, and the template without a binding gives no entry.
  EXPECT_EQ(Cast<Charm>(cartridges.At(&TypeOf<Charm>()).Get("7"))->Inner->Hp, 13);
  EXPECT_EQ(bound->Inner->Hp, 10);

  // The binding names template 7, which is missing from this list, so the manager logs it and goes
  // on.
  manager->FillTemplates({{"F", 1}}, {other}, cartridges);
  EXPECT_TRUE(log.Contains("F(F) : Can not found Binding Charm : 7"));
  manager.reset();
  // Instance() still answers once the fixture's manager is gone, but it fills nothing from the
  // bindings loaded there.
  FuncDataManager::Instance().FillTemplates({{"F", 1}}, {bound}, cartridges);
  EXPECT_EQ(cartridges.Count(), 0);
}

TEST(DecimalSum, IsExactWhereItHasRoom) {
  // The exact last sum ends in .4999..., which rounds down. Shortening the second number to 0.5
  // beforehand would make a tie that could round up to 1E28.
  const char* const cases[][3] = {{"0.1", "0.2", "0.3"},
                                  {"1", "-1.25", "-0.25"},
                                  {"-5", "5", "0"},
                                  {"1E28", "-0.5000000000000000000000000001", "9999999999999999999999999999"}};
  for (const auto& [a, b, sum] : cases) EXPECT_EQ((Decimal::Parse(a) + Decimal::Parse(b)).ToString(), sum);
  // 1.4E29 is beyond the 96-bit number of a decimal, which ends near 7.9E28.
  EXPECT_THROW(Decimal::Parse("7E28") + Decimal::Parse("7E28"), OverflowError);
}

}  // namespace
}  // namespace QuarnCore::FuncData
