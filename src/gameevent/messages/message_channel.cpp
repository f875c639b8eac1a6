/*
 * Keeps a channel's subscribers in a list that is replaced as a whole, under the mutex, on every
 * change. Deliver takes a reference to the current list and walks it unlocked, so callbacks may
 * subscribe, unsubscribe or publish themselves.
 */
#include "gameevent/messages/message_channel.h"

namespace QuarnCore::GameEvent {

EventToken MessageChannel::Add(const std::type_info* type, Callback callback) {
  static std::atomic<uint64_t> lastToken{0};  // of all channels, so that an old token is harmless to a new channel
  const EventToken token{++lastToken};
  const std::lock_guard lock(mutex_);
  auto changed = New<Subscribers>(*subscribers_);
  changed->push_back({token, type, New<Callback>(std::move(callback))});
  subscribers_ = std::move(changed);
  return token;
}

void MessageChannel::Unsubscribe(EventToken token) {
  const std::lock_guard lock(mutex_);
  auto changed = New<Subscribers>(*subscribers_);
  // An unknown token removes nothing. A delivery already under way still walks the old list and
  // may call the removed subscriber once more.
  std::erase_if(*changed, [token](const Subscriber& subscriber) { return subscriber.token == token; });
  subscribers_ = std::move(changed);
}

void MessageChannel::Dispose() {
  const std::lock_guard lock(mutex_);
  subscribers_ = New<Subscribers>();
}

void MessageChannel::Deliver(const IMessagePayload& payload, const std::type_info& type) {
  if (!payload.Who || !payload.WhatObject || !Enabled) return;
  std::unique_lock lock(mutex_);
  const Ref<const Subscribers> subscribers = subscribers_;
  lock.unlock();
  for (const Subscriber& subscriber : *subscribers) {
    if (!subscriber.type) (*subscriber.callback)(payload);
  }
  for (const Subscriber& subscriber : *subscribers) {
    // Types are compared exactly, which is what makes the static_cast in the typed Subscribe
    // valid.
    if (subscriber.type && *subscriber.type == type) (*subscriber.callback)(payload);
  }
}

}  // namespace QuarnCore::GameEvent
