/*
 * Guards a map from player identities to clients with a reader-writer lock: lookups and copies
 * share it, changes take it alone. Questions to a client and actions on it come after the lock is
 * released, on references that keep it alive.
 */
#include "zone/node/player_client_map.h"

#include <mutex>

namespace QuarnCore::Game3D::Host {

int32_t PlayerClientMap::Count() const {
  const std::shared_lock guard(locker);
  return mPlayerClientMap.Count();
}

Ref<PlayerClient> PlayerClientMap::GetClient(const std::string& uuid) const {
  const std::shared_lock guard(locker);
  return mPlayerClientMap.Get(uuid);
}

Ref<InstancePlayer> PlayerClientMap::GetPlayer(const std::string& uuid) const {
  const Ref<PlayerClient> client = GetClient(uuid);
  return client ? client->Actor() : nullptr;
}

// Both outputs are written in either case, so a miss leaves them null and not at their former
// values.
bool PlayerClientMap::Get(const std::string& uuid, Ref<InstancePlayer>& player, Ref<PlayerClient>& client) const {
  client = GetClient(uuid);
  player = client ? client->Actor() : nullptr;
  return client != nullptr;
}

std::vector<Ref<InstancePlayer>> PlayerClientMap::Players() const {
  std::vector<Ref<InstancePlayer>> players;
  ForEachPlayers([&](PlayerClient& client) { players.push_back(client.Actor()); });
  return players;
}

void PlayerClientMap::GetPlayers(ArrayList<Ref<PlayerClient>>& list) const {
  const std::shared_lock guard(locker);
  for (const Ref<PlayerClient>& client : mPlayerClientMap.Values()) list.Add(client);
}

// The action may add or remove clients without a deadlock. One that is removed meanwhile is still
// visited, and one that is added is not.
void PlayerClientMap::ForEachPlayers(FunctionRef<void(PlayerClient&)> action) const {
  const auto clients = CollectionObjectPool<Ref<PlayerClient>>::AllocList();
  GetPlayers(*clients);
  for (const Ref<PlayerClient>& client : *clients) action(*client);
}

void PlayerClientMap::PutPlayer(const Ref<PlayerClient>& client) {
  const std::unique_lock guard(locker);
  mPlayerClientMap.Add(client->PlayerUUID(), client);
}

void PlayerClientMap::Replace(const Ref<PlayerClient>& client) {
  const std::unique_lock guard(locker);
  mPlayerClientMap.Put(client->PlayerUUID(), client);
}

Ref<PlayerClient> PlayerClientMap::RemoveByKey(const std::string& uuid) {
  const std::unique_lock guard(locker);
  return mPlayerClientMap.RemoveByKey(uuid);
}

void PlayerClientMap::Disposing() {
  // Locals are destroyed in reverse order, so the guard lets go first. Clients whose last
  // reference was here then die without the lock held, and may use this map as they do.
  HashMap<std::string, Ref<PlayerClient>> dropped;  // after the lock
  const std::unique_lock guard(locker);
  std::swap(dropped, mPlayerClientMap);
}

}  // namespace QuarnCore::Game3D::Host
