/*
 * Keeps the states that the sources answer or push, and works out from them what subscribers and
 * queries hear. InitConfig builds the handlers; pushes and whole lists then store a state before
 * they pass it to HandleNotifyEvent, while a query for one id stores what it learns without
 * telling subscribers. Callbacks hold the handler by Ref, since an answer may come after the core
 * has been configured again.
 */
#include "client/red_dots/red_dot_core.h"

#include "core/text/text_utils.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Client::RedDot {

void RedDotCore::InitConfig(std::optional<RedPointCoreConfig> config) {
  config_ = std::move(config);
  const RedPointCoreConfig checked = CheckConfigValid();
  // Answers still due to the old handlers go on writing to those, not to the new ones.
  local_ = checked.HasLocal() ? New<Handler>(Handler{*checked.LocalModuleCoreRequestEntity, {}}) : nullptr;
  remote_ = checked.HasRemote() ? New<Handler>(Handler{*checked.RemoteModuleCoreRequestEntity, {}}) : nullptr;
  OnConfigured();
  // Comes last, because a push can be taken only once the remote handler exists.
  if (remote_) checked.ListenerRemoteStatusChange();
}

void RedDotCore::QueryRedDotStatus(const std::string& id, const StatusAction& callback, bool isOnlyRAM) {
  CheckIdIsValid(id);
  CheckConfigValid();
  struct Tally {
    size_t missing;
    bool lit;
  };
  const auto handlers = Handlers();
  // The count is set before the first query, so a source that answers at once cannot end it early.
  // With two handlers, unlit from one and lit from the other give a single call with true; if one
  // never answers, there is no call.
  const LitAction combine = [tally = New<Tally>(Tally{handlers.size(), false}), id = AnsweredId(id),
                             callback](bool lit) {
    tally->lit |= lit;
    if (--tally->missing == 0 && callback) callback(id, tally->lit);
  };
  const auto keep = shared_from_this();
  for (const auto& handler : handlers) Query(handler, id, combine, isOnlyRAM);
}

void RedDotCore::QueryAllReddotStatus() {
  CheckConfigValid();
  const auto self = shared_from_this();
  for (const auto& handler : Handlers()) {
    handler->source.QueryAllInfo([self, handler](const Ref<States>& data) { self->Merge(handler, data); });
  }
}

void RedDotCore::SetRemoteReddotData(const Ref<States>& data) {
  CheckConfigValid();
  if (remote_) Merge(remote_, data);
}

void RedDotCore::Fail(const std::string& message) const {
  Engine::EngineLog::Info(message);
  Raise(message);
}

const RedPointCoreConfig& RedDotCore::CheckConfigValid() const {
  // Fail does not return, so the configuration handed out below is present and complete.
  if (const char* flaw = config_ ? config_->Flaw() : "Please set the configuration first.") Fail(flaw);
  return *config_;
}

bool RedDotCore::IsBlank(std::string_view text) {
  return CUtils::Trim(text).empty();
}

auto RedDotCore::Handlers() const -> std::vector<Ref<Handler>> {
  std::vector<Ref<Handler>> handlers;
  if (local_) handlers.push_back(local_);
  if (remote_) handlers.push_back(remote_);
  return handlers;
}

StatusAction RedDotCore::ListenerOf(const Ref<Handler>& handler) {
  if (!handler) return nullptr;
  return [self = shared_from_this(), handler](const std::string& id, bool status) {
    handler->states.Put(id, status);
    self->HandleNotifyEvent(id, status, handler->states);
  };
}

void RedDotCore::Query(const Ref<Handler>& handler, const std::string& id, const LitAction& answer, bool isOnlyRAM) {
  const States& states = handler->states;
  const bool lit = config_->RelateType == RelateType::PARENTS ? IsLitByRelation(id, states) : states.Get(id);
  if (lit || isOnlyRAM) return answer(lit);
  // The source's plain answer is passed on, without the relation being worked out again.
  handler->source.QueryRedDotStatus(id, [handler, id, answer](const std::string&, bool status) {
    handler->states.Put(id, status);
    answer(status);
  });
}

void RedDotCore::Merge(Ref<Handler> handler, const Ref<States>& data) {
  if (!data) return;
  const auto keep = shared_from_this();  // a subscriber may have the core replaced
  // The loop runs over a copy, so a subscriber may change the list meanwhile. Ids that the list
  // lacks keep their state: merging an unlit "02" into a lit "01" reports only "02" and leaves
  // "01" lit.
  for (const auto& [id, status] : States(*data)) {
    const bool* known = handler->states.Find(id);
    if (known && *known == status) continue;
    handler->states.Put(id, status);
    HandleNotifyEvent(id, status, handler->states);
  }
}

}  // namespace QuarnCore::Client::RedDot
