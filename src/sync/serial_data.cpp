/*
 * Numbers records from one process-wide generator, carries the number ahead of the body in
 * streams, and renumbers records in a loaded tree that share one.
 */
#include "sync/serial_data.h"

#include "core/collections/hash_map.h"
#include "core/threading/atomic_number.h"
#include "io/input_stream.h"
#include "io/output_stream.h"
#include "reflection/access/property_util.h"

namespace QuarnCore {

static constinit Concurrent::IDGenerator idgen;

SerialData::SerialData() : mSN(idgen.NextID()) {}

void SerialData::SetSerialNumber(uint32_t value) {
  mSN = idgen.Regist(value);
}

void SerialData::BeforeWrite(IO::IOutputStream& output) const {
  output.PutU32(mSN);
}
void SerialData::BeforeRead(IO::IInputStream& input) {
  mSN = input.GetU32();
}

void SerialData::GenAllSerialNumber(const Any& alldata) {
  ArrayList<Ref<SerialData>> records;
  Reflection::PropertyUtil::CollectFieldTypeValues(alldata, records);
  HashMap<const SerialData*, bool> seen;  // a record may be reached on several ways
  HashMap<uint32_t, bool> kept;
  ArrayList<Ref<SerialData>> duplicates;
  for (const auto& record : records) {
    // The pointer is checked first, so a record reached twice is not taken for a duplicate of
    // itself.
    if (seen.TryAdd(record.get(), true) && !kept.TryAdd(record->SerialNumber(), true)) duplicates.Add(record);
  }
  uint32_t number = 0;
  for (const auto& record : duplicates) {
    do {
      // The counter only rises, so no two duplicates are given the same number: with 1, 2 and 5
      // kept, they get 3, 4 and then 6.
      ++number;
    } while (kept.ContainsKey(number));
    record->SetSerialNumber(number);
  }
}

}  // namespace QuarnCore
