/*
 * Builds a BattleInfoS on a copy of an existing BattleInfo, and rates and compares the figures of
 * a unit.
 */
#include "protocol/client/battle.h"

#include <algorithm>

#include "core/errors.h"

namespace Tabrine::Core::Protocol::Client {
namespace {

// The base is copied in the initializer list, before any constructor body, so the null check has
// to be part of that expression.
const BattleInfo& Given(const Ref<BattleInfo>& info) {
  QuarnCore::RequireArgument(info, "info");
  return *info;
}

// In parts of ten thousand.
double Share(double current, double most) {
  // Avoids dividing by zero; otherwise 50 of 200 gives 2500, and 300 of 200 is capped at 10000.
  if (current < 0 || most <= 0) return 0;
  return std::min(current / most * 10000, 10000.0);
}

}  // namespace

// The lists and the extra data stay shared with `info`.
BattleInfoS::BattleInfoS(const Ref<BattleInfo>& info, Text fightUuid)
    : BattleInfo(Given(info)), fightUuid(std::move(fightUuid)) {}

double UnitStatistics::GetHpPercent() const {
  return Share(HpCur, HpMax);
}

double UnitStatistics::GetMpPercent() const {
  return Share(MpCur, MpMax);
}

bool UnitStatistics::Equals(const UnitStatistics& right) const {
  return CauseDamage == right.CauseDamage && CauseHeal == right.CauseHeal && HpCur == right.HpCur &&
         HpMax == right.HpMax && MpCur == right.MpCur && MpMax == right.MpMax && TakeDamage == right.TakeDamage;
}

}  // namespace Tabrine::Core::Protocol::Client
