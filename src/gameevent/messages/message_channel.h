#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <typeinfo>
#include <vector>

#include "core/event.h"
#include "core/time/date_time.h"
#include "reflection/any.h"

namespace QuarnCore::GameEvent {

// A message as the subscribers of all messages get it.
struct IMessagePayload {
  Any Who;
  Any WhatObject;
  DateTime When = DateTime::UtcNow();

  std::string ToString() const { return Who.ToString() + ":" + WhatObject.ToString() + " --" + When.ToString(); }
};

template <class T>
struct MessagePayload : IMessagePayload {
  MessagePayload(T payload, Any source) : IMessagePayload{std::move(source), Any(payload)}, What(std::move(payload)) {}

  T What;
};

// Hands what is published to its subscribers, on the publisher's thread and without a lock: first to those of all
// messages, then to those of exactly the type that it is published as. They are the subscribers of the moment of
// publishing; an error of one ends the delivery and reaches the publisher. Usable from any thread.
class MessageChannel {
 public:
  using Callback = std::function<void(const IMessagePayload&)>;

  explicit MessageChannel(std::string name) : Name(std::move(name)) {}

  const std::string Name;
  std::atomic<bool> Enabled{true};

  // Nothing is delivered without a source or a message.
  template <class T>
  void Publish(Any source, T message) {
    Deliver(MessagePayload<T>(std::move(message), std::move(source)), typeid(T));
  }

  EventToken Subscribe(Callback callback) { return Add(nullptr, std::move(callback)); }
  template <class T>
  EventToken Subscribe(std::function<void(const MessagePayload<T>&)> callback) {
    return Add(&typeid(T), [callback = std::move(callback)](const IMessagePayload& payload) {
      callback(static_cast<const MessagePayload<T>&>(payload));
    });
  }
  void Unsubscribe(EventToken token);
  // Drops all subscribers.
  void Dispose();

 private:
  struct Subscriber {
    EventToken token;
    const std::type_info* type;  // null for all
    Ref<Callback> callback;
  };
  using Subscribers = std::vector<Subscriber>;

  EventToken Add(const std::type_info* type, Callback callback);
  void Deliver(const IMessagePayload& payload, const std::type_info& type);

  std::mutex mutex_;
  Ref<const Subscribers> subscribers_ = New<Subscribers>();  // replaced, never changed: a delivery copies nothing
};

}  // namespace QuarnCore::GameEvent
