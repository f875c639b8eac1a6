/*
 * Casts one spell of each kind in a table and counts the hits, effects and child spells that come
 * of it, whatever the length of the zone's steps. A StrikingWorld builds the templates and both
 * units from a table row, then Cast launches, Run advances the zone and Strikes sums up. Hits and
 * children are counted by subscribers as they happen, effects afterwards from the recorded events.
 * A second table of mishaps disturbs the same run, to check that nothing strikes once its source
 * has ended.
 */
#include <gtest/gtest.h>

#include <set>

#include "support/zone_host/test_zone.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/records/attack_prop.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/spells/instance_spell.h"

namespace QuarnCore::Game3D::Host {
namespace {

using enum SpellTemplate::MotionType;
using StepPattern = std::vector<int32_t>;

constexpr int32_t kStrikingSpell = 1;
constexpr int32_t kChildSpell = 2;

// What the spell gives when nothing happens to anybody. The client shows the effects of areas by itself.
struct StrikingKind {
  const char* name;
  SpellTemplate::MotionType motion;
  int32_t intervalMS;  // 0 strikes each once, and kExplodes with the explosion
  int32_t hits, effects, children;
  std::vector<int32_t> framesMS = {};  // what comes after its life of a second doesn't come
  SpellTemplate::Shape shape = SpellTemplate::Shape::Round;

  // Must differ from 0, which already means that each is struck once, and from any real interval.
  static constexpr int32_t kExplodes = -1;
  // Its frames need someone to strike.
  bool NeedsVictim() const { return intervalMS == 0 || motion == Chain || shape == SpellTemplate::Shape::LineToTarget; }
};

// An interval counts from 0 and includes the end of life: 210 strikes at 0, 210, 420, 630 and 840,
// which makes 5, while 200 also strikes at 1000, which makes 6. An interval of 99'999 leaves just
// the strike at 0, so the timed kinds get 1 + 3 = 4 from it and the frames at 300, 600 and 900.
const StrikingKind kStrikingKinds[] = {
    {"missile", Missile, StrikingKind::kExplodes, 1, 1, 1},
    {"seeker", SeekerMissile, StrikingKind::kExplodes, 1, 1, 1},
    {"cannon", Cannon, StrikingKind::kExplodes, 1, 1, 1},
    {"arrow", Straight, StrikingKind::kExplodes, 1, 1, 1},
    {"piercing arrow", Straight, 0, 1, 1, 1},
    {"blow", SelectTarget, 0, 1, 1, 1},
    {"sudden blow", SeekerSelectTarget, 0, 1, 1, 1},
    {"wave", AOE, 0, 1, 1, 1},
    {"cloud", BindingTarget, 0, 1, 1, 1},
    {"rain", SelectTarget, 210, 5, 0, 5},
    {"ring", Binding, 200, 6, 0, 6},
    {"poison", BindingTarget, 210, 5, 0, 5},
    {"beam", Chain, 210, 5, 5, 5},
    {"laser", Immovability, 210, 5, 5, 5, {}, SpellTemplate::Shape::LineToTarget},
    {"single beam", Chain, 0, 1, 1, 1},
    {"timed rain", SelectTarget, 99'999, 4, 0, 4, {300, 600, 900, 1010}},
    {"timed laser", Immovability, 99'999, 4, 4, 4, {300, 600, 900, 1010}, SpellTemplate::Shape::LineToTarget},
};

// A caster and his enemy, four apart. Each strike comes with an attack, an effect and a child spell.
class StrikingWorld : public TestZone {
 public:
  explicit StrikingWorld(const StrikingKind& kind) {
    UnitInfo& info = Unit(1);
    // Strikes of 1 can't use up 1000 health, and the dead lie for longer than a test runs, so
    // dying and leaving the zone stay separate mishaps.
    info.HealthPoint = 1000, info.BodyHeight = 2, info.DeadTimeMS = 60'000;
    Spell(kChildSpell).MType = Immovability;
    SpellTemplate& spell = Spell(kStrikingSpell);
    spell.MType = kind.motion, spell.BodyShape = kind.shape, spell.BodyHeight = 4;
    // The ring has to reach across the gap of four between the units.
    spell.BodySize = kind.motion == Binding ? 7 : 1;
    if (kind.intervalMS == StrikingKind::kExplodes) {
      // The strike hangs on the explosion here, not on an interval, so the table's count for these
      // kinds is one whatever the life.
      spell.LifeTimeMS = 2000, spell.HitOnExplosion = true, spell.HitOnExplosionKeyFrame = Strike(0);
    } else {
      spell.HitIntervalMS = kind.intervalMS, spell.HitIntervalKeyFrame = Strike(0);
    }
    for (const int32_t ms : kind.framesMS) spell.KeyFrames->Add(Strike(ms));
    caster = &Add(1, 1, {10, 10, 0}), target = &Add(1, 2, {14, 10, 0});
    RunFor(100);
    // Strikes reads all recorded events, so those of the setup have to go before the cast.
    Events.clear();
    Watch();
  }

  void Cast() {
    const auto launch = Launch(kStrikingSpell);
    launch->FromUnitBody = false, launch->LaunchSpellHeight = 0.5f;
    // The cannon gets the place where the target stands at the cast. The other kinds get no point
    // and have just the target's ID to go by.
    const auto point = Spell(kStrikingSpell).MType == Cannon ? std::optional(target->Position()) : std::nullopt;
    zone().Spells().unitLaunchSpell(*caster, launch, 0, {caster->Position(), target->ID(), point});
  }
  // The body and the subtraction use the same index, which moves on after both, so {16, 17, 17}
  // takes 50 ms in three steps. The last step may overshoot: 3000 in steps of 33 takes 91 steps,
  // or 3003 ms. A time of 0 takes no step at all.
  void Run(int32_t timeMS, const StepPattern& steps) {
    for (size_t index = 0; timeMS > 0; timeMS -= steps[index++ % steps.size()]) Step(steps[index % steps.size()]);
  }
  // Hits, effects and child spells.
  std::tuple<int32_t, int32_t, int32_t> Strikes() {
    // The order of events matters: an ID enters this set when its removal is reached, so effects
    // posted before that don't count against it. As this scan may set comesFromEnded, a test calls
    // Strikes before it reads the flag.
    std::set<uint32_t> gone;
    int32_t effects = 0;
    for (const auto& event : Events) {
      if (const auto removed = As<Zone::RemoveObjectEvent>(event)) gone.insert(removed->object_id);
      const auto effect = As<Zone::UnitEffectEvent>(event);
      if (!effect) continue;
      ++effects;
      comesFromEnded |= gone.contains(effect->object_id);
    }
    return {hits_, effects, children_};
  }

  InstanceUnit* caster;
  InstanceUnit* target;
  bool comesFromEnded = false;

 private:
  static Ref<SpellTemplate::KeyFrame> Strike(int32_t ms) {
    auto frame = New<SpellTemplate::KeyFrame>();
    frame->FrameMS = ms, frame->Attack = Attack(1), frame->Effect = New<Zone::LaunchEffect>();
    frame->Spell = Launch(kChildSpell);
    return frame;
  }
  void Watch() {
    // Whether the source is still enabled can't be told afterwards, so it is checked at the moment
    // of the hit. This reads FromSpellUnit without a check, and so relies on all damage here
    // coming from spells.
    zone().OnUnitDamage.Subscribe([this](auto&, auto&, auto&, int32_t, AttackSource& source) {
      ++hits_, comesFromEnded |= !source.FromSpellUnit->Enable();
    });
    zone().OnObjectAdded.Subscribe([this](InstanceZone&, InstanceZoneObject& object) {
      // The template check leaves out the striking spell itself, which is added to the zone as
      // well.
      const auto* spell = object.AsKind<InstanceSpell>();
      if (spell && spell->TemplateID() == kChildSpell) ++children_, comesFromEnded |= !spell->Sender()->Enable();
    });
  }

  int32_t hits_ = 0;
  int32_t children_ = 0;
};

struct Mishap {
  const char* name;
  void (*act)(StrikingWorld&);
};
const Mishap kMishaps[] = {
    {"caster dies", [](StrikingWorld& w) { w.caster->Health().Kill(nullptr, true); }},
    {"caster leaves", [](StrikingWorld& w) { w.caster->RemoveFromParent(); }},
    {"target dies", [](StrikingWorld& w) { w.target->Health().Kill(nullptr, true); }},
    {"target leaves", [](StrikingWorld& w) { w.target->RemoveFromParent(); }},
    {"target goes far",
     [](StrikingWorld& w) {
       // About 30 from the caster, where it was 4 before.
       w.target->Transport({14, 40, 0});
     }},
    {"target changes sides", [](StrikingWorld& w) { w.target->SetForce(1); }},
    {"target is invincible", [](StrikingWorld& w) { w.target->TimeLines().SetInvincibleTimeMS(5000); }},
};

TEST(Strikes, AreTheSameInStepsOfAnyLengthAndNeverComeFromWhatHasEnded) {
  const StepPattern patterns[] = {{50}, {33}, {16, 17, 17}};
  for (const StrikingKind& kind : kStrikingKinds) {
    for (const StepPattern& steps : patterns) {
      SCOPED_TRACE(std::string(kind.name) + " in steps of " + std::to_string(steps[0]));
      {
        StrikingWorld world(kind);
        world.Cast();
        world.Run(3000, steps);
        EXPECT_EQ(world.Strikes(), std::tuple(kind.hits, kind.effects, kind.children));
        EXPECT_FALSE(world.comesFromEnded);
        EXPECT_EQ(world.zone().Objects().AllSpellsCount(), 0);
      }
      for (const Mishap& mishap : kMishaps) {
        // With 0 the mishap comes before the first step after the cast. With 250 it falls between
        // strikes, as after those at 0 and 210 of the rain; steps of 33 get there at 264.
        for (const int32_t after : {0, 250}) {
          SCOPED_TRACE(std::string(mishap.name) + " after " + std::to_string(after));
          StrikingWorld world(kind);
          world.Cast();
          world.Run(after, steps);
          mishap.act(world);
          world.Run(3000, steps);
          const auto [hits, effects, children] = world.Strikes();
          EXPECT_FALSE(world.comesFromEnded);
          // A mishap may cost strikes but must not add any.
          EXPECT_LE(hits, kind.hits);
          const bool isHoming = kind.motion == Missile || kind.motion == SeekerMissile;
          // Where a frame needs a victim, an effect and a child must come with each hit and none
          // without one. Other areas are left out, as their frames go off over empty ground too.
          if (kind.NeedsVictim() || (isHoming && !world.target->IsActive())) {
            EXPECT_EQ(std::pair(effects, children), std::pair(hits, hits));
          }
          EXPECT_EQ(world.zone().Objects().AllSpellsCount(), 0);
        }
      }
    }
  }
}

TEST(Strikes, ReachWhoeverCouldNotBeStruckAtFirst) {
  for (const StrikingKind& kind : kStrikingKinds) {
    // What explodes has a single moment to strike, and an arrow may have flown past by the time
    // its target can be hurt.
    if (kind.intervalMS == StrikingKind::kExplodes || kind.motion == Straight) continue;
    SCOPED_TRACE(kind.name);
    StrikingWorld world(kind);
    // This ends well within the spell's second. Kinds that strike once must try again after it,
    // and an interval of 210 has its next strike at 420.
    world.target->TimeLines().SetInvincibleTimeMS(300);
    world.Cast();
    world.Run(2000, {50});
    EXPECT_GT(std::get<0>(world.Strikes()), 0);
  }
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
