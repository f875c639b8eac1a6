#pragma once

#include "io/io_stream_pool.h"
#include "support/zone_host/test_zone.h"

namespace QuarnCore::Game3D::Host {

// A battle that never ends, for tests and benchmarks: two forces of guards, who are reborn, on hilly ground with walls.
// The field grows with their number. The seed decides all that happens.
class TestBattle : public TestZone {
 public:
  enum class Cast {
    Guards,     // with blows, missiles, buffs and auras
    Everything  // also every other kind of unit, spell, buff and item, a scene with spawners, and a player
  };

  TestBattle(Cast cast, int32_t guardsPerForce, int32_t seed);

  // Builds the zone and places the units.
  void Begin();
  // Steps of uneven length, between which the player does valid things at random.
  void Play(int32_t steps);
  // Hears each event of those steps, with its bytes.
  std::function<void(const Ref<Zone::Event>& evt, const IO::ByteSegment& bytes)> OnPlayed;
  // Of the encoded events of all steps that were played.
  uint64_t Digest() const { return digest_; }

  static constexpr int32_t kSoldier = 1, kArcher = 2, kMage = 3, kChampion = 4, kHero = 5, kPet = 6, kSummon = 7;
  static constexpr int32_t kTower = 8, kPuppet = 9, kTrap = 10, kDeer = 11;
  static constexpr int32_t kBuffs = 9, kItems = 4;  // their ids count from 1

 protected:
  // On the ground, beside the pillars.
  virtual Vector3 Somewhere();
  // What the hero's client may send.
  Ref<Zone::ObjectAction> RandomAction();

 private:
  // test_battle_data.cpp
  void MakeBuffs();
  void MakeSpells();
  void MakeSkills();
  void MakeItems();
  void MakeUnits();
  void MakeScene();
  void NumberRecords();

  void AddTheOtherKinds();
  void GiveRandomOrder();

  const Cast cast_;
  const int32_t guards_per_force_;
  const int32_t side_;
  PseudoRandom dice_;
  InstancePlayer* hero_ = nullptr;
  InstanceUnit* puppet_ = nullptr;
  uint64_t digest_ = 14695981039346656037u;
};

}  // namespace QuarnCore::Game3D::Host
