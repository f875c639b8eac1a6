#pragma once

#include "core/function_ref.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Matches the skills of a unit that casts by itself with the active units within its GuardRange. Each skill that could
// be launched now is offered, in the order of the list, with each unit that it may be used on, in a shuffled order.
// Ends, with true, when `take` answers true.
bool OfferSkillTargets(InstanceUnit& caster, bool autoLaunchOnly, FunctionRef<bool(SkillState&, InstanceUnit&)> take);

// Whether one of the skills that a unit uses by itself on such as that one reaches him from there, now or when it has
// cooled down; with `ready`, only now. Homing ones have their range, too.
bool HasSkillInReach(const InstanceUnit& caster, const InstanceUnit& target, const Vector3& from, bool ready = false);

}  // namespace QuarnCore::Game3D::Host
