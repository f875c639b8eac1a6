#include "core/cutils.h"

#include <utility>

#include "core/time/clock.h"
#include "core/time/date_time.h"

namespace QuarnCore::CUtils {
namespace {

Ref<IRandom>& SharedRandom() {
  static Ref<IRandom> random = New<PseudoRandom>();
  return random;
}

}  // namespace

int64_t TickTimeMS() {
  return Clock::Current().ElapsedTicks() / TimeSpan::TicksPerMillisecond;
}
int64_t CurrentTimeMS() {
  return DateTime::Now().Ticks() / TimeSpan::TicksPerMillisecond;
}

const Ref<IRandom>& Random() {
  return SharedRandom();
}
void SetRandom(Ref<IRandom> random) {
  SharedRandom() = std::move(random);
}

}  // namespace QuarnCore::CUtils
