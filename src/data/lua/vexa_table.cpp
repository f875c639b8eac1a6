/*
 * Presents raw Lua tables and functions as host objects. Table reads and writes first check the
 * key, then reach the raw table through Open, which refuses a disposed wrapper. Values read are
 * wrapped by the shared system, and values written go through Unwrap, so that Lua receives its own
 * references. Function calls unwrap their arguments in the same way and fold the list of results
 * into one value with ResultOf.
 */
#include "data/lua/vexa_table.h"

#include <algorithm>

#include "core/collections/array.h"
#include "core/log/exception_ext.h"
#include "lua/script_error.h"

namespace ClientLua {

using namespace QuarnCore;

namespace {

// The type must match exactly: a 64-bit integer or a double is refused even when its number would
// fit.
bool IsKey(const Any& key) {
  return key.GetType() == &TypeOf<int32_t>() || key.GetType() == &TypeOf<std::string>();
}

}  // namespace

// ---- tables ----

Lua::Table& VexaTable::Open() const {
  if (!Table) throw InvalidOperationError("The Lua table is disposed");
  return *Table;
}

Any VexaTable::Get(const Any& key) {
  if (!IsKey(key)) throw ArgumentError("A Lua table is read by a 32-bit integer or a text");
  return system_->Wrap(Open().Get(key));
}

void VexaTable::Set(const Any& key, const Any& value) {
  if (!IsKey(key)) throw ArgumentError("A Lua table is written by a 32-bit integer or a text");
  Open().Set(key, Unwrap(value));
}

int32_t VexaTable::Length() {
  return static_cast<int32_t>(Open().Length());
}

std::vector<VexaTable::Pair> VexaTable::Pairs() {
  std::vector<Pair> pairs = Open().Pairs();
  // Keys stay as the raw table gives them; only the values are wrapped.
  for (Pair& pair : pairs) pair.second = system_->Wrap(pair.second);
  return pairs;
}

const VexaTable::Pair& VexaTable::First() {
  // The first call fixes the answer: later writes to the table do not change it, and an empty
  // table leaves a pair of two empty values.
  if (!mLazyFirst) {
    std::vector<Pair> pairs = Pairs();
    mLazyFirst = pairs.empty() ? Pair() : std::move(pairs.front());
  }
  return *mLazyFirst;
}

Any VexaTable::ConvertTo(const Type&) {
  throw NotImplementedError("ConvertTo");
}

bool VexaTable::TryGetValue(const Any& key, Any& value) {
  const bool known = IsKey(key);
  // A key of another type gives false and an empty value instead of the ArgumentError of Get. With
  // a usable key the answer is true, whatever Get finds.
  value = known ? Get(key) : Any();
  return known;
}

const Type& VexaTable::RuntimeType() const {
  return TypeOf<VexaTable>();
}

// ---- functions ----

Any VexaFunction::Call(std::span<const Any> args) {
  if (!Func) throw InvalidOperationError("The Lua function is disposed");
  std::vector<Any> inner;  // only for wrappers, so that the call of every frame allocates nothing
  if (std::ranges::any_of(args, [](const Any& arg) { return Unwrap(arg).Address() != arg.Address(); })) {
    for (const Any& arg : args) inner.push_back(Unwrap(arg));
    // From here on the span views `inner`, which is therefore declared outside this block and
    // lives until the call is over.
    args = inner;
  }
  const Ref<Lua::Function> func = Func;  // the script may dispose, and destroy, this wrapper
  // Held for the same reason: the handlers below report through the machine when system_ may
  // already be gone.
  const Ref<Lua::Machine> machine = system_->Svr;
  try {
    return ResultOf(func->Call(args));
  } catch (const Lua::WrongThreadError& error) {
    // A call from the wrong thread is reported but not thrown, so the caller sees the same empty
    // value as from a function without results.
    machine->ReportError(error.what());
    return Any();
  } catch (const std::exception& error) {
    machine->ReportError(ExceptionExt::MessageAndStack(error));
    throw Exception("lua call error", std::current_exception());
  }
}

const Type& VexaFunction::RuntimeType() const {
  return TypeOf<VexaFunction>();
}

// ---- values ----

Any Unwrap(const Any& value) {
  Object* object = Detail::HeldObject(value);
  // A cast of a null pointer gives null, so a value that holds no object falls through to the last
  // line.
  if (auto* table = dynamic_cast<Lua::ILuaTable*>(object)) return table->InnerTable();
  if (auto* function = dynamic_cast<Lua::ILuaFunction*>(object)) return function->InnerFunction();
  return value;
}

Any ResultOf(std::vector<Any> results) {
  if (results.empty()) return Any();
  if (results.size() == 1) return std::move(results.front());
  auto all = New<Array<Any>>(static_cast<int32_t>(results.size()));
  std::move(results.begin(), results.end(), all->begin());
  return Any(std::move(all));
}

}  // namespace ClientLua
