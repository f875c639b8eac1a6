#pragma once

#include <functional>
#include <string>

#include "core/pools/collection_pool.h"
#include "core/threading/message_queue.h"
#include "core/time/time_task_queue.h"
#include "net/connector/gate_client.h"

namespace Tabrine::Client::Core {

// The client's session with the game server: its connector, and what the owner's main thread has to do for it. The
// owner pumps `Update` once per frame; all of this runs there, except what is said to come from any thread.
//
// Destroyed, it closes the connection and drops what is pending; no callback is called.
class DovrantClient {
 public:
  using Action = std::function<void()>;

  // The codec's classes also give the error texts of all responses of the process.
  explicit DovrantClient(QuarnCore::Ref<QuarnCore::IO::IExternalizableFactory> codec);
  DovrantClient(const DovrantClient&) = delete;
  DovrantClient& operator=(const DovrantClient&) = delete;
  virtual ~DovrantClient() = default;

  const QuarnCore::Ref<QuarnCore::IO::IExternalizableFactory>& NetCodec() const { return connector_.Codec(); }
  QuarnCore::SandrelClient::GateClient& Connector() { return connector_; }
  QuarnCore::SingleThreadCollectionPool& ObjectPool() { return object_pool_; }

  // Any thread: the action runs at the next `Update`.
  virtual void QueueTask(Action action) { tasks.Enqueue(std::move(action)); }
  QuarnCore::Ref<QuarnCore::TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat,
                                                    QuarnCore::TickHandler handler);
  QuarnCore::Ref<QuarnCore::TimeTaskMS> AddTimeDelayMS(int32_t delayMS, QuarnCore::TickHandler handler);
  QuarnCore::Ref<QuarnCore::TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, QuarnCore::TickHandler handler);

  // Takes the milliseconds since the previous call. Runs the queued actions, the timed tasks, then the connector.
  virtual void Update(int32_t intervalMS);

  // Logs the error and raises OnError. Every error of the connector comes here, at the next `Update`.
  virtual void DoError(const std::exception_ptr& err);
  QuarnCore::Event<std::exception_ptr> OnError;

  // "DovrantClient : Connect=True : Account=...".
  virtual std::string ToString() const;

 private:
  static const std::string accountID;

  const QuarnCore::Ref<QuarnCore::Log::Logger> log;
  QuarnCore::SingleThreadCollectionPool object_pool_;
  QuarnCore::MessageQueue<Action> tasks;
  QuarnCore::TimeTaskQueue timer_tasks;
  QuarnCore::SandrelClient::GateClient connector_;  // its threads use all the others
};

}  // namespace Tabrine::Client::Core
