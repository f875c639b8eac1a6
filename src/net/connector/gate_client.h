#pragma once

#include <deque>

#include "core/threading/message_queue.h"
#include "net/connector/gate_connector.h"

namespace QuarnCore::SandrelClient {

// The connector that the game uses. Its owner pumps `Update` once per frame.
//
// Destroyed without `Dispose`, it closes the connection and drops what is pending; no callback is called.
class GateClient : public GateConnector {
 public:
  explicit GateClient(Ref<IO::IExternalizableFactory> codec, const Text& name = {});
  ~GateClient() override;

  void QueueTask(std::function<void()> action) override { tasks.Enqueue(std::move(action)); }

 protected:
  // An action that fails does not stop the others. What they queue waits for the next call.
  void UpdateTask() override;
  void CleanTask() override { UpdateTask(); }

 private:
  using Batch = std::deque<std::function<void()>>;

  MessageQueue<std::function<void()>> tasks;
  // What is left of the actions being run. A Dispose from one of them finishes it; an end of the client empties it.
  const Ref<Batch> batch_ = New<Batch>();
};

}  // namespace QuarnCore::SandrelClient
