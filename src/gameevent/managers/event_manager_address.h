#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/values.h"

namespace QuarnCore::GameEvent {

// A manager's kind and instance id, and both as one text: "Name", or "Name#UUID" with an id that is not empty.
struct EventManagerAddress {
  static constexpr char kSeparator = '#';

  EventManagerAddress(std::string name, Text uuid);
  // Of the first two pieces that are not empty; none when there is no such piece.
  static std::optional<EventManagerAddress> Parse(std::string_view address);

  std::string Name;
  Text UUID;
  std::string Address;
};

}  // namespace QuarnCore::GameEvent
