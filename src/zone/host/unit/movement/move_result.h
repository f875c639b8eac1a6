#pragma once

#include "zone/data/helpers/move_result.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

using Game3D::Helper::MoveImpactResult;
using Game3D::Helper::MoveResult;
using enum MoveResult;
using MoveBlockResult = Game3D::Helper::MoveBlockResultOf<InstanceZonePosition>;

// Also by one along which the step led nowhere.
inline bool IsStoppedByBody(const MoveBlockResult& step) {
  return step.HasFlag(MOVE_RESULT_BLOCK_OBJ) || (step.touched && step.HasFlag(MOVE_RESULT_MIN_STEP));
}

}  // namespace QuarnCore::Game3D::Host
