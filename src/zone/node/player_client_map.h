#pragma once

#include <shared_mutex>
#include <string>

#include "zone/node/player_client.h"

namespace QuarnCore::Game3D::Host {

// The clients of a node, and through them their units, by the players' identities. Any thread.
class PlayerClientMap : public Disposable {
 public:
  int32_t Count() const;
  bool ContainsKey(const std::string& uuid) const { return GetClient(uuid) != nullptr; }
  Ref<PlayerClient> GetClient(const std::string& uuid) const;
  Ref<InstancePlayer> GetPlayer(const std::string& uuid) const;
  bool Get(const std::string& uuid, Ref<InstancePlayer>& player, Ref<PlayerClient>& client) const;
  std::vector<Ref<InstancePlayer>> Players() const;
  // Appends them.
  void GetPlayers(ArrayList<Ref<PlayerClient>>& list) const;
  // Over a copy, outside the lock.
  void ForEachPlayers(FunctionRef<void(PlayerClient&)> action) const;

  // An identity that is there already is a DuplicateKeyError.
  void PutPlayer(const Ref<PlayerClient>& client);
  // It takes the place of the one with its identity.
  void Replace(const Ref<PlayerClient>& client);
  // None when there was none.
  Ref<PlayerClient> RemoveByKey(const std::string& uuid);

 protected:
  void Disposing() override;

 private:
  mutable std::shared_mutex locker;
  HashMap<std::string, Ref<PlayerClient>> mPlayerClientMap;
};

}  // namespace QuarnCore::Game3D::Host
