/*
 * Checks a core's configuration, fills one step by step, and adapts sources to a common callback
 * shape. The builder's setters only store their values; whether these fit together is judged by
 * Flaw, which the cores ask when they are configured and again on later calls.
 */
#include "client/red_dots/red_dot_config.h"

#include "core/text/utf16.h"

namespace QuarnCore::Client::RedDot {

// Stops at the first fault, so an entity is known to be there before its functions are looked at.
// A source that SupportType leaves out is not checked: with LOCAL, the remote entity and the push
// set-up may stay empty.
const char* RedPointCoreConfig::Flaw() const {
  if (HasRemote()) {
    const auto& remote = RemoteModuleCoreRequestEntity;
    if (!ListenerRemoteStatusChange) return "Please set up remote push logic first.";
    if (!remote) return "Please set up remote request configuration first.";
    if (!remote->QueryAllInfo) return "Please set up remote configuration request all red dot information interface.";
    if (!remote->QueryRedDotStatus) return "Please set up the remote query red dot status interface first.";
  }
  if (HasLocal()) {
    const auto& local = LocalModuleCoreRequestEntity;
    if (!local) return "Please set up local request configuration first.";
    if (!local->QueryAllInfo) return "Please set up local configuration request all red dot information interface.";
    if (!local->QueryRedDotStatus) return "Please set up the local query red dot status interface first.";
  }
  // The length counts UTF-16 units, and the hierarchical core compares single units, so a sign
  // that takes two is refused.
  if (Utf16::Length(IdSeparateSign) != 1) return "id separator is invalid !";
  if (Utf16::Length(IdAndRealteSeparateSign) != 1) {
    return "The separator between id and parent relationship is invalid !";
  }
  // With "-" for both, the "-0" in "01-1-02" would read as the flag that cuts a child from its
  // parent.
  if (IdSeparateSign == IdAndRealteSeparateSign) return "Separator cannot be the same !";
  return nullptr;
}

using ConfigBuilder = RedPointCoreConfig::RedPointCoreConfigBuilder;

ConfigBuilder& ConfigBuilder::SetSupportType(RedDot::SupportType type) {
  config_.SupportType = type;
  return *this;
}

ConfigBuilder& ConfigBuilder::SetRelateType(RedDot::RelateType type) {
  config_.RelateType = type;
  return *this;
}

ConfigBuilder& ConfigBuilder::SetIdSeparateSign(std::string sign) {
  config_.IdSeparateSign = std::move(sign);
  return *this;
}

ConfigBuilder& ConfigBuilder::SetIdAndRealteSeparateSign(std::string sign) {
  config_.IdAndRealteSeparateSign = std::move(sign);
  return *this;
}

ConfigBuilder& ConfigBuilder::SetListenerRemoteStatusChange(RedDot::ListenerRemoteStatusChange listen) {
  config_.ListenerRemoteStatusChange = std::move(listen);
  return *this;
}

ConfigBuilder& ConfigBuilder::SetLocalModuleCoreRequestEntity(QueryAllReddotInfo all, QueryRedDotStatus one) {
  config_.LocalModuleCoreRequestEntity = {std::move(all), std::move(one)};
  return *this;
}

ConfigBuilder& ConfigBuilder::SetRemoteModuleCoreRequestEntity(QueryAllReddotInfo all, QueryRedDotStatus one) {
  config_.RemoteModuleCoreRequestEntity = {std::move(all), std::move(one)};
  return *this;
}

QueryRedDotStatus NamingTheId(NewQueryRedDotStatus query) {
  // An empty query stays empty, so that Flaw can still notice it.
  if (!query) return nullptr;
  return [query = std::move(query)](const std::string& id, const StatusAction& callback) {
    // The id is captured by value because the answer may come late. The callback must not be
    // empty.
    query(id, [id, callback](bool lit) { callback(id, lit); });
  };
}

}  // namespace QuarnCore::Client::RedDot
