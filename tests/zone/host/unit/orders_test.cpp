/*
 * Puts units of each kind into many starting states, lets something happen to them there, and
 * checks that orders end as often as they should and that the unit is still of use afterwards. A
 * fresh Trial is built for each combination of kind, state and happening. Its listeners note what
 * the unit begins, while Run steps the zone and polls the deeds of the orders. The verdict comes
 * last, after the unit has been revived if need be and put to work again. The remaining tests deal
 * with skill orders that cannot be launched and with scripted scenes that a death interrupts.
 */
#include <set>

#include "support/trigger/scripts.h"
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/scene/scene_events.h"
#include "zone/data/state/add_records.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/kinds/instance_manual.h"

namespace QuarnCore::Game3D::Host {
namespace {

using namespace GameData::Instance;

// The values also index `types` in the constructor, and the big test loops from 1 to below kKinds.
// A new kind goes before kKinds and needs its type at the same place in that table.
enum Kind : int32_t { Monster = 1, Puppet, Hero, Tower, Pet, Deer, kKinds };  // and each one's template
constexpr int32_t kFoe = 20, kMaster = 21, kBlow = 10, kLong = 11, kTapped = 12, kPotion = 1;
// The goal is 6 away from the start and IsAt allows less than 1, so a unit that stayed where it
// was does not count as arrived.
constexpr Vector3 kStart{20, 20, 0}, kGoal{20, 26, 0};

// One unit, what it is told, and what it must never do.
class Trial : public TestZone {
 public:
  explicit Trial(Kind kind);

  struct Order {
    std::string name;
    // Compared with tellsEnd as 0 or 1, so an end that is told twice fails just like one that is
    // never told.
    int32_t ends = 0;
    bool tellsEnd = false;
    // Polled after each step of Run.
    std::function<bool()> deed;  // none when it need not be carried out
    // Stays true once the deed was seen, because the unit may leave the goal or the state again
    // later.
    bool carriedOut = false;
  };
  // Enters an order and returns the callback that counts its ends. The callback owns a share of
  // the order, so it stays valid when `orders` grows, and even when the zone outlives that vector
  // during destruction.
  OrderDone Tell(const std::string& name, std::function<bool()> deed, bool tellsEnd = true) {
    orders.push_back(std::make_shared<Order>(Order{name, 0, tellsEnd, std::move(deed)}));
    return [order = orders.back()] { ++order->ends; };
  }
  // True once `what` has happened again after this call. The count so far is captured here, so if
  // a skill was launched once before, only a second launch satisfies the deed.
  std::function<bool()> Does(const std::string& what) {
    return [this, what, before = done.count(what)] { return done.count(what) > before; };
  }
  bool IsAt(const Vector3& place) const { return Vector3::Distance(unit->Position(), place) < 1; }
  // Hides nothing of a step from the checks: the stun is read before it and the deeds are polled
  // after it. A time that is no multiple of kStepMS is rounded up to whole steps.
  void Run(int32_t timeMS) {
    for (int32_t time = 0; time < timeMS; time += kStepMS) {
      wasStunned = unit->IsStun();
      Step();
      for (const auto& order : orders) order->carriedOut = order->carriedOut || (order->deed && order->deed());
    }
  }
  // Hands the hit to the unit directly, so the foe can strike from any distance. It needs a
  // default skill state, which is dereferenced here.
  void Stagger() {
    AttackSource blow(*foe->Skills().DefaultSkillState(), Attack(1));
    blow.Attack->MaskDamage = true;
    blow.Attack->Weight = 5;
    unit->doHitAttack(*foe, blow);
  }
  std::string WhatItCannotDo();

  const Kind kind;
  InstanceUnit* unit = nullptr;
  InstanceUnit* foe = nullptr;  // far away
  // Set for a Pet only, null for the other kinds.
  InstanceUnit* master = nullptr;
  std::vector<std::shared_ptr<Order>> orders;
  std::multiset<std::string> done;  // the states that it began, the skills by their IDs, and its drinks
  // Filled by the state listener and expected to be empty at the end. As a set it reports a
  // repeated fault once.
  std::set<std::string> faults;
  int32_t activations = 0;
  bool wasStunned = false;
};

// The templates are filled in before the units are made from them, and the listeners are
// subscribed before the first step, so that the unit's first states are noted too.
Trial::Trial(Kind kind) : kind(kind) {
  using enum UnitType;
  const UnitType types[] = {TYPE_NA, TYPE_MONSTER, TYPE_MANUAL, TYPE_PLAYER, TYPE_BUILDING, TYPE_PET, TYPE_NEUTRALITY};
  const auto tapped = New<Zone::LaunchSkill>(kTapped);
  tapped->AutoLaunch = false;
  UnitInfo& info = Unit(kind, types[kind]);
  info.GuardRange = 5;
  info.HealthPoint = 10'000;
  info.DamageTimeMS = 300;
  // Ten minutes outlast a trial by far, so the dead time does not run out before WhatItCannotDo
  // revives the unit.
  info.DeadTimeMS = 600'000;
  // The rows of kStates count on this: after 100 ms the unit is still spawning, after 700 ms it is
  // done.
  info.SpawnTimeMS = 400;
  info.IsMoveable = kind != Tower;
  info.BaseSkillID = MeleeSkill(kBlow, 10);
  info.Skills->Add(tapped);
  AddAction(kLong, 1500, 1400);
  info.Skills->Add(New<Zone::LaunchSkill>(kLong));
  (*info.Skills)[1]->AutoLaunch = false;
  AddAction(kTapped);
  for (const int32_t id : {kFoe, kMaster}) Unit(id).HealthPoint = 1'000'000;
  Unit(kFoe).BaseSkillID = info.BaseSkillID;
  Item(kPotion).UseInProgressTimeMS = 600;

  // About 49 from the start against a guard range of 5, so no fight disturbs the orders until
  // WhatItCannotDo brings the foe near.
  foe = &Add(kFoe, 2, {55, 55, 0});
  if (kind == Pet) {
    master = &Add(kMaster, 1, {21, 20, 0});
    // A pet is summoned by its master instead of being placed, so the master has to exist first.
    unit = &Required(zone().Summons().summonUnit(*master, zone().Templates()->GetUnit(Pet), "pet", 1, kStart, 0));
  } else {
    unit = kind == Hero ? &AddPlayer(kind, 1, kStart) : &Add(kind, 1, kStart);
  }
  unit->AddItemToEmptyInventory(zone().Templates()->GetItem(kPotion), 1);
  unit->OnActivated.Subscribe([this](InstanceUnit&) { ++activations; });
  unit->OnUseItem.Subscribe([this](auto&&...) { done.insert("drink"); });
  unit->OnLaunchSkill.Subscribe([this](InstanceUnit&, SkillState& skill) { done.insert(std::to_string(skill.ID())); });
  unit->OnStateChanged.Subscribe([this](InstanceUnit&, State*, State& now) {
    done.insert(std::string(now.ClassName()));
    // States that death, a hit or a return bring about by themselves. They are allowed to the dead
    // and the stunned alike.
    const bool isFate = now.Is(StateKind::Dead) || now.Is(StateKind::Damage) || now.Is(StateKind::Rebirth);
    if (unit->IsDead() && !isFate) faults.insert("a corpse begins " + std::string(now.ClassName()));
    // Both the stun before the step and the stun now must hold. A state that begins in the very
    // step in which a stun starts or ends is therefore no fault.
    if (wasStunned && unit->IsStun() && !isFate && !now.Is(StateKind::Stun) && !now.Is(StateKind::Spawn) &&
        !now.Is(StateKind::Forced)) {
      faults.insert("stunned, it begins " + std::string(now.ClassName()));
    }
  });
}

// Brought back to life, it has to fight, to obey or to let itself be steered.
std::string Trial::WhatItCannotDo() {
  // After KillFor the unit may be back already, and then it is left as it is.
  if (unit->IsDead()) unit->Rebirth(100, 100);
  Run(kind == Monster ? 4000 : 1500);
  if (unit->IsDead()) return "return";
  if (kind == Puppet) {
    int32_t ends = 0;
    // Uses a counter of its own, so the check does not depend on the orders of the trial. The
    // puppet has to end the move once and stand at the start.
    dynamic_cast<InstanceManual&>(*unit).QueueMoveTo(kStart, [&] { ++ends; });
    return RunUntil([&] { return ends == 1; }, 6000) && IsAt(kStart) ? "" : "obey";
  }
  if (kind == Hero) {
    const auto axis = New<Zone::UnitAxisAction>(0u);
    axis->distance = 1;
    // The steering has to raise X by more than 1 within two seconds.
    const float x = unit->X();
    Send(*unit, axis);
    return RunUntil([&] { return unit->X() > x + 1; }, 2000) ? "" : "be steered";
  }
  // At 1.5 the foe is well inside the guard range of 5. Monster, Tower and Pet must begin the
  // fight themselves, while the Deer is struck first. Lost health of the foe is the proof.
  foe->Transport({unit->X() + 1.5f, unit->Y(), 0});
  if (kind == Deer) Stagger();
  return RunUntil([&, before = foe->CurrentHP()] { return foe->CurrentHP() < before; }, 12'000) ? "" : "fight";
}

struct Row {
  std::string name;
  std::function<void(Trial&)> begins;
  std::function<bool(Kind)> suits = [](Kind) { return true; };
  // Read for happenings only. It excuses the missing deed of the first order in the forced row,
  // but the end of that order must still be told exactly once.
  bool cutsOrders = false;  // the forced order that runs
};
const auto kWalkers = [](Kind kind) { return kind != Tower; };
const auto kPuppets = [](Kind kind) { return kind == Puppet; };

// Kills the unit now and lets a timer of the zone revive it, so the return happens inside a later
// Run.
void KillFor(Trial& t, int32_t timeMS) {
  t.unit->Kill();
  t.zone().AddTimeDelayMS(timeMS, [unit = Hold(*t.unit)](auto&&...) { unit->Rebirth(100, 100); });
}

// Two forced orders, the second of which is given when the first has ended.
void BeginForcedRow(Trial& t) {
  t.Run(700);
  // The forced idle lasts 1.5 seconds. The deed asks for that state at or after this time, so an
  // idle that is cut short does not pass as carried out.
  const int64_t untilMS = t.zone().PassTimeMS() + 1500;
  const OrderDone first = t.Tell("the first of the row", [&t, untilMS] {
    return t.unit->States().CurrentState()->ClassName() == "ForceStateIdleTime" && t.zone().PassTimeMS() >= untilMS;
  });
  // The second order is entered now although it is queued only when the first one ends. If the
  // first never ends, the second is found without an end as well. It has no deed, since its end
  // alone matters.
  t.unit->QueueUnitAction(ForcedIdle{1.5f}, [&t, first, second = t.Tell("the second of the row", nullptr)] {
    first();
    // Queued from within the end of another order. When death cut the first one, this order may
    // reach a corpse, and its end must still be told once.
    t.unit->QueueUnitAction(ForcedDoAction{"then", 0.3f}, second);
  });
  t.Run(100);
}

// The numbers place the happening in time. "soon back" dies for 500 ms and runs 100, so it is
// still dead for 400 ms more. "returning" is 100 ms past its Rebirth call and "just reborn" 150
// ms.
const Row kStates[] = {
    {"unborn", [](Trial&) {}},
    {"spawning", [](Trial& t) { t.Run(100); }},
    {"asleep", [](Trial& t) { t.unit->Pause(600), t.Run(100); }},
    {"idle", [](Trial& t) { t.Run(700); }},
    {"in a skill", [](Trial& t) { t.Run(700), t.unit->LaunchSkill(kLong, {}), t.Run(100); }},
    {"in a forced row", BeginForcedRow},
    {"fleeing", [](Trial& t) { t.Run(700), t.unit->StartEscape(500, 3), t.Run(100); }, kWalkers},
    {"stunned", [](Trial& t) { t.Run(700), t.unit->TimeLines().SetStunTimeMS(1000), t.Run(100); }},
    {"dead", [](Trial& t) { t.Run(700), t.unit->Kill(), t.Run(100); }},
    {"soon back", [](Trial& t) { t.Run(700), KillFor(t, 500), t.Run(100); }},
    {"just reborn", [](Trial& t) { t.Run(700), KillFor(t, 100), t.Run(250); }},
    {"returning", [](Trial& t) { t.Run(700), KillFor(t, 100), t.Run(200); }},
};

// An order that was accepted is carried out.
void Plain(Trial& t, bool accepted, std::function<bool()> deed) {
  // A refusal fails the test only for a unit that is alive and stunned. Elsewhere it is accepted,
  // and the order is then not followed up.
  EXPECT_TRUE(accepted || t.unit->IsDead() || !t.unit->IsStun());
  if (accepted && t.kind != Pet) t.Tell("the plain order", std::move(deed), false);  // a pet has its master to follow
}
void Force(Trial& t, const ForcedOrder& order, std::function<bool()> deed) {
  // Read before the order is given. A dead unit need not carry out a forced order, but must tell
  // its end within a single step.
  const bool isLate = t.unit->IsDead();
  t.unit->QueueUnitAction(order, t.Tell("the forced order", isLate ? nullptr : std::move(deed)));
  if (!isLate) return;
  t.Step();
  EXPECT_EQ(t.orders.back()->ends, 1);
}
InstanceManual& AsPuppet(Trial& t) {
  // Throws for a unit that is no InstanceManual, so rows that use it are limited by kPuppets.
  return dynamic_cast<InstanceManual&>(*t.unit);
}

// Stun, death and another forced order may cut the forced row. A hit, a drink, and plain or queued
// orders must let it run its full time. Some rows spell out a `suits` that is always true just to
// reach cutsOrders, as the members are filled in order.
const Row kHappenings[] = {
    {"nothing happens", [](Trial&) {}},
    {"it is stunned", [](Trial& t) { t.unit->TimeLines().SetStunTimeMS(1000); }, [](Kind) { return true; }, true},
    {"it is hit", [](Trial& t) { t.Stagger(); }},
    {"it dies", [](Trial& t) { t.unit->Kill(); }, [](Kind) { return true; }, true},
    {"it dies and returns", [](Trial& t) { KillFor(t, 400); }, [](Kind) { return true; }, true},
    {"it is stunned and dies", [](Trial& t) { t.unit->TimeLines().SetStunTimeMS(1000), t.Run(200), t.unit->Kill(); },
     [](Kind) { return true; }, true},
    {"it is to drink", [](Trial& t) { t.unit->UseInventoryItemByType(kPotion, 1); }},
    {"it is to go", [](Trial& t) { Plain(t, t.unit->StartMoveTo(kGoal), [&t] { return t.IsAt(kGoal); }); }, kWalkers},
    {"it is to flee", [](Trial& t) { Plain(t, t.unit->StartEscape(500, 3), t.Does("StateEscape")); }, kWalkers},
    {"it is forced to go", [](Trial& t) { Force(t, ForcedMove{kGoal}, [&t] { return t.IsAt(kGoal); }); }, kWalkers,
     true},
    {"it is forced to act",
     [](Trial& t) {
       Force(t, ForcedDoAction{"bow", 0.3f}, t.Does("ForceStateActionTime"));
     },
     [](Kind) { return true; }, true},
    {"it is forced to cast",
     [](Trial& t) {
       Force(t, ForcedLaunchSkill{kTapped, false}, t.Does(std::to_string(kTapped)));
     },
     [](Kind) { return true; }, true},
    {"it is to go in its turn",
     [](Trial& t) { AsPuppet(t).QueueMoveTo(kGoal, t.Tell("the queued order", [&t] { return t.IsAt(kGoal); })); },
     kPuppets},
    {"it is to cast in its turn",
     [](Trial& t) {
       // Unlike in Force, a queued order keeps its deed even when given to a corpse. It has to
       // wait for the return, and the Run after the rebirth in WhatItCannotDo still polls it.
       AsPuppet(t).QueueLaunchSkill(kTapped, false, t.Tell("the queued order", t.Does(std::to_string(kTapped))));
     },
     kPuppets},
};

TEST(OrdersTest, DeathAndStunComeFirstAndWhatWasAcceptedIsCarriedOutOnce) {
  for (int32_t kind = 1; kind < kKinds; ++kind) {
    for (const Row& state : kStates) {
      for (const Row& happening : kHappenings) {
        if (!state.suits(Kind(kind)) || !happening.suits(Kind(kind))) continue;
        SCOPED_TRACE("template " + std::to_string(kind) + ", " + state.name + ": " + happening.name);
        Trial t{Kind(kind)};
        state.begins(t);
        happening.begins(t);
        t.Run(7000);
        // Comes before the checks below on purpose: it revives the unit and runs on, so an end
        // told late or twice is still counted.
        EXPECT_EQ(t.WhatItCannotDo(), "") << "is what it can't do";
        EXPECT_EQ(t.activations, 1);
        EXPECT_EQ(t.faults, std::set<std::string>());
        for (const auto& order : t.orders) {
          // Matches the name given in BeginForcedRow, so both strings must change together.
          const bool isCut = order->name == "the first of the row" && happening.cutsOrders;
          EXPECT_EQ(order->ends, order->tellsEnd) << order->name;
          EXPECT_TRUE(order->carriedOut || !order->deed || isCut) << order->name;
        }
        EXPECT_EQ(t.TakeErrors(), std::vector<std::string>());
      }
    }
  }
}

TEST(OrdersTest, ASkillOrderThatNothingCanLaunchIsOverUnlessABuffHasTakenTheSkillsForATime) {
  enum Form { Own, Wolf, Stone };  // the last one for good
  for (const Form form : {Own, Wolf, Stone}) {
    const bool isWolf = form == Wolf;
    Trial t(Hero);
    t.Buff(1).UnitChangeSkills = true;
    t.Buff(1).IsEquip = form == Stone;
    t.Buff(1).LifeTimeMS = 1000;
    t.Run(700);
    if (form != Own) {
      t.unit->AddBuff(1, 1);
    } else {
      // Without a buff the skills are simply replaced by an empty list, and nothing will bring
      // them back.
      t.unit->InitSkills(nullptr, New<UnitSkills::Launches>());
    }
    t.unit->QueueUnitAction(ForcedLaunchSkill{kTapped, false}, t.Tell("", t.Does(std::to_string(kTapped))));
    t.Run(500);
    // At 500 ms the buff of 1000 ms still holds, so the Wolf's order waits with 0 ends while the
    // other two are over. At 2000 ms the Wolf has its skills back, has cast once and ended once.
    EXPECT_EQ(t.orders[0]->ends, !isWolf);
    t.Run(1500);
    EXPECT_EQ(t.orders[0]->ends, 1);
    EXPECT_EQ(t.orders[0]->carriedOut, isWolf);
  }
}

// A guide who returns half a second after his death, and the scenes that begin at the opening and at that return.
class SceneOrdersTest : public ZoneTest {
 protected:
  SceneOrdersTest() {
    Unit(Puppet).RebirthTimeMS = 500;
    SceneUnit("Guide", Puppet, 1, {10, 10, 0});
  }
  // Adds the guide as the unit that the order is for, so callers pass only the other fields.
  static Any Order(const char* name, std::vector<Scripts::FieldValue> fields) {
    fields.push_back({"Unit", Scripts::Node("UnitValue.Editor", {{"EditorName", "Guide"}})});
    return Scripts::Node(name, fields);
  }
  static Any Say(const char* order, const char* line) {
    return Order(order, {{"ActionName", line}, {"TimeSEC", 1.0f}});
  }
  void On(const char* trigger, const Any& action, int32_t delayMS = 0) {
    const auto script = Scripts::EventOf({.triggers = {Scripts::Node(trigger)}, .actions = {action}});
    const auto event = New<Editor::ZoneEvent>();
    // The current count serves as the name, so events are called "0", "1" and so on without
    // clashing.
    event->Name = std::to_string(Scene->Events->Count());
    event->DelayTimeMS = delayMS;
    event->Triggers->Datas = script->EventTriggers();
    event->Actions->Datas = script->EventActions();
    Scene->Events->Add(event);
  }
  InstanceUnit& Guide() { return *zone().Objects().GetUnitByName("Guide"); }
  std::string SaidWhenKilledAfter(int32_t timeMS) {
    RunFor(timeMS);
    Guide().Kill();
    // Leaves room for the return after 500 ms and for a whole row begun anew, which takes 1 + 3 +
    // 1 + 1 = 6 seconds.
    RunFor(12'000);
    std::string said;
    for (const auto& act : Posted<Zone::UnitDoActionEvent>()) said += act->ActionName.value_or("");
    return said;
  }
};

TEST_F(SceneOrdersTest, AForcedSceneEndsWithItsActorsLife) {
  const auto say = [](const char* line) { return Say("ForceUnitDoAction", line); };
  On("SceneInitialized",
     Order("ForceUnitControlQueue", {{"Actions", Scripts::ListOf({say("1"), say("2"), say("3")})}}));
  // Each line lasts a second, so "2" begins at 1000 ms and is cut by the death at 1500. "3" must
  // not follow, not even after the return.
  EXPECT_EQ(SaidWhenKilledAfter(1500), "12");
}

TEST_F(SceneOrdersTest, ASceneThatIsBegunAnewAtAReturnIsNotMixedWithTheOldOne) {
  const auto say = [](const char* line) { return Say("ManualUnitDoClientAction", line); };
  const Any wait = Scripts::Node("ManualUnitWaitCommandAction", {{"WaitTimeSEC", 3.0f}});
  const Any row = Order("ManualUnitControlQueue", {{"Actions", Scripts::ListOf({say("1"), wait, say("2"), say("3")})}});
  On("SceneInitialized", row);
  On("GenericUnitRebirth", row);
  // The death at 2000 ms falls into the wait, after the first "1". The row begun at the return
  // says "123". Had the old row lived on, its "2" and "3" would appear too.
  EXPECT_EQ(SaidWhenKilledAfter(2000), "1123");
}

TEST_F(SceneOrdersTest, OrdersDoNotKeepACorpseFromReturning) {
  // Nine orders, from 400 to 3600 ms. After the death at 500 the one at 800 finds a corpse, and
  // the guide, due back at 1000, must be alive at 1500.
  for (int32_t timeMS = 400; timeMS < 4000; timeMS += 400) {
    On("SceneInitialized", Order("ForceUnitIdleAction", {{"TimeSEC", 0.1f}}), timeMS);
  }
  RunFor(500);
  Guide().Kill();
  RunFor(1000);
  EXPECT_FALSE(Guide().IsDead());
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
