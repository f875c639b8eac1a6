/*
 * Checks which newcomer states a running state of one unit lets in. Fourteen running states are
 * each asked through onBlock about the same eight newcomers, and the answers are joined into a
 * string of plus and minus signs that is compared with the table. The test enters none of these
 * states itself; onBlock is called directly on freshly made ones.
 */
#include "support/zone_host/zone_test.h"
#include "zone/host/states/basic_states.h"
#include "zone/host/states/follow/routes.h"
#include "zone/host/states/life_states.h"
#include "zone/host/states/orders.h"
#include "zone/host/states/skill/state_skill.h"
#include "zone/host/states/state_damage.h"
#include "zone/host/states/state_pick_object.h"
#include "zone/host/states/wanderings.h"

namespace QuarnCore::Game3D::Host {

namespace {

using StateVetoTest = ZoneTest;

TEST_F(StateVetoTest, EachStateAllowsItsOwnSuccessors) {
  Unit(1).BaseSkillID = MeleeSkill(1, 1);
  Unit(1).Skills->Add(MeleeSkill(2, 1));
  // Being a counter is what sets skill 2 apart from skill 1: it may break into a running skill,
  // damage or stun, where skill 1 gets a minus.
  Skill(2).IsCounter = true;
  InstanceUnit& u = Add(1, 1, {5, 5, 0});
  u.TimeLines().SetStunTimeMS(1000);
  const auto skill = [&](int32_t id) {
    return New<StateSkill>(u, u.Skills().GetSkillState(id)->shared_from_this(), LaunchSkillParam());
  };
  const auto damage = [&] { return New<StateDamage>(u, AttackSource(*u.Skills().DefaultSkillState(), Attack(1)), u); };
  // Idle, move, skill, counter skill, damage, stun, dead, rebirth.
  const Ref<State> newcomers[] = {
      New<StateIdle>(u),           New<StateMove>(u, Vector3()), skill(1), skill(2), damage(), New<StateStun>(u),
      New<StateDead>(u, u, false), New<StateRebirth>(u, 0, 0)};
  // A plus means that onBlock returned true for the newcomer in that column. For a running skill,
  // "---++++-" admits the counter skill, damage, stun and dead, and keeps out idle, move, the
  // ordinary skill and rebirth.
  const std::pair<Ref<State>, std::string> rows[] = {
      {New<StateSpawn>(u, 100), "--------"},
      {New<StateIdle>(u), "++++++++"},
      {New<StateRide>(u), "--------"},
      {New<StatePickObject>(u, u, 100, "", nullptr), "-+++++++"},
      {skill(1), "---++++-"},
      {damage(), "---++-+-"},
      {New<StateStun>(u), "---++---"},
      {New<StateRebirth>(u, 0, 0), "--------"},
      {New<StateChaos>(u, 100), "---++-+-"},
      {New<StateBackToPosition>(u, Vector3()), "----+-+-"},
      {NewIdleOrder(u, OrderKind::Forced, 1, nullptr), "-----+++"},
      {NewIdleOrder(u, OrderKind::Queued, 1, nullptr), "--------"},
      {NewSkillOrder(u, OrderKind::Forced, 1, false, nullptr), "--++-+++"},
      {NewSkillOrder(u, OrderKind::Queued, 1, false, nullptr), "--++----"},
  };
  for (const auto& [running, expected] : rows) {
    std::string answers;
    for (const auto& newcomer : newcomers) answers += running->onBlock(*newcomer) ? '+' : '-';
    EXPECT_EQ(answers, expected) << running->ClassName();
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
