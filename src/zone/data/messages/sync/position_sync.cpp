/*
 * Codes the per-step changes of many objects as one event. The sender calls Init and then
 * SetUnitList, which encodes the records into a buffer at once; WriteExternal later copies that
 * buffer behind the mask and the time. A receiver gets the records from ReadExternal, or from
 * TryLoadFromRaw when the event was handed over as an object.
 */
#include "zone/data/messages/sync/position_sync.h"

#include "io/memory_streams.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_ENUM(UnitSyncModifer) {
  d.Enum("QuarnCore.GameData.Zone.UnitSyncModifer");
  QUARN_VALUE(Posistion);
  QUARN_VALUE(Direction);
  QUARN_VALUE(MainState);
  QUARN_VALUE(SubState);
  QUARN_VALUE(LayerUpward);
  QUARN_VALUE(All);
}

// One routine serves both directions, so the order cannot drift apart. The marks must come before
// the values, because a reader tests the marks it has just read. With marks 3 (1 + 2) the body is
// id, 3, position and direction.
void UnitSyncPos::Transfer(auto body, auto& self) {
  body(self.m_ID, WireAs::VU32());
  body(self.modifer);
  if (self.HasModifer(UnitSyncModifer::Posistion)) body(self.m_Pos);
  if (self.HasModifer(UnitSyncModifer::Direction)) body(self.m_Direction);
  if (self.HasModifer(UnitSyncModifer::MainState)) body(self.m_UnitMainState);
  if (self.HasModifer(UnitSyncModifer::SubState)) body(self.m_UnitSubState);
  if (self.HasModifer(UnitSyncModifer::LayerUpward)) body(self.m_LayerUpward);
}

void UnitSyncPos::Write(IO::IOutputStream& output) const {
  Transfer(IO::BodyWriter<UnitSyncPos>{output, *this}, *this);
}

void UnitSyncPos::Read(IO::IInputStream& input) {
  Transfer(IO::BodyReader<UnitSyncPos>{input, *this}, *this);
}

// Assigns the fields directly, since the setters would add marks.
void UnitSyncPos::Sync(const UnitSyncPos& other) {
  m_ID = other.m_ID;
  if (other.HasModifer(UnitSyncModifer::Posistion)) m_Pos = other.m_Pos;
  if (other.HasModifer(UnitSyncModifer::Direction)) m_Direction = other.m_Direction;
  if (other.HasModifer(UnitSyncModifer::MainState)) m_UnitMainState = other.m_UnitMainState;
  if (other.HasModifer(UnitSyncModifer::SubState)) m_UnitSubState = other.m_UnitSubState;
  if (other.HasModifer(UnitSyncModifer::LayerUpward)) m_LayerUpward = other.m_LayerUpward;
}

QUARN_DESCRIBE(SyncPosEvent) {
  d.Class("QuarnCore.GameData.Zone.SyncPosEvent", Base<ZoneEvent>, IO::MessageTypeAttribute(0x8006));
}

// Defined here because the header only declares MemoryOutputStream, and the unique_ptr needs the
// full type to destroy it.
SyncPosEvent::SyncPosEvent() = default;
SyncPosEvent::~SyncPosEvent() = default;

bool SyncPosEvent::Init(int32_t unit_count, int64_t pass_time) {
  SetIsEmpty(unit_count < 1);
  pass_time_ms = pass_time;
  if (!write_units_buffer)
    write_units_buffer = std::make_unique<IO::MemoryOutputStream>(&ZoneDataFactory::Factory().MessageCodec());
  write_units_buffer->Reset();
  return !IsEmpty();
}

// Init must come first: it makes the buffer and clears the previous batch.
void SyncPosEvent::SetUnitList(std::span<const UnitSyncPos* const> units) {
  if (IsEmpty()) return;
  IO::IOutputStream& output = Required(write_units_buffer.get());
  output.PutVS32(static_cast<int32_t>(units.size()));
  for (const UnitSyncPos* unit : units) unit->Write(output);
}

bool SyncPosEvent::TryLoadFromRaw() {
  if (IsEmpty() || !write_units_buffer) return false;
  IO::MemoryInputStream input(write_units_buffer->Buffer(), write_units_buffer->Factory());
  input.SetPosition(0);
  ReadUnits(input);
  return true;
}

// A zone may have more objects than a collection may have elements, so the bytes alone bound the count.
void SyncPosEvent::ReadUnits(IO::IInputStream& input) {
  // One byte at least for the id and one for the marks, so a count of 1000 demands 2000 bytes
  // before the array is made.
  constexpr int32_t kLeastBytes = 2;
  const int32_t count = input.GetVS32();
  if (count < 0) WireAs::CheckCount(input, count);
  input.Demand(count, kLeastBytes);
  readed_units_pos = New<Array<UnitSyncPos>>(count);
  for (UnitSyncPos& unit : *readed_units_pos) unit.Read(input);
}

void SyncPosEvent::WriteExternal(IO::IOutputStream& output) const {
  mask.WriteExternal(output);
  output.PutVS64(pass_time_ms);
  if (IsEmpty()) return;
  // The buffer already begins with the count, so both branches give the same layout.
  if (write_units_buffer) return output.PutRawData(write_units_buffer->Buffer()->Bytes());
  // One that was read is passed on.
  output.PutVS32(readed_units_pos ? readed_units_pos->Length() : 0);
  if (!readed_units_pos) return;
  for (const UnitSyncPos& unit : *readed_units_pos) unit.Write(output);
}

void SyncPosEvent::ReadExternal(IO::IInputStream& input) {
  mask.ReadExternal(input);
  pass_time_ms = input.GetVS64();
  if (!IsEmpty()) ReadUnits(input);
}

}  // namespace QuarnCore::GameData::Zone
