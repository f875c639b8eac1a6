/*
 * Registers ItemType for reflection under its dotted name, passing the address of each static
 * because they are variables.
 */
#include "protocol/data/item_type.h"

#include "protocol/attributes.h"

namespace Tabrine::Core::Data {

QUARN_DESCRIBE(ItemType) {
  d.Struct("Tabrine.Core.Data.ItemType", ORM::SerializeEnumAttribute());
  d.Static("Tool", &Tool);
  d.Static("Hero", &Hero);
  d.Static("Weapon", &Weapon);
  d.Static("Relic", &Relic);
  d.Static("Artifact", &Artifact);
}

}  // namespace Tabrine::Core::Data
