/*
 * Stores named variables for a zone or a unit and makes their changes known. EnvironmentVars does
 * the storing and answers with a Change: whether something new was stored, and whether the clients
 * should hear of it. The owner, InstanceZone or InstanceUnit, acts on that answer by posting its
 * own kind of event and raising its change handler. This split lets both owners share one store
 * although their events differ.
 */
#include "zone/host/zone/environment_vars.h"

#include "trigger/model/shared_text.h"
#include "zone/data/helpers/attributes_object.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/state/variables.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {
// One reason is enough to sync: the caller's wish, the variable's own flag or the general
// constant.
EnvironmentVars::Change Changed(const Data::EnvironmentVar& var, bool syncToClient) {
  return {true, syncToClient || var.SyncToClient || Data::EnvironmentVar::ALWAYS_SYNC_ENVIRONMENT_VAR};
}
}  // namespace

EnvironmentVars::Change EnvironmentVars::Add(const Text& key, const Any& value, bool syncToClient) {
  // A known key is treated as a change of its value. A null or empty key goes the same way and
  // ends as no change, since such a key is never added.
  if (!key || key->empty() || EnvironmentVarMap.ContainsKey(*key)) return Set(key, value, syncToClient);
  // A new variable counts as changed whatever its value, even an empty one.
  const auto var = New<Data::EnvironmentVar>(key, syncToClient, value);
  EnvironmentVarMap.Add(*key, var);
  return Changed(*var, syncToClient);
}

EnvironmentVars::Change EnvironmentVars::Set(const Text& key, const Any& value, bool syncToClient) {
  const auto var = key ? EnvironmentVarMap.Get(*key) : nullptr;
  // An unknown key or an equal value answers with both flags false, so the owner neither posts nor
  // raises anything.
  if (!var || EventTrigger::IsSameValueObject(var->Value, value)) return {};
  var->Value = value;
  // The caller's syncToClient holds for this one change; the variable keeps the flag it was added
  // with.
  return Changed(*var, syncToClient);
}

bool EnvironmentVars::TryGet(const Text& key, Any& value) const {
  const auto* var = key ? EnvironmentVarMap.Find(*key) : nullptr;
  // The output is written even on failure, so a caller's earlier value is replaced by an empty
  // one.
  value = var ? (*var)->Value : Any();
  return var != nullptr;
}

int32_t EnvironmentVars::List(ArrayList<Ref<Data::EnvironmentVar>>& list) const {
  // Appends to whatever the list already holds, and hands out the stored variables themselves. The
  // result is the number of variables here, not the length of the list.
  for (const auto& var : EnvironmentVarMap.Values()) list.Add(var);
  return EnvironmentVarMap.Count();
}

void EnvironmentVars::ReleaseReferences() {
  for (const auto& var : EnvironmentVarMap.Values()) Helper::DropObject(var->Value);
}

Ref<Array<Ref<Zone::ClientStruct::ZoneEnvironmentVar>>> EnvironmentVars::ForClient() const {
  using Shown = Zone::ClientStruct::ZoneEnvironmentVar;
  // One slot for each variable, filled in the map's order; the loop must advance the index once
  // per variable.
  auto all = New<Array<Ref<Shown>>>(EnvironmentVarMap.Count());
  int32_t index = 0;
  for (const auto& var : EnvironmentVarMap.Values()) {
    const auto shown = (*all)[index++] = New<Shown>();
    shown->Key = var->Key;
    shown->SyncToClient = var->SyncToClient;
    if (var->SyncToClient) shown->Value = var->Value;
  }
  return all;
}

// ---- Of a zone ----

int32_t InstanceZone::ListEnvironmentVars(ArrayList<Ref<Data::EnvironmentVar>>& list) const {
  return vars_.List(list);
}

void InstanceZone::AddEnvironmentVar(const Text& key, Any value, bool syncToClient) {
  // A disposed zone takes no new variables. The value is passed on without a move because Announce
  // needs it afterwards.
  if (!IsDisposed()) Announce(vars_.Add(key, value, syncToClient), key, value);
}

void InstanceZone::SetEnvironmentVar(const Text& key, Any value, bool syncToClient) {
  Announce(vars_.Set(key, value, syncToClient), key, value);
}

bool InstanceZone::TryGetEnvironmentVar(const Text& key, Any& value) const {
  return vars_.TryGet(key, value);
}

// The event goes out before the handler runs. If the handler sets the same variable again, that
// event is posted after this one, so the clients end with the newer value.
void InstanceZone::Announce(EnvironmentVars::Change change, const Text& key, const Any& value) {
  if (change.sync) PostEvent(New<Zone::SyncEnvironmentVarEvent>(key, value));
  if (change.changed) OnEnvironmentVarChangeHandler(key, value);
}

// ---- Of a unit ----

int32_t InstanceUnit::ListEnvironmentVars(ArrayList<Ref<Data::EnvironmentVar>>& list) const {
  return vars_.List(list);
}

bool InstanceUnit::TryGetEnvironmentVar(const Text& key, Any& value) const {
  return vars_.TryGet(key, value);
}

void InstanceUnit::AddEnvironmentVar(const Text& key, Any value, bool syncToClient) {
  const EnvironmentVars::Change change = vars_.Add(key, value, syncToClient);
  if (change.sync) PostEvent(New<Zone::PlayerSyncEnvironmentVarEvent>(ID(), key, value));
  // Unlike SetEnvironmentVar below, this raises the handler even when the clients aren't told.
  if (change.changed) OnEnvironmentVarChangeHandler(*this, key, value);
}

// A variable that the client does not follow changes silently.
void InstanceUnit::SetEnvironmentVar(const Text& key, Any value, bool) {
  // The caller's own wish to sync is not used: only the variable's flag or the general constant
  // decides. Without either, the value is still stored, but no event is posted and no handler
  // raised.
  if (!vars_.Set(key, value, false).sync) return;
  PostEvent(New<Zone::PlayerSyncEnvironmentVarEvent>(ID(), key, value));
  OnEnvironmentVarChangeHandler(*this, key, value);
}

}  // namespace QuarnCore::Game3D::Host
