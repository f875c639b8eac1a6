#pragma once

#include <string>
#include <vector>

#include "client/red_dots/red_dot_config.h"

namespace QuarnCore::Client::RedDot {

using EventIds = std::vector<std::string>;

// A callback that can be told from others: it equals its copies, and callbacks made of the same script function.
class Subscriber {
 public:
  Subscriber() = default;
  explicit Subscriber(StatusAction action);

  bool IsNull() const { return !action_; }
  void operator()(const std::string& actionId, bool lit) const { (*action_)(actionId, lit); }
  bool operator==(const Subscriber& other) const;
  size_t Hash() const;

 private:
  Ref<const StatusAction> action_;
};

// Who watches which event ids, and under which action id. The one table outlives every core.
class NewReddotDataConfig {
 public:
  static NewReddotDataConfig& INSTANCE();

  // Replaces the list of a known subscriber. A new one gets an action id, unless it still has one from before.
  void SubscribleAction(const EventIds& eventIds, const Subscriber& action);
  // Drops all whose list is as long and holds every one of these ids.
  void UnSubscrible(const EventIds& eventIds);
  void UnSubscrible(const Subscriber& action);
  // Forgets the id only: its action stays subscribed, and is told the empty id from then on.
  void UnSubscribleByActionId(const std::string& actionId) { mActionIdAndActions.Remove(actionId); }

  // Empty when it has none.
  std::string GetActionIdByAction(const Subscriber& action) const;
  const HashMap<Subscriber, EventIds>& SubscribleActions() const { return mSubscribleActions; }

 private:
  HashMap<Subscriber, EventIds> mSubscribleActions;
  HashMap<std::string, Subscriber> mActionIdAndActions;
};

struct CreateActionId {
  // Random lower-case hexadecimal digits in groups of 8-4-4-4-12.
  static std::string GetGuid();
};

}  // namespace QuarnCore::Client::RedDot
