#pragma once

#include <memory>
#include <span>

#include "sync/bit_set.h"
#include "zone/data/messages/message.h"
#include "zone/data/state/unit_action_status.h"

namespace QuarnCore::IO {

class MemoryOutputStream;

}  // namespace QuarnCore::IO

namespace QuarnCore::GameData::Zone {

enum class UnitSyncModifer : uint8_t {
  Posistion = 1,
  Direction = 2,
  MainState = 4,
  SubState = 8,
  LayerUpward = 16,
  All = 255,
};
QUARN_DESCRIBED_ENUM(UnitSyncModifer);

constexpr UnitSyncModifer operator|(UnitSyncModifer a, UnitSyncModifer b) {
  return static_cast<UnitSyncModifer>(static_cast<uint8_t>(a) | static_cast<uint8_t>(b));
}

// Which of an object's five synchronised values changed in this step, and to what. Setting a value marks it; a new
// record has all of them marked.
class UnitSyncPos {
 public:
  uint32_t ID() const { return m_ID; }
  float X() const { return m_Pos.X; }
  float Y() const { return m_Pos.Y; }
  float Z() const { return m_Pos.Z; }
  const Geometry::Vector3& Position() const { return m_Pos; }
  float Direction() const { return m_Direction; }
  Data::UnitActionStatus UnitMainState() const { return m_UnitMainState; }
  const Text& UnitSubState() const { return m_UnitSubState; }
  float LayerUpward() const { return m_LayerUpward; }

  void SetPosition(const Geometry::Vector3& value) { Set(m_Pos, value, UnitSyncModifer::Posistion); }
  void SetDirection(float value) { Set(m_Direction, value, UnitSyncModifer::Direction); }
  void SetUnitMainState(Data::UnitActionStatus value) { Set(m_UnitMainState, value, UnitSyncModifer::MainState); }
  void SetUnitSubState(const Text& value) { Set(m_UnitSubState, value, UnitSyncModifer::SubState); }
  void SetLayerUpward(float value) { Set(m_LayerUpward, value, UnitSyncModifer::LayerUpward); }

  bool IsDirty() const { return modifer != 0; }
  // Whether any of the bits is set.
  bool HasModifer(UnitSyncModifer bits) const { return (modifer & static_cast<uint8_t>(bits)) != 0; }
  void AddModifer(UnitSyncModifer bits) { modifer |= static_cast<uint8_t>(bits); }
  // Starts the step of the object with that id: nothing is marked.
  void Begin(uint32_t object_id) {
    modifer = 0;
    m_ID = object_id;
  }
  // Takes the id and the marked values of the other; its own marks stay.
  void Sync(const UnitSyncPos& other);

  // The id, the marks, and the marked values.
  void Write(IO::IOutputStream& output) const;
  void Read(IO::IInputStream& input);

 private:
  template <class V>
  void Set(V& place, const V& value, UnitSyncModifer bit) {
    place = value;
    AddModifer(bit);
  }
  static void Transfer(auto body, auto& self);

  uint32_t m_ID = 0;
  uint8_t modifer = static_cast<uint8_t>(UnitSyncModifer::All);
  Data::UnitActionStatus m_UnitMainState{};
  Geometry::Vector3 m_Pos;
  float m_Direction = 0;
  float m_LayerUpward = 0;
  Text m_UnitSubState;
};

// The deltas of one step. They are encoded when the list is set, so the objects may reuse their records at once; and
// they are encoded in the message codec, so the event can be written only to a stream of that codec.
class SyncPosEvent : public ZoneEvent {
 public:
  SyncPosEvent();
  ~SyncPosEvent() override;

  // Starts a batch; false when there is nothing to send. An event that is used again keeps its room.
  bool Init(int32_t unit_count, int64_t pass_time);
  void SetUnitList(std::span<const UnitSyncPos* const> units);
  // Decodes the deltas of an event that came as an object. False for an empty one, and for one that was read.
  bool TryLoadFromRaw();

  bool IsEmpty() const { return mask.Get(kEmpty); }
  void SetIsEmpty(bool value) { mask.Set(kEmpty, value); }
  int64_t PassTimeMS() const { return pass_time_ms; }
  // Null until deltas were read or loaded.
  const Ref<Array<UnitSyncPos>>& ReadUnitPosList() const { return readed_units_pos; }
  QUARN_STREAMED(SyncPosEvent);

 private:
  static constexpr int32_t kEmpty = 2;

  void ReadUnits(IO::IInputStream& input);

  BitSet8 mask;
  int64_t pass_time_ms = 0;
  Ref<Array<UnitSyncPos>> readed_units_pos;
  std::unique_ptr<IO::MemoryOutputStream> write_units_buffer;
};

}  // namespace QuarnCore::GameData::Zone
