/*
 * Scans the fields of a record type for the two sync attributes and files each marked field in a
 * static map, keyed by its FieldInfo.
 */
#include "protocol/orm/sync_client_data_helper.h"

#include "reflection/access/property_util.h"

namespace Tabrine::Core::ORM {

using namespace QuarnCore;

HashMap<const FieldInfo*, const SyncClientDataAttribute*> SyncClientDataHelper::FiledSyncAttrs;
HashMap<const FieldInfo*, const SyncClientData64Attribute*> SyncClientDataHelper::FiledSyncAttrs64;

void SyncClientDataHelper::Init(const Type& type) {
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, false)) {
    if (const auto* mark = field->Get<SyncClientDataAttribute>()) {
      FiledSyncAttrs.Put(field, mark);
    } else if (const auto* mark64 = field->Get<SyncClientData64Attribute>()) {
      // Reached when the first attribute is absent, so a field with both marks lands in
      // FiledSyncAttrs alone.
      FiledSyncAttrs64.Put(field, mark64);
    }
  }
}

}  // namespace Tabrine::Core::ORM
