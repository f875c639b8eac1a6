#pragma once

#include <functional>
#include <mutex>

#include "core/collections/hash_map.h"
#include "core/time/time_interval.h"
#include "zone/data/messages/message.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Game3D::Slave {

// One request of the actor, from its sending to its answer or time-out.
class ZoneRequest {
 public:
  // Called once, with ResponseMessage or IsTimeOut set. Its errors are logged.
  using Handler = std::function<void(ZoneRequest& req)>;

  ZoneRequest(LayerZone& layer, int32_t timeOutMS, Ref<Zone::ActorRequest> request, Handler handler);

  LayerZone& Layer;
  const int32_t TimeOutMS;
  const int64_t SendTime;  // by the process's clock, not the mirror's
  const int64_t EndTime;
  const int32_t MessageID;
  const Ref<Zone::ActorRequest> RequestMessage;
  Ref<Zone::ActorResponse> ResponseMessage;
  bool IsTimeOut = false;

  void onRecivedMessage(Ref<Zone::ActorResponse> msg);
  void onTimeout();

 private:
  void CallHandler();

  Handler handler_;
};

// The requests that wait for their answers. Any thread may add one; handlers run on the mirror's, outside the lock.
class PendingZoneRequests {
 public:
  // Gives the message its id.
  void Add(LayerZone& layer, const Ref<Zone::ActorRequest>& request, ZoneRequest::Handler handler, int32_t timeOutMS);
  // False for an answer that nobody waits for.
  bool Answer(const Ref<Zone::ActorResponse>& response);
  // Every two seconds it ends those that are late.
  void Update(int32_t intervalMS);
  // No handler is called.
  void Clear();

 private:
  Ref<ZoneRequest> Take(int32_t id);

  std::mutex lock_;
  int32_t next_id_ = 1;
  HashMap<int32_t, Ref<ZoneRequest>> pending_;
  TimeInterval check_{2000};
};

}  // namespace QuarnCore::Game3D::Slave
