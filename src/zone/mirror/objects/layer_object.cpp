/*
 * Carries the state and tick steps that mirrored objects share. A tick runs the components with
 * the zone's interval, then the object's own Update. Positions and directions arrive either as
 * ordinary syncs or as forced events, and the component collection tells a component when it gains
 * or loses its owner.
 */
#include "zone/mirror/objects/layer_object.h"

#include "core/text/text_arg.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/sync/forced_sync.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {

// The zone must already be held by a Ref, and stays alive as long as this object does.
LayerObject::LayerObject(LayerZone& parent) : parent_(parent.shared_from_this()) {}

Zone::TemplateManager& LayerObject::Templates() const {
  return *parent_->Templates();
}
SingleThreadCollectionPool& LayerObject::ObjectPool() const {
  return parent_->ObjectPool();
}
IRandom& LayerObject::RandomN() const {
  return parent_->RandomN();
}

LayerZoneObject::LayerZoneObject(uint32_t objectID, LayerZone& parent)
    : LayerObject(parent),
      Components([](const LayerObjectComponent& a, const LayerObjectComponent& b) {
        // Subtracted in 64 bits: 2000000000 minus -2000000000 would overflow an int32_t and spoil
        // the order.
        return ClampToInt(int64_t{a.Priority} - b.Priority);
      }),
      id_(objectID) {
  Components.OnAdded.Subscribe([this](const Ref<LayerObjectComponent>& added) { added->InternalAdded(*this); });
  Components.OnRemoved.Subscribe([this](const Ref<LayerObjectComponent>& removed) { removed->InternalRemoved(*this); });
}

void LayerZoneObject::Disposing() {
  LayerObject::Disposing();
  OnDoEvent.Clear();
  Components.Dispose();
}

std::string LayerZoneObject::ToString() const {
  return FormatText("[{0}]{1}", id_, DisplayName());
}

void LayerZoneObject::InternalUpdate() {
  UpdateComponents(Parent().CurrentIntervalMS());
  Update();
}

void LayerZoneObject::UpdateComponents(int32_t intervalMS) {
  Components.ForEach([&](const Ref<LayerObjectComponent>& component) { component->InternalUpdate(intervalMS); });
}

// A part whose modifier is not set keeps its value. Direction goes through the virtual
// SetDirection here, while the forced events write mDirection directly.
void LayerZoneObject::SyncPos(const Zone::UnitSyncPos& pos) {
  if (pos.HasModifer(Zone::UnitSyncModifer::Posistion)) mPos = pos.Position();
  if (pos.HasModifer(Zone::UnitSyncModifer::Direction)) SetDirection(pos.Direction());
}

void LayerZoneObject::DoForceSyncFaceEvent(const Zone::ObjectForceSyncFaceEvent& e) {
  mDirection = e.Direction;
}

void LayerZoneObject::DoForceSyncPosEvent(const Zone::ObjectForceSyncPosEvent& e) {
  ForceSyncPos(e.Pos);
  mDirection = e.Direction;
}

void LayerZoneObject::PlayEffect(const Ref<Zone::LaunchEffect>& effect) {
  if (effect) Parent().PreQueueEvent(New<Zone::UnitEffectEvent>(id_, effect));
}

}  // namespace QuarnCore::Game3D::Slave
