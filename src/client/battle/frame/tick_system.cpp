/*
 * Keeps timers and fires them from the world's frame update. TickSystem's functions reach one
 * TickSystemImpl, which finds timers by serial in _snap and walks them in _datas; new ones with an
 * interval wait in _temps until a pass is over. Ending a timer hides its serial at once, but its
 * list entry stays until the pass is done.
 */
#include "client/battle/frame/tick_system.h"

#include <vector>

#include "client/battle/frame/world_system.h"
#include "core/collections/hash_map.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Client::Battles {
namespace {

struct Ticker {
  int64_t Serial = 0;
  float IntervalTime = 0;
  TickSystem::TickHandler Callback;
  int32_t Count = 0;
  float PastTime = 0;
  int32_t Index = 0;
  bool Pause = false;
  bool Ended = false;  // it leaves its list after the next pass
};

class TickSystemImpl final : public SingleSystem<TickSystemImpl> {
 public:
  int64_t Tick(float intervalTime, TickSystem::TickHandler callback, int32_t count) {
    const auto ticker = New<Ticker>(WorldSystem::GenerateSerial(), intervalTime, std::move(callback), count);
    (intervalTime <= 0 ? _datas : _temps).push_back(ticker);
    _snap.Add(ticker->Serial, ticker);
    return ticker->Serial;
  }

  Ref<Ticker> Find(int64_t serial) const { return _snap.Get(serial); }

  void End(Ticker& ticker) {
    ticker.Ended = true;
    _snap.Remove(ticker.Serial);
  }

 private:
  void OnUpdate(float deltaTime) override {
    // Goes by index and reads the size each time, since push_back may move the vector's storage. A
    // timer without interval started by a callback fires in this same pass.
    for (size_t at = 0; at < _datas.size(); ++at) Advance(*_datas[at], deltaTime);  // callbacks append
    _datas.insert(_datas.end(), _temps.begin(), _temps.end());
    _temps.clear();
    std::erase_if(_datas, [](const Ref<Ticker>& ticker) { return ticker->Ended; });
  }

  void Advance(Ticker& ticker, float deltaTime) {
    if (ticker.Ended) return;
    if (!ticker.Pause) ticker.PastTime += deltaTime;
    // With an interval of 1 and frames of 0.4 it fires on the third, at 1.2, and keeps 0.2.
    if (!(ticker.PastTime >= ticker.IntervalTime)) return;

    Engine::Guarded([&] { ticker.Callback(ticker.Serial, ticker.Index); });
    ticker.PastTime -= ticker.IntervalTime;
    ++ticker.Index;
    // With a Count of 3 it ends after indexes 0, 1 and 2.
    if (ticker.Count > 0 && ticker.Index >= ticker.Count) End(ticker);
  }

  HashMap<int64_t, Ref<Ticker>> _snap;
  std::vector<Ref<Ticker>> _datas;
  std::vector<Ref<Ticker>> _temps;  // added since the last pass
};

}  // namespace

int64_t TickSystem::Tick(float intervalTime, TickHandler callback, int32_t count) {
  RequireArgument(callback, "callback");
  if (intervalTime <= 0 && count == 0) {
    callback(0, 0);
    return 0;
  }
  return TickSystemImpl::Inst().Tick(intervalTime, std::move(callback), count);
}

void TickSystem::TickCancel(int64_t serial, bool callback) {
  const Ref<Ticker> ticker = TickSystemImpl::Inst().Find(serial);
  if (!ticker) return;
  // Ended before the last call, so the callback no longer finds its own timer.
  TickSystemImpl::Inst().End(*ticker);
  if (callback) ticker->Callback(0, 0);
}

void TickSystem::TickPause(int64_t serial, bool pause) {
  if (const Ref<Ticker> ticker = TickSystemImpl::Inst().Find(serial)) ticker->Pause = pause;
}

}  // namespace QuarnCore::Client::Battles
