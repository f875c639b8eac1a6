/*
 * Queues loads per engine and runs each at most once, either from FinishStarted or earlier from
 * Result. Finish stores the result, marks the request done and then calls those who wait. If the
 * queue goes first, its requests end without a result.
 */
#include "engine/assets/load_request.h"

#include "core/threading/message_queue.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Engine {

struct LoadRequest::Started {
  // Threads that wait for one must not wait for ever.
  ~Started() {
    queue.ProcessMessages([](const Ref<LoadRequest>& request) {
      request->work_ = nullptr;
      request->next_.clear();
      request->done_ = true;
    });
  }

  MessageQueue<Ref<LoadRequest>> queue;
};

Ref<LoadRequest> LoadRequest::Start(Work work) {
  auto request = New<LoadRequest>(std::move(work));
  PerEngine<Started>().queue.Enqueue(request);
  return request;
}

Ref<EngineObject> LoadRequest::Result() {
  if (!done_) Finish();
  return result_;
}

void LoadRequest::WhenDone(std::function<void()> next) {
  if (done_) return next();
  next_.push_back(std::move(next));
}

void LoadRequest::Finish() {
  // Taking the work out first makes a second Finish return at once, as when the queue reaches a
  // request that Result has ended.
  const Work work = std::exchange(work_, nullptr);
  if (!work) return;
  Guarded([&] { result_ = work(); });
  // Set after the result, so that whoever sees it set can read the result.
  done_ = true;
  for (const auto& next : std::exchange(next_, {})) Guarded(next);
}

void LoadRequest::FinishStarted() {
  PerEngine<Started>().queue.ProcessMessages([](const Ref<LoadRequest>& request) { request->Finish(); });
}

}  // namespace QuarnCore::Engine
