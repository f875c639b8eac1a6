#include "engine/frame/routine.h"

#include <vector>

#include "core/time/clock.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Engine {

struct Routine::State {
  explicit State(std::coroutine_handle<> made) : frame(made) {}
  ~State() { DropFrame(); }

  void Resume() {
    inside = true;
    frame.resume();
    inside = false;
    if (done || frame.done()) Stop();
  }
  void Stop() {
    done = true;
    if (!inside) DropFrame();
  }
  void DropFrame() {
    if (const auto dropped = std::exchange(frame, nullptr)) dropped.destroy();
    wait = Wait::EndOfFrame();  // lets go of what it waited for
    owner = nullptr;
  }

  std::coroutine_handle<> frame;
  Ref<Component> owner;  // kept for as long as the frame, whose `this` it mostly is
  Wait wait = Wait::EndOfFrame();
  bool started = false;
  bool inside = false;
  bool done = false;
};

namespace {

// In the order they were started.
struct StartedRoutines {
  std::vector<Ref<Routine::State>> all;
};

}  // namespace

Wait Wait::Seconds(float seconds) {
  Wait wait(Point::AfterUpdate);
  wait.left_.emplace(seconds);
  return wait;
}

Wait Wait::RealSeconds(float seconds) {
  return Until([seconds, start = Clock::Current().ElapsedTicks()] {
    return !(static_cast<float>(static_cast<double>(Clock::Current().ElapsedTicks() - start) / 1e7) < seconds);
  });
}

Wait Wait::Until(std::function<bool()> condition) {
  Wait wait = NextFrame();
  wait.condition_ = std::move(condition);
  return wait;
}

bool Wait::IsOver(Point now) {
  if (now != point_ || !left_) return now == point_;
  return left_->Advance() && !left_->Began().IsInThisFrame() && (!condition_ || condition_());
}

Routine Routine::promise_type::get_return_object() {
  auto state = New<State>(std::coroutine_handle<promise_type>::from_promise(*this));
  state_ = state.get();
  return Routine(std::move(state));
}

void Routine::promise_type::unhandled_exception() {
  EngineLog::Failure(std::current_exception());
}

Routine::promise_type::Pause Routine::promise_type::await_transform(const Wait& wait) {
  state_->wait = wait;
  return {false};
}

Routine::promise_type::Pause Routine::promise_type::await_transform(const Routine& inner) {
  if (!state_->done && !inner.IsDone() && !inner.state_->started) inner.StartOn(*state_->owner);
  if (!state_->done && inner.IsDone()) return {true};
  return await_transform(Wait::Until([inner] { return inner.IsDone(); }));
}

Routine::promise_type::Pause Routine::promise_type::WaitFor(Ref<Pending> pending) {
  if ((!pending || pending->IsDone()) && !state_->done) return {true};
  return await_transform(Wait::Until([pending = std::move(pending)] { return pending->IsDone(); }));
}

bool Routine::IsDone() const {
  return !state_ || state_->done;
}

void Routine::Stop() const {
  if (const Ref<State> state = state_) state->Stop();  // this handle may be one of the routine's locals
}

void Routine::StartOn(Component& owner) const {
  const Ref<State> state = state_;
  if (state->started || state->done) throw InvalidOperationError("A routine cannot be started again");
  if (!owner.owner_ || !owner.owner_->IsInScene()) {
    throw InvalidOperationError("A routine needs a component in the scene");
  }
  owner.hasRoutines_ = true;
  state->started = true;
  state->owner = RefTo(&owner);
  PerEngine<StartedRoutines>().all.push_back(state);
  state->Resume();
}

void Routine::StopAllOf(const Component& owner) {
  if (!owner.hasRoutines_) return;
  const auto& all = PerEngine<StartedRoutines>().all;
  for (size_t i = 0; i < all.size(); ++i) {
    if (all[i]->owner.get() == &owner) Routine(all[i]).Stop();
  }
}

void Routine::ResumeAll(Wait::Point point) {
  auto& all = PerEngine<StartedRoutines>().all;
  for (size_t i = 0, count = all.size(); i < count; ++i) {
    State& state = *all[i];
    if (state.done || state.wait.point_ != point || state.owner->IsRetired()) continue;
    bool over = false;
    state.inside = true;  // a condition may stop the routine that holds it
    try {
      over = state.wait.IsOver(point);
    } catch (...) {
      EngineLog::Failure(std::current_exception());
      state.done = true;
    }
    state.inside = false;
    if (state.done) {
      state.Stop();
    } else if (over) {
      state.Resume();
    }
  }
  std::erase_if(all, [](const Ref<State>& state) { return state->done; });
}

}  // namespace QuarnCore::Engine
