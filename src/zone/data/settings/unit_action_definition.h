#pragma once

#include "core/collections/array_list.h"
#include "zone/data/records/func_record.h"
#include "zone/data/state/unit_action_status.h"

namespace QuarnCore::GameData::Zone {

// Which animations the battle view plays for each state of a unit, from "unit_action_definition.xml".
struct UnitActionDefinitionMap : IO::IExternalizable {
  struct UnitActionKeyFrame : IO::IExternalizable, IKeyFrame {
    Text ActionName = "f_idle";
    int32_t TimeMS = 0;  // each part of an action of several needs one
    bool Cycle = false;
    bool CrossFade = false;  // only kept
    float Speed = 1;
    Text Tag = "";

    int32_t GetFrameMS() const final { return TimeMS; }
    std::string ToString() const { return ActionName.value_or(""); }

    QUARN_RECORD(UnitActionKeyFrame);
  };

  struct UnitAction : IO::IExternalizable {
    Data::UnitActionStatus Action = Data::UnitActionStatus::Idle;
    Ref<ArrayList<Ref<UnitActionKeyFrame>>> ActionQueue = New<ArrayList<Ref<UnitActionKeyFrame>>>();

    std::string ToString() const;

    QUARN_RECORD(UnitAction);
  };

  Ref<ArrayList<Ref<UnitAction>>> ActionMap = New<ArrayList<Ref<UnitAction>>>();

  QUARN_RECORD(UnitActionDefinitionMap);
};

}  // namespace QuarnCore::GameData::Zone
