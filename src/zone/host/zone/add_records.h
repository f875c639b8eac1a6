#pragma once

#include <optional>

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The deed that a line of launches began with: a skill, by the ID of its template, or the use of an item. What buffs,
// scenes and deaths bring is nobody's deed.
struct Origin {
  Origin(int32_t skill = 0) : skillID(skill) {}
  static Origin Item() {
    Origin from;
    from.isItem = true;
    return from;
  }
  bool IsDeed() const { return skillID != 0 || isItem; }

  int32_t skillID;
  bool isItem = false;
};

// What is to be added to a zone, or to a unit. A record lives for the one call.

struct AddUnit {
  Ref<UnitInfo> info;
  Text editor_name;
  Text player_uuid;
  uint8_t force = 0;
  int32_t level = 0;
  Vector3 pos;
  float direction = 0;
  InstanceUnit* summoner = nullptr;
  Ref<Zone::AddUnitEvent> out_event;  // the zone's answer
  Ref<Object> last_zone_save_data;
  Any arg;
};

struct AddItem {
  Ref<ItemTemplate> template_;
  Text name;
  Vector3 pos;
  float direction = 0;
  uint8_t force = 0;
  InstanceUnit* creater = nullptr;
  Ref<Zone::AddItemEvent> out_event;  // the zone's answer
  Any arg;
};

struct AddSpell {
  Ref<SpellTemplate> template_;
  Ref<Zone::LaunchSpell> launch;
  InstanceZoneObject* sender = nullptr;  // what it comes out of
  InstanceUnit* launcher = nullptr;      // whose attack it is
  uint32_t target_obj_id = 0;
  Vector3 startPos;
  std::optional<Vector3> targetPos;
  float direction = 0;
  Ref<Data::SpellChainLevelInfo> chain;
  Origin from;
  Any arg;
};

struct AddBuff {
  Ref<BuffTemplate> template_;
  InstanceUnit* sender = nullptr;
  InstanceUnit* unit = nullptr;  // set by the receiver
  int32_t buffLevel = 0;
  int32_t lifeTimeMS = 0;  // below 1: the template's
  int32_t passTimeMS = 0;
  uint8_t overLayLevel = 0;
  Origin from;
  bool ofDeath = false;  // it ends at the receiver's return
  Any tag;
};

}  // namespace QuarnCore::Game3D::Host
