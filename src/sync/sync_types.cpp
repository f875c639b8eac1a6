/*
 * Gathers the described types of this area into one module, built at the first call and never
 * destroyed, so references to it stay valid until the process ends.
 */
#include "sync/sync_types.h"

#include "reflection/type.h"
#include "sync/bit_set_fields.h"
#include "sync/serial_data.h"

namespace QuarnCore {

const Module& SyncTypes() {
  static const Module& module =
      *new Module{"QuarnCore",
                  {&TypeOf<BitSet8>, &TypeOf<BitSet16>, &TypeOf<BitSet32>, &TypeOf<BitSet64>, &TypeOf<BitSetVector>,
                   &TypeOf<BitSetFields>, &TypeOf<DiffTrackingBitSetFields>, &TypeOf<SerialData>}};
  return module;
}

}  // namespace QuarnCore
