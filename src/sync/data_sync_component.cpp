/*
 * Finds a component's tag on first use and passes incoming fields to SyncableFields, with the
 * component's own hooks as callbacks.
 */
#include "sync/data_sync_component.h"

namespace QuarnCore::Components {

int32_t IDataSyncComponent::Tag() const {
  if (!mTag) {
    const auto* mark = RuntimeType().FindMark<ComponentTagAttribute>();
    // The -1 is remembered too, so an untagged class is searched once per object.
    mTag = mark ? mark->Tag : -1;
  }
  return *mTag;
}

void IDataSyncComponent::MergerFields(const BitSetFields& fields, bool flushNow) {
  SyncableFields->Merger(
      fields, flushNow, [this](int32_t index, const Any& value) { return IsOverrideFieldFromRemote(index, value); },
      [this](int32_t index) { OnFieldChangedFromRemote(index); });
}

}  // namespace QuarnCore::Components
