/*
 * Holds what a receiver needs to create an object of the zone, or to drop it by its id. The events
 * are filled from live data: a sync record for units and items, the IZoneSpell itself for spells,
 * and single values for effects. References to launch data and effects live in memory only and
 * have a serial number beside them for the wire.
 */
#pragma once

#include <optional>

#include "zone/data/messages/sync/sync_info.h"

// Objects that enter and leave the zone.

namespace QuarnCore::GameData::Instance {

class IZoneSpell;

}  // namespace QuarnCore::GameData::Instance

namespace QuarnCore::GameData::Zone {

struct LaunchEffect;
struct LaunchSpell;

// This and AddItemEvent also carry their ErrorMessage.
struct AddUnitEvent : ZoneEvent {
  Ref<SyncUnitInfo> Sync;

  AddUnitEvent() = default;
  explicit AddUnitEvent(Ref<SyncUnitInfo> sync) : Sync(std::move(sync)) {}
  // Without a sync record the id is 0, so an empty event can be asked too.
  uint32_t unit_id() const { return Sync ? Sync->ObjectID : 0; }
  QUARN_STREAMED(AddUnitEvent);
};

struct AddItemEvent : ZoneEvent {
  Ref<SyncItemInfo> Sync;

  AddItemEvent() = default;
  explicit AddItemEvent(Ref<SyncItemInfo> sync) : Sync(std::move(sync)) {}
  uint32_t unit_id() const { return Sync ? Sync->ObjectID : 0; }
  QUARN_STREAMED(AddItemEvent);
};

struct AddSpellEvent : ZoneEvent {
  // Says which of the optional fields below travel. An event that is made by default and filled by
  // hand needs its flags set to match.
  BitSet8 mask;
  Ref<LaunchSpell> launch_data;
  uint32_t launch_data_sn = 0;
  uint32_t spell_id = 0;  // the spell's object id
  uint32_t launcher_unit_id = 0;
  uint32_t sender_unit_id = 0;  // the object it starts from
  uint32_t target_obj_id = 0;
  // Absent and zero differ here: (0, 0, 0) is a real target point.
  std::optional<Geometry::Vector3> target_pos;
  Geometry::Vector3 spell_pos;  // without IsSyncPos the receiver places the spell by its sender or target
  float direction = 0;

  AddSpellEvent() = default;
  explicit AddSpellEvent(const Instance::IZoneSpell& spell);

  // Bits 0, 1, 2 and 4 belong to the wire format. With IsLauncherSender set, sender_unit_id isn't
  // written, and the reader copies the launcher's id into it.
  bool IsLauncherSender() const { return mask.Get(0); }
  void SetIsLauncherSender(bool value) { mask.Set(0, value); }
  bool IsTargetPos() const { return mask.Get(1); }
  void SetIsTargetPos(bool value) { mask.Set(1, value); }
  bool IsTargetObject() const { return mask.Get(2); }
  void SetIsTargetObject(bool value) { mask.Set(2, value); }
  bool IsSyncPos() const { return mask.Get(4); }
  void SetIsSyncPos(bool value) { mask.Set(4, value); }

  const Ref<LaunchSpell>& LaunchData() const { return launch_data; }
  // 0 without launch data.
  int32_t spell_template_id() const;
  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(AddSpellEvent);
};

struct AddEffectEvent : ZoneEvent, PositionMessage {
  uint32_t senderID = 0;
  Geometry::Vector3 pos;
  float direction = 0;
  uint32_t effect_sn = 0;
  Ref<LaunchEffect> effect;

  AddEffectEvent() = default;
  AddEffectEvent(uint32_t senderID, const Geometry::Vector3& pos, float direction, Ref<LaunchEffect> effect)
      : senderID(senderID), pos(pos), direction(direction), effect(std::move(effect)) {}
  // PositionMessage asks for the place one axis at a time. These read pos itself, so they follow a
  // change to it.
  float X() const override { return pos.X; }
  float Y() const override { return pos.Y; }
  float Z() const override { return pos.Z; }
  void BeforeWrite(const TemplateManager& templates) override;
  void EndRead(const TemplateManager& templates) override;
  QUARN_STREAMED(AddEffectEvent);
};

struct RemoveObjectEvent : ZoneEvent {
  // The message doesn't say what kind of object goes, so the receiver has to find it by this id
  // alone.
  uint32_t object_id = 0;

  RemoveObjectEvent() = default;
  explicit RemoveObjectEvent(uint32_t id) : object_id(id) {}
  QUARN_STREAMED(RemoveObjectEvent);
};

}  // namespace QuarnCore::GameData::Zone
