#pragma once

#include <string>
#include <vector>

#include "client/red_dots/red_dot_core.h"

namespace QuarnCore::Client::RedDot {

// Red dots whose ids name a path of parents: "01:1-02" is child "02" of "01". The flag between the separators says
// whether the child lights its parent. An id covers every id that begins with it, so "01" also covers "0100".
class RedDotModule final : public RedDotCore {
 public:
  static constexpr char RELATE_SIGN = '1';
  static constexpr char NO_RELATE_SIGN = '0';

  // An id has one subscriber, the last. It is called at once with what is known. `InitConfig` drops all.
  void Subscrible(const std::string& reddotId, const StatusAction& action);
  void Subscrible(const std::vector<std::string>& reddotIds, const StatusAction& action);
  void UnSubscrible(const std::string& reddotId);
  void UnSubscrible(const std::vector<std::string>& reddotIds);

  // The id, its parent, and so on up to the root.
  std::vector<std::string> QueryRelateParentNoteIds(const std::string& id) const;
  // Always fails: for callers that want a second subscription of an id to be an error.
  void HasSubscribleForId(const std::string& id) const;

 private:
  bool IsLitByRelation(const std::string& id, const States& states) const override;
  void HandleNotifyEvent(const std::string& id, bool status, const States& states) override;
  void OnConfigured() override { mSubscribleActions.Clear(); }
  void CheckIdIsValid(std::string_view id) const override;
  [[noreturn]] void Raise(const std::string& message) const override { throw RedDotExceptions(message); }

  void NotifyRedDotStatus(const std::string& id, bool status);

  HashMap<std::string, StatusAction> mSubscribleActions;
};

}  // namespace QuarnCore::Client::RedDot
