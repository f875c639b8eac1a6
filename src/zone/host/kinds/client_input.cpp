/*
 * Decides whether an action sent by a client is fit to be acted on, and builds launch parameters
 * from a skill request. IsSound tests the numbers first and then the texts; each test finds the
 * action's type by casting and checks the fields that matter for it. A type that a test does not
 * list passes that test, so a new action with floats or texts needs a branch here.
 */
#include "zone/host/kinds/client_input.h"

#include <cmath>

#include "io/output_stream.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/actions/unit_actions.h"
#include "zone/data/messages/chat.h"

namespace QuarnCore::Game3D::Host {

namespace {

template <class... Floats>
bool AllFinite(Floats... numbers) {
  return (std::isfinite(numbers) && ...);
}

// A speed or a gravity is summed up step by step, so to be finite is not enough.
bool IsUnsetOrSoundRate(float rate) {
  constexpr float kFastest = 1e9f;
  // Written as a negation so that NaN, for which every comparison is false, passes as unset.
  // Infinity and 2e9 are refused, while -5 passes.
  return !(std::abs(rate) > kFastest);
}

bool IsFinitePoint(const Vector3& point) {
  return AllFinite(point.X, point.Y, point.Z);
}

bool CanGoOn(const Text& text) {
  return IO::IOutputStream::CanPutUTF(text);
}

bool CanGoOn(const BitSetFields& fields) {
  for (int32_t slot = 0; slot < fields.CurrentBitCount(); ++slot) {
    Any value;
    std::string text;
    // Slots that yield no value or hold something other than text are passed over; one text that
    // is too long rejects the whole set.
    if (fields.TryGetField(slot, value) && value.TryGet(text) && !CanGoOn(text)) return false;
  }
  return true;
}

// Others get these texts in the unit's state, in chats and in its components.
bool HasSoundTexts(const Zone::ObjectAction& act) {
  using namespace Zone;
  if (const auto* report = dynamic_cast<const UnitUpdatePosAction*>(&act)) return CanGoOn(report->subst);
  if (const auto* move = dynamic_cast<const UnitClientCustomMoveAction*>(&act)) return CanGoOn(move->SubState);
  if (const auto* state = dynamic_cast<const UnitSetSubStateAction*>(&act)) return CanGoOn(state->UnitSubState);
  if (const auto* stop = dynamic_cast<const UnitStopPickObjectAction*>(&act)) return CanGoOn(stop->reason);
  if (const auto* chat = dynamic_cast<const ChatAction*>(&act)) return CanGoOn(chat->Message);
  const auto* change = dynamic_cast<const ComponentFieldChangeAction*>(&act);
  // Passes an action of any other type, and a change that carries no fields.
  return !change || !change->Fields || CanGoOn(*change->Fields);
}

bool HasSoundNumbers(const Zone::ObjectAction& act) {
  using namespace Zone;
  // The 3D action is looked for within this branch because it derives from the plain one: the
  // shared fields are checked for both, the two control speeds only for flight.
  if (const auto* axis = dynamic_cast<const UnitAxisAction*>(&act)) {
    const auto* flight = dynamic_cast<const UnitAxis3DAction*>(axis);
    return AllFinite(axis->distance, axis->angle, axis->faceto) &&
           (!flight || AllFinite(flight->ZControlSpeed, flight->XYControlSpeed));
  }
  if (const auto* report = dynamic_cast<const UnitUpdatePosAction*>(&act)) {
    return IsFinitePoint(report->pos) && AllFinite(report->d);
  }
  if (const auto* launch = dynamic_cast<const UnitLaunchSkillRequest*>(&act)) {
    // A request without a target position is fine; one that has it needs three finite coordinates.
    return !launch->SpellTargetPos || IsFinitePoint(*launch->SpellTargetPos);
  }
  if (const auto* jump = dynamic_cast<const UnitJumpAction*>(&act)) {
    // The direction may be NaN but not infinite, and has no upper bound, unlike the three rates.
    return !std::isinf(jump->Direction) && IsUnsetOrSoundRate(jump->MoveSpeed) && IsUnsetOrSoundRate(jump->ZSpeed) &&
           IsUnsetOrSoundRate(jump->Gravity);
  }
  if (const auto* turn = dynamic_cast<const UnitFaceToAction*>(&act)) return AllFinite(turn->Direction);
  if (const auto* order = dynamic_cast<const UnitAttackToAction*>(&act)) {
    return AllFinite(order->targetX, order->targetY, order->targetZ);
  }
  if (const auto* follow = dynamic_cast<const UnitFollowTargetAction*>(&act)) {
    return AllFinite(follow->minDistance, follow->maxDistance, follow->tpDistance);
  }
  return true;
}

}  // namespace

bool IsSound(const Zone::ObjectAction& act) {
  return HasSoundNumbers(act) && HasSoundTexts(act);
}

LaunchSkillParam LaunchParamOf(const Zone::UnitLaunchSkillRequest& request) {
  return LaunchSkillParam(request.TargetObjID, request.SpellTargetPos, request.IsAutoFocusNearTarget());
}

}  // namespace QuarnCore::Game3D::Host
