/*
 * Registers workbooks and sheets, reloads the chosen ones and tells their listeners. Registrations
 * go to the end of templatesList; both public reloads pass a separate list of entries to the
 * private one, which loads them all and then fires their events. Errors from a reload by name or
 * from a listener are wrapped with the entry's description, and the first error is passed along.
 */
#include "data/templates/template_data_center.h"

#include <unistd.h>

#include "core/finally.h"
#include "core/text/string_comparison.h"
#include "reflection/access/reflection_ext.h"

namespace QuarnCore {

TemplateDataCenter::CacheData::CacheData(std::string key, std::string filePath, std::string fileName, Text sheetName)
    : Key(std::move(key)),
      FilePath(std::move(filePath)),
      FileName(std::move(fileName)),
      SheetName(std::move(sheetName)) {}

void TemplateDataCenter::CacheData::Listen(std::function<void(CacheData&)> onLoaded) {
  if (onLoaded) OnLoaded.Subscribe([onLoaded = std::move(onLoaded)](CacheData* data) { onLoaded(*data); });
}

std::string TemplateDataCenter::CacheData::ToString() const {
  return "CacheData : Key=" + Key + " File=" + FileName + " " +
         (SheetName.value_or("").empty() ? "" : "SheetName=" + *SheetName);
}

void TemplateDataCenter::CacheData::FireEvents() {
  try {
    OnLoaded(this);
  } catch (const std::exception& error) {
    throw Exception(std::string(error.what()) + "\n" + ToString(), std::current_exception());
  }
}

TemplateDataCenter::TemplateDataCenter(std::string dataRoot)
    : log(Log::LoggerFactory::GetLogger("TemplateDataCenter")), dataRoot(std::move(dataRoot)) {}

std::string TemplateDataCenter::KeyOf(const Type& key, const Type& data, const Text& keyField) {
  return std::string(ReflectionExt::ToPrimitiveName(key)) + ":" + ReflectionExt::ToTypeDefineFullName(data) + ":" +
         keyField.value_or("");
}

Ref<TemplateDataCenter::CacheData> TemplateDataCenter::GetOrCreateCache(const std::string& xlsFile,
                                                                        const Text& sheetName) {
  // "::" is the form of KeyOf with its three parts empty, as this entry has no key or data type.
  return templatesList.emplace_back(New<CacheData>("::", PathOf(xlsFile), xlsFile, sheetName));
}

void TemplateDataCenter::ListenLoader(const std::string& xlsFile,
                                      std::function<void(const TemplateLoader::XLSLoader&)> onLoaded) {
  // The loader is made anew at each event, from the path that already includes the data root.
  Listen(xlsFile,
         [onLoaded = std::move(onLoaded)](CacheData& data) { onLoaded(TemplateLoader::XLSLoader(data.FilePath)); });
}

void TemplateDataCenter::Reload(const std::string& xlsFile, const Text& sheetName) {
  const auto selects = [](const std::string& name, const std::string& wanted) {
    // An entry without a sheet covers the whole workbook. With entries for "Units", "Items" and
    // none, asking for "units" picks the first and the third.
    return name.empty() || wanted.empty() || CUtils::StringComparisonIgnoreCase.Equals(name, wanted);
  };
  std::vector<Ref<CacheData>> entries;
  for (const auto& entry : templatesList) {
    if (CUtils::StringComparisonIgnoreCase.Equals(entry->FileName, xlsFile) &&
        selects(entry->SheetName.value_or(""), sheetName.value_or(""))) {
      entries.push_back(entry);
    }
  }
  Reload(entries, [this](CacheData& entry) {
    log->Warn("Reload : " + entry.Key + " : " + entry.FilePath +
              (entry.SheetName.value_or("").empty() ? "" : " : " + *entry.SheetName));
    try {
      entry.Reload();
    } catch (const std::exception&) {
      throw Exception("Load Tempatles Error : " + entry.ToString(), std::current_exception());
    }
  });
}

void TemplateDataCenter::ReloadAll() {
  // A copy, so that entries registered during the reload don't invalidate the loop; they wait for
  // the next reload.
  Reload(std::vector(templatesList), [this](CacheData& entry) {
    log->WarnFormat("Reload : {0}", entry);
    entry.Reload();
  });
}

void TemplateDataCenter::Reload(const std::vector<Ref<CacheData>>& entries,
                                const std::function<void(CacheData&)>& reload) {
  LoadingThreadID = gettid();
  // Resets the mark on an exception too. Listeners still run under it.
  const Finally loaded{[this] { LoadingThreadID = 0; }};
  for (const auto& entry : entries) reload(*entry);
  // If a load throws, this pass is skipped: the entries before the failing one keep their new data
  // without their listeners being told.
  for (const auto& entry : entries) entry->FireEvents();
}

}  // namespace QuarnCore

namespace Tabrine::Core::Template {

// Nothing is loaded yet. Init must follow construction, because OnLoadConfig is virtual and the
// derived part doesn't exist here.
DovrantTemplateManager::DovrantTemplateManager(const std::string& templateDataRoot, const std::string& name)
    : DataCenter(QuarnCore::New<QuarnCore::TemplateDataCenter>(templateDataRoot)),
      log(QuarnCore::Log::LoggerFactory::GetLogger(name)) {}

}  // namespace Tabrine::Core::Template
