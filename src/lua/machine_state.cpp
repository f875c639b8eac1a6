/*
 * Keeps the Lua state and carries errors across the border between Lua and C++. Protect calls with
 * Explain as message handler, and ThrowTop makes a ScriptError of the text and traceback it left.
 * On the way back into a script, PushFailure turns the exception into a Lua string and keeps its
 * calls in PassedOn, so an error that crosses several layers keeps its first traceback. Registry
 * slots released on other threads wait in a list until Open frees them.
 */
#include "lua/machine_state.h"

#include <cstdlib>

#include "core/log/logger.h"
#include "lua/script_error.h"

namespace QuarnCore::Lua {
namespace {

Log::Logger& log() {
  static Log::LazyLogger logger("Lua");
  return logger;
}

void* Allocate(void*, void* block, size_t, size_t size) {
  if (size == 0) {
    std::free(block);
    return nullptr;
  }
  void* const moved = std::realloc(block, size);
  // A refused large block goes back as null, with the old one intact, and Lua raises its memory
  // error.
  if (!moved && size < kLargeBlock) {
    log().Fatal("Out of memory");
    std::abort();
  }
  return moved;
}

int Panic(lua_State* L) {
  const char* text = lua_tostring(L, -1);
  log().Fatal(std::string("Unprotected script error: ") + (text ? text : "no text"));
  return 0;
}

// Leaves the error's text and, for the ScriptError, the calls that led to it.
int Explain(lua_State* L) {
  luaL_tolstring(L, 1, nullptr);
  // The message handler runs while the failed calls are still on the stack; after lua_pcall
  // returns they are gone. Level 1 leaves out this handler.
  luaL_traceback(L, L, nullptr, 1);
  lua_createtable(L, 2, 0);
  lua_insert(L, -3);
  lua_rawseti(L, -3, 2);
  lua_rawseti(L, -2, 1);
  return 1;
}

int Index(lua_State* L) {
  lua_gettable(L, 1);
  return 1;
}

int Store(lua_State* L) {
  lua_settable(L, 1);
  return 0;
}

std::string FieldText(lua_State* L, int index) {
  const StackGuard guard(L);
  lua_rawgeti(L, -1, index);
  size_t length = 0;
  const char* text = lua_tolstring(L, -1, &length);
  return text ? std::string(text, length) : std::string();
}

// "file:12: what", as most errors of scripts begin.
bool BeginsWithPlace(std::string_view text) {
  const std::string_view place = text.substr(0, text.find(": "));
  const size_t colon = place.find_last_not_of("0123456789");
  return place.size() < text.size() && colon + 1 < place.size() && place[colon] == ':';
}

}  // namespace

const char kBoxMark = 0;

Core::Core() : Thread(std::this_thread::get_id()) {
  Main = Current = lua_newstate(&Allocate, nullptr);
  *static_cast<Core**>(lua_getextraspace(Main)) = this;
  lua_atpanic(Main, &Panic);

  lua_createtable(Main, 0, 0);
  lua_createtable(Main, 0, 1);
  lua_pushliteral(Main, "v");
  lua_setfield(Main, -2, "__mode");
  lua_setmetatable(Main, -2);
  Objects = luaL_ref(Main, LUA_REGISTRYINDEX);
}

Core::~Core() = default;

lua_State* Core::Open() {
  if (std::this_thread::get_id() != Thread) {
    throw WrongThreadError("Scripts can only be reached from the thread they belong to");
  }
  if (!Main) throw InvalidOperationError("The script machine is closed");
  // Relaxed order is enough: a flag seen late only puts the freeing off to a later Open, and the
  // list is read under the lock.
  if (anyReleased_.load(std::memory_order_relaxed)) FreeReleased();
  return Current;
}

void Core::Release(int slot) {
  if (std::this_thread::get_id() == Thread) {
    if (Main) luaL_unref(Main, LUA_REGISTRYINDEX, slot);
    return;
  }
  const std::lock_guard guard(lock_);
  released_.push_back(slot);
  anyReleased_ = true;
}

void Core::FreeReleased() {
  std::vector<int> slots;
  {
    const std::lock_guard guard(lock_);
    slots.swap(released_);
    // Cleared under the lock that guards the list, so a slot queued after the swap raises the flag
    // again.
    anyReleased_ = false;
  }
  for (int slot : slots) luaL_unref(Main, LUA_REGISTRYINDEX, slot);
}

void Core::Report(const Machine::TextHandler& handler, const std::string& text) const {
  // Without a handler the address tells the kind, so callers must pass the field of Output itself;
  // a copy would be logged as plain information.
  if (handler) {
    handler(text);
  } else if (&handler == &Output.Error) {
    log().Error(text);
  } else if (&handler == &Output.Warning) {
    log().Warn(text);
  } else {
    log().Info(text);
  }
}

void Reserve(lua_State* L, int count) {
  // The margin covers helpers such as Protect and IndexTop, which push without reserving.
  if (!lua_checkstack(L, count + LUA_MINSTACK)) throw InvalidOperationError("Too many values for a script");
}

void Protect(lua_State* L, int arguments, int results) {
  lua_Debug caller;
  if (!lua_getstack(L, 0, &caller)) CoreOf(L).PassedOn.Text.clear();  // the outermost call
  // With five values and two arguments the function lies at 3; the handler takes that place and
  // the function moves to 4.
  const int place = lua_gettop(L) - arguments;
  lua_pushcfunction(L, &Explain);
  lua_insert(L, place);
  const int status = lua_pcall(L, arguments, results, place);
  lua_remove(L, place);
  if (status != LUA_OK) ThrowTop(L);
}

void ThrowTop(lua_State* L) {
  std::string message, traceback;
  if (lua_istable(L, -1)) {
    message = FieldText(L, 1);
    traceback = FieldText(L, 2);
  } else if (const char* text = lua_tostring(L, -1)) {  // without memory or stack there is no explanation
    message = text;
  }
  lua_pop(L, 1);
  // PushFailure hands Lua only a string, so the text is what identifies an error that passed
  // through. Its kept calls reach back to where it arose.
  if (const auto& passed = CoreOf(L).PassedOn; !message.empty() && message == passed.Text) traceback = passed.Calls;
  throw ScriptError(std::move(message), std::move(traceback));
}

void IndexTop(lua_State* L) {
  if (lua_istable(L, -2)) {
    if (!lua_getmetatable(L, -2)) {
      lua_rawget(L, -2);
      return lua_remove(L, -2);
    }
    lua_pop(L, 1);
  }
  lua_pushcfunction(L, &Index);
  lua_insert(L, -3);
  Protect(L, 2, 1);
}

void StoreTop(lua_State* L) {
  lua_pushcfunction(L, &Store);
  lua_insert(L, -4);
  Protect(L, 3, 0);
}

void PushFailure(lua_State* L, const Callee& callee) {
  std::string text, calls;
  bool placed = false;
  try {
    // Rethrows to sort the exception by type, so this must run inside a catch block.
    throw;
  } catch (const ScriptError& error) {
    text = error.Message();
    calls = error.StackTrace();
    placed = BeginsWithPlace(text);
  } catch (const BadArgument& bad) {
    // With an object first, index 3 is argument #2 and index 1 gives 0, the object itself; without
    // one, index 1 is argument #1.
    const int position = bad.Index - callee.HasSelf;
    if (position == 0) {
      text = "calling '" + callee.Name + "' on a wrong object (" + bad.Reason + ")";
    } else {
      text = "bad argument #" + std::to_string(position) + " to '" + callee.Name + "' (" + bad.Reason + ")";
    }
  } catch (const std::exception& error) {
    text = error.what();
  } catch (...) {
    text = "unknown error";
  }
  lua_settop(L, 0);
  if (placed) {
    lua_pushliteral(L, "");
  } else {
    luaL_where(L, 1);
  }
  lua_pushlstring(L, text.data(), text.size());
  lua_concat(L, 2);
  // Kept with its place in front, just as ThrowTop will get it back and compare it.
  if (!calls.empty()) CoreOf(L).PassedOn = {std::string(ReadText(L, -1)), std::move(calls)};
}

}  // namespace QuarnCore::Lua
