/*
 * Tests a node step by step on a manual clock, without sockets: frames sent to a Line are decoded
 * straight into a mirror, and the mirror's actions go straight back to the node. Calls to the node
 * take effect in an update, so several made before one Step meet in it. The largest test plays
 * many short stories of entering, leaving, losing and killing, and compares the node with Ann, a
 * small model of the rules. The others look at what a returning client sees, at spells on hidden
 * units, at input when a line is lost, and at failed or double entries.
 */
#include <gtest/gtest.h>

#include <set>

#include "support/zone_node/test_node.h"
#include "zone/data/messages/system_messages.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/slave_factory.h"
#include "zone/mirror/spell/layer_spell.h"

// A player is in by one line and one unit, whatever his host does with his lines and the zone with his unit.
namespace QuarnCore::Game3D::Host {
namespace {

constexpr int32_t kHero = 1, kDummy = 2, kStepMS = 33, kNobody = -1;

// One of Ann's connections, with the client at its other end.
struct Line : HostPlayer, Slave::ILayerZoneListener {
  explicit Line(const Ref<Editor::EditorTemplates>& data)
      : HostPlayer("ann"), data(data), codec(data->Templates(), true) {}
  ~Line() override { Forget(); }

  // What still waits in `pending` is dropped here, so it isn't left over for a later player on
  // this line.
  void OnPlayerDisposed() override {
    HostPlayer::OnPlayerDisposed();
    pending.clear();
  }
  // One call may bring several frames, each a length of 4 bytes and a message, and the decoder
  // leaves the stream at the next one. The first call must begin with ClientEnterScene, because
  // `copy` is null until Welcome makes it. After all frames the mirror gets a single update of 33
  // ms; an empty span runs just that update.
  void Deliver(std::span<const uint8_t> frames) override {
    IO::MemoryStream stream;
    stream.Write(frames);
    stream.SetPosition(0);
    while (stream.Position() < stream.Length()) {
      stream.SetPosition(stream.Position() + 4);  // the length
      Ref<Object> message;
      ASSERT_TRUE(codec.doDecode(stream, message));
      if (As<Zone::ClientEnterScene>(message)) Welcome();
      copy->ProcessMessage(As<Protocol::IMessage>(message));
    }
    copy->BeginUpdate(kStepMS);
    copy->Update();
  }
  void SendAction(const Ref<Zone::Action>& action) override { from_client(action); }

  // Starts from an empty mirror at each welcome, so that what a test finds after a return was sent
  // anew and isn't left from before.
  void Welcome() {
    Forget();
    copy = Slave::ZoneSlaveFactory::Factory().CreateClientZoneLayer(data, this);
    copy->ActorSyncMode = Zone::SyncMode::ForceByServer;
  }
  void Forget() const {
    if (copy) copy->Dispose();
  }

  const Ref<Editor::EditorTemplates> data;
  GameData::BattleCodec codec;
  Ref<Slave::LayerZone> copy;
};

enum Deed { Enter, Leave, LeaveUnit, Lose, Return, Remove, Replace, Kill };
struct Happening {
  const char* name;
  Deed deed;
  // An index into the two lines of Play. It stays kNobody for what happens to the unit itself,
  // which no line asks for.
  int32_t line = kNobody;
};
using Story = std::vector<Happening>;
// The first entry has to stay first, as the stories of the main test begin with it.
const Story kHappenings = {{"phone enters", Enter, 0},
                           {"tablet enters", Enter, 1},
                           {"phone leaves", Leave, 0},
                           {"tablet leaves", Leave, 1},
                           {"phone leaves its unit", LeaveUnit, 0},
                           {"tablet leaves its unit", LeaveUnit, 1},
                           {"phone is lost", Lose, 0},
                           {"tablet is lost", Lose, 1},
                           {"phone comes back", Return, 0},
                           {"tablet comes back", Return, 1},
                           {"the unit is removed", Remove},
                           {"the unit is replaced", Replace},
                           {"the unit is killed", Kill}};

// How it has to be.
struct Ann {
  // Whether a call succeeds.
  bool Do(const Happening& now) {
    // Before anybody is in, `own` is also true for the happenings without a line, but those cases
    // don't look at it. For the others `now.line` is 0 or 1, so `own` means that this very line is
    // in.
    const bool in = line != kNobody, own = line == now.line;
    switch (now.deed) {
      case Enter:
        // Refused even to the line that is in: "phone enters" twice gives "+-".
        if (in) return false;
        // A new unit is made only if there is none. After the phone enters and leaves its unit,
        // the tablet that enters takes over that unit, dead or alive, and no second one appears.
        alive |= !unit;
        unit = true;
        line = now.line;
        lost = false;
        return true;
      case Leave:
      case LeaveUnit:
        if (!own) return false;
        // Leaving takes the unit out of the zone, while LeaveUnit frees the line and lets the unit
        // stand.
        if (now.deed == Leave) unit = alive = false;
        line = kNobody;
        return true;
      case Lose:
        // A lost line is still the one that is in, and can still leave. The mark only tells
        // CheckClient not to expect steering from it.
        lost |= own;
        return own;
      case Return:
        // Needs a player who is in, but no loss before it: the tablet may come back while the
        // phone is still connected, and takes its place.
        if (!in) return false;
        line = now.line;
        lost = false;
        return true;
      case Replace:
        // Also turns a dead unit into a living one. Where there is none, nothing is added, just as
        // in the node's task.
        alive = unit;
        return true;
      case Remove:
        // The line stays in although its unit is gone, so a later Enter is refused and a later
        // Leave succeeds.
        unit = false;
        [[fallthrough]];
      case Kill:
        alive = false;
        return true;
    }
    return false;
  }

  int32_t line = kNobody;  // that is in
  bool lost = false;
  bool unit = false;  // also a dead one
  bool alive = false;
};

struct PlayerLinesTest : testing::Test {
  PlayerLinesTest() {
    t.Unit(kHero, TestZone::UnitType::TYPE_PLAYER).BodySize = 0;
    t.Unit(kHero).RebirthTimeMS = 0;
    // Long enough that a body is still there during a story, whose three steps take 99 ms, and
    // short enough that it is gone after the wait at the end of Play.
    t.Unit(kHero).DeadTimeMS = 300;
    t.Unit(kDummy);
    t.Prepare();
  }

  Ref<SteppedNode> StartNode() {
    nodes.push_back(New<SteppedNode>(New<QuietServer<>>(), t.DataRoot, ZoneNodeConfig()));
    nodes.back()->Start(t.Scene, nullptr);
    // Carries the start through, as callers reach into the zone at once.
    Step();
    return nodes.back();
  }
  void Step(int32_t steps = 1) {
    for (; steps > 0; --steps) {
      // The clock moves before the nodes are updated, and only once for all of them, so two nodes
      // in one test share the same time.
      clock.AdvanceMS(kStepMS);
      for (const auto& node : nodes) node->Update();
    }
  }
  void StopNodes() {
    for (const auto& node : nodes) node->Stop();
    Step();
    // An error left in a node fails the test, so a test that provokes one has to take it out
    // before this.
    for (const auto& node : nodes) EXPECT_EQ(node->errors, std::vector<std::string>());
    nodes.clear();
  }
  // The record names no player, as a host's own may.
  AddUnit Hero() {
    return ObjectRegistry::UnitRecord(t.DataRoot->Templates()->GetUnit(kHero), {}, 1, 1, {20, 20, 0}, 0);
  }

  // Adds one sign to `outcomes` when the node answers, which may be in a later step, so the string
  // must live until then. What happens to the unit adds '+' even when there is no unit, as Ann
  // also counts it as a success.
  void Do(SteppedNode& node, const Happening& now, const Ref<HostPlayer>& line, std::string& outcomes) {
    const auto done = [&](auto&) { outcomes += '+'; };
    const auto failed = [&](auto&) { outcomes += '-'; };
    switch (now.deed) {
      case Enter:
        return node.PlayerEnter(line, Hero(), done, failed);
      case Leave:
      case LeaveUnit:
        return node.PlayerLeave(line, done, failed, now.deed == LeaveUnit);
      case Lose:
        return node.PlayerDisconnect(line, done, failed);
      case Return:
        return node.PlayerReconnect(line, done, failed);
      default:
        // `deed` is copied because `now` may be a temporary that is gone by the time the step runs
        // the task.
        node.QueueTask([&, deed = now.deed] {
          outcomes += '+';
          InstancePlayer* const unit = node.Zone()->Objects().GetPlayerByUUID("ann");
          if (!unit) return;
          if (deed == Kill) return unit->Kill();
          unit->RemoveFromParent();
          if (deed == Remove) return;
          AddUnit another = Hero();
          // Set by hand, because Hero leaves the name out and this unit goes to the zone directly.
          // Without it the lookup by "ann" wouldn't find the new unit.
          another.player_uuid = "ann";
          node.Zone()->Objects().AddUnit(another);
        });
    }
  }

  // Plays one story on the node and on the model side by side. With `stepwise` each call is
  // settled before the next; without it all of them meet in one update and must still come out the
  // same.
  void Play(const Story& story, bool stepwise, bool views) {
    std::string name = FormatText("{0}, {1}", stepwise ? "step by step" : "in one step", views ? "views" : "no views");
    for (const Happening& now : story) name += std::string(", ") + now.name;
    const testing::ScopedTrace trace(__FILE__, __LINE__, name);

    const Ref<SteppedNode> node = StartNode();
    node->SetEnableAOI(views);
    ObjectRegistry& objects = node->Zone()->Objects();
    // The one unit that is not Ann's; it is the 1 in the counts below.
    objects.AddUnit(kDummy, "", 2, 1, {22, 20, 0}, 0);
    const Ref<Line> lines[] = {New<Line>(t.DataRoot), New<Line>(t.DataRoot)};
    Ann ann;
    std::string outcomes, expected;
    for (const Happening& now : story) {
      Do(*node, now, now.line == kNobody ? nullptr : lines[now.line], outcomes);
      expected += ann.Do(now) ? '+' : '-';
      if (stepwise) Step();
    }
    // 33 steps, or 1089 ms, which outlast the 300 ms of a dead body. That is why the count below
    // goes by `alive` and not by `unit`.
    Step(1100 / kStepMS);

    EXPECT_EQ(outcomes, expected);
    EXPECT_EQ(objects.AllUnitsCount(), 1 + ann.alive);
    for (int32_t i = 0; i < 2; ++i) {
      // With nobody in, `ann.line` is -1 and equals neither index, so both lines have to be free.
      // A line that is lost but not replaced still counts as in.
      EXPECT_EQ(lines[i]->BindingPlayer() != nullptr, ann.line == i) << i;
      EXPECT_EQ(lines[i]->life.ends_with("connected "), ann.line == i) << i;
    }
    if (ann.line != kNobody) {
      CheckClient(*node, *lines[ann.line], ann);
      // Works for a lost line too, and takes along a unit that is still there, so only the dummy
      // remains.
      node->PlayerLeave(lines[ann.line], nullptr, nullptr);
      Step();
      EXPECT_EQ(objects.AllUnitsCount(), 1);
    }
    EXPECT_EQ(node->PlayerCount(), 0);
    StopNodes();
  }

  void CheckClient(SteppedNode& node, Line& line, const Ann& ann) {
    std::set<uint32_t> there, seen;
    for (const InstanceUnit* unit : node.Zone()->Objects().AllUnits()) there.insert(unit->ID());
    for (const auto& object : line.copy->Objects().Objects()) seen.insert(object->ObjectID());
    // Equal sets rule out both a missing unit and one that should be gone. The mirror's side holds
    // objects of all kinds, so this needs a zone with nothing but units in it.
    EXPECT_EQ(seen, there);
    if (!ann.alive) return;

    const Ref<InstancePlayer> unit = node.GetPlayer("ann");
    EXPECT_EQ(unit.get(), node.Zone()->Objects().GetPlayerByUUID("ann"));
    ASSERT_EQ(line.copy->ActorID(), unit->ID());
    // A lost line doesn't steer, so the check of movement is left out for it.
    if (ann.lost) return;
    const Vector3 before = unit->Position();
    line.copy->Actor()->SendReady();
    // Pushes the stick for ten steps, 330 ms, to show that actions from this line reach the very
    // unit that the zone holds.
    for (int32_t i = 0; i < 10; ++i) {
      line.copy->Actor()->SendUnitAxisAngle(0, 1, 0);
      Step();
    }
    EXPECT_GT(Vector3::Distance(before, unit->Position()), 0.2f);
  }

  ManualClock clock;
  TestZone t;
  std::vector<Ref<SteppedNode>> nodes;
};

// Plays 1 story of one happening, 13 of two and 169 of three, each in four ways: 732 in all.
// Shorter stories come before those that extend them, and the test stops soon after a failure, so
// the first report is close to the shortest story that fails.
TEST_F(PlayerLinesTest, WhateverHappensOneLineSpeaksForOneUnit) {
  for (const bool stepwise : {true, false}) {
    for (const bool views : {true, false}) {
      Story story = {kHappenings[0]};
      Play(story, stepwise, views);
      for (const Happening& second : kHappenings) {
        story = {kHappenings[0], second};
        Play(story, stepwise, views);
        for (const Happening& third : kHappenings) {
          story = {kHappenings[0], second, third};
          Play(story, stepwise, views);
          if (HasFailure()) return;
        }
      }
    }
  }
}

// Also what the records of his own unit and of the others have no field for.
TEST_F(PlayerLinesTest, WhoComesBackSeesWhatHasHappenedMeanwhile) {
  constexpr int32_t kStrike = 10, kBuff = 11, kMissile = 12, kLightning = 13;
  t.Unit(kHero).RebirthTimeMS = 1000;
  // The template says 9000 here and for the buff, while the hero gets 2000 of each below. A client
  // that fell back on the template would show the wrong time.
  t.Skill(kStrike).CoolDownMS = 9000;
  t.Unit(kHero).BaseSkillID = New<Zone::LaunchSkill>(kStrike);
  t.Buff(kBuff).LifeTimeMS = 9000;
  t.Spell(kMissile).MType = SpellTemplate::MotionType::Missile;
  t.Spell(kLightning).MType = SpellTemplate::MotionType::SeekerSelectTarget;
  for (const bool views : {true, false}) {
    const Ref<SteppedNode> node = StartNode();
    node->SetEnableAOI(views);
    InstanceUnit& other = *node->Zone()->Objects().AddUnit(kDummy, "", 2, 1, {22, 20, 0}, 0);
    const Ref<Line> phone = New<Line>(t.DataRoot), tablet = New<Line>(t.DataRoot);
    node->PlayerEnter(phone, Hero(), nullptr, nullptr);
    Step(2);

    const Ref<InstancePlayer> hero = node->GetPlayer("ann");
    hero->SetGuard(true, true);
    hero->Skills().StartSkillCD(kStrike, 2000);
    AddBuff shorter;
    shorter.template_ = t.DataRoot->Templates()->GetBuff(kBuff);
    shorter.lifeTimeMS = 2000;
    hero->Buffs().AddBuff(shorter);
    // Both spells get the same target and outlast the test, so what differs at the end comes from
    // their kind of motion alone.
    const auto cast = [&](int32_t id) {
      t.Spell(id).LifeTimeMS = 9000;
      AddSpell spell;
      spell.template_ = t.DataRoot->Templates()->GetSpell(id);
      spell.launch = TestZone::Launch(id);
      spell.sender = spell.launcher = hero.get();
      spell.target_obj_id = other.ID();
      spell.startPos = {20, 30, 0};
      return node->Zone()->Objects().AddSpell(spell)->ID();
    };
    const uint32_t missile = cast(kMissile), lightning = cast(kLightning);
    // The states are put on before the tablet has any mirror, so it can't have watched them begin
    // and must be told of them when it comes.
    other.TimeLines().SetSilentTimeMS(9000);
    other.Components().GetOrAddComponentAs<ZeroGravityFlyComponent>()->Start(0, 0, 3);
    Step(2);
    other.Pause(true, 0);
    other.TimeLines().SetStunTimeMS(9000);
    Step();
    node->PlayerReconnect(tablet, nullptr, nullptr);
    Step(10);

    const Slave::LayerPlayer& actor = *tablet->copy->Actor();
    EXPECT_TRUE(actor.IsGuard);
    const SkillState& skill = *hero->Skills().GetSkillState(kStrike);
    EXPECT_EQ(actor.GetSkillState(kStrike)->FullCDTimeMS(), 2000);
    // Compared with the host's running state and not with a fixed number, since time has gone on
    // after the cooldown began.
    EXPECT_EQ(actor.GetSkillState(kStrike)->PassTimeMS(), skill.PassTime());
    const BuffState& buff = *hero->Buffs().GetBuffByID(kBuff);
    EXPECT_EQ(actor.GetBuff(kBuff)->LeftTimeMS(), buff.LifeTimeMS() - buff.PassTimeMS());
    const auto seen = tablet->copy->Objects().GetUnit(other.ID());
    EXPECT_TRUE(seen->IsSilent() && seen->IsStun() && seen->IsPaused() && seen->IsZeroGravityFly());
    const auto target = [&](uint32_t id) {
      const auto spell = tablet->copy->Objects().GetObject<Slave::LayerSpell>(id);
      // Notes a spell that is absent as a failure of its own, so that the null expected for the
      // lightning can't come from a spell that was never sent.
      EXPECT_TRUE(spell) << id;
      return spell ? spell->Target : nullptr;
    };
    EXPECT_EQ(target(missile), seen);
    EXPECT_EQ(target(lightning), nullptr);  // which stays where it struck

    hero->Kill();
    Step(500 / kStepMS);
    node->PlayerReconnect(phone, nullptr, nullptr);
    Step(250 / kStepMS);
    // The phone returns after 15 steps, 495 ms, with about 505 of the 1000 ms left. Seven steps
    // later 231 ms of these are gone, so the share is near one half, whether it counts what has
    // passed or what is left. Measured against the full 1000 ms it would be about 0.73 or 0.27 and
    // fail.
    EXPECT_NEAR(phone->copy->Actor()->GetDeadTimeCD(), 0.5, 0.1);  // of the second half
    StopNodes();
  }
}

TEST_F(PlayerLinesTest, ARingIsSeenAroundWhoeverHasJustCome) {
  using enum SpellTemplate::MotionType;
  constexpr int32_t kRing = 10;
  t.Spell(kRing).LifeTimeMS = 9000;
  t.Spell(kRing).BodyVoxelAnchor = SpellTemplate::VoxelAnchor::Flooring;
  AddSpell ring;
  ring.template_ = t.DataRoot->Templates()->GetSpell(kRing);
  ring.launch = TestZone::Launch(kRing);
  t.DataRoot->Templates()->RegistSnData(ring.launch);
  for (const auto motion : {Binding, BindingTarget}) {
    t.Spell(kRing).MType = motion;
    const Ref<SteppedNode> node = StartNode();
    const Ref<Line> line = New<Line>(t.DataRoot);
    node->PlayerEnter(line, Hero(), nullptr, nullptr);
    Step(2);
    // Has to follow the steps that bring the welcome, because Welcome makes the mirror and sets
    // another mode.
    line->copy->ActorSyncMode = Zone::SyncMode::MoveByClient_PreSkillByClient;

    for (const bool isHidden : {false, true}) {
      InstanceUnit& bearer = *node->Zone()->Objects().AddUnit(kDummy, "", 2, 1, {22, 20, 0}, 0);
      // Hidden before the next step, so the client never gets to know this unit. The ring must
      // reach it all the same.
      if (isHidden) bearer.TimeLines().SetInvisibleTimeMS(9000);
      ring.sender = ring.launcher = &bearer;
      ring.target_obj_id = bearer.ID();
      ring.startPos = bearer.Position();
      const uint32_t id = node->Zone()->Objects().AddSpell(ring)->ID();
      Step(2);
      const auto seen = line->copy->Objects().GetObject<Slave::LayerSpell>(id);
      ASSERT_TRUE(seen);
      EXPECT_EQ(line->copy->Objects().GetUnit(bearer.ID()) == nullptr, isHidden);
      // Compares the place on the ground and leaves the height out. For a hidden bearer only the
      // presence of the ring is checked.
      EXPECT_TRUE(isHidden || Vector2(seen->Position()) == Vector2(22, 20)) << seen->Position().ToString();
    }
    StopNodes();
  }
}

TEST_F(PlayerLinesTest, ALostLineLetsGoOfTheStickAndOfNothingElse) {
  // The order counts: `doing <= Jump` below picks the two that are done with the stick held.
  enum Doing { Run, Jump, WalkToPlace, Climb };
  for (const Doing doing : {Run, Jump, WalkToPlace, Climb}) {
    for (const bool replaced : {false, true}) {  // by a new line, without word of the loss
      const Ref<SteppedNode> node = StartNode();
      const Ref<Line> line = New<Line>(t.DataRoot), next = New<Line>(t.DataRoot);
      node->PlayerEnter(line, Hero(), nullptr, nullptr);
      Step(2);
      Slave::LayerPlayer& actor = *line->copy->Actor();
      actor.SendReady();
      Step(2);
      const Ref<InstancePlayer> hero = node->GetPlayer("ann");
      if (doing == Jump) actor.SendJump(0, 1, 6, 10);
      if (doing == WalkToPlace) actor.SendUnitAttackMoveTo({24, 20, 0}, false);
      if (doing == Climb) actor.SendCustomAction("climb");
      for (int32_t i = 0; i < 4; ++i) {
        if (doing <= Jump) actor.SendUnitAxisAngle(0, 1, 0);
        Step();
      }
      // A last push with no step after it, so that it and the loss are handled in the same update.
      // The push must not set him running again afterwards.
      if (doing <= Jump) actor.SendUnitAxisAngle(0, 1, 0);
      line->Deliver({});  // so the last that he sends comes in the same step
      replaced ? node->PlayerReconnect(next, nullptr, nullptr) : node->PlayerDisconnect(line, nullptr, nullptr);
      Step(2);
      const Vector2 place(hero->Position());
      Step(30);
      // He has to stand still for 30 steps, 990 ms, after the line went. The walk to a place is an
      // order that needs no further input, so it goes on from (20, 20) until it ends at (24, 20).
      EXPECT_EQ(Vector2(hero->Position()), doing == WalkToPlace ? Vector2(24, 20) : place) << doing << replaced;
      EXPECT_NE(hero->CurrentActionStatus(), UnitActionStatus::Move) << doing << replaced;
      // The climb must last through the loss, and none of the others may end in that state.
      EXPECT_EQ(hero->CurrentActionStatus() == UnitActionStatus::ClientCustom, doing == Climb) << replaced;
      StopNodes();
    }
  }
}

TEST_F(PlayerLinesTest, ALineThatCanNotBeBoundLeavesTheOldOneIn) {
  // Fails at the moment when the node binds it, which is after the old line was already in.
  struct Broken : HostPlayer {
    using HostPlayer::HostPlayer;
    void OnPlayerConnected(PlayerClient&) override { throw Exception("no line"); }
  };
  const Ref<SteppedNode> node = StartNode();
  const Ref<HostPlayer> line = New<HostPlayer>("ann"), broken = New<Broken>("ann");
  std::string outcomes;
  Do(*node, {"", Enter}, line, outcomes);
  Do(*node, {"", Return}, broken, outcomes);
  Step();
  EXPECT_EQ(outcomes, "+-");
  // The failed return must not have freed the old line or left the player without one.
  EXPECT_EQ(node->GetPlayerClient("ann"), line->BindingPlayer());
  EXPECT_FALSE(broken->BindingPlayer());
  // Takes the expected error out, as StopNodes fails on any that is left.
  EXPECT_EQ(std::exchange(node->errors, {}), std::vector<std::string>{"no line"});
  StopNodes();
}

TEST_F(PlayerLinesTest, WhoEntersTheNextNodeBeforeHeHasLeftTheLastLeavesBoth) {
  const Ref<SteppedNode> last = StartNode(), next = StartNode();
  const auto line = New<HostPlayer>("ann");
  std::string outcomes;
  // One line is in two nodes for a while. The sum of players goes 1, 2, 1, 0, and the line must
  // stay bound until it is 0: leaving the first node may not undo the binding to the second.
  for (const auto& [node, deed] : {std::pair{last, Enter}, {next, Enter}, {last, Leave}, {next, Leave}}) {
    Do(*node, {"", deed}, line, outcomes);
    Step();
    EXPECT_EQ(line->BindingPlayer() != nullptr, next->PlayerCount() + last->PlayerCount() > 0);
  }
  EXPECT_EQ(outcomes, "++++");
  for (const auto& node : {last, next}) EXPECT_EQ(node->Zone()->Objects().AllUnitsCount(), 0);
  StopNodes();
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
