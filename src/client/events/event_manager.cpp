#include "client/events/event_manager.h"

#include <algorithm>

#include "core/errors.h"
#include "engine/frame/per_engine.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

using EvtCallback = EventManager::EvtCallback;

// Sets of callbacks by event name. No set is empty.
class CallbackSets {
 public:
  void Add(const std::string& name, const EvtCallback& callback) {
    sets.TryAdd(name, {});
    std::vector<EvtCallback>& set = sets.At(name);
    if (std::ranges::find(set, callback) == set.end()) set.push_back(callback);
  }

  void Remove(const std::string& name, const EvtCallback& callback) {
    std::vector<EvtCallback>* set = sets.Find(name);
    if (!set) return;
    std::erase(*set, callback);
    if (set->empty()) sets.Remove(name);
  }

  HashMap<std::string, std::vector<EvtCallback>> sets;
};

struct LuaEvents {
  std::string name;  // with the number of the subscription, for whoever debugs
  EventManager::LuaHandler callback;
};

struct EventBus {
  const Ref<EventManager::Params> defaultParam = New<EventManager::Params>();
  const Ref<HashMap<std::string, int32_t>> paramInt = New<HashMap<std::string, int32_t>>();
  const Ref<TextMap> paramStr = New<TextMap>();
  const Ref<EventManager::Params> paramObj = New<EventManager::Params>();

  CallbackSets mSubscribed;
  CallbackSets mReloginUnsubs;
  int32_t mInCallLoops = 0;
  std::vector<std::pair<std::string, EvtCallback>> mItemsToRemove;

  HashMap<std::string, LuaEvents> mLuaSubscribed;
  int32_t mIsInLuaCallLoop = 0;
  std::vector<std::string> mLuaItemsToRemove;
  int32_t luaRefCount = 0;
};

EventBus& Bus() {
  return Engine::PerEngine<EventBus>();
}

// Runs `call` one level deeper, and `settle` when that was the outermost level, however the call has ended. A reset
// from inside may have set the depth to 0 already.
template <class Call, class Settle>
void RunNested(int32_t& depth, Call call, Settle settle) {
  const auto leave = [&] {
    depth = std::max(depth - 1, 0);
    if (depth == 0) settle();
  };
  ++depth;
  try {
    call();
  } catch (...) {
    leave();
    throw;
  }
  leave();
}

template <class Map, class Value>
const Ref<Map>& HoldingOnly(const Ref<Map>& map, std::string key, Value value) {
  map->Clear();
  map->Put(std::move(key), std::move(value));
  return map;
}

void DropLuaHandler(const std::string& eventName) {
  Bus().mLuaSubscribed.Remove(eventName);
  EventManager::Unsubscribe(eventName, &EventManager::LuaEventCallBack);
}

}  // namespace

void EventManager::Subscribe(const std::string& eventName, const EvtCallback& fun, bool UnsubOnReset) {
  EventBus& bus = Bus();
  const bool wasLeaving = std::erase(bus.mItemsToRemove, std::pair(eventName, fun)) > 0;
  if (wasLeaving) bus.mReloginUnsubs.Remove(eventName, fun);
  bus.mSubscribed.Add(eventName, fun);
  if (UnsubOnReset) bus.mReloginUnsubs.Add(eventName, fun);
}

void EventManager::Unsubscribe(const std::string& eventName, const EvtCallback& fun) {
  EventBus& bus = Bus();
  if (!bus.mSubscribed.sets.ContainsKey(eventName)) return;
  if (bus.mInCallLoops > 0) return bus.mItemsToRemove.push_back({eventName, fun});
  bus.mSubscribed.Remove(eventName, fun);
  bus.mReloginUnsubs.Remove(eventName, fun);
}

void EventManager::Fire(const std::string& eventName, std::vector<Any> values) {
  values.insert(values.begin(), eventName);
  Dispatch(std::nullopt, std::move(values));
}

void EventManager::Dispatch(Text err, std::vector<Any> data) {
  std::string eventName;
  if (data.empty() || !data[0].TryGet(eventName)) throw ArgumentError("Fire Event but EventName is NULL.");
  EventBus& bus = Bus();
  const std::vector<EvtCallback> callbacks = bus.mSubscribed.sets.Get(eventName);
  if (callbacks.empty()) return;

  const ResponseData response{!err, std::move(err), std::move(data)};
  RunNested(
      bus.mInCallLoops,
      [&] {
        for (const EvtCallback& callback : callbacks) callback(response);
      },
      [&] {
        for (const auto& [name, callback] : std::exchange(bus.mItemsToRemove, {})) Unsubscribe(name, callback);
      });
}

const Ref<EventManager::Params>& EventManager::defaultParam() {
  return Bus().defaultParam;
}

const Ref<HashMap<std::string, int32_t>>& EventManager::SimpleParam(const std::string& key, int32_t value) {
  return HoldingOnly(Bus().paramInt, key, value);
}

const Ref<TextMap>& EventManager::SimpleParam(const std::string& key, const std::string& value) {
  return HoldingOnly(Bus().paramStr, key, value);
}

const Ref<EventManager::Params>& EventManager::SimpleParam(const std::string& key, const Any& value) {
  return HoldingOnly(Bus().paramObj, key, value);
}

void EventManager::Reset() {
  EventBus& bus = Bus();
  bus.mInCallLoops = 0;
  for (const auto& [name, callbacks] : std::exchange(bus.mReloginUnsubs.sets, {})) {
    for (const EvtCallback& callback : callbacks) Unsubscribe(name, callback);
  }
  UnsubscribeAllLua();
}

void EventManager::ForceClearAll() {
  EventBus& bus = Bus();
  bus.mSubscribed.sets.Clear();
  bus.mItemsToRemove.clear();
  bus.mInCallLoops = 0;
}

void EventManager::SubscribeLua(const std::string& eventName, LuaHandler callback) {
  RequireArgument(callback, "callback");
  EventBus& bus = Bus();
  if (std::erase(bus.mLuaItemsToRemove, eventName) > 0) bus.mLuaSubscribed.Remove(eventName);
  bus.mLuaSubscribed.Add(eventName, {eventName + std::to_string(bus.luaRefCount), std::move(callback)});
  ++bus.luaRefCount;
  Subscribe(eventName, &LuaEventCallBack, true);
}

bool EventManager::UnsubscribeLua(const std::string& eventName) {
  EventBus& bus = Bus();
  if (!bus.mLuaSubscribed.ContainsKey(eventName)) return false;
  bus.mIsInLuaCallLoop > 0 ? bus.mLuaItemsToRemove.push_back(eventName) : DropLuaHandler(eventName);
  return true;
}

void EventManager::UnsubscribeAllLua() {
  EventBus& bus = Bus();
  bus.mLuaSubscribed.Clear();
  bus.mLuaItemsToRemove.clear();
  bus.mIsInLuaCallLoop = 0;
}

void EventManager::LuaEventCallBack(const ResponseData& response) {
  std::string eventName;
  if (response.data.empty() || !response.data[0].TryGet(eventName)) return;
  EventBus& bus = Bus();
  const LuaHandler handler = bus.mLuaSubscribed.Get(eventName).callback;
  if (!handler) return;
  RunNested(
      bus.mIsInLuaCallLoop, [&] { handler(eventName, response.data); },
      [&] {
        for (const std::string& name : std::exchange(bus.mLuaItemsToRemove, {})) DropLuaHandler(name);
      });
}

BusSubscription::BusSubscription(const std::string& eventName, std::function<void(const Any& payload)> handler)
    : handler_(New<std::function<void(const Any&)>>(std::move(handler))) {
  const EventManager::EvtCallback callback = [weak = WeakRef(handler_)](const EventManager::ResponseData& response) {
    if (const auto living = weak.lock()) (*living)(response.data.size() > 1 ? response.data[1] : Any());
  };
  EventManager::Subscribe(eventName, callback, true);
  unsubscribe_ = [eventName, callback] { EventManager::Unsubscribe(eventName, callback); };
}

BusSubscription::~BusSubscription() {
  unsubscribe_();
}

template <class V>
void FireMap(const std::string& eventName, HashMap<std::string, V> entries) {
  EventManager::Fire(eventName, {New<HashMap<std::string, V>>(std::move(entries))});
}

template void FireMap(const std::string&, HashMap<std::string, int32_t>);
template void FireMap(const std::string&, HashMap<std::string, uint8_t>);
template void FireMap(const std::string&, HashMap<std::string, float>);

}  // namespace QuarnCore::Client
