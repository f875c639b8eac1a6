/*
 * Runs scripts on a shared machine and translates between its raw values and the wrappers that
 * callers use. DoString and DoFile go through RunReporting, which reports a failing call and gives
 * none, while RunFile lets every error out. Wrap and the casts put raw tables and functions into
 * wrappers tied to this system. For a system on another machine, Carrier copies tables deeply and
 * replaces functions with host functions that call back into the source state.
 */
#include "data/lua/vexa_system.h"

#include <cmath>

#include "core/collections/array.h"
#include "core/log/exception_ext.h"
#include "data/lua/vexa_table.h"
#include "lua/arguments.h"
#include "lua/script_error.h"

namespace ClientLua {

using namespace QuarnCore;

namespace {

// Runs the chunk that `load` gives, if any. Errors of loading reach the caller, except that of a wrong thread.
template <class F>
Any RunReporting(const Lua::Machine& machine, F&& load) {
  Ref<Lua::Function> chunk;
  try {
    chunk = load();
  } catch (const Lua::WrongThreadError& error) {
    machine.ReportError(error.what());
    return Any();
  }
  if (!chunk) return Any();
  // Calling has a try block of its own, so that its catch for all exceptions doesn't also swallow
  // the errors of loading.
  try {
    return ResultOf(chunk->Call({}));
  } catch (const std::exception& error) {
    machine.ReportError(ExceptionExt::MessageAndStack(error));
    return Any();
  }
}

}  // namespace

Any VexaSystem::DoString(const std::string& code, const std::string& file) {
  // By Lua's convention a leading "@" marks a chunk name as a file name, so error messages begin
  // with the path itself.
  return RunReporting(*Svr, [&] { return Svr->Load(code, file.empty() ? "chunk" : "@" + file); });
}

Any VexaSystem::DoFile(const std::string& file) {
  return RunReporting(*Svr, [&] {
    auto chunk = Svr->LoadFile(file);
    if (!chunk) Svr->ReportError("No script file '" + file + "'");
    return chunk;
  });
}

Any VexaSystem::RunFile(const std::string& file) {
  const Ref<Lua::Function> chunk = Svr->LoadFile(file);
  if (!chunk) throw IOError("No script file '" + file + "'");
  return ResultOf(chunk->Call({}));
}

Ref<Lua::ILuaTable> VexaSystem::CreateTable() {
  return New<VexaTable>(shared_from_this(), Svr->CreateTable());
}

// An existing wrapper is returned as it is, but a raw table gets a new one at each call, so two
// wrappers of one table are different objects. shared_from_this needs a system that is already
// held by a Ref.
Ref<Lua::ILuaTable> VexaSystem::CastToLuaTable(const Any& obj) {
  Ref<Lua::ILuaTable> wrapper;
  if (obj.TryGet(wrapper)) return wrapper;
  Ref<Lua::Table> table;
  return obj.TryGet(table) ? New<VexaTable>(shared_from_this(), std::move(table)) : nullptr;
}

Ref<Lua::ILuaFunction> VexaSystem::CastToLuaFunction(const Any& obj) {
  Ref<Lua::ILuaFunction> wrapper;
  if (obj.TryGet(wrapper)) return wrapper;
  Ref<Lua::Function> function;
  if (!obj.TryGet(function)) return nullptr;
  if (!Svr->Owns(*function)) throw NotSupportedError("The Lua function belongs to another state");
  return New<VexaFunction>(shared_from_this(), std::move(function));
}

void VexaSystem::SetGlobalValue(const std::string& key, const Any& value) {
  Svr->SetGlobal(key, Unwrap(value));
}

Any VexaSystem::GetGlobalValue(const std::string& key) {
  return Wrap(Svr->GetGlobal(key));
}

Any VexaSystem::CLRToInnerObject(const Any&) {
  throw NotImplementedError("CLRToInnerObject");
}

Any VexaSystem::InnerObjectToCLR(const Any&) {
  throw NotImplementedError("InnerObjectToCLR");
}

// Unpacks a table only if its entries come as 1, 2, 3 and so on; otherwise the result is the value
// itself as the single element. {"a", "b"} gives two values. {"a", x = 1} fails at "x", where 2
// was expected, and comes back whole. An empty table gives an empty vector.
std::vector<Any> VexaSystem::UnpackInnerArray(const Any& t) {
  Ref<Lua::Table> table;
  if (!t.TryGet(table) || !table) return {t};
  std::vector<Any> values;
  try {
    for (auto& [key, value] : table->Pairs()) {
      if (key != Any(static_cast<int64_t>(values.size()) + 1)) return {t};
      values.push_back(std::move(value));
    }
  } catch (const InvalidOperationError&) {  // a closed state, or another thread
    return {t};
  }
  return values;
}

void VexaSystem::DoDisposeNext() {
  // The queue is emptied before the loop, so a table that is queued while others are being
  // disposed can't disturb the iteration and waits for the next call.
  for (const auto& table : std::exchange(mDisposes, {})) table->Dispose();
}

Any VexaSystem::Wrap(const Any& value) {
  Object* object = Detail::HeldObject(value);
  if (dynamic_cast<Lua::Table*>(object)) return Any(CastToLuaTable(value));
  if (dynamic_cast<Lua::Function*>(object)) return Any(CastToLuaFunction(value));
  return value;
}

// ---- values for another script system ----

namespace {

// Carries values from one state into another.
class Carrier {
 public:
  Carrier(Ref<Lua::Machine> from, Ref<Lua::Machine> to) : from_(std::move(from)), to_(std::move(to)) {}

  Any Carry(const Any& value) {
    Ref<Lua::Reference> reference;
    // Plain values, empty references and values that the target already owns need no copy.
    if (!value.TryGet(reference) || !reference || to_->Owns(*reference)) return value;
    if (auto function = As<Lua::Function>(reference)) return CarryFunction(std::move(function));
    if (auto table = As<Lua::Table>(reference)) return CarryTable(*table);
    throw NotSupportedError("The Lua value can't be carried into another state");
  }

 private:
  // The result is a host function that runs the original in its own state. Arguments travel from
  // the target to the source and the result travels back, hence the two carriers with swapped
  // ends. Once either state is gone, a call fails.
  Any CarryFunction(Ref<Lua::Function> function) {
    // Neither state may keep the other one alive through its own values.
    auto body = [function, from = WeakRef(from_), to = WeakRef(to_)](Lua::Arguments& arguments) {
      const auto source = from.lock(), target = to.lock();
      if (!source || !target) throw Exception("call error");
      Any result;
      try {
        std::vector<Any> carried;
        for (int i = 0; i < arguments.Count(); ++i) carried.push_back(Carrier(target, source).Carry(arguments[i]));
        result = Carrier(source, target).Carry(ResultOf(function->Call(carried)));
      } catch (const std::exception&) {
        // Calling scripts see one uniform message, and the real error stays attached as the cause.
        throw Exception("call error", std::current_exception());
      }
      // A function without a result returns nothing at all; otherwise the caller receives true
      // followed by the result, so a function that gives 5 returns true, 5.
      if (result.IsNull()) return;
      arguments.Return(true);
      arguments.Return(result);
    };
    return Any(New<Lua::HostFunction>(std::move(body)));
  }

  // Reduces a key to an integer: true becomes 1, false 0, and a fraction is rounded, so 2.6
  // becomes 3. The negated comparison also rejects NaN, and the limit keeps llrint within the
  // range of int64_t.
  static bool TryGetPosition(const Any& key, int64_t& position) {
    if (key.TryGet(position)) return true;
    bool flag = false;
    double number = 0;
    if (key.TryGet(flag)) {
      position = flag;
      return true;
    }
    if (!key.TryGet(number) || !(std::abs(number) < 0x1p62)) return false;
    position = std::llrint(number);
    return true;
  }

  Any CarryTable(const Lua::Table& table) {
    // Nested tables are carried by this same object, so the level sees the whole path down and
    // stops at a table that contains itself. One that is merely reached twice is copied twice.
    const Nesting::Level level(nesting_, table.Identity());
    auto copy = to_->CreateTable();
    for (const auto& [key, value] : table.Pairs()) {
      if (key.GetType()->IsString()) {
        copy->Set(key, Carry(value));
      } else if (int64_t position; TryGetPosition(key, position)) {
        copy->Set(Any(position), Carry(value));
      }
    }
    return Any(std::move(copy));
  }

  const Ref<Lua::Machine> from_, to_;
  Nesting nesting_;
};

}  // namespace

Any VexaSystem::ConvertToTargetInnerObject(const Any& obj, const Ref<ILuaSystem>& targetSystem) {
  if (targetSystem.get() == this) return obj;
  const auto target = As<VexaSystem>(targetSystem);
  if (!target) throw InvalidCastError("The target is no VexaSystem");
  return Carrier(Svr, target->Svr).Carry(obj);
}

}  // namespace ClientLua
