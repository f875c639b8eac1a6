#pragma once

#include "core/collections/hash_map.h"
#include "protocol/attributes.h"

namespace Tabrine::Core::ORM {

// Which role value carries the changes of a record's field to the client. `Init` fills the maps for one record type;
// it has run before anything reads that type's entries.
struct SyncClientDataHelper {
  static QuarnCore::HashMap<const QuarnCore::FieldInfo*, const SyncClientDataAttribute*> FiledSyncAttrs;
  static QuarnCore::HashMap<const QuarnCore::FieldInfo*, const SyncClientData64Attribute*> FiledSyncAttrs64;

  static void Init(const QuarnCore::Type& type);
};

}  // namespace Tabrine::Core::ORM
