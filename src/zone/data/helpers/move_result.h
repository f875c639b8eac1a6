#pragma once

#include <cstdint>

namespace QuarnCore::Game3D::Helper {

// What happened in one step of a walk; any of them together.
enum MoveResult : uint8_t {
  MOVE_SMOOTH = 0,
  MOVE_RESULT_ARRIVED = 1,
  MOVE_RESULT_BLOCK_OBJ = 2,
  MOVE_RESULT_BLOCK_MAP = 4,
  MOVE_RESULT_MIN_STEP = 8,
  MOVE_RESULT_TOUCH_MAP_ALL = 16,
  MOVE_RESULT_TOUCH_OBJ_GETAWAY = 32,
  MOVE_RESULT_HOLD = 64,
  MOVE_RESULT_NO_WAY = 128,
  RESULTS_BLOCK_ANY = 6,
  RESULTS_MOVE_END = 135,
};

template <class Entity>
struct MoveBlockResultOf {
  uint8_t result = MOVE_SMOOTH;
  Entity* touched = nullptr;  // good until the step ends

  // Whether any of the bits is set.
  bool HasFlag(uint8_t flags) const { return (result & flags) != 0; }
};

// What happened in one step of a move that pushes others.
struct MoveImpactResult {
  enum Flag : uint8_t {
    MOVE_SMOOTH = 0,
    MOVE_RESULT_BLOCK_OBJ = 2,
    MOVE_RESULT_BLOCK_MAP = 4,
    MOVE_RESULT_MIN_STEP = 8,
    MOVE_RESULT_TOUCH_MAP = 16,
    MOVE_RESULT_TOUCH_OBJ = 32,
    RESULTS_CAN_NOT_MOVE = 14,
  };
  uint8_t result = MOVE_SMOOTH;

  bool HasFlag(uint8_t flags) const { return (result & flags) != 0; }
};

}  // namespace QuarnCore::Game3D::Helper
