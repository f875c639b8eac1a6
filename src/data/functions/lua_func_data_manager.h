#pragma once

#include "data/functions/func_data_manager.h"

namespace QuarnCore::Lua {
class LuaTemplateLoader;
}

namespace QuarnCore::FuncData {

// Reads workbooks that are folders of Lua sheets. A row has the columns "FuncID", and may have "FuncLevel", "FuncName"
// and "FuncDesc". A column ".Hp" fills the field Hp, ".Hp@Skill" only that of classes whose name ends in "Skill". Other
// columns become the row's Attributes.
class LuaFuncDataManager : public FuncDataManager {
 public:
  // The one constructed last, while it lives; else null.
  static inline LuaFuncDataManager* Instance = nullptr;

  LuaFuncDataManager(const IO::IExternalizableFactory* codec, Ref<Lua::LuaTemplateLoader> loader);
  ~LuaFuncDataManager() override;

  // The cell as a value of the field's type. Of a cell with several values a plain field takes the first, and an
  // operation that includes an index takes that one.
  Any GetLuaValue(const Reflection::IDynamicFieldInfo& field, const FuncFieldCellData& fieldValue,
                  const FuncTable::FuncFieldIndex* fieldIndex) const;
  // An error of `list` is logged, and the walk goes on.
  bool ForEachFuncCellData(const FuncFieldCellData& fieldValue,
                           FunctionRef<void(int32_t index, const Any& value)> list) override;

 protected:
  void LoadTemplatesInternal(const std::string& file, OnLoadRow onLoad) override;
  // Adding and subtracting are exact in decimal; a result that the field can't hold fails.
  void FillDataFieldInternal(const Any& data, const Reflection::IDynamicFieldInfo& field, const FuncFieldCellData& cell,
                             const FuncFields* ffields) override;
  void FillFromFuncInternal(const Any& data, const Reflection::IDynamicFieldInfo& field, const FuncFieldCellData& cell,
                            const FuncFields* ffields) override;

 private:
  const Ref<Lua::LuaTemplateLoader> luaLoader;
};

}  // namespace QuarnCore::FuncData
