/*
 * Lists the node classes that can stand for a given kind, going through two catalogues in a fixed
 * order.
 */
#include "support/zone_trigger/node_classes.h"

#include "reflection/access/reflection_util.h"
#include "zone/trigger/zone_trigger_types.h"

namespace QuarnCore::Scripts {

ArrayList<const Type*> NodeClasses(const Type& kind) {
  using Reflection::ReflectionUtil;
  // Must come before the lookups below, which find the catalogues by name.
  ReflectionUtil::RegistAssembly(ZoneTriggerTypes());
  ArrayList<const Type*> classes;
  for (const char* name : {"QuarnCore.EventTrigger", "QuarnCore.GameData.EventTrigger"}) {
    classes.AddRange(
        ReflectionUtil::GetNoneVirtualSubTypes(kind, Required(ReflectionUtil::ExistAssembly(name)), false));
  }
  return classes;
}

}  // namespace QuarnCore::Scripts
