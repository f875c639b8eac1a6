#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "core/numbers/random.h"
#include "core/time/time_task_queue.h"
#include "reflection/any.h"

namespace QuarnCore::EventTrigger {

// What the world that an event lives in does for it: chance, time, and the variables that all its events share.
struct IEventAPI {
  virtual ~IEventAPI() = default;

  // How the statistics name it.
  virtual std::string ToString() const = 0;
  virtual IRandom& RandomN() = 0;

  // Runs the task early in the next step. From any thread.
  virtual void Run(std::function<void()> task) = 0;
  virtual Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) = 0;
  Ref<TimeTaskMS> AddTimeDelayMS(int32_t delayMS, TickHandler handler) {
    return AddTimeTask(0, delayMS, 0, std::move(handler));
  }
  Ref<TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) {
    return AddTimeTask(intervalMS, 0, 0, std::move(handler));
  }

  // Does nothing for a variable that was not declared.
  virtual void SetEnvironmentVar(std::string_view key, const Any& value) = 0;
  // False, and none, for a variable that was not declared.
  virtual bool TryGetEnvironmentVar(std::string_view key, Any& value) const = 0;
  // The same; a value of another kind is an InvalidCastError.
  template <class T>
  bool TryGetEnvironmentVarAs(std::string_view key, T& value) const {
    Any held;
    const bool declared = TryGetEnvironmentVar(key, held);
    value = held ? held.As<T>() : T();
    return declared;
  }
  // The default of T unless the variable holds exactly that kind.
  template <class T>
  T GetEnvironmentVarAs(std::string_view key) const {
    Any held;
    T value{};
    if (TryGetEnvironmentVar(key, held)) held.TryGet(value);
    return value;
  }
};

}  // namespace QuarnCore::EventTrigger
