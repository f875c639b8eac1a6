/*
 * Drives a battle from a seed. The constructor makes the ground and the game data, Begin places
 * the units, and Play steps the zone, acts for the hero and the puppet, encodes the events of each
 * step and folds their bytes into the digest. The choices made here draw from dice_, so one draw
 * more or less shifts those that follow and can change the digest.
 */
#include <cmath>

#include "support/zone_host/test_battle.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/requests.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/battle_codec.h"
#include "zone/host/objects/instance_item.h"

namespace QuarnCore::Game3D::Host {

namespace {

// 20 square units for each guard.
int32_t SideOfField(int32_t guardsPerForce) {
  // Two forces at 20 each make 40 per guard, so 100 guards give a side of 63. The least side of 32
  // leaves room for the fixed places of MakeScene.
  return std::max(32, static_cast<int32_t>(std::sqrt(40.0 * guardsPerForce)));
}

// Terraces, and a pillar in every square of 12.
Ref<VoxelWorld> Hills(int32_t side) {
  return Voxel::TestWorlds::FromHeights(side, side, [](int32_t x, int32_t y) {
    // A pillar covers 2 by 2 cells, where both remainders are 10 or 11. Somewhere leaves out the
    // same cells, so the two conditions must change together.
    if (x % 12 >= 10 && y % 12 >= 10) return 20.0f;
    // As x / 6 + y / 6 grows, the height goes 0.75, 0.5, 0.25, 0, 0.25, 0.5 and round again, so
    // crossing one edge of a terrace changes it by 0.25.
    return 0.25f * static_cast<float>(std::abs((x / 6 + y / 6) % 6 - 3));
  });
}

}  // namespace

// The side is worked out twice because the base is built before side_ exists.
TestBattle::TestBattle(Cast cast, int32_t guardsPerForce, int32_t seed)
    : TestZone(Hills(SideOfField(guardsPerForce))),
      cast_(cast),
      guards_per_force_(guardsPerForce),
      side_(SideOfField(guardsPerForce)),
      dice_(seed) {
  Seed = seed;
  MakeBuffs();
  MakeSpells();
  MakeSkills();
  MakeItems();
  MakeUnits();
  if (cast == Cast::Everything) MakeScene();
  // Comes last, as it numbers the records that the calls above have made.
  NumberRecords();
}

// Draws again until the cell is not part of a pillar, then gives its middle. Height 1 is above the
// highest terrace, 0.75.
Vector3 TestBattle::Somewhere() {
  for (;;) {
    const int32_t x = dice_.Next(1, side_ - 1), y = dice_.Next(1, side_ - 1);
    if (x % 12 < 10 || y % 12 < 10) return {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 1};
  }
}

void TestBattle::Begin() {
  for (int32_t i = 0; i < 2 * guards_per_force_; ++i) {
    // Units come in pairs, one for each force, so both forces get the same mix: 0 and 1 are
    // soldiers, 2 to 5 archers, 6 and 7 soldiers again.
    Add(i / 2 % 3 == 0 ? kSoldier : kArcher, static_cast<uint8_t>(1 + i % 2), Somewhere());
  }
  if (cast_ == Cast::Everything) AddTheOtherKinds();
}

void TestBattle::AddTheOtherKinds() {
  for (const uint8_t force : {1, 2}) {
    for (const int32_t kind : {kMage, kChampion, kTower}) Add(kind, force, Somewhere());
  }
  Add(kTrap, 2, Somewhere());
  Add(kDeer, 3, Somewhere());
  puppet_ = &Add(kPuppet, 1, Somewhere());
  hero_ = &AddPlayer(kHero, 1, Somewhere());
  zone().Summons().summonUnit(*hero_, zone().Templates()->GetUnit(kPet), "pet", 1, hero_->Position(), 0);
}

void TestBattle::Play(int32_t steps) {
  GameData::BattleCodec codec(DataRoot->Templates(), true);
  for (int32_t step = 0; step < steps; ++step) {
    // With guards alone hero_ and puppet_ are null, and no dice are drawn for them.
    if (hero_ && dice_.Next(4) == 0) Send(*hero_, RandomAction());
    if (puppet_ && dice_.Next(30) == 0) GiveRandomOrder();
    Step(dice_.Next(16, 67));
    for (const auto& evt : std::exchange(Events, {})) {
      IO::ByteSegment bytes;
      if (!codec.doEncode(evt, bytes)) throw Exception("an event has no encoding");
      // The digest carries on from step to step and from one Play to the next, and it depends on
      // the order of the bytes.
      for (const uint8_t byte : bytes.Bytes()) digest_ = (digest_ ^ byte) * 1099511628211u;
      if (OnPlayed) OnPlayed(evt, bytes);
    }
  }
}

Ref<Zone::ObjectAction> TestBattle::RandomAction() {
  const auto anyOf = [&](const auto& objects) {
    // Id 0 is part of the draw, so the list is never empty and a zone without items gives 0.
    std::vector<uint32_t> ids{0};
    for (const auto* object : objects) ids.push_back(object->ID());
    return ids[dice_.Next(static_cast<int32_t>(ids.size()))];
  };
  const uint32_t unit = anyOf(zone().Objects().AllUnits()), item = anyOf(zone().Objects().AllItems());
  const Vector3 place = Somewhere();
  const float angle = static_cast<float>(dice_.Next(628)) / 100;
  const int32_t number = dice_.Next(1000);
  const bool either = number % 2 == 0;

  // 17 to 19 reach the default, so three in twenty launch a skill.
  switch (dice_.Next(20)) {
    case 0:
      return New<Zone::UnitAttackToAction>(0, place.X, place.Y, place.Z, either);
    case 1:
      return New<Zone::UnitFaceToAction>(0, angle);
    case 2:
      return New<Zone::UnitJumpAction>(0, angle, 4.0f, 6.0f, 20.0f);
    case 3:
      return New<Zone::UnitStopMoveAction>();
    case 4:
      return New<Zone::UnitFollowTargetAction>(0, unit);
    case 5:
      return New<Zone::UnitGuardAction>(0, either);
    case 6:
      return New<Zone::UnitFocuseTargetAction>(0, unit);
    case 7:
      return New<Zone::UnitPickObjectAction>(0, item);
    case 8:
      return New<Zone::UnitStopPickObjectAction>(0, "moved");
    case 9:
    case 10:
      return New<Zone::UnitUseItemAction>(0, number % 4, 1);
    case 11:
      return New<Zone::UnitCancelBuffAction>(0, 1 + number % kBuffs);
    case 12:
      return New<Zone::UnitSetSubStateAction>(0, "wave");
    case 13: {
      using enum Zone::SyncMode;
      return New<Zone::UnitSetSyncModeAction>(0, number % 4 == 0 ? MoveByClient_PreSkillByClient : ForceByServer);
    }
    case 14:
      return New<Zone::UnitUpdatePosAction>(0, place, angle, UnitActionStatus::Move, Text());
    case 15:
    case 16: {
      const auto axis = New<Zone::UnitAxisAction>();
      axis->distance = 1;
      axis->angle = axis->faceto = angle;
      return axis;
    }
    default: {
      const auto& skills = *Unit(kHero).Skills;
      return New<Zone::UnitLaunchSkillRequest>(0, skills[number % skills.Count()]->SkillID, either, unit, place);
    }
  }
}

void TestBattle::GiveRandomOrder() {
  using namespace GameData::Instance;
  const ForcedOrder orders[] = {ForcedIdle{0.3f}, ForcedMove{Somewhere()}, ForcedFaceTo{1}, ForcedLaunchSkill{0, true},
                                ForcedDoAction{"bow", 0.2f}};
  // The 5 is the length of orders and has to follow it.
  puppet_->QueueUnitAction(orders[dice_.Next(5)], nullptr);
}

}  // namespace QuarnCore::Game3D::Host
