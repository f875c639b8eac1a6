#pragma once

#include "zone/data/helpers/move_result.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

using Game3D::Helper::MoveImpactResult;
using Game3D::Helper::MoveResult;
using enum MoveResult;
using MoveBlockResult = Game3D::Helper::MoveBlockResultOf<InstanceZonePosition>;

}  // namespace QuarnCore::Game3D::Host
