/*
 * Reads a role's drop counters by scene and, for three of them, by group. A scene without a record
 * gives 0 and no record is created, so asking never changes the data. Drops itself must not be
 * null.
 */
#include "protocol/orm/inventory.h"

#include "protocol/orm/activity.h"

namespace Tabrine::Core::ORM {
namespace {

// The value under the group in one map of the scene's drop record; 0 where either has no entry.
int32_t Lookup(const Ref<HashMap<int32_t, Ref<DropData>>>& drops, int32_t scene,
               Ref<HashMap<int32_t, int32_t>> DropData::*counts, int32_t group) {
  const Ref<DropData>* drop = drops->Find(scene);
  // The member pointer selects which of the record's maps is read, so the three group getters
  // differ in that argument alone.
  return drop ? ((**drop).*counts)->Get(group) : 0;
}

}  // namespace

int32_t RoleDropData::GetTotalCount(int32_t dropSceneID) const {
  const Ref<DropData>* drop = Drops->Find(dropSceneID);
  return drop ? (*drop)->TotalCount : 0;
}

int32_t RoleDropData::GetGuaranteedTimes(int32_t dropSceneID, int32_t dropGroupID) const {
  return Lookup(Drops, dropSceneID, &DropData::GuaranteedTimesRecord, dropGroupID);
}

int32_t RoleDropData::GetLeadTimes(int32_t dropSceneID, int32_t dropGroupID) const {
  return Lookup(Drops, dropSceneID, &DropData::LeadTimesRecord, dropGroupID);
}

int32_t RoleDropData::GetDropTimes(int32_t dropSceneID, int32_t dropGroupID) const {
  return Lookup(Drops, dropSceneID, &DropData::DropTimes, dropGroupID);
}

}  // namespace Tabrine::Core::ORM
