#pragma once

#include "client/battle/battle_mgr.h"
#include "client/battle/view/hollen_battle_unit.h"
#include "support/client/stage_world.h"
#include "support/zone_data/game_data_folder.h"
#include "support/zone_host/test_zone.h"

namespace Support {

// A small game with a BattleMgr. Stage 1 is a duel in scene 11, between the places "1" of force 1 and "2" of force 2,
// and the idle stage 7 is in scene 12. The scripts' globals `heroes` and `monsters` are lists of {slot, template}, and
// `settings` are the player's.
class BattleWorld : public StageWorld {
 public:
  static constexpr int32_t kActor = 1, kKnight = 2, kWolf = 3, kNpc = 60001;
  static constexpr int32_t kSlash = 10, kBite = 11, kThrow = 13, kFireball = 12;  // the last is a skill and its spell
  static constexpr float kFrameSeconds = 0.05f;

  // What `prepare` adds to the zone's data is written with the rest. The manager has started when this returns.
  explicit BattleWorld(const std::function<void(QuarnCore::Game3D::Host::TestZone& data)>& prepare = nullptr);
  ~BattleWorld();

  void Frames(int count = 1) { Step(count, kFrameSeconds); }
  // Runs the frame in which the units enter.
  void Enter(int32_t stage = 1, int32_t fightType = 1);

  QuarnCore::Game3D::Host::EditorScene& Simulation() const;
  // By its name in the scene. A view is none when there is no such unit.
  QuarnCore::Game3D::Host::InstanceUnit& Unit(const std::string& name) const;
  QuarnCore::Ref<QuarnCore::Client::Battles::HollenBattleUnit> View(const std::string& name) const;
  // Hidden ones too.
  static size_t CountSceneObjects();

  QuarnCore::GameData::GameDataFolder Data;
  QuarnCore::Ref<QuarnCore::Client::Battles::BattleMgr> Manager;

 private:
  const std::string earlierRoot_;
};

}  // namespace Support
