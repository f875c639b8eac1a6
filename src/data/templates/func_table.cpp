/*
 * Looks up, prints, copies and streams references to functions and the fields they affect.
 * FuncTableUtil puts a presence flag before the table, the table streams its array, and a
 * reference streams its id, level and field map through WriteIndex and ReadIndex. Reading mirrors
 * writing step by step, so a change to one side needs the same change on the other. Lookups by id
 * go through Find, which scans the array in order.
 */
#include "data/templates/func_table.h"

#include "io/input_stream.h"
#include "io/output_stream.h"

namespace QuarnCore::FuncData {
namespace {

using FuncFieldIndex = FuncTable::FuncFieldIndex;
using FuncFields = FuncTable::FuncFields;

// The wire has its own order: `IsInclude` comes first.
void WriteIndex(IO::IOutputStream& output, const Ref<FuncFieldIndex>& index) {
  if (!index) throw ArgumentNullError("A function's field has no entry");
  output.PutS32(index->Index);
  output.PutBool(index->IsInclude);
  output.PutBool(index->IsExclude);
  output.PutEnum8(index->OP);
}

Ref<FuncFieldIndex> ReadIndex(IO::IInputStream& input) {
  auto index = New<FuncFieldIndex>();
  // Must keep the order of WriteIndex. The two flags have the same wire type, so swapping them
  // would raise no error and turn an exclusion into an inclusion.
  index->Index = input.GetS32();
  index->IsInclude = input.GetBool();
  index->IsExclude = input.GetBool();
  index->OP = input.GetEnum8<FuncTable::FieldOperation>();
  return index;
}

std::string ReadName(IO::IInputStream& input) {
  Text name = input.GetUTF();
  if (!name) throw IOError("A function's field has no name");
  return std::move(*name);
}

// The first reference to the function, at that level if one is given, or null.
Ref<FuncFields> Find(const FuncTable& table, const Text& id, const int32_t* level) {
  if (!table.FuncID) return nullptr;
  for (const auto& each : *table.FuncID) {
    // Null elements are passed over. A null `level` matches whatever level comes first.
    if (each && each->ID == id && (!level || each->Level == *level)) return each;
  }
  return nullptr;
}

}  // namespace

std::string_view FuncTableUtil::ToShortString(FuncTable::FieldOperation op) {
  return op == FuncTable::FieldOperation::ADD ? "+" : op == FuncTable::FieldOperation::SUB ? "-" : "";
}

void FuncTableUtil::WriteFuncID(IO::IOutputStream& output, const Ref<FuncTable>& func) {
  output.PutBool(func != nullptr);
  if (func) func->WriteExternal(output);
}

Ref<FuncTable> FuncTableUtil::ReadFuncID(IO::IInputStream& input) {
  // A false flag is all that was written for a null table, so nothing more may be read then.
  if (!input.GetBool()) return nullptr;
  auto func = New<FuncTable>();
  func->ReadExternal(input);
  return func;
}

// ---- One field ----

std::string FuncFieldIndex::ToString() const {
  // Exclusion hides the index and the operation. Otherwise index 2 with ADD prints "[2]+", and a
  // plain SET prints nothing.
  if (IsExclude) return "╳";
  return (IsInclude ? "[" + std::to_string(Index) + "]" : "") + std::string(FuncTableUtil::ToShortString(OP));
}

// ---- One function ----

Ref<FuncFieldIndex> FuncFields::GetFieldIndex(std::string_view fieldName) const {
  return Fields ? Fields->Get(fieldName) : nullptr;
}

bool FuncFields::TryGetFieldIndex(std::string_view fieldName, Ref<FuncFieldIndex>& index) const {
  // Clears what the caller passed in, since a null `Fields` skips the lookup.
  index = nullptr;
  return Fields && Fields->TryGetValue(fieldName, index);
}

std::string FuncFields::ToString(bool hasLevel) const {
  std::string text = ID.value_or("");
  if (hasLevel) text += "-Lv" + std::to_string(Level);
  if (!Fields || Fields->Count() == 0) return text;
  char before = '(';
  for (const auto& [name, index] : *Fields) {
    text += before + name + "[" + (index ? index->ToString() : "") + "]";
    before = ',';
  }
  return text + ")";
}

Ref<FuncFields> FuncFields::Clone() const {
  auto clone = New<FuncFields>(*this);
  // The copy above still shares the map with the original; a map of its own lets fields be added
  // or removed in the clone alone.
  if (Fields) clone->Fields = New<FieldMap>(*Fields);
  return clone;
}

void FuncFields::WriteExternal(IO::IOutputStream& output) const {
  output.PutUTF(ID);
  output.PutS32(Level);
  output.PutMap(Fields, &IO::IOutputStream::PutUTF, &WriteIndex);
}

void FuncFields::ReadExternal(IO::IInputStream& input) {
  ID = input.GetUTF();
  Level = input.GetS32();
  Fields = input.GetMap<std::string, Ref<FuncFieldIndex>>(&ReadName, &ReadIndex);
}

// ---- The table ----

FuncTable::FuncTable(Ref<FuncFields> fd) : FuncID(New<Array<Ref<FuncFields>>>(1)) {
  (*FuncID)[0] = std::move(fd);
}

HashMap<Text, int32_t> FuncTable::GetOwnerFuncs() const {
  HashMap<Text, int32_t> levels;
  if (!FuncID) return levels;
  for (const auto& fields : *FuncID) {
    // With F1 at level 1 and then at level 3 this ends at 3, while GetFuncFields("F1") returns the
    // entry of level 1.
    if (fields) levels.Put(fields->ID, fields->Level);
  }
  return levels;
}

Ref<FuncFields> FuncTable::GetFuncFields(const Text& id) const {
  return Find(*this, id, nullptr);
}

bool FuncTable::TryGetFuncFields(const Text& id, Ref<FuncFields>& fields) const {
  return (fields = Find(*this, id, nullptr)) != nullptr;
}

bool FuncTable::TryGetFuncFields(const Text& id, int32_t level, Ref<FuncFields>& fields) const {
  return (fields = Find(*this, id, &level)) != nullptr;
}

std::string FuncTable::ToString() const {
  std::string text;
  if (!FuncID) return text;
  for (const auto& fields : *FuncID) {
    // Compares addresses to find the first element, so `fields` must stay a reference. A null
    // element leaves a gap: "F1, , F2".
    text += (&fields == FuncID->begin() ? "" : ", ") + (fields ? fields->ToString() : "");
  }
  return text;
}

Ref<FuncTable> FuncTable::Clone() const {
  auto clone = New<FuncTable>();
  if (!FuncID) return clone;
  clone->FuncID = New<Array<Ref<FuncFields>>>(FuncID->Length());
  for (int32_t i = 0; i < FuncID->Length(); ++i) {
    // Null elements stay null, so positions match the original.
    if (const auto& fields = (*FuncID)[i]) (*clone->FuncID)[i] = fields->Clone();
  }
  return clone;
}

void FuncTable::WriteExternal(IO::IOutputStream& output) const {
  output.PutExtArrayNoHead(FuncID);
}

void FuncTable::ReadExternal(IO::IInputStream& input) {
  FuncID = input.GetExtArrayNoHead<FuncFields>();
}

}  // namespace QuarnCore::FuncData
