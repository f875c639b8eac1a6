/*
 * Hands out the numbers of dynamic masks, taking a released one before it counts up to a new one.
 */
#include "resources/assets/loaders/loader_mask_util.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "resources/assets/names.h"

namespace AssetMgr {

namespace {

constexpr uint16_t kFirstDynamicMask = 10;

struct DynamicMasks {
  uint16_t _currentAllocMask = kFirstDynamicMask;
  std::vector<uint16_t> _freeMaskStack;
};

// Gets the next number, not the one just handed out: mask 200 makes it 201, the first to be
// logged. The largest limit is tested first, so one call logs one message at most.
void WarnOfLeak(uint16_t next) {
  const std::string count = " _currentAllocMask=" + std::to_string(next);
  if (next > 1000) {
    Engine::EngineLog::Error("mask泄漏" + count);
  } else if (next > 300) {
    Engine::EngineLog::Warning("mask即将泄漏" + count);
  } else if (next > 200) {
    Engine::EngineLog::Info("mask可能泄漏" + count);
  }
}

}  // namespace

uint16_t LoaderMaskUtil::GetMask() {
  DynamicMasks& masks = Engine::PerEngine<DynamicMasks>();
  if (!masks._freeMaskStack.empty()) {
    const uint16_t mask = masks._freeMaskStack.back();
    masks._freeMaskStack.pop_back();
    return mask;
  }
  const uint16_t mask = masks._currentAllocMask++;
  WarnOfLeak(masks._currentAllocMask);
  return mask;
}

void LoaderMaskUtil::ReleaseMask(uint16_t mask) {
  if (mask == NONE) return Engine::EngineLog::Error("ReleaseMask Error mask=0");
  std::vector<uint16_t>& free = Engine::PerEngine<DynamicMasks>()._freeMaskStack;
  // Fixed masks, 1 to 9, are ignored. A mask that is free already is not pushed again, or two
  // owners would get the same one.
  if (mask >= kFirstDynamicMask && std::find(free.begin(), free.end(), mask) == free.end()) free.push_back(mask);
}

}  // namespace AssetMgr
