/*
 * Pairs the answers of the server with the requests that wait for them. Add numbers a request and
 * files it under that number. Answer and Update both claim it through Take, so the one that
 * removes the entry is the one that ends it, and its handler runs once. The lock guards the table
 * and is free again before a handler runs, so a handler may add requests itself.
 */
#include "zone/mirror/zone_requests.h"

#include <vector>

#include "core/log/logger.h"
#include "core/time/clock.h"

namespace QuarnCore::Game3D::Slave {

ZoneRequest::ZoneRequest(LayerZone& layer, int32_t timeOutMS, Ref<Zone::ActorRequest> request, Handler handler)
    : Layer(layer),
      TimeOutMS(timeOutMS),
      SendTime(CUtils::TickTimeMS()),
      EndTime(SendTime + timeOutMS),
      MessageID(request->MessageID()),
      RequestMessage(std::move(request)),
      handler_(std::move(handler)) {}

void ZoneRequest::onRecivedMessage(Ref<Zone::ActorResponse> msg) {
  ResponseMessage = std::move(msg);
  CallHandler();
}

void ZoneRequest::onTimeout() {
  IsTimeOut = true;
  CallHandler();
}

void ZoneRequest::CallHandler() {
  static Log::LazyLogger log("ZoneLayer.Request");
  // The handler is moved out before the call, so what it has captured goes when the call ends,
  // even if the request lives on.
  log.Guarded([this] { std::exchange(handler_, nullptr)(*this); });
}

void PendingZoneRequests::Add(LayerZone& layer, const Ref<Zone::ActorRequest>& request, ZoneRequest::Handler handler,
                              int32_t timeOutMS) {
  const std::lock_guard guard(lock_);
  // Must come first: the constructor of ZoneRequest copies the id.
  request->SetMessageID(next_id_++);
  pending_.Add(request->MessageID(), New<ZoneRequest>(layer, timeOutMS, request, std::move(handler)));
}

Ref<ZoneRequest> PendingZoneRequests::Take(int32_t id) {
  const std::lock_guard guard(lock_);
  Ref<ZoneRequest> request;
  pending_.TryRemove(id, request);
  return request;
}

bool PendingZoneRequests::Answer(const Ref<Zone::ActorResponse>& response) {
  const Ref<ZoneRequest> request = Take(response->MessageID());
  if (request) request->onRecivedMessage(response);
  return request != nullptr;
}

void PendingZoneRequests::Update(int32_t intervalMS) {
  if (!check_.Update(intervalMS)) return;
  std::vector<int32_t> late;
  {
    const std::lock_guard guard(lock_);
    const int64_t now = CUtils::TickTimeMS();
    for (const auto& [id, request] : pending_) {
      // Sent at 1000 with a time-out of 5000, a request is late from 6001 on.
      if (request->EndTime < now) late.push_back(id);
    }
  }
  for (const int32_t id : late) {
    // An earlier handler in this loop may have cleared the table, so each id is claimed anew.
    if (const Ref<ZoneRequest> request = Take(id)) request->onTimeout();
  }
}

void PendingZoneRequests::Clear() {
  HashMap<int32_t, Ref<ZoneRequest>> dropped;  // what handlers hold goes after the lock
  const std::lock_guard guard(lock_);
  std::swap(dropped, pending_);
}

}  // namespace QuarnCore::Game3D::Slave
