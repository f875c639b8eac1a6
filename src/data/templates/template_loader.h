#pragma once

#include <functional>
#include <string>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/disposable.h"
#include "core/log/logger.h"
#include "reflection/type.h"

namespace QuarnCore {

// Loads tables of game data: a workbook holds sheets, a sheet holds rows, and each row becomes one object whose key is
// one of its fields. A concrete loader reads the sheets of its own kind of file.
//
// T is the class of the objects, K the type of the key field.
class TemplateLoader : public Disposable {
 public:
  using CreateData = std::function<Any()>;
  // `keyFieldValue` is none when there is no key field.
  using OnLoadTempaletData =
      std::function<void(const std::string& sheetName, const Any& keyFieldValue, const Any& data)>;
  template <class K, class T>
  using OnLoadRow = std::function<void(const std::string& sheetName, const K& keyFieldValue, const Ref<T>& data)>;

  template <class K, class T>
  class XLSLoaderOf;
  class XLSLoader;

  // The loader registered last, or null.
  static inline TemplateLoader* Instance = nullptr;

  ~TemplateLoader() override;

  // The core load: every row of the named sheet, or of all sheets when the name is none or empty, becomes an object
  // that `createNew` makes. Gives the number of rows handed over.
  virtual int32_t LoadTemplates(const std::string& xlsFile, const Text& sheetName, const Type& dataType,
                                const Text& keyField, const CreateData& createNew,
                                const OnLoadTempaletData& onLoad) = 0;
  virtual int32_t LoadTemplates(const std::string& xlsFile, const Type& dataType, const CreateData& createNew,
                                const OnLoadTempaletData& onLoad) {
    return LoadTemplates(xlsFile, std::nullopt, dataType, std::nullopt, createNew, onLoad);
  }

  // ---- Typed loads. An error of a row tells where the row stands. ----

  template <class K, class T>
  int32_t LoadTemplates(const std::string& xlsFile, const Text& sheetName, const Text& keyField,
                        const OnLoadRow<K, T>& onLoad) {
    return LoadRows(
        xlsFile, sheetName, TypeOf<T>(), keyField, [] { return Any(New<T>()); },
        [&](const std::string& sheet, const Any& key, const Any& data) {
          onLoad(sheet, key.As<K>(), data.As<Ref<T>>());
        });
  }
  template <class K, class T>
  int32_t LoadTemplates(const std::string& xlsFile, const Text& keyField, const OnLoadRow<K, T>& onLoad) {
    return LoadTemplates<K, T>(xlsFile, std::nullopt, keyField, onLoad);
  }

  // By key. A repeated key fails.
  template <class K, class T>
  HashMap<K, Ref<T>> LoadTemplates(const std::string& xlsFile, const Text& sheetName, const Text& keyField) {
    HashMap<K, Ref<T>> map;
    LoadTemplates<K, T>(xlsFile, sheetName, keyField, [&](const std::string& sheet, const K& key, const Ref<T>& data) {
      if (!map.TryAdd(key, data)) ThrowKeyExists(xlsFile, sheet, Any(key));
    });
    return map;
  }
  template <class K, class T>
  HashMap<K, Ref<T>> LoadTemplates(const std::string& xlsFile, const Text& keyField) {
    return LoadTemplates<K, T>(xlsFile, std::nullopt, keyField);
  }

  // Sorted by the key field.
  template <class K, class T>
  Ref<ArrayList<Ref<T>>> LoadTemplatesAsList(const std::string& xlsFile, const Text& sheetName, const Text& keyField) {
    auto list = New<ArrayList<Ref<T>>>();
    LoadTemplates<K, T>(xlsFile, sheetName, keyField,
                        [&](const std::string&, const K&, const Ref<T>& data) { list->Add(data); });
    SortTemplateList(Any(list), keyField);
    return list;
  }
  template <class K, class T>
  Ref<ArrayList<Ref<T>>> LoadTemplatesAsList(const std::string& xlsFile, const Text& keyField) {
    return LoadTemplatesAsList<K, T>(xlsFile, std::nullopt, keyField);
  }

  // Sorts a list of objects by their field of that name: a 32-bit integer, or a text with none at the end. Any other
  // field leaves the list as it is; an ArgumentError when there is no such field.
  virtual void SortTemplateList(const Any& ret, const Text& keyField);

  // Called when a data center has loaded a workbook anew.
  virtual void Reloaded() {}

  // Handles that remember a workbook for later loads.
  XLSLoader GetLoader(const std::string& xlsFile);
  template <class K, class T>
  XLSLoaderOf<K, T> GetLoader(const std::string& xlsFile);

 protected:
  // With `instance`, this is the process-wide loader from now on. `name` is that of the class, for its log.
  explicit TemplateLoader(bool instance, const std::string& name = "TemplateLoader");
  void Disposing() override {}

  const Ref<Log::Logger> log;

 private:
  int32_t LoadRows(const std::string& xlsFile, const Text& sheetName, const Type& dataType, const Text& keyField,
                   const CreateData& createNew, const OnLoadTempaletData& onLoad);
  [[noreturn]] static void ThrowKeyExists(const std::string& xlsFile, const std::string& sheetName, const Any& key);
};

// Loads through whichever loader is registered at the time.
class TemplateLoader::XLSLoader {
 public:
  explicit XLSLoader(std::string file) : xlsFile(std::move(file)) {}

  const std::string& File() const { return xlsFile; }
  template <class K, class T>
  HashMap<K, Ref<T>> LoadTemplates(const Text& keyField, const Text& sheetName = std::nullopt) const {
    return Loader().LoadTemplates<K, T>(xlsFile, sheetName, keyField);
  }
  template <class K, class T>
  Ref<ArrayList<Ref<T>>> LoadTemplatesAsList(const Text& keyField, const Text& sheetName = std::nullopt) const {
    return Loader().LoadTemplatesAsList<K, T>(xlsFile, sheetName, keyField);
  }
  void Dispose() {}

 private:
  static TemplateLoader& Loader();

  std::string xlsFile;
};

template <class K, class T>
class TemplateLoader::XLSLoaderOf {
 public:
  explicit XLSLoaderOf(std::string file) : loader_(std::move(file)) {}

  const std::string& File() const { return loader_.File(); }
  HashMap<K, Ref<T>> LoadTemplates(const Text& keyField, const Text& sheetName = std::nullopt) const {
    return loader_.LoadTemplates<K, T>(keyField, sheetName);
  }
  Ref<ArrayList<Ref<T>>> LoadTemplatesAsList(const Text& keyField, const Text& sheetName = std::nullopt) const {
    return loader_.LoadTemplatesAsList<K, T>(keyField, sheetName);
  }
  void Dispose() {}

 private:
  XLSLoader loader_;
};

inline TemplateLoader::XLSLoader TemplateLoader::GetLoader(const std::string& xlsFile) {
  return XLSLoader(xlsFile);
}
template <class K, class T>
TemplateLoader::XLSLoaderOf<K, T> TemplateLoader::GetLoader(const std::string& xlsFile) {
  return XLSLoaderOf<K, T>(xlsFile);
}

}  // namespace QuarnCore
