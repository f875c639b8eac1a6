#pragma once

#include "data/lua/lua_system.h"
#include "data/lua/nesting.h"
#include "data/templates/template_loader.h"

namespace QuarnCore {
namespace Reflection {
struct IDynamicMemberInfo;
struct IDynamicTypeInfo;
}  // namespace Reflection

namespace Lua {

// Loads template tables from Lua files. A workbook is a folder, a sheet a file of it: a chunk that returns a table with
// the column names under "_key_" and a row, by column index, under every other key. The order of rows is the table's
// own, which Lua leaves open.
class LuaTemplateLoader : public TemplateLoader {
 public:
  // When true, a cell that gives no value sets its field to none; when false, the field keeps its start value.
  static inline bool CHECK_TYPE_ERROR = false;
  static inline const std::string KEY_TEXT = "_key_";
  static inline LuaTemplateLoader* Instance = nullptr;

  // With `instance`, this is the process-wide loader from now on.
  LuaTemplateLoader(bool instance, const Ref<ILuaAdapter>& adapter);
  ~LuaTemplateLoader() override;

  void CheckLuaGC() { luaSystem->Update(); }
  void Reloaded() override { CheckLuaGC(); }

  // The table of one sheet file, none when the chunk fails or returns no table. `luaPath` becomes the file's path.
  virtual Ref<ILuaTable> LoadLuaFile(const std::string& xlsFile, const std::string& sheetFile, std::string& luaPath);
  // Hands over the table of the sheet, or of every sheet of the folder.
  using OnLoadTable = std::function<void(const std::string& sheetName, const Ref<ILuaTable>& table)>;
  void LoadLuaTable(const std::string& xlsFile, const OnLoadTable& onLoad) { LoadLuaTable(xlsFile, {}, onLoad); }
  void LoadLuaTable(const std::string& xlsFile, const std::string& sheetName, const OnLoadTable& onLoad);

  using TemplateLoader::LoadTemplates;
  int32_t LoadTemplates(const std::string& xlsFile, const Text& sheetName, const Type& dataType, const Text& keyField,
                        const CreateData& onCreate, const OnLoadTempaletData& onLoad) override;
  // One sheet.
  virtual int32_t LoadTemplatesImpl(const std::string& xlsFile, const std::string& sheetName, const Type& dataType,
                                    const Text& keyField, const CreateData& onCreate, const OnLoadTempaletData& onLoad);

  // ---- values: what can't be converted fails with "LuaLoader error:" ----

  // Without a target type, numbers and booleans become decimal numbers, and a table a map from the text of each key.
  virtual Any LuaValueToObject(const Any& luaValue);
  virtual Any LuaValueToObject(const Any& luaValue, const Type& objType);
  template <class T>
  T LuaValueToObject(const Any& luaValue) {
    return luaValue ? LuaValueToObject(luaValue, TypeOf<T>()).template As<T>() : T();
  }
  virtual bool TryConvertToPrimitive(const Any& luaValue, const Type& objType, Any& ret);
  virtual Any LuaValueToFieldValue(const Any& luaValue, const Reflection::IDynamicMemberInfo& dfield);
  // An object whose fields are set from the entries with their names.
  virtual Any LuaValueToClass(ILuaTable& table, const Type& declaredType, Ref<Reflection::IDynamicTypeInfo> dtype);
  // `table` is an ILuaTable or a ValueTable; its keys are positions from 1.
  virtual Any LuaValueToArray(const Any& table, const Type& declaredType);
  virtual Any LuaValueToList(const Any& table, const Type& declaredType);
  // Entries with text keys.
  virtual Any LuaValueToMap(ILuaTable& table, const Type& declaredType);

 protected:
  void Disposing() override { luaSystem->Dispose(); }

 private:
  const Ref<ILuaSystem> luaSystem;
  Nesting nesting;  // of the conversion that is under way
};

}  // namespace Lua
}  // namespace QuarnCore
