#pragma once

#include "core/collections/array_list.h"
#include "zone/data/records/attack_prop.h"

namespace QuarnCore::GameData::Zone {

// One animation of a skill's caster: how long it takes, what holds while it plays, and what fires when.
struct UnitActionData : FuncRecord {
  enum class TargetPosEnum : uint8_t {
    Body = 0,  // on the target
    Face = 1,  // in front of the target
  };

  // The flags of the action, for the rest of it.
  struct StatusChange : FuncRecord {
    bool IsCancelable = false;
    bool IsCancelableBySkill = false;
    bool IsNoneBlock = false;
    bool IsNoneTouch = false;
    bool IsFaceToTarget = false;
    bool IsInvisible = false;
    bool IsControlMoveable = false;
    bool IsControlFaceable = false;

    std::string ToString() const;

    QUARN_RECORD(StatusChange);
  };

  struct KeyFrame : BaseKeyFrame {
    Ref<LaunchSpell> Spell;    // spell or projectile launched
    Ref<LaunchEffect> Effect;  // effect of this frame
    Ref<AttackProp> Attack;
    Ref<LaunchBuff> SelfBuff;  // buff on the caster
    Ref<LaunchAura> SelfAura;
    Ref<StartMove> Move;               // motion of the caster
    Ref<BlinkMove> Blink;              // blink of the caster
    Ref<StatusChange> ChangeStatus;    // new status flags for the rest of the action
    Ref<ISkillProperties> Properties;  // the game's own
    bool ChangeTarget = false;         // pick a new target at this frame

    KeyFrame();

    QUARN_RECORD(KeyFrame);
  };

  struct AttackShape : FuncRecord {
    enum class Shape : uint8_t {
      Single = 255,
      Round = 0,
      Fan = 1,
      Strip = 2,
      StripRay = 3,          // capsule ray from the origin
      StripRayTouchEnd = 4,  // capsule ray that stops at the nearest contact
      Circle = 6,            // ring, hollow inside
      RectStrip = 12,
      RectStripRay = 13,  // rectangular ray from the origin
      WideStrip = 14,     // capsule strip lying across
    };

    Shape AShape = Shape::Round;  // shape of the area
    float AttackRange = 1;        // radius (Round, Fan, Circle) or length (the strip shapes)
    float AttackAngle = 1;
    float StripWide = 1;     // width of a strip or thickness of a ring
    float OffsetRadius = 0;  // offset of the start point

    bool IsSingle() const { return AShape == Shape::Single; }
    bool IsShapeFan() const { return AShape == Shape::Fan; }
    // Whether StripWide counts.
    bool IsShapeStrip() const;
    std::string ToString() const;

    QUARN_RECORD(AttackShape);
  };

  struct ThrowTarget : FuncRecord {
    std::string ToString() const { return "重定向攻击范"; }

    QUARN_RECORD(ThrowTarget);
  };

  int32_t TotalTimeMS = 0;  // length of the action in ms
  Text ActionName;
  Text ActionEffectFileName;             // effect played with the action, usually a weapon trail
  Ref<Array<Text>> ActionLayer;          // only kept
  bool IsCycAction = false;              // only kept
  bool IsCancelable = false;             // moving cancels the action
  bool IsCancelableBySkill = false;      // another skill cancels the action
  bool IsNoneBlock = false;              // the caster cannot be interrupted
  bool IsNoneTouch = false;              // no collision during the action
  bool IsFaceToTarget = false;           // keep facing the target
  bool IsInvisible = false;              // only kept: invisible during the action
  bool IsControlMoveable = false;        // the player may move during the action
  bool IsControlFaceable = false;        // the player may turn during the action
  float TurnSpeedSEC = kNotSet;          // radians, while facing the target; not set or 0: at once
  Ref<AttackShape> OverrideAttackShape;  // attack area for this action instead of the skill's
  Ref<ArrayList<Ref<KeyFrame>>> KeyFrames = New<ArrayList<Ref<KeyFrame>>>();
  Ref<AttackProp> BodyHit;         // attack dealt by the caster's body while it moves
  float BodyHitSize = 0;           // range of the body hit
  bool BodyHitNextAction = false;  // switch to the next action right after a body hit
  bool IsMoveToTarget = false;     // charge to the target
  float MoveToTargetSpeedSEC = 10;
  TargetPosEnum TargetPos = TargetPosEnum::Body;  // where the charge or jump ends
  float TargetOffset = 0;                         // offset of that end point
  bool IsJumpToTarget = false;  // as fast as the distance and the time ask; in place without a distance
  float JumpToTargetHeightZ = 3;
  bool BodyBlockOnAttackRange = true;  // inside the attack range, a moving caster pushes the target aside
  bool IsTrackToTarget = false;        // dash to the target automatically
  int32_t TrackTimeMS = 0;             // dash time in ms
  int32_t TrackMaxRange = 0;           // dash only when the target's distance lies between AttackRange and this

  bool IsBodyHit() const { return !IsMoveToTarget && !IsJumpToTarget && BodyHit; }
  std::string ToString() const;

  QUARN_RECORD(UnitActionData);
};
QUARN_DESCRIBED_ENUM(UnitActionData::TargetPosEnum);
QUARN_DESCRIBED_ENUM(UnitActionData::AttackShape::Shape);

}  // namespace QuarnCore::GameData::Zone
