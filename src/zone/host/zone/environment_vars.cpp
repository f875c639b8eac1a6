#include "zone/host/zone/environment_vars.h"

#include <algorithm>

#include "trigger/model/shared_text.h"
#include "zone/data/state/variables.h"

namespace QuarnCore::Game3D::Host {

namespace {
EnvironmentVars::Change Changed(const Data::EnvironmentVar& var, bool syncToClient) {
  return {true, syncToClient || var.SyncToClient || Data::EnvironmentVar::ALWAYS_SYNC_ENVIRONMENT_VAR};
}

bool IsPlain(const Type& type) {
  const auto holdsNoObject = [](const Type* element) { return element->IsValueType() || element->IsString(); };
  return type.IsData() && std::ranges::all_of(type.Arguments(), holdsNoObject);
}
}  // namespace

EnvironmentVars::Change EnvironmentVars::Add(const Text& key, const Any& value, bool syncToClient) {
  if (!key || key->empty() || EnvironmentVarMap.ContainsKey(*key)) return Set(key, value, syncToClient);
  const auto var = New<Data::EnvironmentVar>(key, syncToClient, value);
  EnvironmentVarMap.Add(*key, var);
  return Changed(*var, syncToClient);
}

EnvironmentVars::Change EnvironmentVars::Set(const Text& key, const Any& value, bool syncToClient) {
  const auto var = key ? EnvironmentVarMap.Get(*key) : nullptr;
  if (!var || EventTrigger::IsSameValueObject(var->Value, value)) return {};
  var->Value = value;
  return Changed(*var, syncToClient);
}

bool EnvironmentVars::TryGet(const Text& key, Any& value) const {
  const auto* var = key ? EnvironmentVarMap.Find(*key) : nullptr;
  value = var ? (*var)->Value : Any();
  return var != nullptr;
}

int32_t EnvironmentVars::List(ArrayList<Ref<Data::EnvironmentVar>>& list) const {
  for (const auto& var : EnvironmentVarMap.Values()) list.Add(var);
  return EnvironmentVarMap.Count();
}

void EnvironmentVars::ReleaseReferences() {
  for (const auto& var : EnvironmentVarMap.Values()) {
    if (var->Value && !IsPlain(*var->Value.GetType())) var->Value = nullptr;
  }
}

Ref<Array<Ref<Zone::ClientStruct::ZoneEnvironmentVar>>> EnvironmentVars::ForClient() const {
  using Shown = Zone::ClientStruct::ZoneEnvironmentVar;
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

}  // namespace QuarnCore::Game3D::Host
