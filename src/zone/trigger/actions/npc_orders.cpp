/*
 * Registers the actions that give an NPC its lasting orders: guard a position, advance to a way
 * point or patrol from it, follow a unit, or hunt a target. Each takes its arguments from the
 * catalogue and ends in one call on the NPC.
 */
#include "zone/data/state/attack_kinds.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore::GameData::EventTrigger {

// The standing behaviours of a unit that the computer controls.
void AddNpcOrders(Catalogue& nodes) {
  constexpr std::string_view kCategory = "NPC单位 - AI";
  // The bodies below use the NPC without a test for null, so they rely on this argument to give
  // one.
  const auto anNpc = Unit("Unit", "NPC单位").As<IZoneNPC>();
  const auto wayPoint = NamedFlag<IEditWayPoint>("WayPoint", "路点入口");

  nodes
      .Action({"NpcSetGuardPosition", "设置NPC警戒位置", kCategory, "设置NPC:{Unit}警戒在{Pos}"}, anNpc,
              Position("Pos", "警戒位置"))
      .Does([](auto&, auto& npc, auto& pos) {
        // A NaN position counts as none, and the NPC then keeps the guard position it has.
        if (!pos.IsNaN()) npc->SetOrginPosition(pos);
      });
  nodes.Action({"NpcAttackToWayPoint", "NPC向路点进发", kCategory, "NPC:{Unit}向{WayPoint}进发"}, anNpc, wayPoint)
      .Does([](auto&, auto& npc, auto& start) { npc->AttackTo(start); });
  nodes
      .Action({"NpcPatrolWithWayPoint", "NPC巡逻", kCategory, "NPC:{Unit}在{WayPoint}巡逻"}, anNpc, wayPoint,
              Real("HoldMinTimeSEC", "切换路点待机最小时间(秒)", 0).Later(),
              Real("HoldMaxTimeSEC", "切换路点待机最大时间(秒)", 0).Later())
      .Does([](auto& scope, auto& npc, auto& start, auto& holdMin, auto& holdMax) {
        // C++ leaves the order of call arguments open. Taking the minimum in a statement of its
        // own ensures that it is evaluated before the maximum. 2 seconds become 2000 ms.
        const int32_t holdMinMS = SecondsToMS(scope.Value(holdMin));
        npc->PatrolWith(start, holdMinMS, SecondsToMS(scope.Value(holdMax)));
      });
  nodes
      .Action({"NpcFollowAndGuardUnit", "NPC跟随并警戒", kCategory, "NPC:{Unit}跟随{VIP}"}, anNpc,
              Given("VIP", "跟随的单位", Make<UnitValue, "Editor">))
      .Does([](auto&, auto& npc, auto& vip) { npc->GuardUnit(vip); });
  nodes
      .Action({"NpcFollowAndAttackUnit", "NPC追踪并战斗", kCategory, "NPC:{Unit}攻击{Target}"}, anNpc,
              Given("Target", "目标单位", Make<UnitValue, "Editor">),
              Plain("Reason", "攻击原因", Data::AttackReason::Tracing))
      .Does([](auto&, auto& npc, auto& target, auto reason) { npc->FollowAndAttack(target, reason); });
}

}  // namespace QuarnCore::GameData::EventTrigger
