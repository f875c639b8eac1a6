/*
 * Empties the containers of a notify for its next use, and records event states so that the
 * callback runs only when a state is new or differs.
 */
#include "protocol/client/common.h"

namespace Tabrine::Core::Protocol::Client {
namespace {

// A container that came as none starts anew.
template <class C>
void ClearOut(Ref<C>& container) {
  if (container) {
    container->Clear();
  } else {
    container = New<C>();
  }
}

// Keys are unique, so equal counts and a match in `b` for each entry of `a` are enough. {1: true}
// and {2: true} have equal counts but fail at Find.
template <class K, class V>
bool HoldSame(const HashMap<K, V>& a, const HashMap<K, V>& b) {
  if (a.Count() != b.Count()) return false;
  for (const auto& entry : a) {
    const V* other = b.Find(entry.Key);
    if (!other || *other != entry.Value) return false;
  }
  return true;
}

}  // namespace

void ClientCommonNotify::Clear() {
  ClearOut(s2c_gainItems);
  ClearOut(s2c_roleDatas);
  ClearOut(s2c_roleDatas64);
  ClearOut(s2c_itemsUpdate);
  ClearOut(s2c_itemsDelete);
  ClearOut(s2c_heroUpdates);
  ClearOut(s2c_herosDelete);
  ClearOut(s2c_equipsUpdate);
  ClearOut(s2c_equipsDelete);
  ClearOut(s2c_relicItems);
  ClearOut(s2c_relicDelete);
  ClearOut(s2c_artifactsUpdate);
  ClearOut(s2c_mercenaryUseMap);
  ClearOut(s2c_heroBufUpdates);
}

void LackOfResourceUpdateNotify::RefreshCommonState(int32_t eventId, bool state,
                                                    const std::function<void()>& callback) {
  auto& states = *c2s_CommonEventStateMap;
  const bool* known = states.Find(eventId);
  // An event not yet known counts as changed, even when `state` is false.
  if (known && *known == state) return;
  // Stored before the callback, which therefore finds the new state in the map.
  states.Put(eventId, state);
  if (callback) callback();
}

void LackOfResourceUpdateNotify::RefreshValueState(int32_t eventId, Ref<HashMap<int32_t, bool>> stateMap,
                                                   const std::function<void()>& callback) {
  auto& states = *c2s_ValueEventStateMap;
  QuarnCore::RequireArgument(stateMap, "stateMap");
  const auto* known = states.Find(eventId);
  if (known && *known && HoldSame(**known, *stateMap)) return;
  // The Ref itself is stored, so a change needs a new map: the same one altered in place would be
  // compared with itself and bring no callback.
  states.Put(eventId, std::move(stateMap));
  if (callback) callback();
}

}  // namespace Tabrine::Core::Protocol::Client
