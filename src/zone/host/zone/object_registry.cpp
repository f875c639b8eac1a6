/*
 * Takes objects through their whole life in a zone. An add adopts the new object into `owned_`,
 * places it in the scene, enters it in the id table and the table of its kind, and then tells the
 * handlers and clients. A removal goes the other way: out of the tables first, then into
 * `removed_`, then the handlers, the event and the disposal. The tables hold plain pointers, so an
 * object must leave them before its last reference goes. `ReleaseRemoved` later drops those
 * references and remembers weakly what others still hold, for `ReleaseAll` to finish.
 */
#include "zone/host/zone/object_registry.h"

#include <algorithm>

#include "zone/data/messages/events/object_events.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/combat/formula.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

// An add event is queued first and filled in last, so that it shows what the handlers have made of the object.
template <class AddEvent, class Notify, class Describe>
void AnnounceAdded(InstanceZoneObject& object, Ref<AddEvent>& out_event, Notify notify, Describe describe) {
  // The caller's record shares this event, so it sees the outcome even for an object that clients
  // can't see. Posting before the handlers run keeps it ahead of any event they post about the
  // object.
  const auto evt = out_event = New<AddEvent>();
  evt->sender = Hold(object);
  if (object.ClientVisible()) object.Parent().PostEvent(evt);
  try {
    object.NotifyAdded();
    object.Parent().OnObjectAdded(object.Parent(), object);
    notify();
  } catch (...) {
    // The event may already be queued, so it is completed before the error passes on; otherwise it
    // would go out without its `Sync`.
    evt->ErrorMessage = MessageOf(std::current_exception());
    evt->Sync = describe();
    throw;
  }
  evt->Sync = describe();
}

template <class T>
T* FirstNamed(const Snapshot<T>& objects, const Text& name) {
  // Without this, an empty name would match the first unnamed object.
  if (!name || name->empty()) return nullptr;
  const auto found = std::find_if(objects.begin(), objects.end(), [&](T* object) { return object->Name() == name; });
  return found == objects.end() ? nullptr : *found;
}

}  // namespace

ObjectRegistry::ObjectRegistry(InstanceZone& zone) : zone_(zone) {}
ObjectRegistry::~ObjectRegistry() = default;

// The header's templates reach the pool and the draw through these two, because `InstanceZone` is
// only declared there.
AbstractCollectionPool& ObjectRegistry::Pool() const {
  return zone_.ObjectPool();
}
IRandom& ObjectRegistry::Random() const {
  return zone_.RandomN();
}

// ---- Adding ----

bool ObjectRegistry::IsFull() const {
  // Only registered units count: with a maximum of 200, the unit that finds 199 present is let in
  // and the next is not.
  return AllUnitsCount() >= zone_.MaxUnitCount();
}

Host::AddUnit ObjectRegistry::UnitRecord(Ref<UnitInfo> info, const Text& name, uint8_t force, int32_t level,
                                         const Vector3& pos, float direction, InstanceUnit* summoner) {
  Host::AddUnit add;
  add.info = std::move(info);
  add.editor_name = add.player_uuid = name;
  add.force = force;
  add.level = level;
  add.pos = pos;
  add.direction = direction;
  add.summoner = summoner;
  return add;
}

InstanceUnit* ObjectRegistry::AddUnit(int32_t unitTemplateID, const Text& name, uint8_t force, int32_t level,
                                      const Vector3& pos, float direction) {
  Host::AddUnit add = UnitRecord(zone_.Templates()->GetUnit(unitTemplateID), name, force, level, pos, direction);
  // An unknown template shows up as a record without `info` and is refused before anything is
  // created.
  return add.info ? AddUnit(add) : nullptr;
}

InstanceUnit* ObjectRegistry::AddUnit(Host::AddUnit& add) {
  if (zone_.IsDisposed()) return nullptr;
  if (IsFull()) throw InvalidOperationError(FormatText("Zone Unit is full, MaxUnit={0}", zone_.MaxUnitCount()));
  const Ref<InstanceUnit> unit = Adopt(ZoneHostFactory::Factory().CreateUnit(zone_, add));
  if (!unit) return nullptr;
  try {
    unit->Init(add);
  } catch (...) {
    // The unit is in no table yet, so handing it to `removed_` is enough; `ReleaseRemoved`
    // disposes it.
    Retire(*unit);
    throw;
  }
  if (!Place(*unit, add.pos, add.direction)) return nullptr;
  zone_.Reports().Registers.LastAddedUnit = unit;
  // Set before the announcement, so that the handlers and the sync data can already see the
  // summoner.
  if (auto* summoned = dynamic_cast<ISummonedUnit*>(unit.get())) summoned->SetSummonerUnit(add.summoner);
  AnnounceAdded(
      *unit, add.out_event, [&] { zone_.OnUnitAdded(zone_, *unit); }, [&] { return unit->GenSyncUnitInfo(true); });
  return OrNoneAtEnd(unit);
}

InstanceItem* ObjectRegistry::AddItem(Ref<ItemTemplate> info, const Text& name, const Vector3& pos, float direction,
                                      uint8_t force, InstanceUnit* creater) {
  Host::AddItem add{std::move(info), name, pos, direction, force, creater, nullptr, {}};
  return AddItem(add);
}

InstanceItem* ObjectRegistry::AddItem(Host::AddItem& add) {
  if (zone_.IsDisposed()) return nullptr;
  const Ref<InstanceItem> item = Adopt(ZoneHostFactory::Factory().CreateItem(zone_, add));
  if (!item) return nullptr;
  item->Init(add);
  if (!Place(*item, add.pos, add.direction)) return nullptr;
  zone_.Reports().Registers.LastCreatedZoneItem = item;
  AnnounceAdded(
      *item, add.out_event, [&] { zone_.OnItemAdded(zone_, *item, add.creater); },
      [&] { return item->GenSyncItemInfo(true); });
  return OrNoneAtEnd(item);
}

// False when the spell lacks the target that its motion needs.
bool ObjectRegistry::AimSpell(Host::AddSpell& add, InstanceUnit*& target) {
  using enum SpellTemplate::MotionType;
  const SpellTemplate& spell = *add.template_;
  target = GetUnit(add.target_obj_id);
  if ((spell.MType == BindingTarget || spell.MType == Chain) && !target) return false;
  if (spell.MType == BindingTarget) add.startPos = target->Position();
  if (spell.MType == SelectTarget && add.targetPos) add.startPos = *add.targetPos;
  // A seeker without a seeking cooldown drops the target it was given. It then flies without one,
  // or takes what the search below finds.
  if ((spell.MType == SeekerMissile || spell.MType == SeekerSelectTarget) && spell.SeekingCooldownMS == 0) {
    add.target_obj_id = 0;
    target = nullptr;
  }
  if (!spell.IsNeedTarget() || !add.launch->IsAutoSeekingTarget) return true;
  // The search starts from `startPos`, which the lines above may have moved: for a `BindingTarget`
  // spell it is centred on the target, not on the launcher.
  target = zone_.SeekSpellAttackable(Required(add.launcher), spell, add.startPos, add.launch->SeekingTargetRange,
                                     spell.ExpectTarget, add.launch->SeekingTargetExpect, add.chain.get());
  return target != nullptr;
}

// The record is taken by value because `AimSpell` rewrites its start position and target id.
// `AimSpell` comes last in the test since it relies on the template being there.
InstanceSpell* ObjectRegistry::AddSpell(Host::AddSpell add) {
  InstanceUnit* target = nullptr;
  if (zone_.IsDisposed() || !add.template_ || !add.sender || !AimSpell(add, target)) return nullptr;
  const Ref<InstanceSpell> spell = Adopt(ZoneHostFactory::Factory().CreateSpell(zone_, add));
  if (!spell) return nullptr;
  // The spell is fully aimed before it is placed, so neither `tryAdd` nor a handler meets it half
  // set up.
  spell->FaceTo(add.direction);
  spell->setChainInfo(add.chain);
  spell->setTargetPos(add.targetPos);
  spell->setTarget(target);
  spell->SetAoiStatus(add.sender->AoiStatus());
  if (!Place(*spell, add.startPos, add.direction)) return nullptr;
  zone_.Reports().Registers.LastLaunchSpell = add.template_;
  // Unlike a unit or an item, a spell is announced to clients after its handlers. Their events
  // come first, and if one of them throws, no add event is posted.
  spell->NotifyAdded();
  zone_.OnObjectAdded(zone_, *spell);
  if (spell->ClientVisible()) {
    auto evt = New<Zone::AddSpellEvent>(*spell);
    evt->sender = spell;
    zone_.PostEvent(std::move(evt));
  }
  return OrNoneAtEnd(spell);
}

// The result is held while the object is added: a handler may end the zone, which then lets go of it.
template <class T>
Ref<T> ObjectRegistry::Adopt(Ref<T> object) {
  if (!object) return nullptr;
  object->RecordAlloc();
  // Keyed by address, since ownership begins before the object is registered under its id.
  // `Retire` relies on this entry.
  owned_.Add(object.get(), object);
  return object;
}

template <class T>
T* ObjectRegistry::OrNoneAtEnd(const Ref<T>& added) const {
  // Only the end of the zone is checked. If a handler removed just this object, the pointer is
  // still returned; it is disposed by then, but `removed_` keeps it in memory until the step ends.
  return zone_.IsDisposed() ? nullptr : added.get();
}

bool ObjectRegistry::Place(InstanceZoneObject& object, const Vector3& pos, float direction) {
  bool placed = false;
  try {
    // Lookups don't find the object while `tryAdd` runs. Refusal and error both retire it, so
    // callers have nothing to clean up.
    placed = object.tryAdd(pos, direction);
  } catch (...) {
    Retire(object);
    throw;
  }
  if (placed) {
    Register(object);
  } else {
    Retire(object);
  }
  return placed;
}

void ObjectRegistry::Register(InstanceZoneObject& object) {
  const uint32_t id = object.ID();
  mObjects.Add(id, &object);
  if (auto* unit = object.AsKind<InstanceUnit>()) mObjects_MirrorUnits.Add(id, unit);
  if (auto* spell = object.AsKind<InstanceSpell>()) mObjects_MirrorSpells.Add(id, spell);
  if (auto* item = object.AsKind<InstanceItem>()) mObjects_MirrorItems.Add(id, item);
  // `Put` rather than `Add`, because an identity can come back: a second player with the same one
  // takes over the entry.
  if (auto* player = object.AsKind<InstancePlayer>()) mObjects_MirrorPlayers.Put(*player->PlayerUUID(), player);
}

// ---- Removing ----

bool ObjectRegistry::Unregister(InstanceZoneObject& object) {
  const uint32_t id = object.ID();
  // Comparing the pointer makes a second removal a harmless false, and protects an entry that
  // belongs to another object.
  if (mObjects.Get(id) != &object) return false;
  mObjects.Remove(id);
  if (object.Is(ObjectKind::Unit)) mObjects_MirrorUnits.Remove(id);
  if (object.Is(ObjectKind::Spell)) mObjects_MirrorSpells.Remove(id);
  if (object.Is(ObjectKind::Item)) mObjects_MirrorItems.Remove(id);
  // A later player of the same identity keeps the entry.
  auto* player = object.AsKind<InstancePlayer>();
  if (player && mObjects_MirrorPlayers.Get(*player->PlayerUUID()) == player) {
    mObjects_MirrorPlayers.Remove(*player->PlayerUUID());
  }
  return true;
}

void ObjectRegistry::Retire(InstanceZoneObject& object) {
  // Moves the reference instead of dropping it, because code of the object may still be on the
  // stack. The object must still be in `owned_`, as `ReleaseRemoved` dereferences each entry.
  removed_.push_back(owned_.RemoveByKey(&object));
}

bool ObjectRegistry::RemoveObject(InstanceZoneObject& obj) {
  // Done before any handler runs, so a handler that removes the same object again gets false
  // instead of recursing.
  if (!Unregister(obj)) return false;
  const Ref<InstanceZoneObject> held = Hold(obj);  // a handler may end the zone
  Retire(obj);
  obj.NotifyRemoved();
  zone_.OnObjectRemoved(zone_, obj);
  if (auto* unit = obj.AsKind<InstanceUnit>()) {
    zone_.Formula().OnUnitRemoved(*unit);
    zone_.OnUnitRemoved(zone_, *unit);
  }
  if (obj.ClientVisible()) {
    auto evt = New<Zone::RemoveObjectEvent>(obj.ID());
    evt->sender = held;
    zone_.PostEvent(std::move(evt));
  }
  obj.Dispose();
  return true;
}

Ref<InstanceZoneObject> ObjectRegistry::RemoveObjectByID(uint32_t oid) {
  const Ref<InstanceZoneObject> object = Hold(mObjects.Get(oid));
  // The object returned is already disposed; the reference only keeps it readable for the caller.
  return object && RemoveObject(*object) ? object : nullptr;
}

void ObjectRegistry::ReleaseRemoved() {
  // An error may have cut a removal short, and disposing one object may remove others.
  for (size_t index = 0; index < removed_.size(); ++index) {
    // The loop goes by index because a disposal can append to `removed_` and move its storage.
    // This reference is to the object itself, so it stays valid.
    InstanceZoneObject& object = *removed_[index];
    if (!object.IsDisposed()) zone_.Guarded([&] { object.Dispose(); });
  }
  // Runs over the whole list before any count is read. Two removed objects that hold each other
  // would otherwise both look as if someone outside still held them.
  for (const auto& object : removed_) object->ReleaseReferences();
  for (const auto& object : removed_) {
    if (object.use_count() > 1) released_.emplace_back(object);
  }
  removed_.clear();
  if (released_.size() > next_pruning_) {
    std::erase_if(released_, [](const auto& object) { return object.expired(); });
    // Waiting until the list has about doubled keeps pruning cheap: if 10 survive, the next
    // pruning comes when there are more than 36.
    next_pruning_ = 2 * released_.size() + 16;
  }
}

void ObjectRegistry::DisposeObjects() {
  const Snapshot<InstanceZoneObject> objects = AllObjects();
  // Everything is disposed while still registered, so objects can find each other as they shut
  // down. One that was removed along the way fails `Unregister` below and is not retired twice.
  for (InstanceZoneObject* object : objects) zone_.Guarded([&] { object->Dispose(); });
  for (InstanceZoneObject* object : objects) {
    if (Unregister(*object)) Retire(*object);
  }
}

void ObjectRegistry::ReleaseAll() {
  // `DisposeObjects` has to come first: the tables are not cleared here, and would be left
  // pointing at freed objects.
  for (const auto& object : owned_.Values()) removed_.push_back(object);  // those that never got as far as a place
  owned_.Clear();
  for (const auto& held : std::exchange(released_, {})) {
    // Survivors of earlier steps go through `ReleaseReferences` again, as they may have been given
    // new references since. Those already gone fail to lock and are skipped.
    if (auto object = held.lock()) removed_.push_back(std::move(object));
  }
  ReleaseRemoved();
  released_.clear();
}

// ---- Finding ----

InstanceUnit* ObjectRegistry::GetUnitByTemplate(int32_t templateID) const {
  // 0 stands for no template, so it never matches a unit.
  if (templateID == 0) return nullptr;
  return SelectUnit([&](const InstanceUnit& unit) { return unit.TemplateID() == templateID; });
}

InstanceUnit* ObjectRegistry::GetUnitByName(const Text& name) const {
  return FirstNamed(AllUnits(), name);
}

InstanceItem* ObjectRegistry::GetItemByName(const Text& name) const {
  return FirstNamed(AllItems(), name);
}

InstancePlayer* ObjectRegistry::GetPlayerByUUID(const Text& uuid) const {
  return uuid && !uuid->empty() ? mObjects_MirrorPlayers.Get(*uuid) : nullptr;
}

void ObjectRegistry::GetForceUnits(uint8_t force, UnitList& list) const {
  // Matches are appended; what `list` already holds stays.
  SelectUnits([&](const InstanceUnit& unit) { return unit.Force() == force; }, list);
}

int32_t ObjectRegistry::GetForceUnitsCount(uint8_t force) const {
  const Snapshot<InstanceUnit> units = AllUnits();
  return static_cast<int32_t>(
      std::count_if(units.begin(), units.end(), [&](const InstanceUnit* unit) { return unit->Force() == force; }));
}

void ObjectRegistry::StatisticForceDead(const InstanceUnit& unit) {
  // The array has 256 places, one for each value of a `uint8_t` force, so the index needs no
  // check. Removing the unit later doesn't lower the tally.
  ++mForceTotalDead[unit.Force()];
}

}  // namespace QuarnCore::Game3D::Host
