/*
 * Works out which hierarchical ids the stored states light, and tells their subscribers. Under
 * PARENTS a change climbs from the id to its root, and for each subscribed id on the way the
 * states are searched again, so a parent stays lit while another child is.
 */
#include "client/red_dots/red_dot_module.h"

#include "core/text/utf16.h"

namespace QuarnCore::Client::RedDot {

void RedDotModule::Subscrible(const std::string& reddotId, const StatusAction& action) {
  CheckIdIsValid(reddotId);
  CheckConfigValid();
  // Stored before the call below, so that an action which unsubscribes its id at once stays
  // unsubscribed.
  mSubscribleActions.Put(reddotId, action);
  QueryRedDotStatus(reddotId, action, true);
}

void RedDotModule::Subscrible(const std::vector<std::string>& reddotIds, const StatusAction& action) {
  CheckConfigValid();
  const auto keep = shared_from_this();
  // A blank id ends the loop with an error, and the ids before it stay subscribed.
  for (const std::string& id : reddotIds) Subscrible(id, action);
}

void RedDotModule::UnSubscrible(const std::string& reddotId) {
  CheckIdIsValid(reddotId);
  CheckConfigValid();
  mSubscribleActions.Remove(reddotId);
}

void RedDotModule::UnSubscrible(const std::vector<std::string>& reddotIds) {
  CheckConfigValid();
  for (const std::string& id : reddotIds) UnSubscrible(id);
}

std::vector<std::string> RedDotModule::QueryRelateParentNoteIds(const std::string& id) const {
  constexpr size_t kLinkLength = 2;  // the relation separator and the flag
  const char16_t separator = Utf16::ToUnits(CheckConfigValid().IdSeparateSign)[0];
  const std::u16string units = Utf16::ToUnits(id);
  std::vector<std::string> ids{id};
  // Walks backwards: in "01:1-01:1-02" the separator at index 9 gives "01:1-01" and the one at 4
  // gives "01". The bound leaves a parent at least one unit. The flag is not looked at here;
  // IsLitByRelation does that.
  for (size_t i = units.size(); i-- > kLinkLength + 1;) {
    if (units[i] == separator) ids.push_back(Utf16::FromUnits(units.substr(0, i - kLinkLength)));
  }
  return ids;
}

void RedDotModule::HasSubscribleForId(const std::string& id) const {
  Fail(id + "Already registered, but please do not know whether it is correct");
}

bool RedDotModule::IsLitByRelation(const std::string& id, const States& states) const {
  const std::string cut = CheckConfigValid().IdAndRealteSeparateSign + NO_RELATE_SIGN;
  for (const auto& [key, lit] : states) {
    // The search starts behind the id, so flags within it do not count: a lit "01:0-02" lights
    // itself but not "01".
    if (lit && key.starts_with(id) && key.find(cut, id.size()) == std::string::npos) return true;
  }
  return false;
}

void RedDotModule::HandleNotifyEvent(const std::string& id, bool status, const States& states) {
  if (CheckConfigValid().RelateType != RelateType::PARENTS) return NotifyRedDotStatus(id, status);
  for (const std::string& each : QueryRelateParentNoteIds(id)) {
    if (mSubscribleActions.ContainsKey(each)) NotifyRedDotStatus(each, IsLitByRelation(each, states));
  }
}

void RedDotModule::CheckIdIsValid(std::string_view id) const {
  if (IsBlank(id)) Fail("id cannot be empty !");
}

void RedDotModule::NotifyRedDotStatus(const std::string& id, bool status) {
  // Holds a copy of the action, so that it may unsubscribe or replace itself while it runs.
  if (const StatusAction subscriber = mSubscribleActions.Get(id)) subscriber(id, status);
}

}  // namespace QuarnCore::Client::RedDot
