/*
 * Records which event ids each subscriber watches, and the action id it is known by. The two maps
 * change separately: unsubscribing leaves the action id in place, so a subscriber that comes back
 * is found under its old one. Both depend on `Subscriber` equality to recognise the same callback.
 */
#include "client/red_dots/event_subscribers.h"

#include <algorithm>

#include "core/numbers/random.h"
#include "engine/frame/per_engine.h"
#include "lua/callback.h"

namespace QuarnCore::Client::RedDot {

Subscriber::Subscriber(StatusAction action) {
  if (action) action_ = New<StatusAction>(std::move(action));
}

bool Subscriber::operator==(const Subscriber& other) const {
  return action_ == other.action_ || (action_ && other.action_ && Lua::SameCallback(*action_, *other.action_));
}

// Has to agree with equality: callbacks of one script function hash by that function, others by
// the address of the object that copies share. The subscriber must not be null.
size_t Subscriber::Hash() const {
  const auto* script = action_->target<Lua::Callback<void(const std::string&, bool)>>();
  return reinterpret_cast<uintptr_t>(script ? script->ScriptFunction()->Identity() : action_.get());
}

NewReddotDataConfig& NewReddotDataConfig::INSTANCE() {
  return Engine::PerEngine<NewReddotDataConfig>();
}

void NewReddotDataConfig::SubscribleAction(const EventIds& eventIds, const Subscriber& action) {
  const bool added = mSubscribleActions.TryAddOrUpdate(action, eventIds);
  if (added && GetActionIdByAction(action).empty()) mActionIdAndActions.Add(CreateActionId::GetGuid(), action);
}

void NewReddotDataConfig::UnSubscrible(const EventIds& eventIds) {
  if (eventIds.empty()) return;
  // Collected first, because removing entries would disturb the walk over the map.
  std::vector<Subscriber> leaving;
  for (const auto& entry : mSubscribleActions) {
    const EventIds& watched = entry.Value;
    const auto isWatched = [&](const std::string& id) { return std::ranges::count(watched, id) > 0; };
    // Order does not matter: a, b matches a list of b, a, but not one of a, b, c.
    if (watched.size() == eventIds.size() && std::ranges::all_of(eventIds, isWatched)) leaving.push_back(entry.Key);
  }
  for (const Subscriber& action : leaving) mSubscribleActions.Remove(action);
}

void NewReddotDataConfig::UnSubscrible(const Subscriber& action) {
  if (!action.IsNull()) mSubscribleActions.Remove(action);
}

std::string NewReddotDataConfig::GetActionIdByAction(const Subscriber& action) const {
  for (const auto& [id, each] : mActionIdAndActions) {
    if (each == action) return id;
  }
  return "";
}

std::string CreateActionId::GetGuid() {
  static PseudoRandom random;
  // Only the x places are filled; the fixed 4 and 8 give the form of a random version 4 UUID.
  std::string guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
  for (char& digit : guid) {
    if (digit == 'x') digit = "0123456789abcdef"[random.Next(16)];
  }
  return guid;
}

}  // namespace QuarnCore::Client::RedDot
