#include "support/zone_trigger/node_classes.h"

#include "reflection/access/reflection_util.h"
#include "zone/trigger/start_zone_trigger.h"

namespace QuarnCore::Scripts {

ArrayList<const Type*> NodeClasses(const Type& kind) {
  using Reflection::ReflectionUtil;
  StartZoneTrigger();
  ArrayList<const Type*> classes;
  for (const char* name : {"QuarnCore.EventTrigger", "QuarnCore.GameData.EventTrigger"}) {
    classes.AddRange(
        ReflectionUtil::GetNoneVirtualSubTypes(kind, Required(ReflectionUtil::ExistAssembly(name)), false));
  }
  return classes;
}

}  // namespace QuarnCore::Scripts
