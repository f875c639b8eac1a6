/*
 * Tells subscribers whether any of the entries they watch is lit. `Subscrible` stores the list in
 * the shared table and answers at once if every entry's state can be had; `HandleNotifyEvent`
 * answers again when a matching event comes. Entries may hold placeholders, which `IsStringEqual`
 * compares with concrete ids.
 */
#include "client/red_dots/new_reddot_module.h"

#include <algorithm>

namespace QuarnCore::Client::RedDot {
namespace {

using Pieces = std::vector<std::string_view>;

// The non-empty parts between the separators. Where several fit at one place, the first of the list counts.
Pieces SplitAtAny(std::string_view text, const Pieces& separators) {
  // The parts are views into the text, which must outlive them. Empty parts are dropped: "a--b"
  // split at "-" gives "a" and "b".
  Pieces parts;
  size_t start = 0;
  for (size_t at = 0; at < text.size();) {
    const auto found = std::ranges::find_if(separators, [&](auto each) { return text.substr(at).starts_with(each); });
    if (found == separators.end()) {
      ++at;
      continue;
    }
    if (at > start) parts.push_back(text.substr(start, at - start));
    start = at += found->size();
  }
  if (start < text.size()) parts.push_back(text.substr(start));
  return parts;
}

}  // namespace

void NewReddotModule::Subscrible(const EventIds& eventIds, const Subscriber& action) {
  CheckEventIsValid(eventIds);
  CheckConfigValid();
  auto& table = NewReddotDataConfig::INSTANCE();
  table.SubscribleAction(eventIds, action);

  // The callback below refers to these locals, so it may only be called before this method
  // returns.
  size_t answers = 0;
  bool anyLit = false;
  const StatusAction count = [&](const std::string&, bool lit) {
    ++answers;
    anyLit |= lit;
  };
  for (const std::string& entry : eventIds) {
    if (!IsBlank(entry)) QueryRedDotStatus(entry, count, true);
  }
  // Needs as many answers as there are entries. A blank entry is not queried but still counts in
  // the size, so it holds the immediate answer back.
  if (answers == eventIds.size()) action(table.GetActionIdByAction(action), anyLit);
}

void NewReddotModule::UnSubscrible(const std::string& reddotId) {
  CheckIdIsValid(reddotId);
  // Drops only those who watch this id alone; a subscriber with further ids stays.
  UnSubscrible(EventIds{reddotId});
}

void NewReddotModule::UnSubscrible(const EventIds& reddotIds) {
  CheckEventIsValid(reddotIds);
  CheckConfigValid();
  NewReddotDataConfig::INSTANCE().UnSubscrible(reddotIds);
}

void NewReddotModule::UnSubscrible(const Subscriber& action) {
  NewReddotDataConfig::INSTANCE().UnSubscrible(action);
}

void NewReddotModule::UnSubscribleByActionId(const std::string& actionId) {
  NewReddotDataConfig::INSTANCE().UnSubscribleByActionId(actionId);
}

bool NewReddotModule::IsStringEqual(std::string_view eventId, std::string_view entry) {
  if (IsBlank(eventId) || IsBlank(entry)) return false;
  if (entry.find(PLACE_HOLD_SIGN) == std::string_view::npos) return eventId == entry;

  // With # for the sign, "mail_#_#" has the literals "mail_" and "_". They cut "mail_3_7" into 3
  // and 7, which fill the signs in turn and give the id again.
  Pieces literals = SplitAtAny(entry, {PLACE_HOLD_SIGN});
  // An entry of nothing but signs has no literals. Splitting at white space keeps an id without
  // any in one piece, so a single sign matches it.
  if (literals.empty()) literals = {" ", "\t", "\n", "\v", "\f", "\r", "\u00A0", "\u3000"};
  std::string filled(entry);
  for (std::string_view part : SplitAtAny(eventId, literals)) {
    const size_t place = filled.find(PLACE_HOLD_SIGN);
    if (place != std::string::npos && !IsBlank(part)) filled.replace(place, PLACE_HOLD_SIGN.size(), part);
  }
  // This comparison decides; the splitting only proposes a filling. "mail_3" leaves "mail_3_#",
  // which differs, so it does not match.
  return filled == eventId;
}

bool NewReddotModule::IsLitByRelation(const std::string& entry, const States& states) const {
  if (IsBlank(entry)) return false;
  // The entry's own state is tried first, so only an unlit entry with a placeholder costs a walk
  // over all states.
  if (states.Get(entry)) return true;
  if (entry.find(PLACE_HOLD_SIGN) == std::string::npos) return false;
  return std::ranges::any_of(states, [&](const auto& state) { return state.Value && IsStringEqual(state.Key, entry); });
}

void NewReddotModule::HandleNotifyEvent(const std::string& eventId, bool, const States& states) {
  if (CheckConfigValid().RelateType != RelateType::PARENTS) return;
  const auto& table = NewReddotDataConfig::INSTANCE();
  // Collected before anyone is called, since an action may change the table. The copies also keep
  // a callback alive if it unsubscribes itself.
  std::vector<Subscriber> affected;
  for (const auto& [action, entries] : table.SubscribleActions()) {
    const auto matches = [&](const std::string& entry) { return IsStringEqual(eventId, entry); };
    if (std::ranges::any_of(entries, matches)) affected.push_back(action);
  }
  for (const Subscriber& action : affected) {
    const EventIds* entries = table.SubscribleActions().Find(action);
    if (!entries) continue;  // an earlier one took it off
    // Worked out from all entries, not from the event's own value, which is therefore unused: when
    // one goes out, the subscriber stays lit while another is lit.
    const bool lit = std::ranges::any_of(*entries, [&](const auto& entry) { return IsLitByRelation(entry, states); });
    action(table.GetActionIdByAction(action), lit);
  }
}

void NewReddotModule::CheckIdIsValid(std::string_view eventId) const {
  if (IsBlank(eventId)) Fail("eventId cannot be empty !");
}

void NewReddotModule::CheckEventIsValid(const EventIds& eventIds) const {
  // Only an empty list fails. Blank ids inside it pass here and match nothing later.
  if (eventIds.empty()) Fail("bind evnets cannot be null or empty !");
}

}  // namespace QuarnCore::Client::RedDot
