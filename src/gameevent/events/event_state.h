#pragma once

#include <cstdint>

#include "reflection/type.h"

namespace QuarnCore::GameEvent {

// Flags, so that a mask can select several states.
enum class EventState : int32_t { None = 0, NotStart = 1, Running = 2, Successed = 4, Failed = 8 };
QUARN_DESCRIBED_ENUM(EventState);

constexpr EventState operator|(EventState a, EventState b) {
  return static_cast<EventState>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool IsStopedState(EventState state) {
  return state == EventState::Successed || state == EventState::Failed;
}

}  // namespace QuarnCore::GameEvent
