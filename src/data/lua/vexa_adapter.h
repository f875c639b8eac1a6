#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/lua/lua_system.h"
#include "lua/machine.h"

// The client's script systems: all of them work on one main state, so they share their globals. A system stays with
// the state it was made for; once that is replaced, its operations fail.
namespace ClientLua {

using QuarnCore::Any;
using QuarnCore::Ref;

// What the client around the scripts supplies, before the first script system is made.
struct VexaHost {
  using TextHandler = QuarnCore::Lua::Machine::TextHandler;

  std::vector<QuarnCore::Lua::BindClasses> Classes;  // the classes that scripts see
  std::string StreamingAssetsPath;
  // The text of a script asset by its path under "lua/", or none.
  std::function<QuarnCore::Text(const std::string& path)> LoadScript;
  TextHandler Log;  // without a handler, texts go to the "Lua" logger
  TextHandler LogWarning;
  TextHandler LogError;
};

class VexaAdapter : public QuarnCore::Lua::ILuaAdapter {
 public:
  // The new adapter becomes `Instance`.
  VexaAdapter();
  ~VexaAdapter() override;
  VexaAdapter(const VexaAdapter&) = delete;
  VexaAdapter& operator=(const VexaAdapter&) = delete;

  static inline VexaAdapter* Instance = nullptr;
  static inline VexaHost Host;

  void InitMainState();
  static bool ExistMainState() { return mainState != nullptr; }
  // Both fail while a script runs.
  static void CloseMainState();
  void ReStartMainState();

  // Where scripts are found: the text of the script, and its file's path when it came from one.
  static QuarnCore::Text LoadFile(const std::string& name, std::string& path);

  Ref<QuarnCore::Lua::ILuaSystem> CreateLuaSystem(const TextHandler& logHandler, const TextHandler& errorHandler,
                                                  const std::vector<const QuarnCore::Type*>& types) override;
  // There is no file cache.
  void ClearFileCache() override {}
  void RemoveFileCache(const std::string&) override {}
  Ref<QuarnCore::Array<uint8_t>> GetOrLoadFileBytes(const std::string& file) override;
  std::vector<const QuarnCore::Type*> GetInnerTypes() override { return mInnerTypes; }

 private:
  // Never destroyed: closing runs finalizers, which must not meet a program whose static objects are gone.
  static inline Ref<QuarnCore::Lua::Machine>& mainState = *new Ref<QuarnCore::Lua::Machine>;

  const std::vector<const QuarnCore::Type*> mInnerTypes;
};

}  // namespace ClientLua
