#pragma once

#include <memory>
#include <string_view>

#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// One buff on one unit.
class BuffState : public std::enable_shared_from_this<BuffState> {
 public:
  static constexpr std::string_view EndResult_ByTimeUp = "time_up";
  static constexpr std::string_view EndResult_ByReplaced = "replaced";
  static constexpr std::string_view EndResult_ByClientRemoved = "client_removed";
  static constexpr std::string_view EndResult_ByCatgoryExclusive = "catgory_exclusive";
  static constexpr std::string_view EndResult_ByCode = "code";
  static constexpr std::string_view EndResult_ByDead = "dead";

  BuffState(InstanceUnit& owner, const AddBuff& add);
  virtual ~BuffState();

  const Ref<BuffTemplate>& Data() const;
  InstanceUnit& Owner() const;
  // It may have left the zone.
  InstanceUnit& Sender() const;
};

}  // namespace QuarnCore::Game3D::Host
