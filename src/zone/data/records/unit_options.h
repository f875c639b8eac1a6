#pragma once

#include "zone/data/records/func_record.h"

namespace QuarnCore::GameData::Zone {

// How a spawner places a group of units.
struct TeamFormation : FuncRecord {
  enum class Formation : uint8_t {
    Random = 0,
    Square = 1,
    Round = 2,  // rings radiating from the centre
    Cycle = 3,
    Beehive = 4,
  };

  Formation TFormation = Formation::Random;
  float SpacingSize = 5;           // spacing between units, body radius not counted; 0 = spacing by the largest body
  int32_t SquareEachRowCount = 0;  // only kept: square formation only: units per row, 0 = as many rows as columns

  bool IsSquare() const { return TFormation == Formation::Square; }
  std::string ToString() const;

  QUARN_RECORD(TeamFormation);
};
QUARN_DESCRIBED_ENUM(TeamFormation::Formation);

// The band of heights of a flight without gravity.
struct ZeroGravityFlyOpt : IO::IExternalizable {
  float MinPosZ = 0;
  float MaxPosZ = 500;
  float StartPosZ = 0;            // height to move to at the start, 0 = keep the unit's own height
  bool IsRelativeMinMax = false;  // the band is relative to the unit's current height

  std::string ToString() const;

  QUARN_RECORD(ZeroGravityFlyOpt);
};

// The numbers under which the simulation tells clients of such a flight.
struct ZeroGravityFlyFields {
  enum Field : int32_t { kIsStarted, kLandOffset, kMinPosZ, kMaxPosZ };
};

struct UnitAnimation : IO::IExternalizable {
  Text Name;
  float CrossTime = 0;
  float Speed = 1;

  std::string ToString() const;

  QUARN_RECORD(UnitAnimation);
};

}  // namespace QuarnCore::GameData::Zone
