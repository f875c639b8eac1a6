/*
 * Runs table loads for the typed functions of the header and puts finished lists in key order. A
 * typed load passes through LoadRows into the virtual LoadTemplates, whose row callback is wrapped
 * so that an error names the type, workbook, sheet and key. A list load then hands its result to
 * SortTemplateList, which finds the key field by reflection. XLSLoader handles keep just a file
 * name and look up the shared Instance at every load, so a loader must be registered before they
 * load.
 */
#include "data/templates/template_loader.h"

#include <algorithm>
#include <vector>

#include "core/text/compare.h"
#include "data/union_value/union_value.h"
#include "reflection/access/property_util.h"

namespace QuarnCore {

TemplateLoader::TemplateLoader(bool instance, const std::string& name) : log(Log::LoggerFactory::GetLogger(name)) {
  if (instance) Instance = this;
}

TemplateLoader::~TemplateLoader() {
  // A loader that a later one has replaced must not unregister its successor.
  if (Instance == this) Instance = nullptr;
}

int32_t TemplateLoader::LoadRows(const std::string& xlsFile, const Text& sheetName, const Type& dataType,
                                 const Text& keyField, const CreateData& createNew, const OnLoadTempaletData& onLoad) {
  return LoadTemplates(xlsFile, sheetName, dataType, keyField, createNew,
                       [&](const std::string& sheet, const Any& key, const Any& data) {
                         try {
                           onLoad(sheet, key, data);
                         } catch (const std::exception& error) {
                           // Covers errors of `onLoad` alone; those from reading the file pass
                           // through unchanged. The caught exception travels along as the cause.
                           throw Exception(
                               FormatText("OnLoad Error: Convert Error: Type={0} Xls={1} Sheet={2} KeyField={3} ",
                                          dataType.FullName(), xlsFile, sheet, UnionValue::Create(key)) +
                                   error.what(),
                               std::current_exception());
                         }
                       });
}

void TemplateLoader::ThrowKeyExists(const std::string& xlsFile, const std::string& sheetName, const Any& key) {
  throw Exception("模板Key冲突 : " + xlsFile + " : Sheet : " + sheetName +
                  " : Key Already Exist : " + UnionValue::Create(key).ToString());
}

// Keys are read into `rows` before anything is written back, so a null element or an unknown field
// fails with the list still in its old order.
void TemplateLoader::SortTemplateList(const Any& ret, const Text& keyField) {
  const ListOps& list = *ret.GetType()->List();
  const FieldInfo* field = Reflection::PropertyUtil::GetField(list.element(), keyField.value_or(""));
  if (!field) throw ArgumentError(list.element().FullName() + " has no field " + keyField.value_or("null"));

  struct Row {
    Any key;
    Any data;
  };
  std::vector<Row> rows;
  for (int32_t i = 0; i < list.count(ret.Address()); ++i) {
    const Any data = list.get(ret.Address(), i);
    if (data.IsNull()) throw ArgumentError("The list holds no object at " + std::to_string(i));
    rows.push_back({field->GetValue(data.Address()), data});
  }
  const auto sort = [&](auto less) {
    // Stable, so rows with equal keys stay in the order they were loaded.
    std::stable_sort(rows.begin(), rows.end(), [&](const Row& a, const Row& b) { return less(a.key, b.key); });
  };
  // The type must match exactly: a 64-bit key, for instance, takes neither branch, and the rows go
  // back in the order they came.
  if (&field->FieldType() == &TypeOf<int32_t>()) {
    sort([](const Any& a, const Any& b) { return a.As<int32_t>() < b.As<int32_t>(); });
  } else if (field->FieldType().IsString()) {
    sort([](const Any& a, const Any& b) {
      // For ("a", none) this gives true, for (none, "a") and (none, none) false. Two missing keys
      // thus count as equal, which the sort needs for a consistent order.
      if (a.IsNull() || b.IsNull()) return b.IsNull() && !a.IsNull();
      return CompareText(*static_cast<const std::string*>(a.Address()), *static_cast<const std::string*>(b.Address())) <
             0;
    });
  }
  for (size_t i = 0; i < rows.size(); ++i) list.set(ret.Address(), static_cast<int32_t>(i), rows[i].data);
}

TemplateLoader& TemplateLoader::XLSLoader::Loader() {
  if (!Instance) throw InvalidOperationError("No template loader is registered");
  return *Instance;
}

}  // namespace QuarnCore
