#pragma once

// The inside of a machine. Only the files of this folder include it.
//
// Lua leaves its functions with longjmp, which destroys nothing. Three rules keep C++ objects safe from it:
// - Compiled code called by a script runs inside `Enter`, which raises the Lua error after all its objects are gone.
// - What may run script code or metamethods is done in protected mode, by `Protect`.
// - What is left can only fail for lack of memory. Blocks below kLargeBlock are never refused: running out of them ends
//   the process, as it would in the C++ code around. Larger ones are asked for in protected mode.

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "lua/class_info.h"
#include "lua/machine.h"
#include "lua/stack.h"
#include "lua5.4/lua.hpp"

namespace QuarnCore::Lua {

struct BoundClass;

inline constexpr size_t kLargeBlock = size_t{16} << 20;

// The content of every userdata that holds a C++ object. Behind it lies the owner, or the structure itself.
struct Box {
  const void* Mark;  // &kBoxMark while there is something inside
  const ClassInfo* Class;
  void* Object;
  void (*Destroy)(void* place);  // of a structure; null when an owner lies behind the box

  void* Place() { return this + 1; }
  std::shared_ptr<void>& Owner() { return *static_cast<std::shared_ptr<void>*>(Place()); }
};
extern const char kBoxMark;

inline Box* BoxAt(lua_State* L, int index) {
  if (lua_type(L, index) != LUA_TUSERDATA || lua_rawlen(L, index) < sizeof(Box)) return nullptr;
  auto* box = static_cast<Box*>(lua_touserdata(L, index));
  return box->Mark == &kBoxMark ? box : nullptr;
}

struct Core : std::enable_shared_from_this<Core> {
  lua_State* Main = nullptr;     // null once closed
  lua_State* Current = nullptr;  // the coroutine that runs now
  bool IsClosing = false;
  std::thread::id Thread;
  Machine::Outputs Output;
  Machine::Loader Loader;
  int Objects = 0;  // registry slot of: object address -> its userdata, which the table does not keep alive
  std::map<const ClassInfo*, std::shared_ptr<BoundClass>> Classes;
  std::string Warning;  // the pieces that have come so far
  // The last script's error that went through compiled code since the outermost call began, and the calls that led to
  // it.
  struct {
    std::string Text, Calls;
  } PassedOn;

  Core();
  ~Core();

  // The state to work on. Fails on a closed machine and on another thread.
  lua_State* Open();
  void Release(int slot);
  void Report(const Machine::TextHandler& handler, const std::string& text) const;

 private:
  void FreeReleased();

  std::mutex lock_;
  std::vector<int> released_;  // registry slots that other threads let go of
  std::atomic<bool> anyReleased_{false};
};

inline Core& CoreOf(lua_State* L) {
  return **static_cast<Core**>(lua_getextraspace(L));
}

// Makes room for `count` more values, or fails.
void Reserve(lua_State* L, int count);

// Restores the stack's height, on every way out.
class StackGuard {
 public:
  explicit StackGuard(lua_State* L) : L_(L), top_(lua_gettop(L)) {}
  StackGuard(const StackGuard&) = delete;
  StackGuard& operator=(const StackGuard&) = delete;
  ~StackGuard() { lua_settop(L_, top_); }

 private:
  lua_State* const L_;
  const int top_;
};

// Calls the function that lies below its `arguments` and leaves `results` in their place. A script's error becomes a
// ScriptError.
void Protect(lua_State* L, int arguments, int results);
// Removes the error on top, and throws it as a ScriptError.
[[noreturn]] void ThrowTop(lua_State* L);

// With a table (or another value with fields) and a key on top: replaces them by the field.
void IndexTop(lua_State* L);
// With a table, a key and a value on top: stores the value and removes them.
void StoreTop(lua_State* L);

// What error texts say of the compiled code a script called.
struct Callee {
  std::string Name;
  bool HasSelf = false;
};

// Pushes the text of the error being handled.
void PushFailure(lua_State* L, const Callee& callee);

// Runs compiled code for a script. `run` answers how many results it pushed.
template <class F>
int Enter(lua_State* L, const Callee& callee, F run) {
  Core& core = CoreOf(L);
  lua_State* const outer = std::exchange(core.Current, L);
  int results = -1;
  try {
    results = run();
  } catch (...) {
    PushFailure(L, callee);
  }
  core.Current = outer;
  return results >= 0 ? results : lua_error(L);
}

// The metatable of the objects of a class. Only those with something to destroy need to be `finalized`.
void PushMetatable(lua_State* L, const ClassInfo& info, bool finalized);
// Completes the metatable on top and keeps it for the class.
void FinishMetatable(lua_State* L, const ClassInfo& info, bool finalized);
// The metatable of a list, a map or another host value that is no object.
void PushHostValueMetatable(lua_State* L, const Type& type);

int DropBox(lua_State* L);

// What error texts call the kind of a value.
std::string KindName(lua_State* L, int index);
[[noreturn]] void ThrowWrongKind(lua_State* L, int index, std::string_view wanted);

}  // namespace QuarnCore::Lua
