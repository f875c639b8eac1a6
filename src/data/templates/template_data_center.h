#pragma once

#include <vector>

#include "core/event.h"
#include "data/templates/template_loader.h"

namespace QuarnCore {

// Keeps what was loaded from workbooks and loads it anew on demand. Listeners are told once everything that a reload
// selects stands.
class TemplateDataCenter {
 public:
  // One registration of a workbook, or of one of its sheets.
  class CacheData {
   public:
    CacheData(std::string key, std::string filePath, std::string fileName, Text sheetName);
    virtual ~CacheData() = default;

    const std::string Key;
    const std::string FilePath;
    const std::string FileName;
    const Text SheetName;

    void Listen(std::function<void(CacheData&)> onLoaded);
    virtual std::string ToString() const;
    // Forgets all listeners.
    virtual void Disposing() { OnLoaded.Clear(); }
    // Loads nothing; the listeners of such an entry load by themselves.
    virtual void Reload() {}
    // Calls the listeners. The error of one ends the call, and names the entry.
    virtual void FireEvents();

   private:
    Event<CacheData*> OnLoaded;
  };
  // Holds the objects too.
  template <class K, class T>
  class CacheDataOf;

  explicit TemplateDataCenter(std::string dataRoot);

  const Ref<Log::Logger> log;
  // The thread that loads just now, or 0.
  int32_t LoadingThreadID = 0;

  // A new registration on every call. Workbook names are relative to the data root.
  Ref<CacheData> GetOrCreateCache(const std::string& xlsFile, const Text& sheetName);
  template <class K, class T>
  Ref<CacheDataOf<K, T>> GetOrCreateCache(const std::string& xlsFile, const Text& sheetName, const Text& keyField);

  // Register too.
  void Listen(const std::string& xlsFile, const Text& sheetName, std::function<void(CacheData&)> onLoaded) {
    GetOrCreateCache(xlsFile, sheetName)->Listen(std::move(onLoaded));
  }
  void Listen(const std::string& xlsFile, std::function<void(CacheData&)> onLoaded) {
    Listen(xlsFile, std::nullopt, std::move(onLoaded));
  }
  template <class K, class T>
  void Listen(const std::string& xlsFile, const Text& sheetName, const Text& keyField,
              std::function<void(CacheDataOf<K, T>&)> onLoaded) {
    GetOrCreateCache<K, T>(xlsFile, sheetName, keyField)->Listen([onLoaded = std::move(onLoaded)](CacheData& data) {
      onLoaded(static_cast<CacheDataOf<K, T>&>(data));
    });
  }
  template <class K, class T>
  void Listen(const std::string& xlsFile, const Text& keyField, std::function<void(CacheDataOf<K, T>&)> onLoaded) {
    Listen<K, T>(xlsFile, std::nullopt, keyField, std::move(onLoaded));
  }
  void ListenLoader(const std::string& xlsFile, std::function<void(const TemplateLoader::XLSLoader&)> onLoaded);

  // The entries of the workbook, whatever the letter case; with a sheet name only those of the sheet and those of the
  // whole workbook.
  void Reload(const std::string& xlsFile, const Text& sheetName = std::nullopt);
  void ReloadAll();

 private:
  void Reload(const std::vector<Ref<CacheData>>& entries, const std::function<void(CacheData&)>& reload);
  std::string PathOf(const std::string& xlsFile) const { return dataRoot + "/" + xlsFile; }
  static std::string KeyOf(const Type& key, const Type& data, const Text& keyField);

  const std::string dataRoot;
  std::vector<Ref<CacheData>> templatesList;
};

template <class K, class T>
class TemplateDataCenter::CacheDataOf : public CacheData {
 public:
  using Map = HashMap<K, Ref<T>>;
  using List = ArrayList<Ref<T>>;

  CacheDataOf(std::string key, std::string filePath, std::string fileName, Text sheetName, Text keyField)
      : CacheData(std::move(key), std::move(filePath), std::move(fileName), std::move(sheetName)),
        keyField_(std::move(keyField)) {}

  // Copies. A sheet that is not loaded has none.
  Map GetTemplates() const { return LoadedDatas; }
  List GetTemplatesAsList() const { return *LoadedDatasList; }
  Map GetSheetTemplates(const std::string& sheetName) const { return LoadedSheets.Get(sheetName); }
  List GetSheetTemplatesAsList(const std::string& sheetName) const {
    const auto list = LoadedSheetsList.Get(sheetName);
    return list ? *list : List();
  }

  void Disposing() override {
    CacheData::Disposing();
    Clear();
  }
  // A repeated key keeps the later object.
  void Reload() override {
    if (!TemplateLoader::Instance) throw InvalidOperationError("No template loader is registered");
    TemplateLoader& loader = *TemplateLoader::Instance;
    Clear();
    loader.LoadTemplates(
        FilePath, SheetName, TypeOf<T>(), keyField_, [] { return Any(New<T>()); },
        [this](const std::string& sheet, const Any& key, const Any& data) { Add(sheet, key, data); });
    if (keyField_) {
      loader.SortTemplateList(Any(LoadedDatasList), keyField_);
      for (const auto& sheet : LoadedSheetsList) loader.SortTemplateList(Any(sheet.Value), keyField_);
    }
    loader.Reloaded();
  }

 private:
  void Clear() {
    LoadedSheets.Clear();
    LoadedDatas.Clear();
    LoadedSheetsList.Clear();
    LoadedDatasList = New<List>();
  }
  void Add(const std::string& sheet, const Any& key, const Any& data) {
    Ref<T> row;
    data.TryGet(row);
    LoadedDatasList->Add(row);
    Ref<List> list;
    LoadedSheetsList.TryGetOrCreate(sheet, list, [](const std::string&) { return New<List>(); });
    list->Add(row);
    if (key.IsNull() || !keyField_) return;
    LoadedDatas.Put(key.As<K>(), row);
    LoadedSheets.TryAdd(sheet, Map());
    LoadedSheets.At(sheet).Put(key.As<K>(), row);
  }

  const Text keyField_;
  HashMap<std::string, Map> LoadedSheets;
  Map LoadedDatas;
  HashMap<std::string, Ref<List>> LoadedSheetsList;
  Ref<List> LoadedDatasList = New<List>();
};

template <class K, class T>
Ref<TemplateDataCenter::CacheDataOf<K, T>> TemplateDataCenter::GetOrCreateCache(const std::string& xlsFile,
                                                                                const Text& sheetName,
                                                                                const Text& keyField) {
  auto data =
      New<CacheDataOf<K, T>>(KeyOf(TypeOf<K>(), TypeOf<T>(), keyField), PathOf(xlsFile), xlsFile, sheetName, keyField);
  templatesList.push_back(data);
  return data;
}

}  // namespace QuarnCore

namespace Tabrine::Core::Template {

// Owns a data center and loads everything that its game registers.
class DovrantTemplateManager {
 public:
  explicit DovrantTemplateManager(const std::string& templateDataRoot,
                                  const std::string& name = "DovrantTemplateManager");
  virtual ~DovrantTemplateManager() = default;

  const QuarnCore::Ref<QuarnCore::TemplateDataCenter> DataCenter;

  virtual void Init() { LoadConfig(); }
  void LoadConfig() {
    OnLoadConfig();
    DataCenter->ReloadAll();
  }

 protected:
  // Registers the entries.
  virtual void OnLoadConfig() = 0;

  const QuarnCore::Ref<QuarnCore::Log::Logger> log;
};

}  // namespace Tabrine::Core::Template
