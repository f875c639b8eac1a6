#pragma once

#include "core/disposable.h"
#include "core/log/logger.h"
#include "core/numbers/random.h"
#include "core/time/time_task_queue.h"
#include "gameevent/events/base_event.h"
#include "gameevent/locks/safe_collections.h"
#include "gameevent/managers/event_manager_address.h"
#include "gameevent/managers/event_registry.h"
#include "gameevent/messages/message_broker.h"
#include "reflection/statistics/type_alloc_recorder.h"

namespace QuarnCore::GameEvent {

class RemoteServerEvent;
struct NamedEventMessage;
struct StartEventMessage;

// Hosts the event trees and timers of one script world. It is made with `New`, usually through the factory; then its
// host calls `Start`, `Update` again and again, and `Dispose` last.
//
// One thread updates it. Any other may start and stop events, use the cache and send it messages meanwhile; what they
// ask for happens in the next update.
class EventManager : public Object, public Disposable, public std::enable_shared_from_this<EventManager> {
 public:
  // What becomes of the events that other managers ask for: they run, or end at once with that outcome.
  enum class RemoteActionType : int32_t { Doing = 0, Success = 1, Fail = 2 };

  // An error on its way out of a script call or a start, with the message of its first cause; `E` is what gets logged.
  class FixedException : public Exception {
   public:
    explicit FixedException(std::exception_ptr e);

    std::exception_ptr E;
  };

  static constexpr char AddressSeparatorChar = EventManagerAddress::kSeparator;

  // Paused, and listening on the broker's channel of its address.
  EventManager(const std::string& name, const Text& uid) : EventManager(name, uid, TypeOf<EventManager>()) {}
  ~EventManager() override;

  Ref<IRandom> Random = New<PseudoRandom>();
  std::atomic<RemoteActionType> RemoteAction{RemoteActionType::Doing};
  // On the sender's thread.
  Event<Ref<NamedEventMessage>> OnNamedMessage;

  static std::string GetAddress(const std::string& name, const Text& uuid);
  const std::string& Name() const { return address_.Name; }
  const Text& UUID() const { return address_.UUID; }
  const std::string& Address() const { return address_.Address; }
  std::string ToString() const;

  // ---- Running ----

  // Runs `OnStart`, also when the manager is running, then one update. After a FixedException from `OnStart` the
  // manager is stopped; any other error leaves as one.
  void Start(const Text& reason = std::nullopt);
  // Steps the root events, newest first, then the timers. Errors are logged.
  void Update();
  // Fails every root event, and pauses.
  void Stop(const Text& reason = std::nullopt);
  // Until the next `Start`.
  void Pause();
  // The next update stops the manager and starts it again. What asks for it within that is only told of the error:
  // scripts that do so at each start would never get any further.
  void ReStart();
  // The calling thread counts as being inside the update, until one ends.
  void EnterUpdate() { updater_ = std::this_thread::get_id(); }
  // Keeps updates out while the guard lives. Re-entrant.
  NormalLocker LockUpdating() { return NormalLocker(updateLock_); }

  bool IsRunning() const { return !paused_; }
  bool IsFirstStarting() const { return startedCount_ == 0; }
  bool IsInUpdate() const { return updater_.load() == std::this_thread::get_id(); }
  int64_t LastUpdateTickMS() const { return lastUpdateTickMS_; }

  // ---- Events ----

  // Makes `e` a root. Inside the update it takes its first step at once. None after an error, which is logged.
  Ref<BaseEvent> StartEvent(const Ref<BaseEvent>& e) { return StartEvent(e, false); }
  void QueueAction(BaseEvent::Action act);
  // By full name or type; neither registered nor started.
  virtual Ref<BaseEvent> CreateEvent(const std::string& eType);
  virtual Ref<BaseEvent> CreateEvent(const Type& t);
  // Also one that has ended, for five seconds more.
  Ref<BaseEvent> GetEvent(int32_t id) const { return events_.Find(id); }
  // How an event has ended, which it tells for good; none for one that the manager has never known. See EventRegistry.
  std::optional<EventOutcome> OutcomeOf(int32_t id) const { return events_.OutcomeOf(id); }
  int32_t EventCount() const { return events_.LiveCount(); }
  // The ID of the root that is being stepped, or 0.
  int32_t CurrentRootEvent() const { return currentRootEvent_; }
  std::vector<Text> RootEventsDesc();

  // ---- Timers and named objects ----
  // Timers add up the updates, none as longer than a quarter of a second; the delays of events read a clock.

  Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler);
  Ref<TimeTaskMS> AddTimeDelayMS(int32_t delayMS, TickHandler handler);
  Ref<TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, TickHandler handler);

  Any GetObject(const std::string& key) { return cache_.Get(key); }
  // The default of T when there is none; an object of another type is an InvalidCastError.
  template <class T>
  T GetObject(const std::string& key) {
    const Any object = GetObject(key);
    return object ? object.As<T>() : T();
  }
  // None removes the key.
  void PutObject(const std::string& key, const Any& obj);

  // ---- Messages ----

  // The one of the process.
  static GameEvent::MessageBroker& MessageBroker();
  // Publishes the message on the channel that its `To` names.
  template <class Message>
  void Send(const Ref<Message>& message) {
    MessageBroker().Publish(message->To.value_or(""), Any(Ref<EventManager>(shared_from_this())), message);
  }
  virtual void OnReceiveMessage(const Ref<EventMessage>& msg);

  // ---- The log ----

  const Ref<QuarnCore::Log::Logger>& Logger() const { return logger_; }
  void Log(const std::string& msg);
  void LogWarn(const std::string& msg);
  void LogError(const std::string& msg);
  void LogStackTrace(const std::string& msg);
  virtual void LogException(const std::exception_ptr& e);

  QUARN_DESCRIBED(EventManager);

 protected:
  // `countedAs` names the class in the allocation statistics.
  EventManager(const std::string& name, const Text& uid, const Type& countedAs);

  void Disposing() override;
  // The types that stay whole when arguments and outputs are converted.
  virtual std::vector<const Type*> UnionValueKeepTypes() const { return {}; }
  virtual std::string FormatLog(const std::string& msg) const;
  // The event for another manager's request, or none.
  virtual Ref<BaseEvent> CreateServerEntityEvent(const std::string& eType, const UnionValue& arg);
  virtual void OnStart(const Text& /*reason*/) {}
  virtual void OnUpdate() {}
  virtual void OnPause() {}
  virtual void OnBeforeStop() {}
  virtual void OnStop() {}
  virtual void OnEventCacheable(BaseEvent&) {}
  virtual void OnEventStart(BaseEvent&) {}
  virtual void OnEventStop(BaseEvent&) {}

  // With `force` the first step is taken at once on any thread.
  Ref<BaseEvent> StartEvent(const Ref<BaseEvent>& e, bool force);
  // Logs the error; while the manager starts, one that is no FixedException is raised as one instead.
  void TryFixException(const std::exception_ptr& e);

 private:
  friend class BaseEvent;
  friend class EventManagerFactory;
  friend class RemoteServerEvent;
  struct Mailbox;

  // Registers this folder's classes and runs the scan of declarations.
  static void Init();

  void RunPass();
  void UpdateRootEvents();
  Ref<BaseEvent> RootAt(int32_t index);
  bool IsRoot(const BaseEvent& e) const;
  void StopAllEvents(const Text& resultReason);
  void InnerStop(const Text& reason);

  void RegisterEvent(const Ref<BaseEvent>& e);
  void UnRegisterEvent(const Ref<BaseEvent>& e);
  bool IsEventRegistered(const BaseEvent& e) const { return events_.IsLive(e.ID()); }
  void OnFixArgument(BaseEvent& e) const;
  void OnFixOutput(BaseEvent& e) const;

  void OpenMailbox();
  void CloseMailbox();
  void Serve(const Ref<StartEventMessage>& request);

  const EventManagerAddress address_;
  const std::string allocKey_;
  const CountedAs<"EventManager"> counted_{allocKey_};
  const Ref<QuarnCore::Log::Logger> logger_;
  Ref<Mailbox> mailbox_;

  std::recursive_mutex updateLock_;
  std::atomic<std::thread::id> updater_, restarter_;
  std::atomic<bool> paused_{true}, starting_{false}, needRestart_{false}, closed_{false};
  std::atomic<int32_t> startedCount_{0}, currentRootEvent_{0};
  std::atomic<int64_t> lastUpdateTickMS_{0};

  EventRegistry events_;
  SafeList<Ref<BaseEvent>> rootEvents_;                         // in the order of their start
  SafeDictionary<std::string, Ref<RemoteServerEvent>> served_;  // by the MessageID of their request
  SafeDictionary<std::string, Any> cache_;
  TimeTaskQueue timeTasks_{CollectionPool::Shared()};
};

}  // namespace QuarnCore::GameEvent
