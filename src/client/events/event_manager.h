#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/collections/text_map.h"
#include "reflection/any.h"

namespace QuarnCore::Client {

// The names of the events that the shell fires. Scripts may read and change them.
struct GameEvent {
  static inline std::string SYS_GAME_START = "EVENT_SYS_GAME_START";
  static inline std::string SYS_NOTWORK_DISCONNECTED = "EVENT_SYS_NOTWORK_DISCONNECTED";
  static inline std::string EVENT_SYS_NOTWORK_KICKED = "EVENT_SYS_NOTWORK_KICKED";
  static inline std::string SYS_ON_APPLICATION_PAUSE = "SYS_ON_APPLICATION_PAUSE";
  static inline std::string SYS_ON_APPLICATION_FOCUS = "SYS_ON_APPLICATION_FOCUS";
  static inline std::string SYS_ON_APPLICATION_QUIT = "SYS_ON_APPLICATION_QUIT";
};

// The client's bus of named events, for compiled code and scripts alike. Main thread only; it lasts as long as the
// engine.
//
// A dispatch calls those who were subscribed when it began. What is unsubscribed during one leaves when the outermost
// dispatch ends, unless it has been subscribed again by then. An error of a callback ends the dispatch and reaches
// whoever fired; that of a script's handler is logged, and the dispatch goes on.
struct EventManager {
  using Params = HashMap<std::string, Any>;

  struct ResponseData {
    bool ok = true;
    Text err;
    std::vector<Any> data;  // the event's name, then its payload
  };

  // Two are equal when they are the same function, or made by `Bind` of the same object and method. A lambda is equal
  // only to the copies of its EvtCallback.
  class EvtCallback {
   public:
    template <std::invocable<const ResponseData&> F>
    requires(!std::same_as<F, EvtCallback>) EvtCallback(F callback) : call_(New<Call>(std::move(callback))) {
      if constexpr (std::equality_comparable<F>) {
        same_ = [](const Call& a, const Call& b) { return b.target<F>() && *a.target<F>() == *b.target<F>(); };
      }
    }

    void operator()(const ResponseData& response) const { (*call_)(response); }
    bool operator==(const EvtCallback& other) const {
      return call_ == other.call_ || (same_ && same_(*call_, *other.call_));
    }

   private:
    using Call = std::function<void(const ResponseData&)>;
    Ref<Call> call_;
    bool (*same_)(const Call&, const Call&) = nullptr;
  };

  // ---- Compiled code ----

  // An equal callback is kept once.
  static void Subscribe(const std::string& eventName, const EvtCallback& fun, bool UnsubOnReset = false);
  static void Unsubscribe(const std::string& eventName, const EvtCallback& fun);

  static void Fire(const std::string& eventName, std::vector<Any> values = {});
  static void Fire(const std::string& eventName, std::initializer_list<Any> values) {
    Fire(eventName, std::vector<Any>(values));
  }
  // `data` begins with the event's name; without one this is an ArgumentError.
  static void Dispatch(Text err, std::vector<Any> data);

  // Shared payloads, which a receiver must not keep: an empty one, and one of a single entry for each kind of value.
  static const Ref<Params>& defaultParam();
  static const Ref<HashMap<std::string, int32_t>>& SimpleParam(const std::string& key, int32_t value);
  static const Ref<TextMap>& SimpleParam(const std::string& key, const std::string& value);
  static const Ref<Params>& SimpleParam(const std::string& key, const Any& value);

  // Ends, at once, what was subscribed with the reset flag. That includes all that scripts have subscribed.
  static void Reset();
  static void ForceClearAll();

  // ---- Scripts, which have one handler for each event ----

  // It gets the event's name and all its data.
  using LuaHandler = std::function<void(const std::string& eventName, const std::vector<Any>& data)>;

  // A DuplicateKeyError when the event has one.
  static void SubscribeLua(const std::string& eventName, LuaHandler callback);
  // False when it has none. From inside a handler it takes effect when the outermost handler has returned.
  static bool UnsubscribeLua(const std::string& eventName);
  static void UnsubscribeAllLua();
  static void ForceClearAllLua() { UnsubscribeAllLua(); }
  static void LuaEventCallBack(const ResponseData& response);
};

// Hears an event of the bus until it is destroyed or the bus is reset. The handler gets the first value that was fired.
// Once it is destroyed, a dispatch under way passes it by.
class BusSubscription {
 public:
  BusSubscription(const std::string& eventName, std::function<void(const Any& payload)> handler);
  BusSubscription(const BusSubscription&) = delete;
  BusSubscription& operator=(const BusSubscription&) = delete;
  ~BusSubscription();

 private:
  const Ref<std::function<void(const Any&)>> handler_;
  std::function<void()> unsubscribe_;
};

// Fires an event whose payload is a new map of these entries. For int32_t, uint8_t and float.
template <class V>
void FireMap(const std::string& eventName, HashMap<std::string, V> entries);

}  // namespace QuarnCore::Client
