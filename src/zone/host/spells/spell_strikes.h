#pragma once

#include "core/collections/hash_map.h"
#include "core/time/time_interval.h"
#include "zone/data/helpers/popup_key_frames.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Whom a spell strikes and when: with its key frames, with the frame of its interval, and with its explosion, which
// ends it. Wherever a frame is asked for, it may be none.
//
// A strike is one thing: its effect, child spell and summon come with it, and only with it. What arrives strikes the
// place, and so do the timed frames of an area and those of its interval, also when nobody is there. All others need
// somebody whom the launcher may strike.
class SpellStrikes {
 public:
  using Frame = Ref<SpellTemplate::KeyFrame>;

  SpellStrikes(InstanceSpell& spell, const SpellTemplate& info);

  // Once a step, after the spell has moved.
  void Update();
  // The parts of the frame that need no victim.
  void affectToBlank(const Frame& frame);

 private:
  void UpdateMissile();
  void UpdateCannon();
  void updateKeyFrameSingleTarget(bool contact);
  void updateKeyFramesRanged();
  bool Touches(const InstanceUnit& target) const;
  bool IsTargetInReach() const;
  bool MayStrike(const InstanceUnit& target) const;
  bool AdvanceInterval();
  bool NoteFirstHit(const InstanceUnit& unit);
  bool IsSpent(const Frame& frame) const;

  void getShapeAttackable(UnitList& list, AttackReason reason);
  float HitAreaDrop() const;

  void affectToSingle(InstanceUnit& target, const Frame& frame);
  void affectToMulti(UnitList& list, const Frame& frame, bool showEffect);
  void ShowEffect(const SpellTemplate::KeyFrame& frame);
  void LaunchOffspring(const SpellTemplate::KeyFrame& frame, uint32_t targetID);

  InstanceSpell& spell_;
  const SpellTemplate& info_;
  GameData::Helper::PopupKeyFrames<SpellTemplate::KeyFrame> mKeyFrames;
  TimeInterval mHitIntervalTicker;
  int32_t mHittedCount = 0;
  HashMap<uint32_t, bool> mHittedUnits;  // by id; only without an interval, where each is struck once
};

}  // namespace QuarnCore::Game3D::Host
