#pragma once

#include "gameevent/locks/safe_collections.h"
#include "gameevent/messages/message_channel.h"

namespace QuarnCore::GameEvent {

// Channels by name, for any thread. A name without a channel stands for the one unknown channel.
class MessageBroker final {
 public:
  static constexpr const char* UnknownChannel = "UnknownChannel";

  // The channel of that name, which may exist already.
  Ref<MessageChannel> CreateChannel(const std::string& name);
  // Its subscribers are dropped.
  void CloseChannel(const std::string& name);
  bool IsExistChannel(const std::string& name) { return channels_.ContainsKey(name); }

  // False when the message went to the unknown channel.
  template <class T>
  bool Publish(const std::string& name, Any source, T message) {
    const Ref<MessageChannel> channel = GetChannel(name);
    channel->Publish(std::move(source), std::move(message));
    return channel != unknownChannel_;
  }

  EventToken Subscribe(const std::string& name, MessageChannel::Callback callback) {
    return GetChannel(name)->Subscribe(std::move(callback));
  }
  template <class T>
  EventToken Subscribe(const std::string& name, std::function<void(const MessagePayload<T>&)> callback) {
    return GetChannel(name)->Subscribe<T>(std::move(callback));
  }
  void Unsubscribe(const std::string& name, EventToken token) { GetChannel(name)->Unsubscribe(token); }

  void Dispose();

 private:
  Ref<MessageChannel> GetChannel(const std::string& name);

  SafeDictionary<std::string, Ref<MessageChannel>> channels_;
  const Ref<MessageChannel> unknownChannel_ = New<MessageChannel>(UnknownChannel);
};

}  // namespace QuarnCore::GameEvent
