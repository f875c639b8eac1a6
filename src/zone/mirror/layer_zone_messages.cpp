/*
 * Applies the zone's messages to the mirror. doEvent passes each one to Dispatch, which routes it
 * to an object, unpacks it back into doEvent, or looks up its handler in a table. Handlers that
 * create or drop objects go through addObj and removeObj, which keep the object map, the space and
 * the enter and leave events in step. Subscribers are called in between and may remove an object
 * or dispose the mirror, so IsEnable or IsDisposed is asked again after such calls.
 */
#include "core/log/logger.h"
#include "core/time/clock.h"
#include "zone/data/messages/packs.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"
#include "zone/mirror/message_table.h"
#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/slave_factory.h"
#include "zone/mirror/spell/layer_spell.h"

// What each message does to the mirror.
namespace QuarnCore::Game3D::Slave {

void LayerZone::doEvent(const Message& msg) {
  // The sender is an object of the simulation, which whoever keeps the message must not keep too.
  struct Forgetting {
    Zone::Event* event;
    // A destructor does this so that it happens on every way out, also when a handler throws or
    // the mirror is disposed already.
    ~Forgetting() {
      if (event) event->sender = nullptr;
    }
  } const at_end{dynamic_cast<Zone::Event*>(msg.get())};
  if (!IsDisposed()) Dispatch(msg);
}

void LayerZone::Dispatch(const Message& msg) {
  // Built once, at the first message, and shared by all mirrors. The table gets nothing but the
  // handlers, so the parameter of each one tells which message it takes.
  static const MessageTable<LayerZone> kEffects = {
      &LayerZone::InitSceneData,       &LayerZone::DoLockActor,      &LayerZone::DoSyncObjects,
      &LayerZone::DoSyncFlags,         &LayerZone::DoAddUnit,        &LayerZone::DoAddSpell,
      &LayerZone::DoAddItem,           &LayerZone::DoRemoveObject,   &LayerZone::DoSyncPos,
      &LayerZone::DoDecorationChanged, &LayerZone::DoFlagTagChanged, &LayerZone::DoSyncVar,
      &LayerZone::DoChangeBGM,         &LayerZone::DoScript,         &LayerZone::DoScriptCommand,
      &LayerZone::DoGameOver,
  };
  // The first match wins, so an object's event never reaches the table below.
  if (const auto event = As<Zone::ObjectEvent>(msg)) {
    DispatchToObject(event);
  } else if (const auto pack = As<Zone::PackEvent>(msg)) {
    // Each element is guarded by itself, so one that fails does not cost the others. Going through
    // doEvent also clears its sender, opens a pack within the pack, and drops the rest once the
    // mirror is disposed.
    for (const auto& element : pack->events) Guarded([&] { doEvent(element.message); });
  } else if (const auto status = As<Zone::ServerStatusB2C>(msg)) {
    server_status_ = status;
  } else {
    // A pong that carries 5000, applied at tick 5080, gives a ping of 80 ms. It is taken when the
    // message is applied, so the wait in the queue counts too.
    if (const auto pong = As<Zone::Pong>(msg))
      ping_ = static_cast<int32_t>(CUtils::TickTimeMS() - pong->ClientTimeDayOfMS);
    kEffects.Apply(*this, msg);
    MessageReceived(*this, msg);
  }
}

void LayerZone::DispatchToObject(const Ref<Zone::ObjectEvent>& e) {
  // Answered before the object is looked up, so a request gets its response even if the object is
  // unknown here.
  if (const auto response = As<Zone::ActorResponse>(e)) requests_.Answer(response);
  const Ref<LayerZoneObject> object = objects_.GetObject(e->object_id);
  if (!object) return log_->WarnFormat("Can not find object : {0} {1}", e->object_id, Any(e));
  // Set before DoEvent, so the object handles the event in its new state.
  if (const auto pause = As<Zone::PauseStateChangeEvent>(e)) object->SetPaused(pause->Pause);
  object->DoEvent(e);
  object->OnDoEvent(*object, e);
  MessageReceived(*this, e);
  ObjectMessageReceived(*this, e, object);
}

void LayerZone::DoGameOver(const Zone::GameOverEvent& e) {
  // Without an actor the game counts as not won.
  GameOver(*this, actor_ && actor_->Force() == e.WinForce, e.message);
}

// ---- Objects ----

bool LayerZone::addObj(const Ref<LayerZoneObject>& obj) {
  if (!obj) return false;
  // Only position and direction pass to the object that is present; whatever else the new one
  // carries is dropped with it.
  if (const auto present = objects_.GetObject(obj->ObjectID())) {
    present->ForceSyncPos(obj->Position());
    present->SetDirection(obj->Direction());
    obj->Dispose();
    return false;
  }
  if (IsDisposed()) {  // by a subscriber, earlier in this message
    obj->Dispose();
    return false;
  }
  objects_.Add(obj);
  // Placed before OnAdded and the events, so that whoever they call finds it in the space. If the
  // scene is not loaded yet, InitSceneData repeats this.
  if (const auto entity = As<ILayerZoneEntity>(obj)) space_.SwapSpace(*entity, true);
  obj->OnAdded();
  if (obj->IsEnable()) ObjectEnter(*this, obj);  // nobody hears of it after its ObjectLeave
  if (obj->IsEnable() && obj == actor_) ActorAdded(*this, actor_);
  // Also true when a subscriber has removed the object meanwhile, so callers must ask IsEnable
  // before they go on with it.
  return true;
}

void LayerZone::removeObj(uint32_t id) {
  // Out of the map and the space first, so a subscriber to ObjectLeave no longer finds the id. The
  // local Ref keeps the object alive until the event is over.
  const Ref<LayerZoneObject> removed = objects_.RemoveObjectByKey(id);
  if (!removed) return;
  if (const auto entity = As<ILayerZoneEntity>(removed)) space_.ClearSpace(*entity);
  removed->Dispose();
  ObjectLeave(*this, removed);
}

void LayerZone::DoLockActor(const Ref<Zone::LockActorEvent>& e) {
  if (e->CurrentZoneVars) {
    for (const auto& variable : *e->CurrentZoneVars) environment_.Put(variable->Key, variable->Value);
  }
  if (!e->UnitData) return;
  // Otherwise addObj would keep the old unit and dispose the new actor, to which actor_ points by
  // then.
  if (objects_.GetUnit(e->UnitData->ObjectID)) removeObj(e->UnitData->ObjectID);
  // The removal raises ObjectLeave, where a subscriber may dispose the mirror, and templates_ is
  // null after that.
  const auto info = IsDisposed() ? nullptr : templates_->GetUnit(e->UnitData->TemplateID);
  if (!info) return;
  const Ref<LayerPlayer> actor = ZoneSlaveFactory::Factory().CreateClientActor(*this, info, e);
  actor->SetDirection(e->UnitData->direction);
  // Set before addObj, which compares the object with actor_ to decide whether to raise
  // ActorAdded.
  actor_ = actor;
  addObj(actor);
}

void LayerZone::DoAddUnit(const Ref<Zone::AddUnitEvent>& e) {
  const auto info = templates_->GetUnit(e->Sync->TemplateID);
  const auto unit = info ? ZoneSlaveFactory::Factory().CreateClientUnit(*this, info, e->Sync, e) : nullptr;
  // addObj returns false for null, so the unit is there when IsEnable is asked. Auras and buffs
  // follow only after ObjectEnter, when subscribers know the unit.
  if (!addObj(unit) || !unit->IsEnable()) return;
  unit->SyncAuraStatus(e->Sync->CurrentAuraStatus);
  unit->SyncBuffStatus(e->Sync->CurrentBuffStatus);
}

void LayerZone::DoAddItem(const Ref<Zone::AddItemEvent>& e) {
  if (const auto info = templates_->GetItem(e->Sync->TemplateID)) {
    addObj(ZoneSlaveFactory::Factory().CreateClientItem(*this, info, e->Sync, e));
  }
}

void LayerZone::DoAddSpell(const Ref<Zone::AddSpellEvent>& e) {
  const auto info = templates_->GetSpell(e->spell_template_id());
  if (!info) return;
  // The event brings no sync record, so one is filled from its fields for the factory.
  Zone::SyncSpellInfo record;
  record.ObjectID = e->spell_id;
  record.pos = e->spell_pos;
  record.direction = e->direction;
  const Ref<LayerSpell> spell = ZoneSlaveFactory::Factory().CreateClientSpell(*this, info, record, e);
  if (!spell) return;
  spell->SetDirection(e->direction);
  // Linked before addObj, so OnAdded and ObjectEnter see them. Each may be null if its id is
  // unknown here.
  spell->Sender = objects_.GetObject(e->sender_unit_id);
  spell->Launcher = objects_.GetUnit(e->launcher_unit_id);
  spell->Target = objects_.GetUnit(e->target_obj_id);
  spell->TargetPos = e->target_pos;
  addObj(spell);
}

Ref<LayerZoneObject> LayerZone::CreateObject(const Ref<Zone::SyncObjectInfo>& record) {
  ZoneSlaveFactory& factory = ZoneSlaveFactory::Factory();
  const int32_t id = record->TemplateID;
  if (const auto unit = As<Zone::SyncUnitInfo>(record)) {
    if (const auto info = templates_->GetUnit(id)) return factory.CreateClientUnit(*this, info, unit, nullptr);
  } else if (const auto item = As<Zone::SyncItemInfo>(record)) {
    if (const auto info = templates_->GetItem(id)) return factory.CreateClientItem(*this, info, item, nullptr);
  } else if (const auto spell = As<Zone::SyncSpellInfo>(record)) {
    if (const auto info = templates_->GetSpell(id)) return factory.CreateClientSpell(*this, info, *spell, nullptr);
  }
  // Reached for a record of another kind and for an unknown template; SyncObject logs it.
  return nullptr;
}

void LayerZone::DoSyncObjects(const Zone::SyncObjectsEvent& e) {
  for (const Ref<Zone::SyncObjectInfo>& record : *e.Objects) {
    // Creating an object calls subscribers, so each record asks again whether the mirror still
    // lives.
    if (record && !IsDisposed()) Guarded([&] { SyncObject(record); });
  }
}

void LayerZone::SyncObject(const Ref<Zone::SyncObjectInfo>& record) {
  Ref<LayerZoneObject> object = objects_.GetObject(record->ObjectID);
  // addObj refuses null, so a failed creation falls through to the error below.
  if (!object) addObj(object = CreateObject(record));
  if (!object) {
    return log_->ErrorFormat("SyncObject : Can Not Create Object : {0} as {1}", record->TemplateID, Any(record));
  }
  object->ForceSyncPos(record->pos);
  object->SetDirection(record->direction);
}

void LayerZone::DoSyncPos(const Ref<Zone::SyncPosEvent>& e) {
  // Taken before the list is looked at, so a message without positions still moves the server's
  // time on.
  server_time_ = e->PassTimeMS();
  e->TryLoadFromRaw();
  if (!e->ReadUnitPosList()) return;
  for (const Zone::UnitSyncPos& record : *e->ReadUnitPosList()) {
    if (const auto object = objects_.GetObject(record.ID())) object->SyncPos(record);
  }
}

// ---- Flags ----

void LayerZone::SetTag(LayerFlag& flag, const Text& tag) {
  flag.Tag = tag;
  FlagTagChanged(*this, flag);
}

void LayerZone::SetEnable(LayerEditorDecoration& decoration, bool enable) {
  // Stores the new state and compares the old one with it, so enabling what is enabled raises
  // nothing.
  if (std::exchange(decoration.Enable, enable) == enable) return;
  decoration.DecorationChanged();
  DecorationChanged(*this, decoration);
}

void LayerZone::DoDecorationChanged(const Zone::DecorationChangedEvent& e) {
  if (const auto decoration = objects_.GetFlag<LayerEditorDecoration>(e.Name)) SetEnable(*decoration, e.Enable);
}

void LayerZone::DoFlagTagChanged(const Zone::FlagTagChangedEvent& e) {
  // An equal tag is passed over here, while DoSyncFlags raises the event for each known flag in
  // its list.
  if (const auto flag = objects_.GetFlag(e.Name); flag && flag->Tag != e.Tag) SetTag(*flag, e.Tag);
}

void LayerZone::DoSyncFlags(const Zone::SyncFlagsEvent& e) {
  for (const auto& [name, tag] : *e.ChangedTags) {
    if (const auto flag = objects_.GetFlag(name)) SetTag(*flag, tag);
  }
  for (const auto& decoration : objects_.FindFlags<LayerEditorDecoration>([](auto&) { return true; })) {
    // The message names only the closed ones. Of A, B and C with B listed, A and C are enabled and
    // B is disabled.
    SetEnable(*decoration, !e.ClosedDecorations->Contains(decoration->Name));
  }
}

}  // namespace QuarnCore::Game3D::Slave
