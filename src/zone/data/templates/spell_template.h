#pragma once

#include "core/collections/array_list.h"
#include "zone/data/templates/skill_template.h"
#include "zone/data/templates/template_data.h"

namespace QuarnCore::GameData::Zone {

// Anything short-lived that a unit launches: a projectile, a growing area, an effect bound to a unit, a chain.
struct SpellTemplate : ITemplateData {
  enum class MotionType : uint8_t {
    Immovability = 1,  // stays where it is
    Straight = 2,
    Missile = 3,  // follows its target until it hits
    AOE = 4,
    Binding = 6,        // bound to its launcher
    BindingTarget = 7,  // bound to the attacked unit
    Cannon = 8,
    SelectTarget = 9,         // takes effect at the target's position at once
    SeekerMissile = 10,       // flies straight and locks a target on the way
    AOE_Binding = 11,         // spreads, bound to the launcher
    AOE_BindingTarget = 12,   // spreads, bound to the attacked unit
    SeekerSelectTarget = 13,  // locks and hits a target at once, without flight
    Chain = 14,               // binds launcher and target, Distance must be in range
    SelectLauncher = 15,      // takes effect at the launcher's position at once
  };
  enum class Shape : uint8_t {
    Round = 0,
    Fan = 1,
    Strip = 2,
    StripRay = 3,
    StripRayTouchEnd = 4,
    LineToTarget = 5,  // a line to the target, single target, like a laser tower
    Circle = 6,        // ring with outer radius BodySize and inner radius BodySize - RectWide
    LineToStart = 7,   // a line back to the start, single target, like a thrown hook
    RectStrip = 12,
    RectStripRay = 13,
    WideStrip = 14,
  };
  enum class VoxelAnchor : uint8_t { Floating, Flooring, Ceiling };
  enum class HitVoxelAnchor : uint8_t {
    NA = 0,      // not set, follow BodyVoxelAnchor
    Up = 1,      // hit area above the anchor
    Middle = 2,  // anchor in the middle of the hit area
    Down = 3,    // hit area below the anchor
  };
  enum class AoeMotionType : uint8_t {
    Linear = 0,  // grows or shrinks linearly
    Sine = 1,    // sine curve, one period is pi, from 0 to 1
  };
  using SeekingExpect = Zone::SeekingExpect;

  // FrameMS counts from the spell's creation.
  struct KeyFrame : BaseKeyFrame {
    Ref<LaunchEffect> Effect;
    Ref<LaunchSpell> Spell;
    Ref<AttackProp> Attack;
    Ref<SummonUnit> Summon;

    QUARN_RECORD(KeyFrame);
  };

  int32_t ID = 0;
  Text Name;
  int32_t LifeTimeMS = 1000;       // life time in ms
  bool ClientVisible = true;       // shown by the client
  Shape BodyShape = Shape::Round;  // shape of the hit area
  float BodySize = 1;              // radius (Round, Fan, Circle)
  float FanAngle = 0;
  float RectWide = 1;                                      // width of a strip or thickness of a ring
  float Distance = 10;                                     // length of the strip and line shapes
  float BodyHeight = 0;                                    // height of the spell itself
  VoxelAnchor BodyVoxelAnchor = VoxelAnchor::Floating;     // how the spell's height aligns to the terrain
  HitVoxelAnchor BodyHitVoxelAnchor = HitVoxelAnchor::NA;  // how the hit area aligns to the anchor
  MotionType MType = MotionType::Straight;
  float MSpeedSEC = 9;  // speed, or growth rate of an area, distance per second
  float MSpeedAdd = 0;
  float MSpeedAcc = 0;  // share of the speed gained per second: 0.5 adds half, negative slows
  float MSpeed_MAX = 100;
  float MSpeed_MIN = -100;
  AoeMotionType AOEMType = AoeMotionType::Linear;  // growth curve of an area
  float RotateSpeedSEC = 0;
  float ParabolaHeight = 0;          // height of the drawn arc
  float SeekingRange = 10;           // search range of a seeker; hit distance of a line to the target
  int32_t SeekingCooldownMS = 1000;  // ms between target locks; 0 clears the locked target
  float SeekingTurningAngleSEC = 3;
  SeekingExpect SeekingExpectTarget = SeekingExpect::Random;  // how a target is picked
  bool IsBindingOrbit = false;                                // a bound spell circles its binder
  float OrbitDistance = 0;
  bool IsBindingDirection = false;  // a bound spell also takes its binder's direction
  float BindingOffsetZ = 0;         // height offset of a bound spell
  int32_t MaxHitCount = 0;          // hits in total, 0 = unlimited
  int32_t MaxAffectUnit = 0;        // units affected per hit, 0 = unlimited
  // The spell vanishes (explodes) on its first hit; conflicts with HitIntervalMS.
  bool HitOnExplosion = false;
  Ref<KeyFrame> HitOnExplosionKeyFrame;  // the explosion frame, for explode-on-hit and cannon spells
  bool MapBlockExplosion = false;        // touching the terrain also explodes it
  int32_t HitIntervalMS = 0;             // the hit frame repeats every so many ms; 0 = piercing, each unit hit once
  Ref<KeyFrame> HitIntervalKeyFrame;     // the frame of that single or repeated hit
  Ref<ArrayList<Ref<KeyFrame>>> KeyFrames = New<ArrayList<Ref<KeyFrame>>>();  // frames fired in time order
  Text FileName;                                                              // the spell's model or scene template
  Text FileNameSpawn;     // only kept: model shown when the spell starts
  Text FileNameDestory;   // model shown when the spell ends
  bool IsCycAnim = true;  // only kept
  float FileBodyScale = 1;
  // Effect at the target point when the spell is launched, usable as a warning.
  Ref<LaunchEffect> TargetEffect;
  SkillTemplate::CastTarget ExpectTarget = SkillTemplate::CastTarget::Enemy;  // units the spell affects
  bool RemoveOnBindingUncontrollable = false;  // remove the spell when its binder can no longer be controlled
  bool RemoveOnBindingSkillOver = false;       // remove the spell when the skill that launched it is over
  bool StopBindingSkillOnRemoved = false;      // removing the spell stops the skill that launched it
  Ref<ISpellProperties> Properties;            // the game's own

  SpellTemplate();
  int32_t TemplateID() const override { return ID; }
  Text TemplateName() const override { return Name; }

  // Whether FanAngle, RectWide and Distance count for the shape.
  bool IsShapeFan() const;
  bool IsShapeStrip() const;
  bool IsShapeDistance() const;

  // Its speed changes from step to step.
  bool IsMoveable() const;
  // It follows a unit.
  bool IsBinding() const;
  bool IsSeekingTarget() const;
  bool IsAOE() const;
  // An area of such a shape grows in length, any other in size.
  bool GrowsInLength() const;
  bool IsNeedTarget() const;
  // Its launch event carries a position; the mirror places the others by the unit that they are bound to.
  bool IsLaunchSpellEventSyncPos() const;

  QUARN_RECORD(SpellTemplate);
};
QUARN_DESCRIBED_ENUM(SpellTemplate::MotionType);
QUARN_DESCRIBED_ENUM(SpellTemplate::Shape);
QUARN_DESCRIBED_ENUM(SpellTemplate::VoxelAnchor);
QUARN_DESCRIBED_ENUM(SpellTemplate::HitVoxelAnchor);
QUARN_DESCRIBED_ENUM(SpellTemplate::AoeMotionType);

}  // namespace QuarnCore::GameData::Zone
