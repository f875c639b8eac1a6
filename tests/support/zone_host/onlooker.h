#pragma once

#include "support/zone_host/test_zone.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/host/runtime/battle_local.h"

namespace QuarnCore::Game3D::Host {

// A client's mirror of a zone that somebody else steps. It is handed the zone's events one by one.
class Onlooker : public BattleLocal {
 public:
  explicit Onlooker(TestZone& seen) : BattleLocal(seen.DataRoot), zone_(seen.zone()) {
    const float stepIntercept = zone_.Terrain().Terrain3D().StepIntercept();
    Layer().ProcessMessage(New<GameData::Zone::ClientEnterScene>("", seen.Scene->ID, zone_.SpaceDivSize(),
                                                                 zone_.Gravity(), stepIntercept, Text()));
  }
  EditorScene& Zone() const override { return zone_; }
  using BattleLocal::HandToLayer;

 private:
  EditorScene& zone_;
};

}  // namespace QuarnCore::Game3D::Host
