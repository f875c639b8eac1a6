/*
 * Ties components to the object that owns them and sends their changed fields to the clients. The
 * collection's own add and remove events set and clear the owner, and each update lets the
 * components flush what has changed as one event, posted through the owner.
 */
#include "zone/host/objects/object_component.h"

#include "zone/data/messages/events/unit_field_events.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceObjectComponent) {
  d.Class("QuarnCore.Game3D.Host.Instance.Components.InstanceObjectComponent", Base<Components::IDataSyncComponent>,
          Mark::Abstract);
  QUARN_FIELD(Priority);
}

namespace {
std::string TextOfOwner(const Object* owner) {
  return owner ? owner->RuntimeType().FullName() : "";
}
}  // namespace

const Type* InstanceObjectComponent::OwnerType() const {
  return owner_ ? &static_cast<const Object*>(owner_)->RuntimeType() : nullptr;
}

void InstanceObjectComponent::InternalAdded(InstanceZoneObject& owner) {
  // Also refuses a second adding to the same owner.
  if (owner_) throw InvalidOperationError("Component already added : " + TextOfOwner(owner_));
  // Set before OnAdded, whose default flushes the fields and needs an owner to post through.
  // InternalRemoved likewise clears it only after OnRemoved.
  owner_ = &owner;
  OnAdded();
}

void InstanceObjectComponent::InternalRemoved(InstanceZoneObject& owner) {
  if (owner_ != &owner) throw InvalidOperationError("Component not object owner : " + TextOfOwner(owner_));
  OnRemoved();
  owner_ = nullptr;
}

void InstanceObjectComponent::FlushFieldChange() {
  if (!owner_ || !EnableSyncableFields()) return;
  Ref<BitSetFields> changed = SyncableFields->Flush();
  if (!changed) return;
  auto evt = New<Zone::ComponentFieldChangeEvent>();
  evt->ComponentTag = Tag();
  evt->Fields = std::move(changed);
  owner_->PostEvent(std::move(evt));
}

ObjectComponents::ObjectComponents(InstanceZoneObject& owner)
    : ComponentCollection([](const InstanceObjectComponent& a, const InstanceObjectComponent& b) {
        // Priorities 2147483647 and -1 differ by 2147483648, too much for 32 bits. The wide
        // subtraction and the clamp keep the sign right.
        return ClampToInt(int64_t{a.Priority} - b.Priority);
      }),
      owner_(owner) {
  OnAdded.Subscribe([&owner](const Ref<InstanceObjectComponent>& component) { component->InternalAdded(owner); });
  OnRemoved.Subscribe([&owner](const Ref<InstanceObjectComponent>& component) { component->InternalRemoved(owner); });
}

// A component that someone still holds may outlive the owner, so its plain pointer is cleared
// here.
ObjectComponents::~ObjectComponents() {
  for (const auto& component : disposed_) {
    if (component->owner_ == &owner_) component->owner_ = nullptr;
  }
}

void ObjectComponents::Update() {
  ForEach([](const Ref<InstanceObjectComponent>& component) { component->InternalUpdate(); });
}

void ObjectComponents::Disposing() {
  // Copied before the base disposes the collection, so that the destructor can still reach them.
  disposed_.AddRange(SortedComponents() ? *SortedComponents() : List());
  ComponentCollection::Disposing();
}

}  // namespace QuarnCore::Game3D::Host
