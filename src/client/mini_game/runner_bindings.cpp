/*
 * Registers the runner game's components with the script binder. Plain members are bound directly,
 * and lambdas adapt the calls whose shape differs for scripts: an event reply that is dropped, a
 * callback that is stored, a coroutine that has to be started.
 */
#include "client/bindings/script_classes.h"
#include "client/mini_game/monster_trigger_event.h"
#include "client/mini_game/obstruct.h"
#include "client/mini_game/soldier_ctrl.h"
#include "engine/physics/collider.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/transform.h"
#include "lua/binder.h"

namespace QuarnCore::Client {

void BindRunner(Lua::Binder& binder) {
  using namespace Runner;
  binder.Described<Engine::Body>();
  binder.Described<Engine::Collider>();
  binder.Described<Engine::TextMesh>();
  // OnBattleEnd takes an argument here and drops it, so that a script can use it as the handler of
  // an event.
  binder.Described<SoldierCtrl>()
      .Method("Birth", &SoldierCtrl::Birth)
      .Method("Move", &SoldierCtrl::Move)
      .Method("GetTarget", &SoldierCtrl::GetTarget)
      .Method("OnBattleEnd", [](SoldierCtrl& self, const Any& /*response*/) { self.OnBattleEnd(); })
      .Method("CopySelf", &SoldierCtrl::CopySelf)
      .Method("GetHurt", &SoldierCtrl::GetHurt)
      .Method("Death", &SoldierCtrl::Death)
      .Method("SetScale", &SoldierCtrl::SetScale)
      .Method("OnCollisionEnter", &SoldierCtrl::OnCollisionEnter)
      .Method("OnTriggerEnter", &SoldierCtrl::OnTriggerEnter);
  // Serves the property and the method alike, so a later assignment by either way replaces the
  // earlier action.
  const auto setOnDestory = [](Obstruct& self, std::function<void()> action) { self.OnDestory = std::move(action); };
  binder.Described<Obstruct>()
      .WriteOnly("OnDestory", setOnDestory)
      .Method("SetDestoryEvent", setOnDestory)
      .Method("Init", &Obstruct::Init)
      .Method("DoMove", &Obstruct::DoMove)
      .Method("DoRotateIE", [](Obstruct& self) { self.StartRoutine(self.DoRotateIE()); })
      .Method("GetHurt", &Obstruct::GetHurt)
      .Method("DestroySelf", &Obstruct::DestroySelf);
  binder.Described<MonsterTriggerEvent>();
}

}  // namespace QuarnCore::Client
