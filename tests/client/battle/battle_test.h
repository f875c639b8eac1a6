#pragma once

#include <gtest/gtest.h>

#include "client/battle/hud/battle_number_mgr.h"
#include "client/battle/view/hollen_battle.h"
#include "client/battle/view/hollen_battle_unit.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/transform.h"
#include "support/client/battle_world.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/mirror/actor/layer_player.h"

namespace QuarnCore::Client::Battles {

// It fails for an error in the log that the test did not take.
class BattleTest : public testing::Test, public Support::BattleWorld {
 protected:
  using BattleWorld::BattleWorld;
  using BattleWorld::Run;

  void TearDown() override { EXPECT_EQ(TakeFailures(), Texts()); }

  bool FramesUntil(const std::function<bool()>& condition) {
    for (int frame = 0; frame < 400 && !condition(); ++frame) Frames();
    return condition();
  }
  // As if the simulation had sent it.
  void Send(const Ref<Protocol::IMessage>& message) { Manager->CurBattle->Battle->Layer().doEvent(message); }
  // Nobody fights: both places are taken by units that only stand.
  void EnterPeace() {
    Run("heroes, monsters = {{1, 60001}}, {{2, 60001}}");
    Enter();
  }
  static std::string ClipOf(const Ref<HollenBattleUnit>& view) { return view->Anim->Playing(0)->Played->Name; }
};

}  // namespace QuarnCore::Client::Battles
