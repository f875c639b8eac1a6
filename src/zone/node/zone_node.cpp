#include "zone/node/zone_node.h"

#include "zone/host/runtime/zone_host_factory.h"

namespace QuarnCore::Game3D::Host {

void StartZoneNode() {
  ZoneHostFactory::InstallNodeMaker(
      [](Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root, const ZoneNodeConfig& cfg) {
        return New<ZoneNode>(std::move(server), std::move(data_root), cfg);
      });
}

ZoneNode::ZoneNode(Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root, const ZoneNodeConfig& cfg)
    : BaseZoneNode(std::move(server), std::move(data_root), cfg), codec_(Templates(), true) {}

void ZoneNode::OnZoneCreated(EditorScene& zone) {
  has_aoi_ = EnableAOI();
  zone.SetSyncPos(EnableSyncPos || !has_aoi_);
}

void ZoneNode::SwitchAoi(bool enable) {
  if (has_aoi_.exchange(enable) != enable) OnAoiChanged(enable);
}

void ZoneNode::OnAoiChanged(bool enable) {
  Zone()->SetSyncPos(EnableSyncPos || !enable);
  ForEachShare([enable](PlayerClient& client) { enable ? client.TakeAllInView() : client.SendView(); });
}

// ---- Work on the zone ----

void ZoneNode::QueueSceneTask(std::function<void(EditorScene*, const std::exception_ptr&)> action) {
  mTasks->Offer([this, action] { action(Zone().get(), nullptr); },
                [action](const std::exception_ptr& error) { action(nullptr, error); });
}

void ZoneNode::QueuePlayerTask(std::string uuid,
                               std::function<void(InstancePlayer*, const std::exception_ptr&)> action) {
  QueueSceneTask(
      [uuid = std::move(uuid), action = std::move(action)](EditorScene* zone, const std::exception_ptr& error) {
        action(zone ? zone->Objects().GetPlayerByUUID(uuid) : nullptr, error);
      });
}

void ZoneNode::QueueSceneTask(std::function<void(EditorScene&)> action) {
  QueueTask([this, action = std::move(action)] { action(*Zone()); });
}

void ZoneNode::QueuePlayerTask(std::string uuid, std::function<void(InstancePlayer*)> action) {
  QueueTask(
      [this, uuid = std::move(uuid), action = std::move(action)] { action(Zone()->Objects().GetPlayerByUUID(uuid)); });
}

// ---- Handing a step's events out ----

void ZoneNode::ForEachPlayersInZone(FunctionRef<void(PlayerClient&)> action) const {
  const auto clients = Zone()->ObjectPool().AllocList<Ref<PlayerClient>>();
  mPlayerObjectMap.GetPlayers(*clients);
  for (const Ref<PlayerClient>& client : *clients) action(*client);
}

void ZoneNode::ForEachShare(FunctionRef<void(PlayerClient&)> action) {
  ForEachPlayersInZone([&](PlayerClient& client) { Guarded([&] { action(client); }); });
}

// Now, because a summoned unit that ends with its hit no longer knows its summoner when the zone's step is over.
void ZoneNode::OnZoneEventCollected(const Ref<Zone::Event>& event) {
  posts_.emplace_back(PlayerMessageEntry{event}, EventAudience(*event));
}

// In a step that switches areas of interest all are told everything, or some would never hear who has gone meanwhile.
void ZoneNode::OnZoneUpdate() {
  if (!EnableAOI()) SwitchAoi(false);
  // Clients come and go only in tasks, so each pass meets the same ones.
  ForEachShare([](PlayerClient& client) { client.BeginUpdate(); });

  for (auto& [entry, audience] : posts_) entry = AllocPlayerEntry(entry.message);
  ForEachShare([&](PlayerClient& client) {
    for (const auto& [entry, audience] : posts_) client.Send(entry, audience);
  });

  ForEachShare([](PlayerClient& client) { client.EndUpdate(); });
  if (EnableAOI()) SwitchAoi(true);
}

void ZoneNode::OnEndUpdate() {
  Flush();
}

void ZoneNode::Flush() {
  if (std::exchange(flushed_, true)) return;
  if (Zone()) ForEachShare([this](PlayerClient& client) { client.Client().ClientFlush(codec_); });
}

void ZoneNode::OnFinallUpdate() {
  Flush();  // a failure may have kept the step from it, but what the clients were given lasts no longer
  flushed_ = false;
  posts_.clear();
  ReleasePlayerEntries();
}

bool ZoneNode::FilterSendingMessage(const PlayerClient& client, const EventAudience& msg) {
  return !has_aoi_ || msg.Includes(client);
}

PlayerMessageEntry ZoneNode::AllocPlayerEntry(const Ref<Protocol::IMessage>& msg) {
  AutoReleaseMemoryStream buffer = codec_.AllocStream();
  try {
    const auto writer = codec_.AllocOutputAutoRelease(*buffer);
    writer->Statistics = true;
    if (!codec_.doEncode(*writer, msg)) return {msg, nullptr};
  } catch (const std::exception& error) {
    log->Error(error.what(), error);
    return {msg, nullptr};
  }
  return {msg, &*messageEntries.emplace_back(std::move(buffer))};
}

void ZoneNode::OnDisposed() {
  mPlayerObjectMap.Dispose();
  ReleasePlayerEntries();
  codec_.Dispose();
}

void ZoneNode::OnDisposeEvents() {
  BaseZoneNode::OnDisposeEvents();
  OnPlayerEntering.Clear();
}

}  // namespace QuarnCore::Game3D::Host
