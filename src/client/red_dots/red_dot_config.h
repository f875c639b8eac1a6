#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/collections/hash_map.h"

namespace QuarnCore::Client::RedDot {

// Which sources a core has.
enum class SupportType : int32_t { ALL = 0, LOCAL = 1, REMOTE = 2 };
// Whether each dot stands alone, or is lit by the dots that it covers.
enum class RelateType : int32_t { SINGLE = 0, PARENTS = 1 };

using States = HashMap<std::string, bool>;
using StatusAction = std::function<void(const std::string& id, bool lit)>;
using LitAction = std::function<void(bool lit)>;
using StatesAction = std::function<void(const Ref<States>& states)>;

// A source may answer at once, later or never.
using QueryRedDotStatus = std::function<void(const std::string& id, const StatusAction& callback)>;
using NewQueryRedDotStatus = std::function<void(const std::string& id, const LitAction& callback)>;
using QueryAllReddotInfo = std::function<void(const StatesAction& callback)>;
// Arranges for the server's pushes to reach the core's `RemoteRedDotNotify`.
using ListenerRemoteStatusChange = std::function<void()>;

// One source of states.
struct ModuleCoreRequestEntity {
  QueryAllReddotInfo QueryAllInfo;
  RedDot::QueryRedDotStatus QueryRedDotStatus;
};

// What a core is set up with. Only the hierarchical core has a use for the separators.
struct RedPointCoreConfig {
  class RedPointCoreConfigBuilder;

  static constexpr char ID_SEPARATE_SIGN[] = "-";
  static constexpr char ID_REALTE_SEPARATE_SIGN[] = ":";

  std::string IdSeparateSign = ID_SEPARATE_SIGN;
  std::string IdAndRealteSeparateSign = ID_REALTE_SEPARATE_SIGN;
  RedDot::SupportType SupportType = RedDot::SupportType::ALL;
  RedDot::RelateType RelateType = RedDot::RelateType::SINGLE;
  std::optional<ModuleCoreRequestEntity> LocalModuleCoreRequestEntity;
  std::optional<ModuleCoreRequestEntity> RemoteModuleCoreRequestEntity;
  RedDot::ListenerRemoteStatusChange ListenerRemoteStatusChange;

  bool HasLocal() const { return SupportType == SupportType::ALL || SupportType == SupportType::LOCAL; }
  bool HasRemote() const { return SupportType == SupportType::ALL || SupportType == SupportType::REMOTE; }
  // The first thing that is wrong with it, or null.
  const char* Flaw() const;
};

class RedPointCoreConfig::RedPointCoreConfigBuilder {
 public:
  using Builder = RedPointCoreConfigBuilder;

  Builder& SetSupportType(RedDot::SupportType type);
  Builder& SetRelateType(RedDot::RelateType type);
  Builder& SetIdSeparateSign(std::string sign);
  Builder& SetIdAndRealteSeparateSign(std::string sign);
  Builder& SetListenerRemoteStatusChange(RedDot::ListenerRemoteStatusChange listen);
  Builder& SetLocalModuleCoreRequestEntity(QueryAllReddotInfo all, QueryRedDotStatus one);
  Builder& SetRemoteModuleCoreRequestEntity(QueryAllReddotInfo all, QueryRedDotStatus one);

  RedPointCoreConfig Build() const { return config_; }

 private:
  RedPointCoreConfig config_;
};

// The sources of the event-id core answer without naming the id; this makes one like the others.
QueryRedDotStatus NamingTheId(NewQueryRedDotStatus query);

}  // namespace QuarnCore::Client::RedDot
