/*
 * Plays random battles and compares after each step what two mirrors show with what the host zone
 * holds. One mirror gets the host's own event objects and the other gets events decoded from their
 * bytes, so a failure of the second alone points to the way through the codec. Both sides are
 * reduced to a Sight, and a value in a mirror may be the host's of this step or of the step
 * before. Values that can change again within a step are noted in Unsettled and left out of the
 * comparison.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "support/zone_host/onlooker.h"
#include "support/zone_host/test_battle.h"
#include "zone/data/messages/battle_codec.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/mirror/actor/layer_player.h"

namespace QuarnCore::Game3D::Host {
namespace {

// What a client may see of a zone.
struct Sight {
  struct Unit {
    Vector3 pos;
    int32_t hp = 0;
    UnitActionStatus status{};
    std::set<int32_t> buffs;
    std::vector<bool> held;  // stunned, hidden, invincible, silent
  };
  std::set<uint32_t> objects;
  std::map<uint32_t, Unit> units;
};

// A unit's values are sent in the middle of a step. These may have changed once more before its end.
struct Unsettled {
  std::set<uint32_t> transported;
  std::set<uint32_t> hit;
};

std::vector<bool> HeldIn(const auto& unit) {
  return {unit.IsStun(), !unit.IsVisible(), unit.IsInvincible(), unit.IsSilent()};
}

Sight SightOf(InstanceZone& zone) {
  Sight sight;
  for (const InstanceZoneObject* object : zone.Objects().AllObjects()) {
    if (object->ClientVisible()) sight.objects.insert(object->ID());
  }
  for (InstanceUnit* unit : zone.Objects().AllUnits()) {
    if (!unit->ClientVisible()) continue;
    // The buffs start empty and are filled in below. They form a set of template IDs, so two buffs
    // of one template on a unit count as one.
    Sight::Unit& seen =
        sight.units[unit->ID()] = {unit->Position(), unit->CurrentHP(), unit->CurrentActionStatus(), {}, HeldIn(*unit)};
    const auto buffs = unit->Buffs().GetCurrentBuffStatus();
    for (const auto& buff : *buffs) seen.buffs.insert(buff.BuffTemplateID);
  }
  return sight;
}

Sight SightOf(const Slave::LayerZone& layer) {
  Sight sight;
  for (const auto& object : layer.Objects().Objects()) sight.objects.insert(object->ObjectID());
  for (const auto& unit : layer.Objects().Units()) {
    Sight::Unit& seen =
        sight.units[unit->ObjectID()] = {unit->Position(), unit->HP(), unit->RemoteStatus(), {}, HeldIn(*unit)};
    for (const auto& buff : unit->GetBuffStatus()) seen.buffs.insert(buff->BuffID());
  }
  return sight;
}

testing::AssertionResult IsAtMostAStepBehind(const Sight& mirror, const Sight& now, const Sight& before,
                                             const Unsettled& unsettled) {
  // The set of objects gets no step of grace, unlike the values below.
  if (mirror.objects != now.objects) {
    return testing::AssertionFailure() << testing::PrintToString(mirror.objects) << " instead of "
                                       << testing::PrintToString(now.objects);
  }
  for (const auto& [id, seen] : mirror.units) {
    const Sight::Unit& is = now.units.at(id);
    // A unit that was not there a step ago has no earlier values, so its present ones stand in for
    // them.
    const Sight::Unit& was = before.units.contains(id) ? before.units.at(id) : is;
    testing::AssertionResult result = testing::AssertionSuccess();
    const auto compare = [&](const char* name, auto field) {
      // A later mismatch replaces an earlier one, so the last field that differs is the one
      // reported.
      if (seen.*field == is.*field || seen.*field == was.*field) return;
      result = testing::AssertionFailure() << name << " of unit " << id << ": " << testing::PrintToString(seen.*field)
                                           << " instead of " << testing::PrintToString(is.*field);
    };
    if (!unsettled.transported.contains(id)) compare("position", &Sight::Unit::pos);
    // HP is compared only when it rests. If it falls from 100 to 90 in this step, nothing is
    // asked; if it is still 90 after the next step and no hit was noted, the mirror must show 90.
    if (is.hp == was.hp && !unsettled.hit.contains(id)) compare("HP", &Sight::Unit::hp);
    compare("status", &Sight::Unit::status);
    compare("buffs", &Sight::Unit::buffs);
    if (!unsettled.hit.contains(id)) compare("what holds it", &Sight::Unit::held);
    if (!result) return result;
  }
  return testing::AssertionSuccess();
}

TEST(MirrorAgreementTest, TheMirrorFollowsALongRandomBattleInProcessAndThroughBytes) {
  for (const int32_t seed : {1, 2, 3, 7}) {
    TestBattle battle(TestBattle::Cast::Everything, 6, seed);
    battle.Begin();
    GameData::BattleCodec codec(battle.DataRoot->Templates(), true);
    Onlooker direct(battle), remote(battle);
    Unsettled unsettled;
    // Unsettled is captured by reference, so the reset before each step reaches the notes made
    // here. The assertion leaves only this callback when decoding fails, and then neither mirror
    // gets the event.
    battle.OnPlayed = [&](const Ref<Zone::Event>& evt, const IO::ByteSegment& bytes) {
      Ref<Object> decoded;
      ASSERT_TRUE(codec.doDecode(bytes, decoded));
      if (const auto jump = As<Zone::UnitForceSyncPosEvent>(evt)) unsettled.transported.insert(jump->object_id);
      if (const auto hit = As<Zone::UnitHitEvent>(evt)) unsettled.hit.insert(hit->object_id);
      remote.HandToLayer(Cast<Zone::Event>(decoded));
      direct.HandToLayer(evt);
    };

    Sight before;
    for (int32_t step = 0; step < 1500; ++step) {
      // Cleared before the step is played, since a mark left from an earlier step would excuse a
      // mirror that has fallen behind.
      unsettled = {};
      battle.Play(1);
      Sight now = SightOf(battle.zone());
      for (Onlooker* mirror : {&direct, &remote}) {
        mirror->BeginUpdate(battle.zone().UpdateIntervalMS());
        mirror->Update();
        ASSERT_TRUE(IsAtMostAStepBehind(SightOf(mirror->Layer()), now, before, unsettled))
            << "seed " << seed << ", step " << step << (mirror == &remote ? ", through bytes" : "");
      }
      // Moved only after both mirrors have been compared, as both need the sight of the step
      // before.
      before = std::move(now);
    }
    direct.Dispose();
    remote.Dispose();
    EXPECT_EQ(battle.TakeErrors(), std::vector<std::string>());
  }
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
