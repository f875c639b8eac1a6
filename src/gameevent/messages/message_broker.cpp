/*
 * Maps names to channels and sends each lookup of a missing name to one shared fallback channel.
 */
#include "gameevent/messages/message_broker.h"

namespace QuarnCore::GameEvent {

Ref<MessageChannel> MessageBroker::CreateChannel(const std::string& name) {
  return channels_.GetOrAdd(name, [](const std::string& key) { return New<MessageChannel>(key); });
}

void MessageBroker::CloseChannel(const std::string& name) {
  // The channel leaves the map before it is disposed, so later lookups already get the unknown
  // channel.
  if (const auto channel = channels_.RemoveByKey(name)) channel->Dispose();
}

Ref<MessageChannel> MessageBroker::GetChannel(const std::string& name) {
  const Ref<MessageChannel> channel = channels_.Get(name);
  return channel ? channel : unknownChannel_;
}

void MessageBroker::Dispose() {
  for (const auto writing = channels_.LockWrite(); const auto& entry : writing.Data()) entry.Value->Dispose();
  channels_.Dispose();
}

}  // namespace QuarnCore::GameEvent
