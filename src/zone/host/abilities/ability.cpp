/*
 * Reads an ability's name from its record, which needs the full AbilityData type.
 */
#include "zone/host/abilities/ability.h"

#include "zone/data/scene/scene_abilities.h"

namespace QuarnCore::Game3D::Host {

const Text& Ability::Name() const {
  return data_->Name;
}

}  // namespace QuarnCore::Game3D::Host
