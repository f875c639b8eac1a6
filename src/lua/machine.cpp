/*
 * Sets up a Lua state with its libraries, output and script loader, compiles texts, binds classes
 * and reaches globals. Calls that load, bind or touch globals get the state from Core::Open, which
 * refuses a closed machine or another thread, then guard the stack and reserve room; the guard
 * drops what they pushed once the result is made. Loader, outputs and classes live in the shared
 * core, where the functions that Lua calls find them.
 */
#include "lua/machine.h"

#include "lua/bound_class.h"
#include "lua/script_error.h"

namespace QuarnCore::Lua {
namespace {

// Lua's own `print`, on the machine's output.
int Print(lua_State* L) {
  const int count = lua_gettop(L);
  // The text is gathered outside Enter, in Lua's own buffer, since a `__tostring` metamethod may
  // raise an error, which would jump over C++ destructors.
  luaL_Buffer text;
  luaL_buffinit(L, &text);
  for (int i = 1; i <= count; ++i) {
    if (i > 1) luaL_addchar(&text, '\t');
    luaL_tolstring(L, i, nullptr);
    luaL_addvalue(&text);
  }
  luaL_pushresult(&text);
  static const Callee callee{"print"};
  return Enter(L, callee, [L] {
    const Core& core = CoreOf(L);
    core.Report(core.Output.Log, std::string(ReadText(L, -1)));
    return 0;
  });
}

// A warning comes in pieces. It may come from within Lua's own work, where no error can be reported.
void Warn(void* context, const char* text, int toBeContinued) noexcept {
  Core& core = *static_cast<Core*>(context);
  core.Warning += text;
  if (toBeContinued) return;
  // Emptied before the report, so the next warning starts afresh even when the handler throws.
  const std::string warning = std::exchange(core.Warning, {});
  if (warning == "@on" || warning == "@off") return;
  try {
    core.Report(core.Output.Warning, warning);
  } catch (...) {
  }
}

void PushChunk(lua_State* L, std::string_view code, const std::string& name) {
  // Lua skips a byte order mark only in files it reads itself, so it is taken off here.
  if (code.starts_with("\xEF\xBB\xBF")) code.remove_prefix(3);
  // Only text: the virtual machine does not check compiled chunks.
  if (luaL_loadbufferx(L, code.data(), code.size(), name.c_str(), "t") != LUA_OK) ThrowTop(L);
}

// Pushes the script that the loader finds, or nothing.
bool PushScript(lua_State* L, const std::string& name, std::string& path) {
  const Core& core = CoreOf(L);
  path = name;
  const Text text = core.Loader ? core.Loader(name, path) : std::nullopt;
  // The "@" marks the chunk's name as a file name, so error texts show the path itself and not a
  // quoted piece of source.
  if (text) PushChunk(L, *text, "@" + path);
  return text.has_value();
}

// Follows the contract of Lua's searchers: a function and a second value make `require` call the
// function with both the name and that value, while a lone string sends it on to the next searcher
// and joins the final error text.
int SearchScript(lua_State* L) {
  static const Callee callee{"require"};
  return Enter(L, callee, [L] {
    const std::string name(ReadText(L, 1));
    std::string path;
    if (!PushScript(L, name, path)) {
      PushText(L, "no script '" + name + "'");
      return 1;
    }
    PushText(L, path);
    return 2;
  });
}

int OpenLibraries(lua_State* L) {
  luaL_openlibs(L);
  lua_pushcfunction(L, &Print);
  lua_setglobal(L, "print");

  // The script loader comes right after the modules that are loaded already.
  lua_getglobal(L, "package");
  lua_getfield(L, -1, "searchers");
  // Moves from the end so that nothing is overwritten: of four searchers, 4 goes to 5, 3 to 4 and
  // 2 to 3, which frees slot 2.
  for (lua_Integer last = luaL_len(L, -1); last >= 2; --last) {
    lua_rawgeti(L, -1, last);
    lua_rawseti(L, -2, last + 1);
  }
  lua_pushcfunction(L, &SearchScript);
  lua_rawseti(L, -2, 2);
  return 0;
}

// Leaves the value before the last step of the path on the stack and answers that step's name; none for a missing step.
std::optional<std::string_view> WalkGlobals(lua_State* L, std::string_view path) {
  // For "a.b.c" the globals table gives way to `a`, then to `a.b`, and the answer is "c". Without
  // a dot the globals table itself stays.
  lua_pushglobaltable(L);
  for (size_t dot; (dot = path.find('.')) != std::string_view::npos; path.remove_prefix(dot + 1)) {
    PushText(L, path.substr(0, dot));
    IndexTop(L);
    if (!lua_istable(L, -1) && !lua_isuserdata(L, -1)) return std::nullopt;
  }
  return path;
}

}  // namespace

Machine::Machine(Outputs outputs) : core_(New<Core>()) {
  core_->Output = std::move(outputs);
  lua_State* L = core_->Main;
  lua_setwarnf(L, &Warn, core_.get());
  lua_pushcfunction(L, &OpenLibraries);
  Protect(L, 0, 0);
}

void Machine::Close() {
  if (!core_->Main) return;
  core_->Open();
  if (IsRunning()) throw InvalidOperationError("A script machine can't be closed by its own script");
  core_->IsClosing = true;
  lua_close(core_->Main);
  // The null Main marks the core as closed: Open then throws, another Close does nothing, and
  // Release on the owning thread leaves the freed state alone.
  core_->Main = core_->Current = nullptr;
}

Machine::~Machine() {
  try {
    Close();
  } catch (const std::exception& error) {
    ReportError(error.what());
    new Ref<Core>(core_);  // the script that runs still needs it
  }
}

void Machine::Bind(std::span<const BindClasses> modules) {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, LUA_MINSTACK);
  Binder binder(*core_);
  for (BindClasses module : modules) module(binder);
  for (auto& [info, bound] : core_->Classes) bound->Installed = false;  // a base may have come after its classes
  for (auto& [info, bound] : core_->Classes) Install(L, *bound);
}

void Machine::SetLoader(Loader loader) {
  core_->Loader = std::move(loader);
}

Ref<Function> Machine::Load(std::string_view code, const std::string& name) {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 1);
  PushChunk(L, code, name);
  return New<Function>(L, -1);
}

Ref<Function> Machine::LoadFile(const std::string& name) {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 1);
  std::string path;
  return PushScript(L, name, path) ? New<Function>(L, -1) : nullptr;
}

Ref<Table> Machine::CreateTable() {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 1);
  lua_createtable(L, 0, 0);
  return New<Table>(L, -1);
}

Ref<Table> Machine::Globals() {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 1);
  lua_pushglobaltable(L);
  return New<Table>(L, -1);
}

Any Machine::GetGlobal(std::string_view path) {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 3);
  const auto name = WalkGlobals(L, path);
  if (!name) return Any();
  PushText(L, *name);
  IndexTop(L);
  return ReadAny(L, -1);
}

void Machine::SetGlobal(std::string_view path, const Any& value) {
  lua_State* L = core_->Open();
  const StackGuard guard(L);
  Reserve(L, 3);
  const auto name = WalkGlobals(L, path);
  if (!name) throw InvalidOperationError("No table holds the global " + std::string(path));
  PushText(L, *name);
  PushAny(L, value);
  StoreTop(L);
}

bool Machine::IsRunning() const {
  lua_Debug call;  // also a finalizer's
  // Level 0 exists while a function is active on the main state. A coroutine resumed by a script
  // counts too, as its resume is such a call.
  return core_->Main && lua_getstack(core_->Main, 0, &call);
}

void Machine::ReportError(const std::string& text) const {
  core_->Report(core_->Output.Error, text);
}

void Machine::ReportWarning(const std::string& text) const {
  core_->Report(core_->Output.Warning, text);
}

}  // namespace QuarnCore::Lua
