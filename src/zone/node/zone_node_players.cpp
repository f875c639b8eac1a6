/*
 * Lets players into the zone, moves them from one line to another and takes them out again. The
 * public calls leave the zone alone: QueueOperation queues the work, and inside the step Enter,
 * TakeOver or Leave brings the unit, the client and mPlayerObjectMap into agreement. The map
 * decides who is in, so a reconnect, disconnect or leave first asks Present, while an entry
 * demands that the UUID is not there yet. The async forms wrap the callback forms.
 */
#include "geometry/cmath_random.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/scene/scene_abilities.h"
#include "zone/host/flags/zone_region.h"
#include "zone/node/zone_node.h"

namespace QuarnCore::Game3D::Host {
namespace {

AddUnit RecordOfPlayer(const Ref<IZoneNodePlayer>& player, Ref<UnitInfo> temp, uint8_t force, int32_t level,
                       std::optional<Vector3> enterPos) {
  AddUnit add;
  add.info = std::move(temp);
  add.editor_name = "";
  add.player_uuid = player ? player->PlayerUUID() : Text();
  add.force = force;
  add.level = level;
  add.pos = enterPos.value_or(Vector3::NaN);
  return add;
}

// That of the force, which also tells the facing; else any; else none.
ZoneRegion* ChooseStartRegion(EditorScene& zone, AddUnit& add) {
  // The facing comes from the region's editor record. Without that record or its start ability,
  // the direction already in `add` stays, as it does when a region is drawn from the others.
  if (ZoneRegion* own = zone.GetEditStartRegion(add.force)) {
    const Ref<Editor::RegionData> record = zone.Data()->GetStartRegions().Get(add.force);
    const auto start = record ? record->GetAbilityOf<Editor::PlayerStartAbilityData>() : nullptr;
    if (start) add.direction = start->Direction;
    return own;
  }
  ArrayList<std::pair<int32_t, ZoneRegion*>> all;
  zone.GetEditStartRegions(all);
  return all.Count() > 0 ? all[zone.RandomN().Next(all.Count())].second : nullptr;
}

[[noreturn]] void FailToAdd(const AddUnit& add) {
  throw PlayerRefusedError("Can not add player : " + (add.info ? add.info->ToString() : ""));
}

InstancePlayer& AddPlayerUnit(EditorScene& zone, AddUnit& add) {
  // Must be null before the call: the catch below takes an event found here as proof that this
  // call has put a unit into the zone, and removes its sender.
  add.out_event = nullptr;
  InstanceUnit* unit = nullptr;
  try {
    unit = zone.Objects().AddUnit(add);
  } catch (...) {
    // A handler of the zone has failed over a unit that stands in it already. A retry would take that for a kept one.
    if (const auto added = add.out_event ? As<InstanceUnit>(add.out_event->sender) : nullptr) added->RemoveFromParent();
    throw;
  }
  // A handler may have removed it, or put another in its place.
  if (InstancePlayer* const actor = zone.Objects().GetPlayerByUUID(add.player_uuid)) return *actor;
  // AddUnit gave a unit, yet none stands under the player's UUID. A failed entry must leave
  // nothing behind.
  if (unit) unit->RemoveFromParent();
  FailToAdd(add);
}

// Calls `start` with two callbacks that end the task.
template <class Start>
ZoneNode::ClientTask AsClientTask(Start start) {
  // `start` runs before this returns, so the callers' lambdas may capture by reference. The two
  // callbacks can come later and hold copies of the outcome; the first to arrive settles the task.
  const Threading::TaskCompletionSource<Ref<PlayerClient>> outcome;
  start([outcome](const Ref<PlayerClient>& client) { outcome.TrySetResult(client); },
        [outcome](const std::exception_ptr& error) { outcome.TrySetException(error); });
  return outcome.GetTask();
}

}  // namespace

void ZoneNode::QueueOperation(const Ref<IZoneNodePlayer>& player, ErrorCallback callerror, Operation operation) {
  const auto fail = [callerror = std::move(callerror)](const std::exception_ptr& error) {
    if (callerror) callerror(error);
  };
  const Text uuid = player ? player->PlayerUUID() : Text();
  if (!uuid) return fail(std::make_exception_ptr(ArgumentNullError("Value cannot be null. Parameter name: player")));

  // A PlayerRefusedError is caught inside Guarded, which therefore sees only the other failures.
  // Both kinds reach the error callback, as does a task that Offer can't run.
  const auto run = [=, this] {
    std::exception_ptr refusal;
    const std::exception_ptr failure = Guarded([&] {
      try {
        operation(*uuid);
      } catch (const PlayerRefusedError&) {
        refusal = std::current_exception();
      }
    });
    if (refusal || failure) fail(refusal ? refusal : failure);
  };
  mTasks->Offer(run, fail);
}

// Lines are compared by address. One that TakeOver has replaced no longer matches, so its late
// disconnect or leave can't touch the player's new line.
Ref<PlayerClient> ZoneNode::Present(const std::string& uuid, const IZoneNodePlayer* line, const char* operation) const {
  const Ref<PlayerClient> client = GetPlayerClient(uuid);
  if (client && (!line || &client->Client() == line)) return client;
  throw PlayerNotExistException(uuid, Zone()->UUID().value_or(""), operation);
}

// ---- Entering ----

void ZoneNode::PlayerEnter(const Ref<IZoneNodePlayer>& player, AddUnit add, PlayerCallback callback,
                           ErrorCallback callerror) {
  QueueOperation(player, std::move(callerror), [=, this](const std::string& uuid) {
    AddUnit record = add;
    Enter(player, uuid, record, callback);
  });
}

void ZoneNode::PlayerEnter(const Ref<IZoneNodePlayer>& player, Ref<UnitInfo> temp, uint8_t force, int32_t level,
                           std::optional<Vector3> enterPos, PlayerCallback callback, ErrorCallback callerror) {
  PlayerEnter(player, RecordOfPlayer(player, std::move(temp), force, level, enterPos), std::move(callback),
              std::move(callerror));
}

ZoneNode::ClientTask ZoneNode::PlayerEnterAsync(const Ref<IZoneNodePlayer>& player, AddUnit add) {
  return AsClientTask([&](auto done, auto failed) { PlayerEnter(player, std::move(add), done, failed); });
}

ZoneNode::ClientTask ZoneNode::PlayerEnterAsync(const Ref<IZoneNodePlayer>& player, Ref<UnitInfo> temp, uint8_t force,
                                                int32_t level, std::optional<Vector3> enterPos) {
  return PlayerEnterAsync(player, RecordOfPlayer(player, std::move(temp), force, level, enterPos));
}

void ZoneNode::Enter(const Ref<IZoneNodePlayer>& player, const std::string& uuid, AddUnit& add,
                     const PlayerCallback& callback) {
  if (mPlayerObjectMap.ContainsKey(uuid))
    throw PlayerAlreadyExistException(uuid, std::to_string(SceneID()), "PlayerEnter");
  if (!OnPlayerBeginEnter(*player, *Zone(), add)) FailToAdd(add);
  // Set after the hook, which may change the record, so that the unit is added under the UUID the
  // map uses.
  add.player_uuid = uuid;
  // A kept unit is taken as it stands, and the record only goes to its OnReconnected. A new one is
  // added outside the try block, as AddPlayerUnit cleans up after its own failures.
  InstancePlayer* const kept = Zone()->Objects().GetPlayerByUUID(uuid);
  InstancePlayer& actor = kept ? *kept : AddPlayerUnit(*Zone(), add);

  Ref<PlayerClient> client;
  try {
    client = CreatePlayerClient(player, actor);
    client->BindToHost();
    Welcome(client, add, kept != nullptr);
    OnPlayerEntered(*client);
    if (callback) callback(client);
  } catch (...) {
    // The callback is inside the try too, so if it throws, the entry is undone. A kept unit goes
    // back to being disconnected, a new one is removed. Both this and the disposal are guarded, so
    // that a second failure does not replace the exception that is rethrown.
    mPlayerObjectMap.RemoveByKey(uuid);
    Guarded([&] { kept ? actor.OnDisconnected() : actor.RemoveFromParent(); });
    if (client) Guarded([&] { client->Dispose(); });
    throw;
  }
}

// The unit hears of its player first, then the client goes into the map, and only then does it get
// its welcome and its view. If a step throws, Enter undoes them.
void ZoneNode::Welcome(const Ref<PlayerClient>& client, const AddUnit& add, bool returning) {
  const Ref<InstancePlayer> actor = client->Actor();
  if (returning) {
    actor->OnReconnected(add);
  } else {
    client->NameUnit();
    actor->OnConnected(add);
  }
  mPlayerObjectMap.PutPlayer(client);
  client->SendWelcome();
  client->Start();
  client->SendView();
}

bool ZoneNode::OnPlayerBeginEnter(IZoneNodePlayer& client, EditorScene& zone, AddUnit& add) {
  if (add.pos.IsNaN()) {
    // Without any start region the unit starts at this default. The handlers are asked last, so
    // they see the chosen position and may still change it.
    add.pos = Vector3();
    if (const ZoneRegion* region = ChooseStartRegion(zone, add)) {
      CMath::RandomPosInRound(zone.RandomN(), region->Position(), region->Radius(), add.pos);
    }
  }
  return OnPlayerEntering(client, zone, add);
}

Ref<PlayerClient> ZoneNode::CreatePlayerClient(const Ref<IZoneNodePlayer>& client, InstancePlayer& actor) {
  return New<PlayerClient>(client, Hold(actor), *this, static_cast<float>(Config().CLIENT_SYNC_OBJECT_IN_RANGE),
                           static_cast<float>(Config().CLIENT_SYNC_OBJECT_OUT_RANGE));
}

// ---- Losing the line, and leaving ----

void ZoneNode::PlayerReconnect(const Ref<IZoneNodePlayer>& player, PlayerCallback callback, ErrorCallback callerror) {
  QueueOperation(player, std::move(callerror), [=, this](const std::string& uuid) {
    // Any line is accepted here, as the caller may be a new one: the same line keeps its client,
    // which has been started already, and another gets one from TakeOver.
    const Ref<PlayerClient> before = Present(uuid, nullptr, "PlayerReconnect");
    const Ref<PlayerClient> client = &before->Client() == player.get() ? before : TakeOver(*before, player);
    client->TakeUnit();
    client->Actor()->OnReconnected(AddUnit());
    client->SendWelcome();
    if (client != before) client->Start();
    client->SendView();
    if (callback) callback(client);
  });
}

// The old line goes last, so that a failure leaves it in.
Ref<PlayerClient> ZoneNode::TakeOver(PlayerClient& before, const Ref<IZoneNodePlayer>& line) {
  const Ref<PlayerClient> client = CreatePlayerClient(line, *before.Actor());
  try {
    client->BindToHost();
  } catch (...) {
    Guarded([&] { client->Dispose(); });
    throw;
  }
  mPlayerObjectMap.Replace(client);
  // The new client is in by now, so trouble with the old one must not fail the reconnect.
  Guarded([&] { before.Dispose(); });
  return client;
}

void ZoneNode::PlayerDisconnect(const Ref<IZoneNodePlayer>& player, PlayerCallback callback, ErrorCallback callerror,
                                bool) {
  // The map keeps the client, so PlayerReconnect can find it, while a PlayerEnter with the same
  // UUID is refused until PlayerLeave has run.
  QueueOperation(player, std::move(callerror), [=, this](const std::string& uuid) {
    const Ref<PlayerClient> client = Present(uuid, player.get(), "PlayerLeave");
    client->Actor()->OnDisconnected();
    OnPlayerDisconnect(*client);
    if (callback) callback(client);
  });
}

void ZoneNode::PlayerLeave(const Ref<IZoneNodePlayer>& player, PlayerCallback callback, ErrorCallback callerror,
                           bool keep_object) {
  QueueOperation(player, std::move(callerror), [=, this](const std::string& uuid) {
    const Ref<PlayerClient> client = Present(uuid, player.get(), "PlayerLeave");
    // Taken out before Leave runs, so the player is gone from the map even if that throws; the
    // client is disposed on both paths. The callback gets it already disposed, with the
    // LastZoneSaveData that Leave has filled.
    mPlayerObjectMap.RemoveByKey(uuid);
    try {
      Leave(*client, keep_object);
    } catch (...) {
      client->Dispose();
      throw;
    }
    client->Dispose();
    if (callback) callback(client);
  });
}

ZoneNode::ClientTask ZoneNode::PlayerLeaveAsync(const Ref<IZoneNodePlayer>& player) {
  return AsClientTask([&](auto done, auto failed) { PlayerLeave(player, done, failed, false); });
}

void ZoneNode::Leave(PlayerClient& client, bool keep_object) {
  client.TakeUnit();
  const Ref<InstancePlayer> actor = client.Actor();
  client.LastZoneSaveData = actor->GetLastZoneSaveData();
  keep_object ? actor->OnDisconnected() : actor->RemoveFromParent();
  // The Ref above keeps the removed unit alive for its ID. The message has to go out here, as
  // PlayerLeave disposes the client next.
  client.Send(New<Zone::PlayerLeaveScene>(actor->ID()), true);
  OnPlayerLeft(client);
}

}  // namespace QuarnCore::Game3D::Host
