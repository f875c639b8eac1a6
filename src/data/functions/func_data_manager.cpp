/*
 * Loads function rows from workbooks and finds them by function and level. Reading is left to
 * LoadTemplatesInternal, which hands over one row at a time: LoadTemplates keeps the rows, while
 * LoadSheet only passes them on.
 */
#include "data/functions/func_data_manager.h"

#include "core/log/logger.h"
#include "io/files/cfiles.h"

namespace QuarnCore::FuncData {

FuncDataManager& FuncDataManager::Instance() {
  return CurrentOr<DummyFuncDataManager>();
}

FuncDataManager::FuncDataManager(const IO::IExternalizableFactory* codec)
    : Codec(codec), log(New<Log::LazyLogger>("FuncDataManager")) {}

FuncDataManager::~FuncDataManager() = default;

void FuncDataManager::LoadTemplates(const ArrayList<std::string>& files) {
  for (const std::string& file : files) {
    LoadTemplatesInternal(file, [this](const Row& row) {
      // Makes the set of levels when a function is first seen; an existing set stays as it is.
      templates.TryAdd(row->FuncID, {});
      templates.At(row->FuncID).Add(row->FuncLevel, row);
    });
    // Reached only after the whole file was read without an error, so a file whose first load
    // fails is not remembered for loading anew.
    if (!loadFiles.Contains(file)) loadFiles.Add(file);
  }
}

void FuncDataManager::LoadAllTemplates(const std::string& root, const IO::FileFilters* filters) {
  if (!IO::CFiles::DirectoryExists(root)) return;
  LoadTemplatesRoot = root;
  if (filters) return LoadWorkbooksBelow(root, *filters);
  LoadWorkbooksBelow(root, IO::FileFilters("+.xls$/;+.xlsx$/;+.xlsm$/"));
}

void FuncDataManager::LoadWorkbooksBelow(const std::string& folder, const IO::FileFilters& filters) {
  // An accepted folder is loaded as one workbook and not searched further; the root itself is not
  // tested against the filters.
  for (const std::string& below : IO::CFiles::ListDirectories(folder)) {
    if (filters.AcceptDir(below)) {
      LoadTemplates({below});
    } else {
      LoadWorkbooksBelow(below, filters);
    }
  }
}

void FuncDataManager::LoadSheet(const std::string& fileName, const Text& sheetName, OnLoadRow onLoad) {
  LoadTemplatesInternal(fileName, [&](const Row& row) {
    if (!sheetName || row->SheetName == sheetName) onLoad(row);
  });
}

FuncDataManager::Row FuncDataManager::GetTemplate(const Text& funcID, int32_t funcLevel) const {
  const auto* levels = funcID ? templates.Find(funcID) : nullptr;
  return levels ? levels->Get(funcLevel) : nullptr;
}

FuncDataManager::Row FuncDataManager::GetTemplate(const Text& funcID) const {
  const auto* levels = funcID ? templates.Find(funcID) : nullptr;
  // A set of levels is made just before its first row is added, so one that is found has a first
  // value.
  return levels ? *levels->Values().begin() : nullptr;
}

ArrayList<FuncDataManager::Row> FuncDataManager::GetAllTemplates() const {
  ArrayList<Row> rows;
  for (const auto& levels : templates.Values()) rows.AddRange(levels.Values());
  return rows;
}

}  // namespace QuarnCore::FuncData
