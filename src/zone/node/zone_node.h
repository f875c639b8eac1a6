#pragma once

#include <optional>
#include <vector>

#include "zone/data/messages/battle_codec.h"
#include "zone/node/base_zone_node.h"
#include "zone/node/player_client_map.h"
#include "zone/node/player_errors.h"

namespace QuarnCore::Game3D::Host {

// Lets the host's factory make nodes. A battle server calls it once, before it asks for one.
void StartZoneNode();

// A node with players. After each step of the zone it encodes every event once, and hands the same bytes to all whom it
// concerns. While areas of interest are on, that is decided by each client's view, and each gets positions of its own.
//
// A player is in by one line, the `IZoneNodePlayer` that entered or came back last, and by one unit, the one that
// stands under his name in the zone. Nobody else speaks for him.
//
// Any thread may call what is public. An operation on a player runs in the next step, and calls one of its two
// callbacks there; the second at once for a missing player and once the node is shut down.
class ZoneNode : public BaseZoneNode {
 public:
  using PlayerCallback = std::function<void(const Ref<PlayerClient>& client)>;
  using ErrorCallback = NodeTasks::Failure;
  using ClientTask = Threading::Task<Ref<PlayerClient>>;

  ZoneNode(Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root, const ZoneNodeConfig& cfg);

  // ---- Coming and going (zone_node_players.cpp) ----

  // A unit that an earlier leave has kept is found again. Without a position, which in the record is Vector3::NaN, the
  // unit starts in a start region. An entry that fails leaves nothing behind, and can be tried again.
  void PlayerEnter(const Ref<IZoneNodePlayer>& player, AddUnit add, PlayerCallback callback, ErrorCallback callerror);
  void PlayerEnter(const Ref<IZoneNodePlayer>& player, Ref<UnitInfo> temp, uint8_t force, int32_t level,
                   std::optional<Vector3> enterPos, PlayerCallback callback, ErrorCallback callerror);
  // Welcomes the client again, whose mirror must be a new one. Another line of the player takes over from the one that
  // is in, whose client is disposed.
  void PlayerReconnect(const Ref<IZoneNodePlayer>& player, PlayerCallback callback, ErrorCallback callerror);
  // Only tells the unit: the client stays, and is sent its share. `keep_object` has no effect. Like a leave, it is
  // refused for a line that is not in.
  void PlayerDisconnect(const Ref<IZoneNodePlayer>& player, PlayerCallback callback, ErrorCallback callerror,
                        bool keep_object = false);
  void PlayerLeave(const Ref<IZoneNodePlayer>& player, PlayerCallback callback, ErrorCallback callerror,
                   bool keep_object = false);

  ClientTask PlayerEnterAsync(const Ref<IZoneNodePlayer>& player, AddUnit add);
  ClientTask PlayerEnterAsync(const Ref<IZoneNodePlayer>& player, Ref<UnitInfo> temp, uint8_t force, int32_t level,
                              std::optional<Vector3> enterPos);
  ClientTask PlayerLeaveAsync(const Ref<IZoneNodePlayer>& player);

  // All are asked, and one refusal fails the entry. They may change the record.
  VetoEvent<IZoneNodePlayer&, EditorScene&, AddUnit&> OnPlayerEntering;

  // ---- Who is there ----

  int32_t PlayerCount() const { return mPlayerObjectMap.Count(); }
  Ref<InstancePlayer> GetPlayer(const std::string& uuid) const { return mPlayerObjectMap.GetPlayer(uuid); }
  Ref<PlayerClient> GetPlayerClient(const std::string& uuid) const { return mPlayerObjectMap.GetClient(uuid); }
  bool GetPlayerAndClient(const std::string& uuid, Ref<InstancePlayer>& player, Ref<PlayerClient>& client) const {
    return mPlayerObjectMap.Get(uuid, player, client);
  }
  void ForEachPlayers(FunctionRef<void(PlayerClient&)> action) const { mPlayerObjectMap.ForEachPlayers(action); }

  // ---- Work on the zone, in the next step. The action gets null and an error when the node is shut down. ----

  void QueueSceneTask(std::function<void(EditorScene* zone, const std::exception_ptr& error)> action);
  // The unit is null, too, when the zone has none of that identity.
  void QueuePlayerTask(std::string uuid,
                       std::function<void(InstancePlayer* player, const std::exception_ptr& error)> action);

  // The task ends with what `func(EditorScene&)` gives or raises.
  template <class T = Threading::NoResult, class Func>
  Threading::Task<T> QueueSceneTaskAsync(Func func) {
    const Threading::TaskCompletionSource<T> outcome;
    mTasks->Offer([=, this] { outcome.TryRun([&] { return func(*Zone()); }); },
                  [=](const std::exception_ptr& error) { outcome.TrySetException(error); });
    return outcome.GetTask();
  }
  // The same for `func(InstancePlayer*)`.
  template <class T = Threading::NoResult, class Func>
  Threading::Task<T> QueuePlayerTaskAsync(std::string uuid, Func func) {
    return QueueSceneTaskAsync<T>([=](EditorScene& zone) { return func(zone.Objects().GetPlayerByUUID(uuid)); });
  }

  // ---- Settings ----

  // Whether clients are told only of what is around them. A change takes effect in the next step.
  bool EnableAOI() const { return mEnableAOI; }
  void SetEnableAOI(bool enable) { mEnableAOI = enable; }
  // The zone then makes its event of all positions although no client is sent it.
  std::atomic<bool> EnableSyncPos{false};

  // ---- Only inside a step ----

  GameData::BattleCodec& Codec() { return codec_; }
  uint64_t ZoneTick() const { return Zone() ? Zone()->Tick() : 0; }
  TimeSpan ZonePassTime() const { return TimeSpan(Zone() ? Zone()->PassTimeMS() * TimeSpan::TicksPerMillisecond : 0); }
  void ForEachPlayersInZone(FunctionRef<void(PlayerClient&)> action) const;

 protected:
  // An error after `Stop`.
  void QueueSceneTask(std::function<void(EditorScene& zone)> action);
  void QueuePlayerTask(std::string uuid, std::function<void(InstancePlayer* player)> action);

  void OnZoneCreated(EditorScene& zone) override;
  void OnZoneEventCollected(const Ref<Zone::Event>& event) override;
  void OnZoneUpdate() override;
  void OnEndUpdate() override;
  void OnFinallUpdate() override;
  // The clients are not disposed, and their players are not told.
  void OnDisposed() override;
  void OnDisposeEvents() override;

  virtual void OnAoiChanged(bool enable);
  // Finds a position if need be, and asks `OnPlayerEntering`.
  virtual bool OnPlayerBeginEnter(IZoneNodePlayer& client, EditorScene& zone, AddUnit& add);
  virtual Ref<PlayerClient> CreatePlayerClient(const Ref<IZoneNodePlayer>& client, InstancePlayer& actor);
  virtual void OnPlayerEntered(PlayerClient& /*client*/) {}
  virtual void OnPlayerLeft(PlayerClient& /*client*/) {}
  virtual void OnPlayerDisconnect(PlayerClient& /*client*/) {}
  // True takes the message.
  virtual bool OnPlayerClientMessageReceived(PlayerClient& /*client*/, const Ref<Protocol::IMessage>& /*message*/) {
    return false;
  }
  virtual void OnPlayerRpcInvoke(PlayerClient& /*client*/, const Ref<Object>& /*message*/) {}
  virtual void OnPlayerRpcCall(PlayerClient& /*client*/, const Ref<Object>& /*message*/,
                               const IZoneNodeServer::RpcCallback& /*callback*/) {}

  virtual bool FilterSendingMessage(const PlayerClient& client, const EventAudience& msg);
  // Encoded into a buffer that lasts until the step ends; without one when the codec can't.
  virtual PlayerMessageEntry AllocPlayerEntry(const Ref<Protocol::IMessage>& msg);
  virtual void ReleasePlayerEntries() { messageEntries.clear(); }

 private:
  friend class PlayerClient;
  using Operation = std::function<void(const std::string& uuid)>;

  void SwitchAoi(bool enable);
  // A failure over one client costs the others nothing.
  void ForEachShare(FunctionRef<void(PlayerClient&)> action);
  // Once in a step.
  void Flush();
  void QueueOperation(const Ref<IZoneNodePlayer>& player, ErrorCallback callerror, Operation operation);
  void Enter(const Ref<IZoneNodePlayer>& player, const std::string& uuid, AddUnit& add, const PlayerCallback& callback);
  void Welcome(const Ref<PlayerClient>& client, const AddUnit& add, bool returning);
  Ref<PlayerClient> TakeOver(PlayerClient& before, const Ref<IZoneNodePlayer>& line);
  void Leave(PlayerClient& client, bool keep_object);
  // The player's client, and if a line is given, only if it has that one. Else a PlayerNotExistException.
  Ref<PlayerClient> Present(const std::string& uuid, const IZoneNodePlayer* line, const char* operation) const;

  GameData::BattleCodec codec_;
  std::vector<AutoReleaseMemoryStream> messageEntries;
  std::vector<std::pair<PlayerMessageEntry, EventAudience>> posts_;  // the events of this step
  bool flushed_ = false;                                             // in this step
  PlayerClientMap mPlayerObjectMap;
  std::atomic<bool> mEnableAOI{true};
  std::atomic<bool> has_aoi_{true};  // in this step
};

}  // namespace QuarnCore::Game3D::Host
