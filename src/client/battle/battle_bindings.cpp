/*
 * Makes the battle types known to Lua scripts. BindBattles is the entry: it registers the helpers,
 * the idle scene and the hero data functions on the binder it is given, then calls
 * BindMirrorStates for the skill and buff states. Scripts see the quoted names, so renaming a C++
 * member must leave its string alone.
 */
#include "client/battle/battle_mgr.h"
#include "client/battle/guaji_scene.h"
#include "client/battle/heroes/hero_att_helper_client.h"
#include "client/bindings/script_classes.h"
#include "lua/binder.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Client {
namespace {

// For screens that place their widgets over units.
struct BattleUtil {
  // Scripts name a unit by its id and get the position from the manager that is current at the
  // time of the call.
  static Engine::Vector3 GetUnitPos(int32_t id) { return Battles::BattleMgr::Instance()->GetUnitPos(id); }
  static Engine::Vector3 GetUnitHeadPos(int32_t id) { return Battles::BattleMgr::Instance()->GetUnitHeadPos(id); }
  static Ref<HashMap<int32_t, int32_t>> GetAllUnits() {
    // Read once into a local, so that the test and the call use the same manager. Without one the
    // result is null, not an empty map.
    const auto manager = Battles::BattleMgr::Instance();
    return manager ? manager->GetAllUnits() : nullptr;
  }
};

void BindMirrorStates(Lua::Binder& binder) {
  using Skill = Game3D::Slave::SkillState;
  // The plus sign is how .NET writes a nested type, here SkillState inside LayerUnit. The string
  // keeps that form although the C++ type is named differently. The lambda for Data returns it by
  // value, so a script does not get a reference to the member itself.
  binder.Class<Skill>("QuarnCore.Game3D.Slave.Layer.LayerUnit+SkillState")
      .Property("Data", [](Skill& self) { return self.Data; })
      .Property("Owner", &Skill::Owner)
      .Property("FullCDTimeMS", &Skill::FullCDTimeMS)
      .Property("IsCD", &Skill::IsCD)
      .Property("CDPercent", &Skill::CDPercent)
      .Property("ActionSpeed", &Skill::ActionSpeed)
      .Property("PassTimeMS", &Skill::PassTimeMS)
      .Property("StopTimeMS", &Skill::StopTimeMS)
      .Field("CurrentActionID", &Skill::CurrentActionID)
      .Property("ActiveState", &Skill::ActiveState)
      .Property("IsActive", &Skill::IsActive)
      .Property("IsPauseOnDeactive", &Skill::IsPauseOnDeactive)
      .Method("NextAction", &Skill::NextAction);

  using Buff = Game3D::Slave::BuffState;
  // Bound with getters alone: scripts can read a buff's state, but nothing here lets them change
  // it.
  binder.Class<Buff>("QuarnCore.Game3D.Slave.Layer.LayerUnit+BuffState")
      .Property("Data", [](Buff& self) { return self.Data; })
      .Property("isEquip", [](Buff& self) { return self.isEquip; })
      .Property("Owner", &Buff::Owner)
      .Property("SenderID", [](Buff& self) { return self.SenderID; })
      .Property("BuffID", &Buff::BuffID)
      .Property("IsDone", &Buff::IsDone)
      .Property("CDPercent", &Buff::CDPercent)
      .Property("OverlayLevel", &Buff::OverlayLevel)
      .Property("BuffLevel", &Buff::BuffLevel)
      .Property("LeftTimeMS", &Buff::LeftTimeMS);
}

}  // namespace

void BindBattles(Lua::Binder& binder) {
  using namespace Battles;
  binder.Class<BattleUtil>("BattleUtil")
      .Static("GetUnitPos", &BattleUtil::GetUnitPos)
      .Static("GetUnitHeadPos", &BattleUtil::GetUnitHeadPos)
      .Static("GetAllUnits", &BattleUtil::GetAllUnits);
  // Described is given no name here, unlike Class. The constructor is bound so that scripts can
  // make slots themselves.
  binder.Described<BattleZone::SlotUnit>().Constructor<>();
  binder.Described<GuaJiScene>()
      .Method("InitScene", &GuaJiScene::InitScene)
      .Method("Pause", &GuaJiScene::Pause)
      .Method("Resume", &GuaJiScene::Resume)
      .Method("Clear", &GuaJiScene::Clear);
  // Apart from the constructor these are static functions, so scripts can call them without making
  // an object.
  binder.Class<HeroAttHelperClient>("HeroAttHelperClient")
      .Constructor<>()
      .Static("GetBattleDataHero", &HeroAttHelperClient::GetBattleDataHero)
      .Static("GetAttDictionary", &HeroAttHelperClient::GetAttDictionary)
      .Static("GetMonstersByStageId", &HeroAttHelperClient::GetMonstersByStageId)
      .Static("GetHeroesByArrangement", &HeroAttHelperClient::GetHeroesByArrangement);
  BindMirrorStates(binder);
}

}  // namespace QuarnCore::Client
