/*
 * Ties a component to one owner and sends its changed fields to the simulation. Attaching flushes
 * once and later updates flush again, unless a subclass overrides those hooks.
 */
#include "zone/mirror/objects/object_component.h"

#include "zone/data/messages/actions/unit_actions.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {

QUARN_DESCRIBE(LayerObjectComponent) {
  d.Class("QuarnCore.Game3D.Slave.Layer.LayerObjectComponent", Base<Components::IDataSyncComponent>, Mark::Abstract);
}

void LayerObjectComponent::InternalAdded(LayerZoneObject& owner) {
  if (const auto present = Owner()) throw Exception("Component already added : " + present->ToString());
  // Set before OnAdded, whose default flush needs Owner() to reach the zone.
  owner_ = Hold(&owner);
  OnAdded();
}

void LayerObjectComponent::InternalRemoved(LayerZoneObject& owner) {
  const auto present = Owner();
  if (present.get() != &owner) throw Exception("Component not object owner : " + (present ? present->ToString() : ""));
  // Runs while Owner() still answers, so the hook can use the object it leaves.
  OnRemoved();
  owner_.reset();
}

void LayerObjectComponent::FlushFieldChange() {
  Ref<BitSetFields> changed = EnableSyncableFields() ? SyncableFields->Flush() : nullptr;
  if (!changed) return;
  const auto action = New<Zone::ComponentFieldChangeAction>();
  action->ComponentTag = Tag();
  action->Fields = std::move(changed);
  Owner()->Parent().SendAction(action);
}

}  // namespace QuarnCore::Game3D::Slave
