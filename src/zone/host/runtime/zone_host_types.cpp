/*
 * Builds a module description from two lists, the addresses of the type descriptions of the
 * simulation classes and the address of the trigger types' own module function, and hands out the
 * same object at each call.
 */
#include "zone/host/runtime/zone_host_types.h"

#include "reflection/type.h"
#include "zone/host/kinds/guard/instance_nature.h"
#include "zone/host/kinds/guard/instance_summon.h"
#include "zone/host/kinds/instance_building.h"
#include "zone/host/kinds/instance_manual.h"
#include "zone/host/kinds/instance_trigger_unit.h"
#include "zone/host/kinds/pet/instance_pet.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/editor_scene.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"
#include "zone/trigger/zone_trigger_types.h"

namespace QuarnCore::Game3D::Host {

const Module& ZoneHostTypes() {
  // Built on the first call. The object is allocated and never deleted, so the reference stays
  // valid even while other statics are being destroyed at exit.
  static const Module& module =
      *new Module{"QuarnCore.Game3D.Host",
                  {&TypeOf<InstanceZone>, &TypeOf<EditorScene>, &TypeOf<InstanceUnit>, &TypeOf<InstanceItem>,
                   &TypeOf<InstancePlayer>, &TypeOf<InstanceGuard>, &TypeOf<InstanceSummon>, &TypeOf<InstanceNature>,
                   &TypeOf<InstancePet>, &TypeOf<InstanceManual>, &TypeOf<InstanceBuilding>,
                   &TypeOf<InstanceTriggerUnit>, &TypeOf<ZeroGravityFlyComponent>},
                  {&ZoneTriggerTypes}};
  return module;
}

}  // namespace QuarnCore::Game3D::Host
