#pragma once

#include <concepts>
#include <coroutine>
#include <functional>
#include <optional>

#include "core/values.h"
#include "engine/frame/frame_time.h"
#include "engine/frame/pending.h"

namespace QuarnCore::Engine {

class Component;

// What a routine waits for: `co_await Wait::Seconds(2)`.
class Wait {
 public:
  // These four end after the update of a later frame.
  static Wait NextFrame() { return Seconds(0); }
  static Wait Seconds(float seconds);  // of game time
  static Wait RealSeconds(float seconds);
  static Wait Until(std::function<bool()> condition);
  // After the physics of the next fixed step.
  static Wait FixedStep() { return Wait(Point::FixedStep); }
  // At the end of this frame; of the next one when that is where the routine stands.
  static Wait EndOfFrame() { return Wait(Point::EndOfFrame); }

  // The places in a frame where routines go on.
  enum class Point { FixedStep, AfterUpdate, EndOfFrame };

 private:
  friend class Routine;
  explicit Wait(Point point) : point_(point) {}
  bool IsOver(Point now);

  Point point_;
  std::optional<Countdown> left_;  // none but after the update
  std::function<bool()> condition_;
};

// Work that is spread over frames, written as a coroutine:
//
//   Routine Door::Open() {
//     co_await Wait::Seconds(1);
//     co_await request;  // a Ref to anything Pending, or another Routine, which is started if need be
//   }
//   StartRoutine(Open());
//
// Nothing runs until a component starts it. Copies stand for the same routine, and serve as its handle. An error that
// leaves it is logged and ends it. It outlives the call that made it: take arguments by value, and make none of a
// lambda that captures.
class Routine {
 public:
  struct State;
  class promise_type;

  Routine() = default;
  explicit operator bool() const { return state_ != nullptr; }
  bool operator==(const Routine&) const = default;

  // It has ended, failed or been stopped; also true of an empty handle.
  bool IsDone() const;
  // Its locals are destroyed. From inside itself it runs on to its next wait.
  void Stop() const;

  // ---- For Component and the frame ----
  void StartOn(Component& owner) const;
  static void StopAllOf(const Component& owner);
  static void ResumeAll(Wait::Point point);

 private:
  explicit Routine(Ref<State> state) : state_(std::move(state)) {}

  Ref<State> state_;
};

class Routine::promise_type {
 public:
  Routine get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();

  // What is over already is not waited for.
  struct Pause {
    bool over;
    bool await_ready() const noexcept { return over; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };
  Pause await_transform(const Wait& wait);
  Pause await_transform(const Routine& inner);
  template <std::derived_from<Pending> T>
  Pause await_transform(const Ref<T>& pending) {
    return WaitFor(pending);
  }

 private:
  Pause WaitFor(Ref<Pending> pending);

  State* state_ = nullptr;
};

}  // namespace QuarnCore::Engine
