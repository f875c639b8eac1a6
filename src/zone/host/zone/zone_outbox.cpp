/*
 * Queues the events a zone posts during a step and hands them out together at its end. Posting
 * shows an event to one channel at once, that of the zone, a cell or the object, and then adds it
 * to the queue. UpdateEvents closes the step: moved positions are added, the zone's handlers and
 * the listener see the queue, and Drain empties it and reports the end of the game. Init has to
 * run before ZoneChannel is used.
 */
#include "zone/host/zone/zone_outbox.h"

#include "zone/data/messages/events/zone_events.h"
#include "zone/host/objects/instance_zone_object.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/zone/instance_zone.h"
#include "zone/host/zone/zone_sync.h"

namespace QuarnCore::Game3D::Host {

ZoneOutbox::ZoneOutbox(InstanceZone& zone) : zone_(zone) {}
ZoneOutbox::~ZoneOutbox() = default;

void ZoneOutbox::Init() {
  mZoneChannel = ZoneHostFactory::Factory().CreateChannel(&zone_);
}

void ZoneOutbox::Dispose() {
  // The channel is not released here, so ZoneChannel stays usable until the outbox is destroyed.
  Listener = nullptr;
  sync_pos_list.Clear();
  mSendingEvents.Clear();
}

void ZoneOutbox::PostEventInternal(Ref<Zone::Event> evt, IPostChannel* channel) {
  if (zone_.IsDisposed()) return;
  if (channel) channel->Post(evt);
  mSendingEvents.Add(std::move(evt));
}

void ZoneOutbox::PostEvent(Ref<Zone::Event> evt) {
  IPostChannel* channel = mZoneChannel.get();
  if (const auto* placed = dynamic_cast<const Zone::PositionMessage*>(&*evt)) {
    const ZoneSpaceCellNode* cell = zone_.Space().GetSpaceCellNode(placed->X(), placed->Y());
    // A placed event outside the grid is dropped altogether: it reaches no channel and is not
    // queued either.
    if (!cell) return;
    channel = &cell->Channel();
  }
  PostEventInternal(std::move(evt), channel);
}

void ZoneOutbox::PostObjectEvent(InstanceZoneObject& obj, Ref<Zone::ObjectEvent> evt) {
  if (!obj.IsInZone()) return;
  obj.OnObjectSendingEvent(obj, evt);
  // The test comes after the handlers, so an event that is null once they have run is not sent.
  if (evt) PostFrom(obj, std::move(evt));
}

void ZoneOutbox::PostActorResponse(InstanceZoneObject& obj, const Zone::ActorRequest& req,
                                   Ref<Zone::ActorResponse> rsp) {
  if (!obj.IsInZone()) return;
  // The request's ID is copied so that the answer can be matched to it. Responses do not pass
  // through OnObjectSendingEvent.
  rsp->SetMessageID(req.MessageID());
  PostFrom(obj, std::move(rsp));
}

void ZoneOutbox::PostFrom(InstanceZoneObject& obj, Ref<Zone::ObjectEvent> evt) {
  evt->object_id = obj.ID();
  evt->sender = Hold(obj);
  PostEventInternal(std::move(evt), obj.CurrentChannel());
}

void ZoneOutbox::AddMoved(const InstanceZoneObject& obj) {
  if (SyncPos) sync_pos_list.Add(obj.TryGetSyncPos());
}

// The last that moved comes first.
void ZoneOutbox::PostMoved() {
  if (!SyncPos || sync_pos_list.Count() == 0) return;
  sync_pos_list.Reverse();
  auto evt = New<Zone::SyncPosEvent>();
  FillSyncPosEvent(zone_, *evt, sync_pos_list);
  PostEventInternal(std::move(evt), mZoneChannel.get());
}

void ZoneOutbox::UpdateEvents() {
  if (zone_.IsDisposed()) return;
  // Positions go in first, so that the handlers and the listener below see them in this step's
  // queue.
  PostMoved();
  zone_.OnPostEvent(zone_, mSendingEvents);
  // Disposal is checked again because a handler of OnPostEvent may have disposed the zone.
  if (Listener && !zone_.IsDisposed()) Listener->OnEventHandler(mSendingEvents);
  Drain();
}

// What was handed out is gone even when a handler of the game's end fails.
void ZoneOutbox::Drain() {
  const auto handedOut = zone_.ObjectPool().AllocList<Ref<Zone::Event>>();
  // Swapping before OnGameOver is raised keeps the loop below on a list that no longer grows: what
  // a handler posts goes to the new queue and waits for the next step. If 3 events were queued and
  // the listener posted 1 more, all 4 are taken here.
  std::swap(*handedOut, mSendingEvents);
  if (zone_.OnGameOver.Empty()) return;
  for (const auto& evt : *handedOut) {
    if (const auto over = As<Zone::GameOverEvent>(evt)) zone_.OnGameOver(zone_, over);
  }
}

}  // namespace QuarnCore::Game3D::Host
