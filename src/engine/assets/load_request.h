#pragma once

#include <atomic>
#include <functional>
#include <vector>

#include "engine/frame/pending.h"
#include "engine/scene/engine_object.h"

namespace QuarnCore::Engine {

// The load of an asset or a bundle. It ends at the start of the next frame, or before when its result is read.
class LoadRequest final : public Pending {
 public:
  using Work = std::function<Ref<EngineObject>()>;

  // Any thread may start one. A failure of the work is logged, and the result is none.
  static Ref<LoadRequest> Start(Work work);
  explicit LoadRequest(Work work) : work_(std::move(work)) {}

  // Any thread may ask these, and read the result of one that is done.
  bool IsDone() override { return done_; }
  float Progress() const { return done_ ? 1 : 0; }
  Ref<EngineObject> Result();
  template <class T>
  Ref<T> Result() {
    return As<T>(Result());
  }

  // Calls `next` once: when the load ends, or here and now when it has.
  void WhenDone(std::function<void()> next);

  // ---- For the frame ----
  static void FinishStarted();

 private:
  struct Started;
  void Finish();

  Work work_;
  Ref<EngineObject> result_;
  std::vector<std::function<void()>> next_;
  std::atomic<bool> done_{false};
};

}  // namespace QuarnCore::Engine
