/*
 * Checks the order in which a scene notifies its components, first in small scripted scenes and
 * then under seeded random change. The fixture's probes write the calls they get into a list that
 * the tests compare and empty. Turmoil goes further: its probes judge each call against a record
 * of what they were told before, then change the scene from inside that call, so that
 * notifications nest. Frames run when the engine is stepped.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/frame/frame_time.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

struct LifeCycleTest : testing::Test {
  // Notes the calls whose names `wanted` holds, as "object call".
  Ref<Probe> Watch(const Ref<SceneObject>& object, std::string wanted, int32_t order = 0) {
    return object->Add<Probe>(
        [this, wanted](Probe& probe, const std::string& call) {
          if (wanted.find(call) != std::string::npos) calls.push_back(probe.Name() + " " + call);
        },
        order);
  }
  Texts Take() { return std::exchange(calls, {}); }

  // Declared before the engine and so destroyed after it, which leaves a list to write to if
  // probes are told something while the engine goes down.
  Texts calls;
  TestEngine engine;
};

TEST_F(LifeCycleTest, StartsByCreationAndUpdatesByExecutionOrder) {
  Watch(SceneObject::Create("script"), "start update", 10);
  Watch(SceneObject::Create("pump"), "start update");
  engine.Step();
  EXPECT_EQ(Take(), (Texts{"script start", "pump start", "pump update", "script update"}));
  Watch(SceneObject::Create("later"), "update");
  engine.Step();
  EXPECT_EQ(Take(), (Texts{"pump update", "later update", "script update"}));
}

TEST_F(LifeCycleTest, RunsOnlyBelowActiveAncestors) {
  const auto parent = SceneObject::Create("parent");
  parent->SetActive(false);
  const auto child = SceneObject::Create("child", parent->GetTransform());
  Watch(child, "create enable start update disable pause blur");
  engine.Step();
  Application::SetFocused(false);
  EXPECT_EQ(Take(), Texts{"child create"});
  EXPECT_FALSE(SceneObject::Find("child"));

  // Out from under the inactive parent the child is enabled and gets its one start; when it is
  // switched on again later it is enabled anew but not started anew.
  child->GetTransform()->SetParent(nullptr);
  engine.Step();
  Application::SetPaused(true);
  child->GetTransform()->SetParent(parent->GetTransform());
  parent->SetActive(true);
  engine.Step();
  EXPECT_EQ(Take(), (Texts{"child enable", "child start", "child update", "child pause", "child disable",
                           "child enable", "child update"}));
  EXPECT_EQ(SceneObject::Find("parent/child"), child);
  EXPECT_FALSE(SceneObject::Find("/child"));
}

TEST_F(LifeCycleTest, DestroyEndsTheCallsAtOnceAndTheObjectAtTheEndOfTheFrame) {
  const auto doomed = SceneObject::Create("doomed");
  const auto child = SceneObject::Create("child", doomed->GetTransform());
  const auto saved = SceneObject::Create("saved", doomed->GetTransform());
  SceneObject::Create("killer")->Add<Probe>([&](Probe&, const std::string& call) {
    if (call == "late") calls.push_back(Alive(child) ? "alive" : "gone");
    if (call != "update") return;
    Destroy(doomed);
    saved->GetTransform()->SetParent(nullptr);
  });
  // Added after the killer's probe, so the killer updates first and its Destroy keeps this probe
  // from getting an update at all.
  const auto probe = Watch(child, "update late disable destroy");
  engine.Step(2);
  EXPECT_EQ(Take(), (Texts{"child disable", "alive", "child destroy", "gone"}));
  EXPECT_FALSE(Alive(probe) || probe->Owner() || child->GetTransform());
  EXPECT_TRUE(Alive(saved));
  EXPECT_THROW(child->Add<Component>(), InvalidOperationError);
  EXPECT_THROW(Destroy(saved->GetTransform()), InvalidOperationError);
}

TEST_F(LifeCycleTest, AFailingNotificationIsLoggedAndTheFrameGoesOn) {
  const auto failing =
      SceneObject::Create("a")->Add<Probe>([](Probe&, const std::string& call) { throw IOError(call); });
  Watch(SceneObject::Create("b"), "update");
  engine.Step();
  DestroyNow(failing);
  EXPECT_EQ(Take(), Texts{"b update"});
  EXPECT_EQ(engine.TakeFailures().size(), 9u);
  EXPECT_FALSE(Alive(failing));
}

// Components that create, switch, move and destroy each other in every notification, and a judge of what each is told.
class Turmoil {
 public:
  explicit Turmoil(unsigned seed) : random_(seed) {}

  void Spawn() {
    const Ref<Probe> other = Pick();
    Ref<SceneObject> object = other && Draw(3) == 0 ? other->Owner() : nullptr;
    if (!object) object = SceneObject::Create("", other && Draw(2) ? other->GetTransform() : nullptr);
    // Judge comes first so that the record is up to date before Meddle sets off further calls,
    // which may reach this same probe.
    object->Add<Probe>([this](Probe& probe, const std::string& call) { Judge(probe, call), Meddle(probe); }, Draw(3));
  }
  void Calm() { calm_ = true; }

  struct Record {
    bool enabled = false;
    bool started = false;
    bool destroyed = false;
    int64_t lastUpdate = 0;
  };
  std::map<int32_t, Record> records;
  std::map<std::string, int> counts;
  std::vector<Ref<Probe>> all;

 private:
  int Draw(int below) { return static_cast<int>(random_() % static_cast<unsigned>(below)); }
  Ref<Probe> Pick() {
    std::erase_if(all, [](const Ref<Probe>& probe) { return !Alive(probe); });
    return all.empty() ? nullptr : all[random_() % all.size()];
  }

  void Judge(Probe& probe, const std::string& call) {
    ++counts[call];
    EXPECT_EQ(call == "create", !records.contains(probe.Id())) << call;
    Record& record = records[probe.Id()];
    EXPECT_TRUE(!record.destroyed && probe.Owner()) << call;
    if (call == "create") return all.push_back(RefTo(&probe));
    if (call == "enable" || call == "disable") {
      // The exchange makes the two calls alternate, starting with enable: a second enable in a row
      // finds true already there and fails.
      EXPECT_NE(std::exchange(record.enabled, call == "enable"), call == "enable");
      return;
    }
    // Here destroy must find the probe disabled, and the calls that remain must find it enabled.
    EXPECT_EQ(record.enabled, call != "destroy") << call;
    if (call == "destroy") return void(record.destroyed = true);
    EXPECT_FALSE(probe.IsRetired()) << call;
    // A probe's start must come once, ahead of its first fixed, update, late or gui.
    EXPECT_EQ(std::exchange(record.started, true), call != "start") << call;

    const int phase = call == "start" ? 0 : call == "fixed" ? 1 : call == "update" ? 2 : call == "late" ? 3 : 4;
    // Turns must rise strictly by frame, phase, order and id: after (5, 2, 0, 9), (5, 2, 1, 3)
    // passes and (5, 2, 0, 4) fails. Starts are only held to come before the first other phase of
    // their frame, and do not move lastTurn_.
    const auto turn = std::tuple(FrameTime::Frame(), phase, probe.ExecutionOrder(), probe.Id());
    if (phase == 0) {
      EXPECT_TRUE(std::get<0>(lastTurn_) < FrameTime::Frame());
    } else {
      EXPECT_LT(std::exchange(lastTurn_, turn), turn);
    }
    if (call == "update") record.lastUpdate = FrameTime::Frame();
  }

  static Routine MeddleAfter(Turmoil* self, Probe* probe, Wait wait) {
    co_await wait;
    // The probe is held by a bare pointer, so the routine must not be resumed once its probe is
    // retired.
    EXPECT_FALSE(probe->IsRetired());
    self->Meddle(*probe);
  }

  void Meddle(Probe& self) {
    const Ref<Probe> other = Draw(3) == 0 ? RefTo(&self) : Pick();
    // What is done below can notify probes that meddle in turn; this lets at most five levels
    // nest.
    if (calm_ || depth_ > 4 || !Alive(other)) return;
    ++depth_;
    // Of the 24 draws, 0 to 9 change something, 10 to 15 spawn while `all` holds fewer than 30,
    // and 16 to 23 do nothing.
    switch (Draw(24)) {
      case 0:
        Destroy(other);
        break;
      case 1:
        Destroy(other->Owner(), 0.02f * static_cast<float>(Draw(3)));
        break;
      case 2:
        DestroyNow(other);
        break;
      case 3:
        DestroyNow(other->Owner());
        break;
      case 4:
        other->SetEnabled(Draw(3) > 0);
        break;
      case 5:
        other->Owner()->SetActive(Draw(3) > 0);
        break;
      case 6:
        other->GetTransform()->SetParent(nullptr);
        break;
      case 7:
        other->StartRoutine(MeddleAfter(this, other.get(), Wait::NextFrame()));
        break;
      case 8:
        other->StartRoutine(MeddleAfter(this, other.get(), Draw(2) ? Wait::FixedStep() : Wait::EndOfFrame()));
        break;
      case 9:
        Tween::Move(other->GetTransform(), {}, Pace::Over(0))->Then([this, other] { Meddle(*other); });
        break;
      case 10:
      case 11:
      case 12:
      case 13:
      case 14:
      case 15:
        if (all.size() < 30) Spawn();
    }
    --depth_;
  }

  std::mt19937 random_;
  std::tuple<int64_t, int, int32_t, int32_t> lastTurn_;
  int depth_ = 0;
  bool calm_ = false;
};

TEST(TurmoilTest, OrderAndLifeCycleHoldWhileComponentsMeddleInEveryPhase) {
  for (unsigned seed = 1; seed <= 4; ++seed) {
    // Must outlive the engine, whose probes call back into it.
    Turmoil turmoil(seed);
    TestEngine engine;
    for (int frame = 0; frame < 100; ++frame) {
      for (int i = 0; i < 3; ++i) turmoil.Spawn();
      engine.Step();
    }
    turmoil.Calm();
    // Gives put-off destructions and waiting routines time to run out before the last frame is
    // compared.
    engine.Step(4);
    for (const Ref<Probe>& probe : turmoil.all) {
      EXPECT_EQ(turmoil.records[probe->Id()].lastUpdate == FrameTime::Frame(), probe->IsRunning());
    }
    EXPECT_EQ(engine.TakeFailures(), Texts{});
    engine.Restart();
    EXPECT_EQ(turmoil.counts["create"], turmoil.counts["destroy"]);
    // The loop alone spawns 300, so a higher count proves that Meddle spawned some as well.
    EXPECT_GT(turmoil.counts["create"], 300);
    EXPECT_GT(turmoil.counts["gui"], 100);
  }
}

}  // namespace
}  // namespace QuarnCore::Engine
