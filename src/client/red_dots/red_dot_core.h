#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/red_dots/red_dot_config.h"
#include "core/errors.h"

namespace QuarnCore::Client::RedDot {

QUARN_ERROR(RedDotExceptions, Exception);
QUARN_ERROR(NewRedDotExceptions, Exception);

// What the two kinds of red dots share: a handler for each source with the states that it has learnt, and the queries
// over them. A kind says which ids light which, and who is told of a change.
//
// A change is reported from the states of the handler that had it alone; only queries combine both. Cores are held by
// a Ref, on the main thread. All but the two notify actions fail before `InitConfig`.
class RedDotCore : public std::enable_shared_from_this<RedDotCore> {
 public:
  virtual ~RedDotCore() = default;

  // Starts afresh, without states, and ends by calling the push set-up when there is a remote source.
  void InitConfig(std::optional<RedPointCoreConfig> config);

  // Answers when every handler has. One that has nothing lit for the id asks its source, unless `isOnlyRAM`.
  void QueryRedDotStatus(const std::string& id, const StatusAction& callback, bool isOnlyRAM = false);
  // Asks every source for all its states, and merges the answers.
  void QueryAllReddotStatus();
  // Merges the server's list: what is new or different is reported.
  void SetRemoteReddotData(const Ref<States>& data);

  // They store one state and report it, changed or not. Empty when the core has no such source.
  StatusAction LocalRedDotNotify() { return ListenerOf(local_); }
  StatusAction RemoteRedDotNotify() { return ListenerOf(remote_); }

 protected:
  // Whether the states light the id under `RelateType::PARENTS`.
  virtual bool IsLitByRelation(const std::string& id, const States& states) const = 0;
  virtual void HandleNotifyEvent(const std::string& id, bool status, const States& states) = 0;
  virtual void OnConfigured() {}
  virtual void CheckIdIsValid(std::string_view id) const = 0;
  // Raises the kind's own error.
  [[noreturn]] virtual void Raise(const std::string& message) const = 0;
  // The id that answers to a query carry.
  virtual std::string AnsweredId(const std::string& id) const { return id; }

  // Logs the message and raises it.
  void Fail(const std::string& message) const;
  const RedPointCoreConfig& CheckConfigValid() const;
  static bool IsBlank(std::string_view text);

 private:
  struct Handler {
    ModuleCoreRequestEntity source;
    States states;
  };

  std::vector<Ref<Handler>> Handlers() const;
  StatusAction ListenerOf(const Ref<Handler>& handler);
  void Query(const Ref<Handler>& handler, const std::string& id, const LitAction& answer, bool isOnlyRAM);
  void Merge(Ref<Handler> handler, const Ref<States>& data);

  std::optional<RedPointCoreConfig> config_;
  Ref<Handler> local_;
  Ref<Handler> remote_;
};

}  // namespace QuarnCore::Client::RedDot
