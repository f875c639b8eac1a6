/*
 * Offers read access to a unit's deaths, kills, damage and healing through an abstract class, with
 * counts in 32 bits and amounts in 64.
 */
#pragma once

#include "zone/data/templates/unit_info.h"

namespace QuarnCore::GameData::Data {

// What a unit has done and suffered in its zone.
class IZoneUnitStatistic {
 public:
  // Virtual, so that an implementation can be destroyed through this interface.
  virtual ~IZoneUnitStatistic() = default;
  virtual int32_t DeadCount() const = 0;
  virtual int32_t KillPlayerCount() const = 0;
  virtual int32_t KillUnitCount() const = 0;
  virtual int64_t SelfDamage() const = 0;
  virtual int64_t TotalDamage() const = 0;
  virtual int64_t PlayerDamage() const = 0;
  virtual int64_t TotalHealing() const = 0;
  virtual int64_t PlayerHealing() const = 0;
  virtual int32_t GetKillUnitCount(Zone::UnitInfo::UnitType type) const = 0;
};

}  // namespace QuarnCore::GameData::Data
