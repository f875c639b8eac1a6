#pragma once

#include <atomic>
#include <memory>

#include "core/threading/atomic_reference.h"
#include "core/time/time_interval.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/runtime/editor_scene.h"
#include "zone/node/event_audience.h"
#include "zone/node/node_host.h"

namespace QuarnCore::Game3D::Host {

class ZoneNode;

// One player of a node: binds the host's player, his line, to the unit that stands under his name, turns its messages
// into actions, and keeps its view, the objects that its client knows of. Its line stays the same for its life; its
// unit changes when the zone has another of that name. Apart from its identity and its unit it is used only inside the
// node's steps.
class PlayerClient : public std::enable_shared_from_this<PlayerClient> {
 public:
  // The circle for leaving the view reaches at least one cell of the zone's grid further than that for entering.
  PlayerClient(Ref<IZoneNodePlayer> client, Ref<InstancePlayer> actor, ZoneNode& node, float inRange, float outRange);
  virtual ~PlayerClient() = default;

  const std::string& PlayerUUID() const { return uuid_; }
  IZoneNodePlayer& Client() const { return *mClient; }
  // Never none: one that has left the zone stays until there is another.
  Ref<InstancePlayer> Actor() const { return mActor.Value(); }
  ZoneNode& Node() const { return mNode; }
  EditorScene& Zone() const { return *mZone; }
  bool IsIdle() const { return idle_; }
  bool IsDisposed() const { return mDisposed; }
  // What the unit gave to be saved when the player left.
  Ref<Object> LastZoneSaveData;

  // ---- Sending ----

  // Unless `immediately`, only what concerns this player goes out while areas of interest are on.
  void Send(const PlayerMessageEntry& entry, bool immediately);
  void Send(Ref<Protocol::IMessage> message, bool immediately) {
    Send(PlayerMessageEntry{std::move(message)}, immediately);
  }
  void Send(const PlayerMessageEntry& entry, const EventAudience& audience);
  // What has moved in its view during this step.
  void SendSyncPosEvent();
  // Its whole view; without areas of interest, all but its own unit.
  Ref<Zone::SyncObjectsEvent> GetSyncObjectsEvent();
  // The same, with what the records can't tell.
  void SendView();

  // ---- The view ----

  float SyncObjectRange() const { return mSyncObjectInRange; }
  float SyncObjectOutRange() const { return mSyncObjectOutRange; }
  auto InViewList() const { return mInViewList.Values(); }
  bool ContainsInViewList(uint32_t objID) const { return mInViewList.ContainsKey(objID); }
  // Everything is, without areas of interest.
  bool IsInView(const InstanceZoneObject* obj) const;
  void ForceAddObjectInView(InstanceZoneObject& obj);
  // For one that was told of everything. The next look lets go of what is far.
  void TakeAllInView();
  // The action may change the view.
  void ForEachInViewList(FunctionRef<void(InstanceZoneObject&)> action);

  virtual bool IsLookInRange(float x, float y) const;
  virtual bool IsLookInRange(const InstanceZoneObject& obj) const { return IsLookInRange(obj.X(), obj.Y()); }
  virtual bool IsLookOutRange(const InstanceZoneObject& obj) const;

  Event<PlayerClient&, InstanceZoneObject&> OnObjectEnterView;
  Event<PlayerClient&, InstanceZoneObject&> OnObjectLeaveView;

 protected:
  virtual void OnStart() {}
  virtual void OnBeginUpdate() {}
  virtual void OnEndUpdate() {}
  virtual void Disposing() {}
  // Whether a spell that starts is seen; then it has entered the view.
  virtual bool OnLookSpell(const Zone::AddSpellEvent& evt);

  void Start();
  void DisposingEvents() { ClearAll(OnObjectEnterView, OnObjectLeaveView); }

 private:
  friend class ZoneNode;

  // Its life, as the node leads it.
  void BindToHost();
  // Whether the unit under the player's name is another than before. It is then the client's own, which has to be told.
  bool TakeUnit();
  // The others see it under the player's display name, whatever the record says that it was made from.
  void NameUnit() const;
  void SendWelcome();
  void SendActor();
  // What its record has no field for. It follows that.
  void SendRest(InstanceZoneObject& obj);
  void BeginUpdate();
  void EndUpdate();
  void Dispose();

  void OnClientHandle(const Ref<Protocol::IMessage>& message);
  void HandleOne(const Ref<Protocol::IMessage>& message);

  // player_client_view.cpp
  // It comes into the view if it may.
  void LookAt(InstanceZoneEntity& obj);
  void UpdateLookInRange();
  void UpdateLookOutRange();
  void LookForSpells();
  bool RemoveInView(InstanceZoneObject* obj);
  void OnEnterView(InstanceZoneObject& obj);
  void OnLeaveView(InstanceZoneObject& obj);
  AutoReleaseList<InstanceZoneObject*> ObjectsInView() const;
  bool IsWithin(float x, float y, float radius) const;

  const Ref<IZoneNodePlayer> mClient;
  const std::string uuid_;
  ZoneNode& mNode;
  const Ref<EditorScene> mZone;
  Concurrent::AtomicReference<Ref<InstancePlayer>> mActor;
  const float mSyncObjectInRange;
  float mSyncObjectOutRange;
  const int64_t mIdleDurationMS;
  std::atomic<int64_t> mLastRecvTimeMS;
  bool idle_ = false;
  bool looks_in_ = false;  // in this step, at whose end it also looks for spells
  bool mDisposed = false;

  HashMap<uint32_t, Ref<InstanceZoneObject>> mInViewList;
  const Ref<Zone::SyncPosEvent> mSyncPosLocal = New<Zone::SyncPosEvent>();  // used again every step
  TimeInterval check_out_timer;
  TimeInterval check_in_timer;
};

}  // namespace QuarnCore::Game3D::Host
