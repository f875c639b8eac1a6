#pragma once

#include <string>
#include <vector>

#include "client/battle/vocabulary.h"
#include "client/events/event_manager.h"
#include "client/scripting/script_values.h"
#include "engine/frame/frame_time.h"
#include "reflection/described.h"

namespace QuarnCore::Engine::Ui {
class RichLabel;
class Transition;
}  // namespace QuarnCore::Engine::Ui

namespace QuarnCore::Client::Battles {

// The ids of the rows of "battleWord.xlsx/battleWord.lua".
enum class BattleWordType : int32_t {
  NormalDMG = 1,
  CritDMG,
  Heal,
  Shield,
  Power,
  KilledPower,
  ATKRaise,
  ATKReduce,
  DEFRaise,
  DEFReduce,
  Parry,
  Accelerate,
  Decelerate,
  Immune,
  ImmunePhysical,
  ImmuneMagic,
  Resist,
};

// Words and numbers that float over the battle for a while. Each is the component "jumpWord", whose rich label
// "content" shows pictures of the package "battleMain_res".
class BattleNumberMgr final : public Engine::Component {
 public:
  struct NumNuit {
    Ref<SceneObject> go;
    Ref<Engine::Ui::RichLabel> text;
    Ref<Engine::Ui::Transition> anim;  // may be none
    float timer;                       // seconds left
    Engine::Beginning began = {};
  };

  std::vector<NumNuit> Nums;
  bool isPause = false;
  // Whether words are shown: the game setting "battleShowText", as of the last battle's beginning.
  bool toogle = true;

  // At its start. Reads the word table, once.
  void Init();
  void SetToogle();
  // Above those that are still in its place. A KeyNotFoundError for a type without a row. Without the HUD's package
  // nothing is shown.
  void Play(BattleWordType type, const Vector3& position, bool isEnemy, int32_t num);
  // A picture for each sign, named with the prefix. "K" stands for 10,000.
  static std::string MakeNumText(int32_t num, const std::string& imgPrefix);
  void Pause(bool p) { isPause = p; }
  // Removes the words, and ends the pause.
  void Clear();

  QUARN_DESCRIBED(BattleNumberMgr);

 private:
  void OnStart() override { Init(); }
  void OnUpdate() override;
  void OnDestroy() override { onEnterBattle_.reset(); }
  void LiftAboveOthers(const NumNuit& word);

  Ref<HashMap<BattleWordType, Ref<TableRow>>> resTable;
  std::optional<BusSubscription> onEnterBattle_;
};

}  // namespace QuarnCore::Client::Battles
