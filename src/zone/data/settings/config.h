#pragma once

#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::GameData::Zone {

// The constants that tune every zone, from "config.xml". A field that the file lacks keeps its default.
struct Config : Object {
  int32_t SYSTEM_FPS = 30;                      // frame rate of the zone step
  float GLOBAL_GRAVITY = 9.8f;                  // gravity of every zone
  uint32_t GLOBAL_MOVE_IMPACT_DEPTH = 10;       // how deep one unit's push may propagate to the units it pushes
  float CLIENT_UNIT_MOVE_MODIFY_MIN_RANGE = 2;  // mirror position error tolerated without correction
  // Beyond this error the mirror snaps to the authoritative position.
  float CLIENT_UNIT_MOVE_MODIFY_MAX_RANGE = 20;
  int32_t CLIENT_SYNC_UNIT_MIN_RANGE = 20;            // distance at which a unit enters a player's view
  int32_t CLIENT_SYNC_UNIT_MAX_RANGE = 25;            // distance at which it leaves the view
  float OBJECT_MOVE_TO_MIN_STEP_SEC = 0.3f;           // slowest move speed; below it a unit cannot move
  bool OBJECT_ATTACK_RANGE_INCLUDE_BODYSIZE = false;  // attack range counted from the body edge
  // Angle in degrees from which a blocked unit starts to push aside.
  float OBJECT_MOVE_BLOCK_ELASTIC_ANGLE = 10;
  bool OBJECT_NONE_TOUCH = false;  // master switch: units never collide
  bool PLAYER_NONE_TOUCH = false;
  float PET_FOLLOW_DISTANCE_MIN = 2;                 // a following pet stops this close to its master
  float PET_FOLLOW_DISTANCE_MAX = 5;                 // a pet starts to follow beyond this distance
  float PET_FOLLOW_DISTANCE_LIMIT = 15;              // beyond this a pet is moved to its master at once
  float UNIT_TURN_SPEED_SEC = 3.14f;                 // default turn speed in radians per second
  bool UNIT_CAN_WHIPLASH_BODY = false;               // only kept: dead units may still be struck
  float OBJECT_DAMAGE_FLY_ZSPEED_SEC = 10;           // upward speed of a knocked-up unit
  float OBJECT_DAMAGE_FLY_SPEED_SEC = 10;            // horizontal knock-back speed, distance per second
  float OBJECT_DAMAGE_FLY_SPEED_ADD = 0;             // knock-back acceleration added to the speed
  float OBJECT_DAMAGE_FLY_SPEED_ACC = 0;             // knock-back drag, percent of speed lost per second
  float OBJECT_DAMAGE_FLY_ARGS_FACTOR_PCT = 0;       // only kept: random spread of the knock-back values, percent
  int32_t OBJECT_DAMAGE_TIME_MS = 1000;              // duration of the hit state, ms
  int32_t UNIT_AI_INTERVAL_MS = 0;                   // only kept: AI update interval in ms; 0 means every step
  int32_t AI_FOLLOW_AND_ATTACK_HOLD_TIME_MS = 1000;  // interval of the chase decision
  // Percent of the shooting range used when a chaser backs off.
  float AI_FOLLOW_AND_ATTACK_ADJUST_ESCAPE_PCT = 50;
  int32_t AI_VIEW_TRIGGER_CHECK_TIME_MS = 1000;       // interval of the view-range trigger checks
  int32_t AI_MOVE_AI_HOLD_TIME_MS = 1000;             // pause after each AI change while moving
  int32_t AI_NPC_CHECK_IN_GUARD_LIMIT_TIME_MS = 500;  // interval of the guard-distance check
  // Chance in percent that an idle attacker spreads away from neighbours.
  float AI_NPC_ATTACK_IDLE_SCATTER_PCT = 25;
  int32_t AI_FIND_PATH_STEP_LIMIT = 1000;            // step limit of one path search
  int32_t AI_MOVE_NOWAY_HOLD_TIME_MS = 1000;         // wait when a move is blocked, ms
  int32_t AI_HATE_SYSTEM_CAPACITY_MS = 50;           // capacity of a threat table (a count, despite the suffix)
  int32_t AI_HATE_SYSTEM_ENTER_VIEW_HATE_VALUE = 1;  // threat given to a unit that enters the view
  // When greater than 1, replaces a scene's space-division size at save time.
  int32_t SPACE_OVERRIDE_SPACE_DIV_SIZE = -1;
  int32_t SPACE_UPDATE_NEAR_PLAYER_RANGE = 1;        // only kept
  int32_t SPACE_UPDATE_NEAR_PLAYER_INTERVAL = 3000;  // interval of the near-player update, ms

  QUARN_DESCRIBED(Config);
};

}  // namespace QuarnCore::GameData::Zone
