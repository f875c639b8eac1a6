/*
 * Checks function tables in their binary, text and XML forms, along with the lookups by ID, level,
 * field and template type. Entry and Function build small tables, and Travel sends one through the
 * stream and back while returning its bytes in hex. The later tests cover the cells of a template
 * row and the bindings that lead from a function to a template type and then to a template ID.
 */
#include "data/templates/func_table.h"

#include <gtest/gtest.h>

#include "core/text/encoding.h"
#include "data/templates/func_data_template.h"
#include "data/xml/xml_util.h"
#include "io/memory_streams.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::FuncData {
namespace {

using Operation = FuncTable::FieldOperation;

// A negative include means no include index: the flag stays false and Index becomes 0. Include 0
// also gives Index 0, so IsInclude is what tells the two apart.
Ref<FuncTable::FuncFieldIndex> Entry(Operation op, int32_t include = -1, bool exclude = false) {
  auto index = New<FuncTable::FuncFieldIndex>();
  index->OP = op;
  index->IsInclude = include >= 0;
  index->Index = std::max(include, 0);
  index->IsExclude = exclude;
  return index;
}

// The map is moved into a new object, so each function owns its field map; the entries in it are
// Refs.
Ref<FuncTable::FuncFields> Function(const char* id, int32_t level, FuncTable::FieldMap fields) {
  auto function = New<FuncTable::FuncFields>();
  function->ID = id;
  function->Level = level;
  function->Fields = New<FuncTable::FieldMap>(std::move(fields));
  return function;
}

// Writes the table, reads it back and gives its bytes.
std::string Travel(const Ref<FuncTable>& table, Ref<FuncTable>& read) {
  IO::MemoryOutputStream output;
  FuncTableUtil::WriteFuncID(output, table);
  // Back to the start before the input stream is made over the same buffer.
  output.SetPosition(0);
  IO::MemoryInputStream input(output.Buffer(), nullptr);
  read = FuncTableUtil::ReadFuncID(input);
  // Reading must use up exactly what was written; bytes left over would mean that the two sides
  // disagree on the form.
  EXPECT_EQ(input.Position(), input.Length());
  return CUtils::BinToHex(output.Buffer()->ToArray()).value();
}

TEST(FuncTableTest, StreamForm) {
  Ref<FuncTable> read;
  // Three kinds of nothing stay distinct: a null table is a single 00, a table with a null array
  // has the length -1 (FFFFFFFF), and one with an empty array has the length 0.
  EXPECT_EQ(Travel(nullptr, read), "00");
  EXPECT_EQ(read, nullptr);
  EXPECT_EQ(Travel(New<FuncTable>(), read), "01FFFFFFFF");
  EXPECT_EQ(read->FuncID, nullptr);
  auto table = New<FuncTable>();
  table->FuncID = New<Array<Ref<FuncTable::FuncFields>>>(0);
  EXPECT_EQ(Travel(table, read), "0100000000");
  EXPECT_EQ(read->FuncID->Length(), 0);

  table = New<FuncTable>(Function("F1", 2, {{"Hp", Entry(Operation::ADD)}}));
  EXPECT_EQ(Travel(table, read), "0101000000020046003100020000000100000002004800700000000000000001");
  EXPECT_EQ(read->ToString(), "F1(Hp[+])");
  (*table->FuncID)[0]->Fields = New<FuncTable::FieldMap>(FuncTable::FieldMap{{"Hp", Entry(Operation::SET, 0)}});
  // ADD without an include index ended in 00 00 01; SET with include index 0 ends in 01 00 00. The
  // include flag is thus written by itself, as Index is 0 in both.
  EXPECT_TRUE(Travel(table, read).ends_with("00000000010000"));
  (*table->FuncID)[0]->Fields = nullptr;
  // A null field map comes back as null, not as an empty map.
  Travel(table, read);
  EXPECT_EQ((*read->FuncID)[0]->Fields, nullptr);
}

TEST(FuncTableTest, TextsAndLookups) {
  const auto function = Function(
      "F1", 2,
      {{"Hp", Entry(Operation::ADD)}, {"Atk", Entry(Operation::SUB, 1)}, {"Def", Entry(Operation::SET, -1, true)}});
  // With true the level is added as "-Lv2". An include index is shown in brackets before the sign,
  // and an excluded field shows the cross in place of an operation.
  EXPECT_EQ(function->ToString(true), "F1-Lv2(Hp[+],Atk[[1]-],Def[╳])");

  FuncTable table;
  table.FuncID = New<Array<Ref<FuncTable::FuncFields>>>(
      Array<Ref<FuncTable::FuncFields>>{function, Function("F1", 3, {}), Function("F2", 1, {})});
  // F1 is listed at levels 2 and 3: GetOwnerFuncs reports 3, while a lookup without a level
  // returns the entry of level 2.
  EXPECT_EQ(table.GetOwnerFuncs().At("F1"), 3);
  EXPECT_EQ(table.GetFuncFields("F1")->Level, 2);
  Ref<FuncTable::FuncFields> found;
  EXPECT_TRUE(table.TryGetFuncFields("F1", 3, found));
  EXPECT_FALSE(table.TryGetFuncFields("F2", 3, found));
  // A function with an empty field map is written without parentheses.
  EXPECT_EQ(table.ToString(), "F1(Hp[+],Atk[[1]-],Def[╳]), F1, F2");

  // The XML promises two functions but holds none, so the array has two null slots. Lookups must
  // step over them, and the text is two empty parts joined by ", ".
  const auto damaged = Xml::XmlUtil::XmlTextToObject<Ref<FuncTable>>("<t><FuncID rank='1' length='2'/></t>");
  EXPECT_EQ(damaged->GetFuncFields("F1"), nullptr);
  EXPECT_EQ(damaged->GetOwnerFuncs().Count(), 0);
  EXPECT_EQ(damaged->ToString(), ", ");

  // The clone has functions and field maps of its own, so the new level and the added field do not
  // reach the original, which keeps level 2 and three fields. The Hp entries still compare equal.
  const auto clone = table.Clone();
  (*clone->FuncID)[0]->Level = 9;
  (*clone->FuncID)[0]->Fields->Put("New", Entry(Operation::ADD));
  EXPECT_EQ(function->Level, 2);
  EXPECT_EQ(function->Fields->Count(), 3);
  EXPECT_EQ(function->GetFieldIndex("Hp"), (*clone->FuncID)[0]->GetFieldIndex("Hp"));
}

TEST(FuncDataTemplateTest, CellsServeTypes) {
  auto row = New<FuncDataTemplate>();
  auto cells = New<ArrayList<Ref<FuncFieldCellData>>>();
  cells->Add(New<FuncFieldCellData>(row, "Hp", "FuncFields", Any(1)));
  row->FieldsTable.Put("Hp", cells);
  // A cell is accepted when both its type name, "FuncFields", and its field name fit; each of the
  // next two checks breaks one of them.
  EXPECT_TRUE(row->AcceptField(TypeOf<FuncTable::FuncFields>(), "Hp"));
  EXPECT_FALSE(row->AcceptField(TypeOf<FuncTable>(), "Hp"));
  EXPECT_FALSE(row->AcceptField(TypeOf<FuncTable::FuncFields>(), "Atk"));
  EXPECT_EQ((*cells)[0]->ToString(), "Hp@FuncFields");
}

struct BuffTemplate : Object, IFuncTemplateData {
  Text TemplateIDText() const override { return "7"; }
  Text TemplateName() const override { return "Buff"; }

  const Type& RuntimeType() const override { return TypeOf<BuffTemplate>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.BuffTemplate", Base<Object>, Mark::Data, Implements<IFuncTemplateData>);
  }
};

TEST(AffectBindingTemplateTest, FilesNameTheTemplates) {
  static const Module module{"AffectSamples", {&TypeOf<BuffTemplate>}};
  // Registered before the XML is read back, because the bindings have a template type as key and
  // the file can hold it just as text.
  Reflection::ReflectionUtil::RegistAssembly(module);
  AffectBindings bindings;
  const auto function = New<AffectBindingTemplate>("F1");
  const auto byId = New<AffectBindingTemplate::AffectsById>();
  byId->Put("7", New<AffectFieldsUsage>(7));
  function->TypeTemplateIDAffects->Put(&TypeOf<BuffTemplate>(), byId);
  bindings.FuncIDAffects->Put("F1", function);

  const auto read = Xml::XmlUtil::XmlTextToObject<Ref<AffectBindings>>(
      Xml::XmlUtil::ObjectToXmlString(Any(New<AffectBindings>(bindings))));
  Ref<AffectBindingTemplate::AffectsById> affects;
  Ref<AffectFieldsUsage> usage;
  // A reference into the object held by read, which must therefore stay alive until the last
  // check.
  const auto& bound = *read->FuncIDAffects->At("F1");
  EXPECT_TRUE(bound.TryGetTemplateRootAffectFieldsUsage(TypeOf<BuffTemplate>(), "7", affects, usage));
  EXPECT_EQ(usage->TemplateID, 7);
  // The type is bound but the ID 8 is not. The failed lookup also clears affects, which still held
  // the result of the call before.
  EXPECT_FALSE(bound.TryGetTemplateRootAffectFieldsUsage(TypeOf<BuffTemplate>(), "8", affects, usage));
  EXPECT_EQ(affects, nullptr);
  EXPECT_FALSE(bound.TryGetTemplateRootAffectFieldsUsage(TypeOf<FuncTable>(), "7", affects, usage));
}

}  // namespace
}  // namespace QuarnCore::FuncData
