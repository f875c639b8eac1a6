#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "lua/references.h"

namespace QuarnCore::Lua {

class Binder;
struct ListedClass;

// Adds one module's classes, in the binder's terms.
using BindClasses = void (*)(Binder& binder);

// One Lua state with the classes that were bound to it. It belongs to the thread that made it.
class Machine {
 public:
  using TextHandler = std::function<void(const std::string& text)>;
  // Where a script's `print`, its warnings and the errors that nobody catches go. Without a handler they are logged.
  struct Outputs {
    TextHandler Log = nullptr;
    TextHandler Warning = nullptr;
    TextHandler Error = nullptr;
  };
  // Finds the text of a script by the name that `require` or `DoFile` was given; none when there is no such script.
  // `path` names it in error texts, and begins as that name.
  using Loader = std::function<Text(const std::string& name, std::string& path)>;

  Machine() : Machine(Outputs()) {}
  explicit Machine(Outputs outputs);
  // Closing a machine ends every object that only its scripts keep alive. Fails while one of its scripts runs.
  void Close();
  ~Machine();
  Machine(const Machine&) = delete;
  Machine& operator=(const Machine&) = delete;

  void Bind(std::span<const BindClasses> modules);
  void Bind(BindClasses module) { Bind({&module, 1}); }
  // `require` asks the loader first, then looks where Lua always does.
  void SetLoader(Loader loader);

  // Compiles a text; one that does not compile fails with a ScriptError. `name` stands in error texts.
  Ref<Function> Load(std::string_view code, const std::string& name);
  std::vector<Any> DoString(std::string_view code) { return Load(code, "chunk")->Call({}); }
  // The script the loader finds; none when it finds none.
  Ref<Function> LoadFile(const std::string& name);

  Ref<Table> CreateTable();
  Ref<Table> Globals();
  // A global by its dotted path. A missing step reads as none, and can't be written through.
  Any GetGlobal(std::string_view path);
  void SetGlobal(std::string_view path, const Any& value);

  // Whether the value lies in this machine.
  bool Owns(const Reference& value) const { return value.Owner() == core_.get(); }
  // Whether a script of this machine is running.
  bool IsRunning() const;
  // The bound classes by the path under which scripts find them (lua/listed_class.h).
  std::vector<ListedClass> Classes() const;

  void ReportError(const std::string& text) const;
  void ReportWarning(const std::string& text) const;

 private:
  const Ref<Core> core_;
};

}  // namespace QuarnCore::Lua
