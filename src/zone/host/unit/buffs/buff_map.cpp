/*
 * Buffs are stored in two levels, by template ID and then by a key that is the sender's ID for
 * duplicating templates and 0 for others. Adding and removing change the map at once but just mark
 * the flat list as stale, and Refresh rebuilds it on demand.
 */
#include "zone/host/unit/buffs/buff_map.h"

namespace QuarnCore::Game3D::Host {

BuffState* BuffMap::GetObject(int32_t id) const {
  const BuffList* group = mObjects.Find(id);
  return group ? group->last : nullptr;
}

BuffState* BuffMap::GetObject(int32_t id, uint32_t senderID) const {
  const BuffList* group = mObjects.Find(id);
  return group ? group->list.Get(group->KeyOf(senderID)).get() : nullptr;
}

void BuffMap::GetObjects(int32_t id, Buffs& list) const {
  if (const BuffList* group = mObjects.Find(id)) list.AddRange(group->list.Values());
}

void BuffMap::ToList(Buffs& list) const {
  for (const BuffList& group : mObjects.Values()) list.AddRange(group.list.Values());
}

BuffState* BuffMap::ForEachRead(FunctionRef<bool(BuffState&)> predicate) const {
  for (const BuffList& group : mObjects.Values()) {
    for (const auto& state : group.list.Values()) {
      if (predicate(*state)) return state.get();
    }
  }
  return nullptr;
}

const BuffMap::Buffs& BuffMap::Refresh() {
  // Whoever loops over the returned list may add or end buffs meanwhile: the list stays as it is
  // and its references keep ended buffs alive.
  if (std::exchange(dirty, false)) {
    mObjectsList.Clear();
    ToList(mObjectsList);
  }
  return mObjectsList;
}

void BuffMap::AddObject(const Ref<BuffState>& state) {
  if (!mObjects.ContainsKey(state->ID())) mObjects.Add(state->ID(), {state->Data()->IsDuplicating, {}, nullptr});
  BuffList& group = mObjects.At(state->ID());
  // Without duplication the key is 0 for any sender, so a buff from sender 7 overwrites the one
  // from sender 5.
  group.list.Put(group.KeyOf(state->SenderID()), state);
  group.last = state.get();
  dirty = true;
}

bool BuffMap::RemoveObject(const BuffState& state) {
  // Identity is compared, not the IDs, so a buff that was already replaced can't remove its
  // successor.
  if (GetObject(state.ID(), state.SenderID()) != &state) return false;
  BuffList& group = mObjects.At(state.ID());
  const bool wasLast = group.last == &state;
  group.list.Remove(group.KeyOf(state.SenderID()));
  // An emptied group stays in the map with no last buff, and its template keeps its place in the
  // order.
  if (wasLast) group.last = group.list.Count() > 0 ? (*group.list.begin()).Value.get() : nullptr;
  dirty = true;
  return true;
}

void BuffMap::Clear() {
  mObjects.Clear();
  mObjectsList.Clear();
}

}  // namespace QuarnCore::Game3D::Host
