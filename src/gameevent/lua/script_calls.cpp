/*
 * Calls script functions, rethrowing any standard error in the form that
 * `EventManager::FixedException` gives it; an empty function reference gives none.
 */
#include "gameevent/lua/script_calls.h"

#include "gameevent/managers/event_manager.h"

namespace QuarnCore::GameEvent {

Any SafeCallFunction(const Ref<Lua::ILuaFunction>& fn, std::initializer_list<Any> args) try {
  const auto held = fn;  // the script may end the event that owns it
  return held ? held->Call(args) : Any();
} catch (const std::exception&) {
  throw EventManager::FixedException(std::current_exception());
}

UnionValue SafeCallWithValue(const Ref<Lua::ILuaFunction>& fn, const UnionValue& v) try {
  const auto held = fn;
  if (!held) return UnionValue();
  const auto system = held->System();
  std::vector<Any> args;
  // An array is spread, so 5 and 6 arrive as two arguments; null makes a call without any, and
  // another value, a map included, is one argument.
  if (v.IsArray()) {
    v.ForEachElement(
        [&](const UnionValue&, const UnionValue& each) { args.push_back(system->UnionValueToInnerObject(each)); });
  } else if (!v.IsNull()) {
    args.push_back(system->UnionValueToInnerObject(v));
  }
  return system->InnerObjectToUnionValue(held->Call(args));
} catch (const std::exception&) {
  throw EventManager::FixedException(std::current_exception());
}

}  // namespace QuarnCore::GameEvent
