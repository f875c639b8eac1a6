/*
 * Builds both package pools over one codec factory and gives them Disposing as the step that
 * empties a package.
 */
#include "net/messages/message_pool.h"

namespace QuarnCore::SandrelClient {
namespace {

template <class Message>
ObjectPoolOnCreate<Message> Create(const IO::IExternalizableFactory& codec) {
  // Holds the factory by reference, so it has to outlive the pools.
  return [&codec](auto&) { return Message(codec); };
}

constexpr auto kReset = [](auto&, auto& message) { message.Disposing(); };

}  // namespace

MessagePool::MessagePool(const IO::IExternalizableFactory& codec)
    : s_SendPool(Create<SendMessage>(codec), nullptr, kReset),
      s_RecvPool(Create<RecvMessage>(codec), nullptr, kReset) {}

void MessagePool::Dispose() {
  s_SendPool.Clear();
  s_RecvPool.Clear();
}

}  // namespace QuarnCore::SandrelClient
