/*
 * Describes the node settings to reflection, each with a label and a group, and clones a config by
 * creating an object of its class and copying the fields across.
 */
#include "zone/host/runtime/zone_node_config.h"

#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "reflection/desc_attributes.h"
#include "reflection/type.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ZoneNodeConfig) {
  d.Class("QuarnCore.Game3D.Host.ZoneServer.ZoneNodeConfig", Base<Object>);
  QUARN_FIELD(GAME_UPDATE_INTERVAL_MS, DescAttribute("主游戏更新时间", "MAIN"));
  QUARN_FIELD(CLIENT_SYNC_OBJECT_IN_RANGE, DescAttribute("客户端消息同步范围（进视野）", "AOI"));
  QUARN_FIELD(CLIENT_SYNC_OBJECT_OUT_RANGE, DescAttribute("客户端消息同步范围（出视野）", "AOI"));
  QUARN_FIELD(CLIENT_UPDATE_LOOK_IN_INTERVAL_MS, DescAttribute("客户端多久检测一次进入视野", "AOI"));
  QUARN_FIELD(CLIENT_UPDATE_LOOK_OUT_INTERVAL_MS, DescAttribute("客户端多久检测一次进入视野", "AOI"));
  QUARN_FIELD(CLIENT_IDLE_TIME_SEC, DescAttribute("客户端多长时间内没消息，标记为IDLE", "NET"));
}

Ref<ZoneNodeConfig> ZoneNodeConfig::Clone() const {
  // RuntimeType gives the class of the actual object, so a config of a derived class is cloned as
  // that class, with room for its further fields.
  const auto copy = Reflection::ReflectionUtil::CreateInstance(RuntimeType()).As<Ref<ZoneNodeConfig>>();
  Reflection::PropertyUtil::CopyFieldsTo(*this, *copy);
  return copy;
}

}  // namespace QuarnCore::Game3D::Host
