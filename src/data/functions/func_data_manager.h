#pragma once

#include "core/function_ref.h"
#include "core/in_force.h"
#include "data/templates/func_data_template.h"
#include "reflection/access/dynamic_type_factory.h"

namespace QuarnCore::Log {
class Logger;
}
namespace QuarnCore::IO {
class FileFilters;
class IExternalizableFactory;
}  // namespace QuarnCore::IO
namespace QuarnCore::Reflection::Modeling {
class UmlValueNode;
}

namespace QuarnCore::FuncData {

// Holds the rows of function workbooks, one for each function and level, and writes their cells into the fields of
// objects whose function tables name them. For one thread.
//
// It has no description, so no file can name one.
class FuncDataManager : public Replaceable<FuncDataManager> {
 public:
  using Row = Ref<FuncDataTemplate>;
  using FuncFields = FuncTable::FuncFields;
  using OwnerFuncs = HashMap<Text, int32_t>;  // levels by function
  using Templates = ArrayList<Ref<IFuncTemplateData>>;
  using TemplatesByType = HashMap<const Type*, HashMap<std::string, Ref<IFuncTemplateData>>>;
  using FieldAction =
      FunctionRef<void(const Any& data, const Reflection::IDynamicFieldInfo& field, const FuncFieldCellData& cell)>;

  // Without another, a DummyFuncDataManager.
  static FuncDataManager& Instance();
  ~FuncDataManager() override;

  const IO::IExternalizableFactory* const Codec;  // clones templates; without one none is cloned
  Text LoadTemplatesRoot;

  // ---- Rows ----

  // A second row of a function and level fails the load; those before it stay.
  void LoadTemplates(const ArrayList<std::string>& files);
  // Every folder below `root` that the filters accept; without filters those named like "*.xls", "*.xlsx", "*.xlsm".
  void LoadAllTemplates(const std::string& root, const IO::FileFilters* filters);
  void ClearTemplates() { templates.Clear(); }
  // None when it is not loaded. Without a level, the first that was.
  Row GetTemplate(const Text& funcID, int32_t funcLevel) const;
  Row GetTemplate(const Text& funcID) const;
  ArrayList<Row> GetAllTemplates() const;

  // ---- Objects made from rows, which are not kept. A sheet name that is none stands for all sheets. ----

  template <class T>
  Ref<T> CreateData(const FuncDataTemplate& temp) {
    return CreateData(TypeOf<T>(), temp).template As<Ref<T>>();
  }
  virtual Any CreateData(const Type& type, const FuncDataTemplate& temp);
  template <class T>
  ArrayList<Ref<T>> LoadTemplatesDataAsList(const std::string& fileName, const Text& sheetName) {
    ArrayList<Ref<T>> list;
    LoadSheet(fileName, sheetName, [&](const Row& row) { list.Add(CreateData<T>(*row)); });
    return list;
  }
  // Of one function the last row counts.
  template <class T>
  HashMap<Text, Ref<T>> LoadTemplatesDataAsMap(const std::string& fileName, const Text& sheetName) {
    HashMap<Text, Ref<T>> map;
    LoadSheet(fileName, sheetName, [&](const Row& row) { map.Put(row->FuncID, CreateData<T>(*row)); });
    return map;
  }

  // ---- Filling. Nested objects come before their owner; one that holds itself is not entered again. ----

  // Filled clones of the templates that the owner's functions are bound to. An error of the filling is logged, and ends
  // it.
  virtual void FillTemplates(const OwnerFuncs& ownerFuncs, const Templates& all, TemplatesByType& cartridges);
  // Applies the functions that the owner has, at the owner's levels.
  virtual void FillData(const Any& data, const OwnerFuncs& ownerFuncs);
  // Applies all functions at the levels that their references name, but only where they set a field.
  virtual void FillFromFuncID(const Any& src);
  // Offers the elements of a cell that holds several, from index 0. False for another cell.
  virtual bool ForEachFuncCellData(const FuncFieldCellData& fieldValue,
                                   FunctionRef<void(int32_t index, const Any& value)> list) = 0;
  // For each field that the row names and the class has, the first cell that is meant for the class.
  static void ForEachFuncDataFields(const Any& data, const Reflection::IDynamicTypeInfo& dtype,
                                    const FuncDataTemplate& temp, FieldAction action);

  // ---- Bindings: which templates each function touches ----

  Ref<AffectBindingTemplate> GetAffectBinding(const Text& funcID) const;
  // Also drops all rows. Without the file there are no bindings.
  void LoadAffects(const std::string& func_affect_xml);
  void SavingFromEditor(const Templates& all, const std::string& func_affect_xml);
  // Loads all workbooks anew first.
  void RefreshFromEditor(const Templates& all);
  Ref<AffectBindings> GenAffectBindings(const Templates& all) const;
  void GenAffectBinding(AffectBindings& bindings, const Ref<IFuncTemplateData>& root,
                        const Reflection::Modeling::UmlValueNode& node) const;

  // ---- Reports ----

  // The loaded functions that are named in or below `data`, each with the level of its first row.
  OwnerFuncs GetFuncUsage(const Any& data) const;
  // All references in and below it; none for none.
  static Ref<ArrayList<Ref<FuncFields>>> GetFuncUsageList(const Any& data);
  // A line for each template: "UnitInfo[7]:F1-Lv2, F2-Lv1".
  static std::string GetFuncUsageVersionText(const Templates& all);
  // Two of one class and id are a DuplicateKeyError.
  static TemplatesByType ToTypeIDTemplateMap(const Templates& all);

 protected:
  using OnLoadRow = FunctionRef<void(const Row&)>;

  explicit FuncDataManager(const IO::IExternalizableFactory* codec);

  virtual void LoadTemplatesInternal(const std::string& file, OnLoadRow onLoad) = 0;
  // Write one cell into one field. `ffields` is the reference that asked for it, or null.
  virtual void FillDataFieldInternal(const Any& data, const Reflection::IDynamicFieldInfo& field,
                                     const FuncFieldCellData& cell, const FuncFields* ffields) = 0;
  virtual void FillFromFuncInternal(const Any& data, const Reflection::IDynamicFieldInfo& field,
                                    const FuncFieldCellData& cell, const FuncFields* ffields) = 0;

  const Ref<Log::Logger> log;

 private:
  class Filling;

  void LoadSheet(const std::string& fileName, const Text& sheetName, OnLoadRow onLoad);
  void LoadWorkbooksBelow(const std::string& folder, const IO::FileFilters& filters);
  void CloneBound(const FuncDataTemplate& row, const AffectBindingTemplate& binding, const TemplatesByType& all,
                  TemplatesByType& cartridges) const;

  HashMap<Text, HashMap<int32_t, Row>> templates;
  ArrayList<std::string> loadFiles;  // each once
  Ref<AffectBindings> affects = New<AffectBindings>();
};

// Loads nothing and fills nothing.
class DummyFuncDataManager : public FuncDataManager {
 public:
  DummyFuncDataManager() : FuncDataManager(nullptr) {}
  bool ForEachFuncCellData(const FuncFieldCellData&, FunctionRef<void(int32_t, const Any&)>) override { return false; }

 private:
  void LoadTemplatesInternal(const std::string&, OnLoadRow) override {}
  void FillDataFieldInternal(const Any&, const Reflection::IDynamicFieldInfo&, const FuncFieldCellData&,
                             const FuncFields*) override {}
  void FillFromFuncInternal(const Any&, const Reflection::IDynamicFieldInfo&, const FuncFieldCellData&,
                            const FuncFields*) override {}
};

}  // namespace QuarnCore::FuncData
