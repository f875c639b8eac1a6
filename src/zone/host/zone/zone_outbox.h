#pragma once

#include <memory>

#include "zone/data/messages/sync/position_sync.h"
#include "zone/host/zone/post_channel.h"
#include "zone/host/zone/zone_events.h"

namespace QuarnCore::Game3D::Host {

// Takes the events of each step. The queue is emptied right after the call. Events may be posted during it, so walk it
// by index. Sync records in them are their objects' own, which change with the next step.
class InstanceZoneListener {
 public:
  virtual ~InstanceZoneListener() = default;
  virtual void OnEventHandler(const EventQueue& events) = 0;
};

// Gathers what a zone posts during a step, and hands it out at its end.
class ZoneOutbox {
 public:
  explicit ZoneOutbox(InstanceZone& zone);
  ~ZoneOutbox();
  void Init();

  InstanceZoneListener* Listener = nullptr;
  // Whether each step posts the positions that have changed.
  bool SyncPos = true;

  IPostChannel& ZoneChannel() const { return *mZoneChannel; }
  void PostEvent(Ref<Zone::Event> evt);
  void PostObjectEvent(InstanceZoneObject& obj, Ref<Zone::ObjectEvent> evt);
  void PostActorResponse(InstanceZoneObject& obj, const Zone::ActorRequest& req, Ref<Zone::ActorResponse> rsp);
  void AddMoved(const InstanceZoneObject& obj);

  void UpdateEvents();
  void ForgetMoved() { sync_pos_list.Clear(); }
  void Dispose();

 private:
  void PostEventInternal(Ref<Zone::Event> evt, IPostChannel* channel);
  void PostFrom(InstanceZoneObject& obj, Ref<Zone::ObjectEvent> evt);
  void PostMoved();
  void Drain();

  InstanceZone& zone_;
  std::unique_ptr<IPostChannel> mZoneChannel;
  EventQueue mSendingEvents;
  ArrayList<const Zone::UnitSyncPos*> sync_pos_list;
};

}  // namespace QuarnCore::Game3D::Host
