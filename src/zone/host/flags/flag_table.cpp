/*
 * Keeps the zone's flags in a list that holds them and a name map that only points at them. Adding
 * a flag enters it in both before its onAdded runs; the zone's start and steps then go through the
 * list.
 */
#include "zone/host/flags/flag_table.h"

#include "zone/host/flags/instance_flag.h"

namespace QuarnCore::Game3D::Host {

bool FlagTable::addFlag(const Ref<InstanceFlag>& flag) {
  if (!flag->Name()) throw ArgumentNullError("The flag has no name");
  // The name is taken first, so a duplicate leaves the list and the flag untouched.
  if (!by_name_.TryAdd(*flag->Name(), flag.get())) return false;
  mFlags.Add(flag);
  flag->RecordAlloc();
  flag->onAdded();
  if (flag->Is(ObjectKind::Area)) mHasArea = true;
  return true;
}

bool FlagTable::setFlag(const Text& name, bool enable) {
  InstanceFlag* const flag = getFlag(name);
  if (flag) flag->SetEnable(enable);
  return flag != nullptr;
}

// By index: a handler may add flags.
void FlagTable::Start() {
  // The count is read anew on each turn, so a flag added by a handler is started in the same pass.
  for (int32_t index = 0; index < mFlags.Count(); ++index) mFlags[index]->OnStart();
}

void FlagTable::Update() {
  for (int32_t index = 0; index < mFlags.Count(); ++index) mFlags[index]->update();
}

void FlagTable::DisposeFlags() {
  for (const auto& flag : mFlags) flag->Dispose();
}

void FlagTable::ReleaseAll() {
  for (const auto& flag : mFlags) flag->ReleaseReferences();
  by_name_.Clear();
  mFlags.Clear();
}

}  // namespace QuarnCore::Game3D::Host
