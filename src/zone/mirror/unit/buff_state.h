#pragma once

#include "core/collections/array_list.h"
#include "core/time/time_interval.h"
#include "zone/data/helpers/popup_key_frames.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/data/templates/aura_template.h"
#include "zone/data/templates/buff_template.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Game3D::Slave {

// A buff on a unit. It plays its effects by its own clock, and stays until the simulation ends it.
class BuffState {
 public:
  BuffState(Ref<Zone::BuffTemplate> data, LayerUnit& owner, uint32_t senderID, bool isEquip);

  const Ref<Zone::BuffTemplate> Data;
  const uint32_t SenderID;
  const bool isEquip;

  // None once the unit is gone.
  Ref<LayerUnit> Owner() const { return owner_.lock(); }
  int32_t BuffID() const { return Data->ID; }
  int32_t BuffLevel() const { return buff_level; }
  uint8_t OverlayLevel() const { return overlay_level; }
  // How much of its time has passed.
  float CDPercent() const { return percent; }
  bool IsDone() const { return !isEquip && percent >= 1; }
  int32_t LeftTimeMS() const;

  // An earlier time starts its effects anew; a later one passes over those between.
  void Sync(int32_t bufflevel, uint8_t overlayLevel, int32_t totalTime, int32_t passTime);
  void OnUpdate(int32_t intervalMS);
  void OnEnd();

 private:
  const WeakRef<LayerUnit> owner_;
  int32_t buff_level = 0;
  uint8_t overlay_level = 0;
  int32_t total_time = 0;
  int32_t pass_time = 0;
  float percent = 1;
  TimeInterval interval{0};
  GameData::Helper::PopupKeyFrames<Zone::BuffTemplate::KeyFrame> keyframes;
};

// A unit's buffs, those of one template together, each in the order they came. A template that is `IsDuplicating` has
// one for each sender, any other just one.
class BuffMap {
 public:
  const ArrayList<Ref<BuffState>>& States() const { return states_; }
  // Sender 0 finds one of any sender.
  Ref<BuffState> Get(int32_t id, uint32_t senderID) const;
  void Put(const Ref<BuffState>& state);
  // Here sender 0 is only itself.
  Ref<BuffState> RemoveByKey(int32_t id, uint32_t senderID);
  void Clear() { states_.Clear(); }

 private:
  ArrayList<Ref<BuffState>> states_;  // few enough to be searched
};

// An aura as the simulation last told it.
struct AuraState {
  Ref<Zone::AuraTemplate> Data;
  int32_t TotalTime = 0;
  int32_t PassTime = 0;
  float Range = 0;

  int32_t AuraID() const { return Data->ID; }
};

}  // namespace QuarnCore::Game3D::Slave
