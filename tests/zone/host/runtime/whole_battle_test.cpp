/*
 * Plays whole battles with every kind of participant and checks them from several sides. A digest
 * of the battle must match a fixed number, also while another zone runs on a second thread. A
 * mirror that listens to the zone must show the units where the host has them, and a range of
 * random battles must end without errors. Begin comes before any step, and subscriptions and the
 * mirror are set up before Begin so that they miss nothing.
 */
#include <gtest/gtest.h>
#include <set>
#include <thread>

#include "support/zone_host/test_battle.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/host/objects/instance_item.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/buffs/buff_state.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Host {

namespace {

// It changes with every change of the rules, the events or the test's battle; it must never differ between builds.
constexpr uint64_t kDigest = 13980064388399969276u;
constexpr int32_t kSteps = 2000;

TEST(WholeBattle, ABattleOfEverythingGivesTheSameBytesInEveryBuild) {
  TestBattle battle(TestBattle::Cast::Everything, 3, 7);
  std::set<int32_t> units, motions, buffs, items;
  battle.zone().OnObjectAdded.Subscribe([&](InstanceZone&, InstanceZoneObject& object) {
    if (const auto* unit = object.AsKind<InstanceUnit>()) units.insert(unit->TemplateID());
    if (const auto* spell = object.AsKind<InstanceSpell>()) motions.insert(static_cast<int32_t>(spell->Info()->MType));
  });
  battle.zone().OnUnitGotBuff.Subscribe(
      [&](InstanceZone&, InstanceUnit&, BuffState& buff) { buffs.insert(buff.ID()); });
  battle.zone().OnUnitGotInstanceItem.Subscribe(
      [&](InstanceZone&, InstanceUnit&, InstanceItem& item) { items.insert(item.Info()->ID); });
  battle.zone().OnUnitUseItem.Subscribe(
      [&](InstanceZone&, InstanceUnit&, const Ref<ItemTemplate>& item, InstanceUnit&) { items.insert(item->ID); });
  battle.Begin();
  battle.Play(kSteps);

  EXPECT_EQ(battle.Digest(), kDigest);
  // These counts show that the battle behind the digest really brought all of this into play. A
  // digest that is updated after a change of the battle would not tell that some kind no longer
  // appears.
  EXPECT_EQ(units.size(), 11u);
  EXPECT_EQ(motions.size(), 14u);
  EXPECT_EQ(buffs.size(), size_t{TestBattle::kBuffs});
  EXPECT_EQ(items.size(), size_t{TestBattle::kItems});
  EXPECT_TRUE(battle.End());
  EXPECT_EQ(battle.TakeErrors(), std::vector<std::string>());
}

TEST(WholeBattle, AZoneOnAnotherThreadChangesNothing) {
  TestBattle battle(TestBattle::Cast::Everything, 3, 7), other(TestBattle::Cast::Everything, 1, 8);
  battle.Begin();
  other.Begin();
  {
    // At the end of the block the jthread asks for a stop and joins, so the other battle has come
    // to rest before the digest is read. The stop is noticed between groups of ten steps.
    const std::jthread beside([&](std::stop_token stop) {
      while (!stop.stop_requested()) other.Play(10);
    });
    battle.Play(kSteps);
  }
  EXPECT_EQ(battle.Digest(), kDigest);
}

// A mirror that watches a zone which somebody else owns and steps.
class Spectator : public BattleLocal {
 public:
  explicit Spectator(TestZone& watched) : BattleLocal(watched.DataRoot), zone_(watched.zone()) {
    zone_.SetListener(this);
    // The scene entry is handed over here by hand, with the watched zone's own space division and
    // gravity, before the test begins the battle.
    HandToLayer(New<Zone::ClientEnterScene>("", watched.Scene->ID, zone_.SpaceDivSize(), zone_.Gravity(), 1.0f, ""));
  }
  EditorScene& Zone() const override { return zone_; }

 private:
  EditorScene& zone_;
};

TEST(WholeBattle, TheMirrorShowsEveryUnitAsItIs) {
  TestBattle battle(TestBattle::Cast::Everything, 3, 7);
  Spectator spectator(battle);
  // A region transports after the step's positions were taken, so the mirror follows one step later.
  bool transported = false;
  battle.zone().OnUnitTransport.Subscribe([&](auto&&...) { transported = true; });
  battle.Begin();
  for (int32_t step = 0; step < 1000 && !HasFailure(); ++step) {
    battle.Play(1);
    spectator.BeginUpdate(battle.zone().UpdateIntervalMS());
    spectator.Update();
    // Reads the mark and clears it at once, so only the step of the transport goes uncompared. The
    // mirror has been updated before this, which keeps it in step with the host.
    if (std::exchange(transported, false)) continue;
    for (const InstanceUnit* unit : battle.zone().Objects().AllUnits()) {
      // A unit whose own clock still stands at 0 has not lived through a step yet and is not
      // compared.
      if (!unit->ClientVisible() || unit->PassTimeMS() == 0) continue;
      const auto shown = spectator.Layer().Objects().GetUnit(unit->ID());
      ASSERT_TRUE(shown);
      EXPECT_LT(Vector3::Distance(shown->Position(), unit->Position()), 0.01) << step << " " << unit->TemplateID();
    }
  }
  spectator.Dispose();
  EXPECT_TRUE(battle.End());
  EXPECT_EQ(battle.TakeErrors(), std::vector<std::string>());
}

// A hundred, ten to a test.
class RandomBattles : public testing::TestWithParam<int32_t> {};

TEST_P(RandomBattles, LogNoErrorAndLeaveNothingAlive) {
  for (int32_t seed = GetParam(); seed < GetParam() + 10; ++seed) {
    SCOPED_TRACE(seed);
    TestBattle battle(TestBattle::Cast::Everything, 2, seed);
    battle.Begin();
    // The length depends on the last digit of the seed, from 100 steps up to 280: seed 137 plays
    // 240.
    battle.Play(100 + 20 * (seed % 10));
    EXPECT_TRUE(battle.End());
    EXPECT_EQ(battle.TakeErrors(), std::vector<std::string>());
  }
}
// The parameters run from 100 to 190, as the end is excluded. Their distance must equal the ten
// seeds of the loop above, or seeds would be left out or played twice.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomBattles, testing::Range(100, 200, 10));

}  // namespace

}  // namespace QuarnCore::Game3D::Host
