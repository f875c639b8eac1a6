/*
 * Stores the abilities of a zone object in lists by the type of the record they were made from,
 * and passes attribute calls on to the shared attribute helper. Disposing ends the abilities but
 * leaves them in their lists; ReleaseAttributes then drops them.
 */
#include "zone/host/objects/instance_attributes.h"

#include "zone/data/scene/scene_abilities.h"
#include "zone/host/abilities/ability.h"
#include "zone/host/runtime/zone_host_factory.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceAttributes) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceAttributes", Base<Object>, Mark::Abstract);
}

InstanceAttributes::InstanceAttributes() = default;
InstanceAttributes::~InstanceAttributes() = default;

bool InstanceAttributes::IsAttribute(const Text& key) const {
  return AttributesObject::IsAttribute(key);
}
void InstanceAttributes::SetAttribute(const Text& key, Any value) {
  AttributesObject::SetAttribute(key, std::move(value));
}
Any InstanceAttributes::RemoveAttribute(const Text& key) {
  return AttributesObject::RemoveAttribute(key);
}
Any InstanceAttributes::GetAttribute(const Text& key) const {
  return AttributesObject::GetAttribute(key);
}

Ref<Ability> InstanceAttributes::AddAbility(const Ref<Editor::AbilityData>& data) {
  Ref<Ability> ability = ZoneHostFactory::Factory().CreateAbility(data, *this);
  if (!ability) return nullptr;
  const Type* type = &data->RuntimeType();
  // An existing list is kept, so several records of one type share it. As an ability is added
  // straight away, no list stays empty, which GetAbility relies on when it takes the first entry.
  mAbilities.TryAdd(type, {});
  mAbilities.At(type).Add(ability);
  // Started only after it has been filed, so a lookup made during its start already finds it.
  ability->Start(*this);
  return ability;
}

void InstanceAttributes::Disposing() {
  for (const Abilities& abilities : mAbilities.Values()) {
    for (const auto& ability : abilities) ability->Dispose();
  }
}

void InstanceAttributes::ReleaseAttributes() {
  DropObjects();
  mAbilities.Clear();
}

}  // namespace QuarnCore::Game3D::Host
