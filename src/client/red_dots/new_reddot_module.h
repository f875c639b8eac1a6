#pragma once

#include <string>

#include "client/red_dots/event_subscribers.h"
#include "client/red_dots/red_dot_core.h"

namespace QuarnCore::Client::RedDot {

// Red dots that depend on several game events at once. A subscriber watches a list of entries, and is told under its
// action id whether any is lit. "%d" in an entry stands for a piece of text. Under `RelateType::SINGLE` nobody is told
// of changes. The subscriptions lie in `NewReddotDataConfig`, so they outlive the module.
class NewReddotModule final : public RedDotCore {
 public:
  static constexpr std::string_view PLACE_HOLD_SIGN = "%d";

  // The action is called at once with what is known, unless an entry is blank.
  void Subscrible(const EventIds& eventIds, const Subscriber& action);
  void Subscrible(const std::string& eventId, const Subscriber& action) { Subscrible(EventIds{eventId}, action); }
  void UnSubscrible(const std::string& reddotId);
  void UnSubscrible(const EventIds& reddotIds);
  // These two need no configuration.
  void UnSubscrible(const Subscriber& action);
  void UnSubscribleByActionId(const std::string& actionId);

  // Whether the event id matches the entry: what is left of the id without the entry's literal pieces is filled into
  // its placeholders in order, and that must give the id again.
  static bool IsStringEqual(std::string_view eventId, std::string_view entry);

 private:
  bool IsLitByRelation(const std::string& entry, const States& states) const override;
  void HandleNotifyEvent(const std::string& eventId, bool status, const States& states) override;
  void CheckIdIsValid(std::string_view eventId) const override;
  [[noreturn]] void Raise(const std::string& message) const override { throw NewRedDotExceptions(message); }
  std::string AnsweredId(const std::string&) const override { return ""; }

  void CheckEventIsValid(const EventIds& eventIds) const;
};

}  // namespace QuarnCore::Client::RedDot
