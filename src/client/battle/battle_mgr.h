#pragma once

#include <deque>
#include <functional>
#include <string>

#include "client/battle/battle_zone.h"
#include "client/events/event_manager.h"
#include "engine/frame/frame_time.h"

namespace QuarnCore::Client::Battles {

class BattleNumberMgr;
class GuaJiScene;
class HollenBattle;

// Runs the client's battles, one at a time: a stage, or the idle battle behind the main interface. A script makes it
// from an object template, and from its start on drives it by events:
//
//   "Event.Battle.EnterBattle"      {id, fightType}   a stage, or with type 0 the idle battle
//   "Event.Battle.ExitBattle"                         back to the idle battle
//   "Event.Battle.StartBattle"                        the same stage from its beginning
//   "Event.Battle.SetPauseBattle"   {isPause}         nothing acts but by `DoPauseSkill`, and no time passes
//   "Event.View.MainInterfaceView"  {IsEnter}         the idle battle, or none
//   "Event.Battle.GuaJiState"       a text            with "battle" it stops the idle scene, with "run" it scrolls it
//
// What is asked while the battle takes a step or is being changed, as in an answer to its result, is done after that,
// in order; only the idle scene obeys at once. But who asks for another battle, or for none, has left the one before:
// from then on it tells nothing. Every battle begins in the same way, whatever came before; one that can't start leaves
// none.
//
// Of several managers the newest stays, and listens from the next frame on.
class BattleMgr final : public Engine::Component {
 public:
  // None when there is none.
  static Ref<BattleMgr> Instance();

  // ---- From its template ----

  Ref<SceneObject> SceneRoot;      // holds the idle scene
  Ref<SceneObject> UnitRoot;       // of the objects of a stage
  Ref<SceneObject> UnitRoot_Auto;  // of those of the idle battle
  Ref<SceneObject> CameraRoot;     // active while a battle runs
  Ref<Camera> BattleCamera;
  Ref<BattleNumberMgr> Num;

  // ---- The battle ----

  Ref<Editor::EditorTemplates> Templates;
  Ref<BattleZone> CurZone;
  Ref<HollenBattle> CurBattle;  // none between battles
  int32_t BattleStageId = 0;
  uint8_t BattleType = 0;
  int32_t BattleSceneId = 0;
  Ref<Editor::SceneData> CurSceneData;
  float HeroSpeed = 0.005f;  // that of the idle scene
  float NPCSpeed = 0.5f;

  // None begins in its place.
  void ExitBattle();
  void DoPauseSkill(uint32_t id, int32_t skill);
  void EnableBattleCamera(bool show);
  // The page "mainInterface", which stays over the idle battle.
  void HideUI(bool hide, bool idle);

  // ---- For the views ----

  // Below 0 it is a healing. Only a stage shows any.
  void PlayNum(int32_t num, const Vector3& pos);
  // Tells the scripts "Event.Battle.UnitDropItemEvent".
  void AutoDropItem(int32_t id, const Vector3& pos);

  // ---- For the scripts' BattleUtil ----

  // In pixels from the top left of the screen; zero for an unknown unit.
  Vector3 GetUnitPos(int32_t unitIndex) const;
  Vector3 GetUnitHeadPos(int32_t unitIndex) const;
  // The template of each hero, by its object id; none between battles.
  Ref<HashMap<int32_t, int32_t>> GetAllUnits() const;

  QUARN_DESCRIBED(BattleMgr);

 private:
  void OnCreate() override;
  void OnStart() override { Init(); }
  void OnUpdate() override;
  void OnDestroy() override;

  void Init();
  void Subscribe();
  void InitGuaJi();
  // Now, with its error for the caller, or when the work that is under way has ended; then the error is logged.
  void InTurn(std::function<void()> work);
  // The same for work that ends the battle. If it has to wait, the battle falls silent at once.
  void Leave(std::function<void()> work);

  void OnEnterBattle(const Any& payload);
  void OnSetPause(const Any& payload);
  void OnGuaJiState(const std::string& text);

  // The one way into a battle: that of `BattleStageId` and `BattleType`.
  void Enter();
  void EnterAnew();
  void ReturnToIdle();
  void InitScene();
  void InitCamera();
  void End();
  bool IsIdle() const;
  Vector3 OnScreen(const Engine::Transform& transform) const;

  Ref<GuaJiScene> _guaJiScene;
  std::string _curFileName;
  std::deque<BusSubscription> subscriptions_;
  std::deque<std::function<void()>> waiting_;
  Engine::FrameMS frameMS_;  // of the battle
  bool busy_ = false;
};

// All templates of a game-data root. The terrains of its scenes lie below `editorRoot`.
Ref<Editor::EditorTemplates> LoadGameData(const std::string& editorRoot, const std::string& dataRoot);

}  // namespace QuarnCore::Client::Battles
