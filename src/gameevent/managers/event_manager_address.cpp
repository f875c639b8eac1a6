/*
 * Joins a manager's name and id into one address, and splits such a text back into the two.
 */
#include "gameevent/managers/event_manager_address.h"

#include "core/text/text_utils.h"

namespace QuarnCore::GameEvent {

EventManagerAddress::EventManagerAddress(std::string name, Text uuid)
    : Name(std::move(name)),
      UUID(std::move(uuid)),
      Address(UUID && !UUID->empty() ? Name + kSeparator + *UUID : Name) {}

std::optional<EventManagerAddress> EventManagerAddress::Parse(std::string_view address) {
  std::vector<std::string_view> pieces = CUtils::Split(address, kSeparator);
  // With the empty pieces gone, "#a##b#c" gives the name "a" and the id "b", and "##" gives none.
  std::erase(pieces, std::string_view());
  if (pieces.empty()) return std::nullopt;
  return EventManagerAddress(std::string(pieces[0]), pieces.size() > 1 ? Text(pieces[1]) : std::nullopt);
}

}  // namespace QuarnCore::GameEvent
