/*
 * Keeps the list of objects that a client knows of and tells the client as they come and go. One
 * timed look adds what is inside the inner circle, another drops what has passed the outer one or
 * is no longer visible. Spells enter by their start event or by a search at the end of a step. The
 * list changes before the listeners and the client are told, so a handler that asks it gets the
 * new state.
 */
#include "zone/data/messages/events/object_events.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/zone/zone_sync.h"
#include "zone/node/player_client.h"
#include "zone/node/zone_node.h"

namespace QuarnCore::Game3D::Host {

bool PlayerClient::IsWithin(float x, float y, float radius) const {
  const Vector3 center = Actor()->Position();
  const float dx = x - center.X, dy = y - center.Y;
  // Height doesn't count, and the edge belongs to the circle. An object 21 off in X and 28 in Y
  // gives 1225; with radii 30 and 40 that lies between 900 and 1600, so it neither enters nor
  // leaves.
  return dx * dx + dy * dy <= radius * radius;
}

bool PlayerClient::IsLookInRange(float x, float y) const {
  return IsWithin(x, y, mSyncObjectInRange);
}

bool PlayerClient::IsLookOutRange(const InstanceZoneObject& obj) const {
  return !IsWithin(obj.X(), obj.Y(), mSyncObjectOutRange);
}

bool PlayerClient::IsInView(const InstanceZoneObject* obj) const {
  return !mNode.has_aoi_ || (obj && mInViewList.ContainsKey(obj->ID()));
}

AutoReleaseList<InstanceZoneObject*> PlayerClient::ObjectsInView() const {
  auto objects = mZone->ObjectPool().AllocList<InstanceZoneObject*>();
  for (const Ref<InstanceZoneObject>& obj : mInViewList.Values()) objects->Add(obj.get());
  return objects;
}

void PlayerClient::ForEachInViewList(FunctionRef<void(InstanceZoneObject&)> action) {
  // Holds references, not bare pointers: the action may remove an object from the view, and that
  // may have been the last reference to it.
  const auto held = mZone->ObjectPool().AllocList<Ref<InstanceZoneObject>>();
  for (const Ref<InstanceZoneObject>& obj : mInViewList.Values()) held->Add(obj);
  for (const Ref<InstanceZoneObject>& obj : *held) action(*obj);
}

// ---- Entering ----

void PlayerClient::LookAt(InstanceZoneEntity& obj) {
  const Ref<InstancePlayer> actor = Actor();
  if (&obj != actor.get() && obj.Enable() && obj.ClientVisible() && mZone->IsVisibleAOI(*actor, &obj) &&
      IsLookInRange(obj)) {
    ForceAddObjectInView(obj);
  }
}

void PlayerClient::UpdateLookInRange() {
  if (!check_in_timer.Update(mZone->UpdateIntervalMS())) return;
  looks_in_ = true;
  const Ref<InstancePlayer> actor = Actor();
  const auto look = [this](InstanceZoneEntity& obj) {
    LookAt(obj);
    return false;
  };
  // The search uses the fixed inner radius, so an override of IsLookInRange that reaches farther
  // isn't sure to be asked about what lies beyond.
  mZone->Space().ForEachNearObjects<InstanceZoneEntity>(actor->X(), actor->Y(), mSyncObjectInRange, look);
}

bool PlayerClient::OnLookSpell(const Zone::AddSpellEvent& evt) {
  const auto spell = As<InstanceSpell>(evt.sender);
  if (!spell) return false;
  const Ref<InstancePlayer> actor = Actor();
  // The player who launched the spell or is its target sees it at any distance. For others the
  // start position in the event counts, not where the spell is by now.
  const bool involved = &spell->LauncherOwner() == actor.get() || spell->Target() == actor.get();
  if (!involved && !(mZone->IsVisibleAOI(*actor, spell.get()) && IsLookInRange(evt.spell_pos.X, evt.spell_pos.Y))) {
    return false;
  }
  // The client places it by the units that the event names, and they may have come since the last look.
  for (const uint32_t id : {evt.sender_unit_id, evt.launcher_unit_id, evt.target_obj_id}) {
    if (InstanceUnit* const unit = mZone->Objects().GetUnit(id)) LookAt(*unit);
  }
  ForceAddObjectInView(*spell);
  // Send then passes on the start event itself, which so reaches the client after the records of
  // the units it names.
  return true;
}

void PlayerClient::ForceAddObjectInView(InstanceZoneObject& obj) {
  if (mInViewList.ContainsKey(obj.ID())) return;
  mInViewList.Add(obj.ID(), Hold(obj));
  OnEnterView(obj);
}

void PlayerClient::TakeAllInView() {
  for (InstanceZoneObject* obj : mZone->Objects().AllObjects()) {
    if (!obj->ClientVisible() || mInViewList.ContainsKey(obj->ID())) continue;
    mInViewList.Add(obj->ID(), Hold(*obj));
    // Only the listeners are told. OnEnterView would send each record a second time.
    OnObjectEnterView(*this, *obj);
  }
}

void PlayerClient::OnEnterView(InstanceZoneObject& obj) {
  OnObjectEnterView(*this, obj);
  if (auto* unit = obj.AsKind<InstanceUnit>()) Send(New<Zone::AddUnitEvent>(unit->GenSyncUnitInfo(true)), true);
  if (auto* item = obj.AsKind<InstanceItem>()) Send(New<Zone::AddItemEvent>(item->GenSyncItemInfo(true)), true);
  if (!obj.Is(ObjectKind::Spell)) SendRest(obj);  // the event that starts a spell tells all, and is yet to come
}

// Those that go on, for whoever comes near. Only once the events of the step are out, or one that has just begun would
// be told twice.
void PlayerClient::LookForSpells() {
  const Ref<InstancePlayer> actor = Actor();
  const auto found = mZone->ObjectPool().AllocList<InstanceZoneObject*>();
  for (InstanceSpell* spell : mZone->Objects().AllSpells()) {
    if (!mInViewList.ContainsKey(spell->ID()) && spell->ClientVisible() && IsLookInRange(*spell) &&
        mZone->IsVisibleAOI(*actor, spell)) {
      found->Add(spell);
    }
  }
  if (found->Count() == 0) return;
  // Entering sends nothing for a spell, so one joint record follows for all that were found, and
  // only then the details that refer to them by ID.
  for (InstanceZoneObject* spell : *found) ForceAddObjectInView(*spell);
  Send(Host::GetSyncObjectsEvent(*found), true);
  for (InstanceZoneObject* spell : *found) SendRest(*spell);
}

// ---- Leaving ----

void PlayerClient::UpdateLookOutRange() {
  if (!check_out_timer.Update(mZone->UpdateIntervalMS())) return;
  const Ref<InstancePlayer> actor = Actor();
  ForEachInViewList([&](InstanceZoneObject& obj) {
    // The player's own unit never leaves by this look, even when it is disabled.
    if (&obj == actor.get()) return;
    if (!obj.Enable() || !mZone->IsVisibleAOI(*actor, &obj) || IsLookOutRange(obj)) RemoveInView(&obj);
  });
}

bool PlayerClient::RemoveInView(InstanceZoneObject* obj) {
  if (!obj || !mInViewList.Remove(obj->ID())) return false;
  OnLeaveView(*obj);
  return true;
}

void PlayerClient::OnLeaveView(InstanceZoneObject& obj) {
  OnObjectLeaveView(*this, obj);
  const auto removal = New<Zone::RemoveObjectEvent>(obj.ID());
  removal->sender = Hold(obj);
  // Has to go immediately: the object is already off the list, so the filtered way would take it
  // for one the client never knew and withhold the message.
  Send(removal, true);
}

}  // namespace QuarnCore::Game3D::Host
