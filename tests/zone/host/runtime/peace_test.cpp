/*
 * Plays a battle full of trouble, then makes peace and steps on until no fighter has an enemy
 * within its reach, no corpse lies about and no order is open. While it steps, a unit that has an
 * enemy but neither casts nor moves for too long brings a complaint, as does a strike by a stunned
 * unit. The first complaint stops the stepping, and the text that Play returns then describes all
 * units. The test runs this for a range of seeds, with a new Peace for each.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <sstream>

#include "support/zone_host/troubled_battle.h"
#include "zone/host/combat/collider.h"
#include "zone/host/kinds/guard/instance_guard.h"
#include "zone/host/kinds/instance_building.h"

namespace QuarnCore::Game3D::Host {

namespace {

constexpr int32_t kMostSteps = 4000, kPatienceMS = 30'000;

// After some seconds of trouble nothing else happens. Then whoever sees an enemy that he can get at and hurt has to
// fight, corpses have to go, and each order has to end once.
class Peace {
 public:
  // The zone reference is taken from the battle, so the battle has to be declared, and thereby
  // built, before it.
  explicit Peace(int32_t seed) : battle_(seed), zone_(battle_.zone()) {
    zone_.OnUnitAdded.Subscribe([this](InstanceZone&, InstanceUnit& added) {
      added.OnStateChanged.Subscribe([this](InstanceUnit& unit, State*, State& now) {
        if (now.Is(StateKind::Skill) && unit.IsStun()) Complain(unit, "strikes while it is stunned");
      });
    });
  }

  // A line for each complaint, and then for everybody. Empty when all is well.
  std::string Play() {
    battle_.PlayTrouble();
    battle_.MakePeace();
    for (int32_t step = 0; step < kMostSteps && complaints_.empty() && !IsOver(); ++step) battle_.Step();
    for (const auto& order : battle_.Orders()) {
      if (order->ended > 1) Complain(*order->unit, "has ended twice: " + order->what);
      // Asked only when nothing else was wrong, because a complaint stops the battle early and
      // open orders are then no surprise. A second end is wrong in any case and is reported above
      // regardless.
      if (complaints_.empty() && IsOpen(*order)) Complain(*order->unit, "never ends: " + order->what);
    }
    // Open orders have been named by now, so what is left here is an enemy or a corpse.
    if (complaints_.empty() && !IsOver()) complaints_ = "\nthe battle does not end";
    if (!complaints_.empty()) {
      for (const InstanceUnit* unit : zone_.Objects().AllUnits()) {
        complaints_ += "\n    " + Describe(*unit) + (HasEnemy(*unit) ? " has an enemy" : "");
      }
    }
    // This moves the text out of the member, so Play is meant to be called once on each object.
    return std::move(complaints_);
  }

 private:
  struct Deed {
    int64_t timeMS = 0;
    Vector3 place;
  };

  // No enemy is left for anybody, no corpse and no order.
  bool IsOver() {
    bool over = std::ranges::none_of(battle_.Orders(), [](const auto& order) { return IsOpen(*order); });
    for (InstanceUnit* unit : zone_.Objects().AllUnits()) {
      const bool fights = HasEnemy(*unit);
      if (fights)
        CheckThatItActs(*unit);
      else
        deeds_.erase(unit->ID());
      // The loop does not stop at the first unit that still fights, because the others have to be
      // checked for idleness in the same step.
      over = over && !fights && !unit->IsDead();
    }
    return over;
  }

  // It must cast or get somewhere now and then.
  void CheckThatItActs(const InstanceUnit& unit) {
    const auto [last, isNew] = deeds_.try_emplace(unit.ID());
    Deed& deed = last->second;
    // The distance is taken from the place of the last deed, not from the last step, so a slow
    // walk adds up while shuffling about within 1 does not count. A deed noted at 12'000 ms and
    // followed by nothing brings the complaint once the clock passes 42'000 ms.
    if (isNew || unit.States().CurrentIs(StateKind::Skill) || Vector3::Distance(deed.place, unit.Position()) > 1) {
      deed = {zone_.PassTimeMS(), unit.Position()};
    } else if (zone_.PassTimeMS() - deed.timeMS > kPatienceMS) {
      Complain(unit, "does nothing");
    }
  }

  // Those of sleepers wait.
  static bool IsOpen(const TroubledBattle::Order& order) {
    return order.ended == 0 && order.unit->Enable() && !order.unit->IsPaused() && !order.forgotten;
  }

  bool HasEnemy(const InstanceUnit& unit) {
    const bool fights = unit.AsKind<InstanceGuard>() || dynamic_cast<const InstanceBuilding*>(&unit) || unit.IsPlayer();
    if (!fights || !unit.IsActive() || unit.IsPaused()) return false;
    const VoxelCylinder sight(unit.Position(), unit.Info()->GuardRange, unit.BodyHeight());
    return zone_.Objects().SelectUnit([&](const InstanceUnit& enemy) {
      // The search for a path comes last, so it runs only for an enemy that is in sight and may be
      // attacked.
      return !enemy.IsNature() && Collider::Cylinder_Touch_HitBody(enemy, sight) &&
             zone_.IsAttackable(unit, enemy, CastTarget::Enemy, AttackReason::Look, unit.Info().get()) &&
             CanGetAt(unit, enemy);
    });
  }

  bool CanGetAt(const InstanceUnit& unit, const InstanceUnit& enemy) {
    // A unit that can walk needs just a path to the enemy. One that cannot, or whose speed is 0,
    // must reach it from where it stands with a skill that does harm.
    if (unit.Moveable() && unit.MoveSpeedSEC() > 0) {
      return zone_.Terrain().FindPathByPos(unit.Position(), enemy.Position()) != nullptr;
    }
    return std::ranges::any_of(unit.Skills().SkillStatus(), [&](const auto& skill) {
      return DoesHarm(*skill->Data()) && skill->checkTargetRange(&enemy, true);
    });
  }

  // Others only cheer their caster on.
  static bool DoesHarm(const SkillTemplate& skill) {
    return std::ranges::any_of(*skill.ActionQueue, [](const auto& action) {
      return action->BodyHit ||
             std::ranges::any_of(*action->KeyFrames, [](const auto& frame) { return frame->Attack || frame->Spell; });
    });
  }

  void Complain(const InstanceUnit& unit, const std::string& what) {
    complaints_ += "\n" + Describe(unit) + " " + what;
  }

  std::string Describe(const InstanceUnit& unit) {
    // Indexed by template ID, so template 1 is a soldier and template 8 a tower. IDs have to stay
    // within 0 to 11; a further template in the battle needs its name here.
    constexpr const char* kNames[] = {"",    "soldier", "archer", "mage",   "champion", "hero",
                                      "pet", "summon",  "tower",  "puppet", "trap",     "deer"};
    std::ostringstream text;
    const State* const state = unit.States().CurrentState();
    const Vector3& at = unit.Position();
    text << kNames[unit.TemplateID()] << " #" << unit.ID() << " of " << int{unit.Force()} << " at " << at.X << ","
         << at.Y << "," << at.Z << " hp " << unit.CurrentHP() << " in " << (state ? state->ClassName() : "no state")
         << (unit.IsPaused() ? ", asleep" : "") << (unit.MoveSpeedSEC() == 0 ? ", rooted" : "");
    if (unit.CurrentTargetID() != 0) text << " target #" << unit.CurrentTargetID();
    return text.str();
  }

  TroubledBattle battle_;
  InstanceZone& zone_;
  std::map<uint32_t, Deed> deeds_;  // the last of each unit
  std::string complaints_;
};

// By default a dozen; QUARN_PEACE_SEEDS=700-2000 asks for others.
std::pair<int32_t, int32_t> Seeds() {
  const char* const wanted = std::getenv("QUARN_PEACE_SEEDS");
  if (!wanted) return {1, 12};
  char* end = nullptr;
  const auto first = static_cast<int32_t>(std::strtol(wanted, &end, 10));
  // The text 700-2000 gives the seeds 700 to 2000, both included, and 700 alone gives that single
  // seed.
  return {first, *end == '-' ? static_cast<int32_t>(std::strtol(end + 1, nullptr, 10)) : first};
}

TEST(Peace, LeavesNobodyStuck) {
  const auto [first, last] = Seeds();
  for (int32_t seed = first; seed <= last; ++seed) {
    const std::string complaints = Peace(seed).Play();
    EXPECT_TRUE(complaints.empty()) << "seed " << seed << complaints;
  }
}

}  // namespace

}  // namespace QuarnCore::Game3D::Host
