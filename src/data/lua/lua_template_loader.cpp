/*
 * Loads template rows from sheet files by running each one as a Lua chunk and reading the table it
 * returns. The text comes from the resource loader, goes through luaSystem->DoString, and the
 * result is cast to an ILuaTable. LoadTemplatesImpl then works in two passes: the header row maps
 * column indexes to reflected fields, and after that every other row fills an object from
 * onCreate, which is handed to onLoad. LoadLuaTable stops earlier and passes on the raw table.
 * Errors get their sheet, file or cell put in front of the message as they travel outwards.
 */
#include "data/lua/lua_template_loader.h"

#include "core/collections/array.h"
#include "core/text/text_utils.h"
#include "data/lua/lua_keys.h"
#include "files/resource.h"
#include "reflection/access/dynamic_type_factory.h"

namespace QuarnCore::Lua {
namespace {

constexpr std::string_view kExtension = ".lua";

Ref<ILuaTable> AsTable(const Any& value) {
  Ref<ILuaTable> table;
  return value.TryGet(table) ? table : nullptr;
}

// The names of the sheets in a folder.
std::vector<std::string> ListSheets(const std::string& folder) {
  std::vector<std::string> sheets;
  const Ref<Array<std::string>> files = IO::Resource::ListFiles(folder);
  for (const std::string& file : *files) {
    // The min keeps the subtraction from wrapping around for names shorter than the extension:
    // "ab" gives length 0 and is compared as a whole. "Items.LUA" has 9 characters, so length is 5
    // and the sheet is "Items".
    const size_t length = file.size() - std::min(file.size(), kExtension.size());
    if (CUtils::StringEqualsIgnoreCase(std::string_view(file).substr(length), kExtension)) {
      sheets.push_back(file.substr(0, length));
    }
  }
  return sheets;
}

// The text of a sheet file, whose extension may be written in either case.
Text LoadSheet(const std::string& folder, const std::string& sheet, std::string& luaPath) {
  luaPath = IO::Resource::FormatPath(folder + "/" + sheet + ".lua");
  if (Text text = IO::Resource::LoadAllText(luaPath)) return text;
  Ref<Array<std::string>> files;
  // luaPath still holds the path with ".lua" here, so a caller that reports a missing file can
  // name the one that was tried.
  if (!IO::Resource::CurrentLoader()->TryListFiles(folder, files)) return std::nullopt;
  for (const std::string& file : *files) {
    // The prefix test must come first, because substr throws when the sheet's name is longer than
    // the file's. The whole rest has to be the extension: for the sheet "Item", the file
    // "Items.lua" leaves "s.lua" and is passed over.
    if (!file.starts_with(sheet) || !CUtils::StringEqualsIgnoreCase(file.substr(sheet.size()), kExtension)) continue;
    luaPath = IO::Resource::FormatPath(folder + "/" + file);
    return IO::Resource::LoadAllText(luaPath);
  }
  return std::nullopt;
}

// Runs `action`; an error becomes one whose message begins with `context()`.
template <class F, class C>
void InContext(F&& action, C&& context) {
  try {
    action();
  } catch (const std::exception& error) {
    // The context is built only after a failure, so it sees whatever the action had assigned by
    // then, such as luaPath. The first error is kept as the cause.
    throw Exception(context() + error.what(), std::current_exception());
  }
}

}  // namespace

// The output handlers hold their own copy of the base class's log instead of `this`, so they don't
// depend on the loader's lifetime.
LuaTemplateLoader::LuaTemplateLoader(bool instance, const Ref<ILuaAdapter>& adapter)
    : TemplateLoader(instance, "LuaTemplateLoader"),
      luaSystem(adapter->CreateLuaSystem([log = log](const std::string& text) { log->Info(text); },
                                         [log = log](const std::string& text) { log->Error(text); }, {})) {
  if (instance) Instance = this;
}

LuaTemplateLoader::~LuaTemplateLoader() {
  // A later loader may have taken over Instance, and destroying an older one must not clear it.
  if (Instance == this) Instance = nullptr;
}

Ref<ILuaTable> LuaTemplateLoader::LoadLuaFile(const std::string& xlsFile, const std::string& sheetFile,
                                              std::string& luaPath) {
  const Text text = LoadSheet(xlsFile, sheetFile, luaPath);
  if (!text) throw Exception("Template File Not Found : " + luaPath);
  return luaSystem->CastToLuaTable(luaSystem->DoString(*text, luaPath));
}

void LuaTemplateLoader::LoadLuaTable(const std::string& xlsFile, const std::string& sheetName,
                                     const OnLoadTable& onLoad) {
  const std::string folder = IO::Resource::FormatPath(xlsFile);
  const auto load = [&](const std::string& sheet) {
    std::string luaPath;
    InContext(
        [&] {
          // A sheet without a table is passed over silently here, while LoadTemplatesImpl treats
          // it as an error.
          if (const auto table = LoadLuaFile(folder, sheet, luaPath)) onLoad(sheet, table);
        },
        [&] { return "sheetName=" + sheet + " file=" + luaPath + " : "; });
  };
  InContext(
      [&] {
        if (!sheetName.empty()) return load(sheetName);
        for (const std::string& sheet : ListSheets(folder)) load(sheet);
      },
      [&] { return "Load Lua Error : " + folder + " : "; });
}

int32_t LuaTemplateLoader::LoadTemplates(const std::string& xlsFile, const Text& sheetName, const Type& dataType,
                                         const Text& keyField, const CreateData& onCreate,
                                         const OnLoadTempaletData& onLoad) {
  const std::string folder = IO::Resource::FormatPath(xlsFile);
  if (sheetName && !sheetName->empty()) {
    return LoadTemplatesImpl(folder, *sheetName, dataType, keyField, onCreate, onLoad);
  }
  int32_t count = 0;
  // An error in one sheet ends the loop, but rows of the sheets before it have already gone to
  // onLoad and are not taken back.
  for (const std::string& sheet : ListSheets(folder)) {
    count += LoadTemplatesImpl(folder, sheet, dataType, keyField, onCreate, onLoad);
  }
  return count;
}

int32_t LuaTemplateLoader::LoadTemplatesImpl(const std::string& xlsFile, const std::string& sheetName,
                                             const Type& dataType, const Text& keyField, const CreateData& onCreate,
                                             const OnLoadTempaletData& onLoad) {
  std::string luaPath;
  const auto table = LoadLuaFile(xlsFile, sheetName, luaPath);
  if (!table) throw Exception("The sheet gives no table : " + luaPath);
  const auto dtype = Reflection::DynamicTypeFactory::Instance().GetTypeInfo(dataType);
  if (!dtype) throw ArgumentError("No data class : " + dataType.FullName());
  const auto header = AsTable(table->Get(KEY_TEXT));
  if (!header) {
    throw Exception("No Key Field '" + KEY_TEXT + "' : Sheet=" + sheetName + " File=" + xlsFile);
  }

  HashMap<int32_t, Ref<Reflection::IDynamicFieldInfo>> columns;
  for (const auto& [index, name] : header->Pairs()) {
    const auto field = dtype->GetField(TextOf(name));
    if (!field) {
      log->Warn("Not a field : " + dataType.FullName() + "." + TextOf(name) + " Sheet=" + sheetName +
                " File=" + luaPath);
      // The column gets no entry in the map, so its cells are skipped in every row without failing
      // the sheet.
      continue;
    }
    // Header indexes and cell keys go through the same conversion to int32_t, which is what lets
    // them meet in the map. With the header {"Id", "Name"} and the row {7, "Sword"}, cell key 2
    // finds the field Name.
    InContext([&] { columns.Add(LuaValueToObject<int32_t>(index), field); },
              [&] {
                return "Load Lua Head Error : dataType=" + dataType.FullName() +
                       " field=" + std::string(field->Name()) + " entry=" + TextOf(index) + " value=" + TextOf(name) +
                       " file=" + luaPath + " : ";
              });
  }

  int32_t count = 0;
  for (const auto& [rowKey, value] : table->Pairs()) {
    // The header is an entry of the same table and would otherwise be loaded as a row.
    if (TextOf(rowKey) == KEY_TEXT) continue;
    const auto row = AsTable(value);
    if (!row) throw Exception("The row " + TextOf(rowKey) + " is no table : " + luaPath);
    const Any data = onCreate();
    // Stays none when no key field is asked for, or when the row has no usable cell for it; onLoad
    // gets the row all the same.
    Any key;
    for (const auto& [cellKey, cell] : row->Pairs()) {
      // Declared outside the action so that the error context can read it. It is null if the cell
      // key itself could not be converted, and the message then has an empty field name.
      const Ref<Reflection::IDynamicFieldInfo>* field = nullptr;
      InContext(
          [&] {
            field = columns.Find(LuaValueToObject<int32_t>(cellKey));
            if (!field) return;
            const Any converted = LuaValueToFieldValue(cell, **field);
            // Leaving here also skips the key assignment below.
            if (!converted && !CHECK_TYPE_ERROR) return;
            (*field)->SetValue(data, converted);
            if (keyField && (*field)->Name() == *keyField) key = converted;
          },
          [&] {
            return "Load Lua Field Error : dataType=" + dataType.FullName() +
                   " field=" + std::string(field ? (*field)->Name() : "") + " entry=" + TextOf(rowKey) +
                   " cell=" + TextOf(cellKey) + " value=" + TextOf(cell) + " file=" + luaPath + " : ";
          });
    }
    onLoad(sheetName, key, data);
    ++count;
  }
  return count;
}

}  // namespace QuarnCore::Lua
