#include "gameevent/managers/event_manager.h"

#include "core/cutils.h"
#include "core/time/longest_step.h"
#include "gameevent/managers/event_manager_factory.h"
#include "reflection/text/reports.h"

// A manager's life and its update.
namespace QuarnCore::GameEvent {
namespace {

// Holds a variable at one value for a scope, and leaves it at its default.
template <class T>
class SetWhileHere {
 public:
  SetWhileHere(std::atomic<T>& variable, T value) : variable_(variable) { variable_ = value; }
  SetWhileHere(const SetWhileHere&) = delete;
  SetWhileHere& operator=(const SetWhileHere&) = delete;
  ~SetWhileHere() { variable_ = T(); }

 private:
  std::atomic<T>& variable_;
};

}  // namespace

QUARN_DESCRIBE(EventManager) {
  d.Class("QuarnCore.GameEvent.EventManager", Base<Object>);
}

EventManager::EventManager(const std::string& name, const Text& uid, const Type& countedAs)
    : address_(name, uid),
      allocKey_(Printer::ToVisibleName(countedAs) + ":" + name),
      logger_(QuarnCore::Log::LoggerFactory::GetLogger(Address())) {
  OpenMailbox();
}

EventManager::~EventManager() {
  CloseMailbox();
}

std::string EventManager::GetAddress(const std::string& name, const Text& uuid) {
  return EventManagerAddress(name, uuid).Address;
}

std::string EventManager::ToString() const {
  return FormatText("[{0}-{1}]", Name(), UUID());
}

void EventManager::Start(const Text& reason) {
  if (IsDisposed()) return LogError("IsDisposed");
  {
    const auto updating = LockUpdating();
    const SetWhileHere starting(starting_, true);
    paused_ = true;
    try {
      lastUpdateTickMS_ = CUtils::TickTimeMS();
      OnStart(reason);
      paused_ = false;
      ++startedCount_;
    } catch (const std::exception&) {
      TryFixException(std::current_exception());
      StopAllEvents("start exception");
      OnStop();
    }
  }
  Update();
}

void EventManager::Update() {
  const auto self = shared_from_this();  // an event may dispose the manager
  const auto updating = LockUpdating();
  const SetWhileHere updater(updater_, std::this_thread::get_id());
  if (IsDisposed() || paused_) return;
  try {
    if (needRestart_.exchange(false)) {
      const SetWhileHere restarter(restarter_, std::this_thread::get_id());
      Log("Restart");
      InnerStop("restart");
      Start("restart");
    } else {
      RunPass();
    }
  } catch (const std::exception&) {
    TryFixException(std::current_exception());
  }
}

void EventManager::RunPass() {
  const int64_t now = CUtils::TickTimeMS();
  UpdateRootEvents();
  const int64_t before = lastUpdateTickMS_.exchange(now);
  timeTasks_.Update(static_cast<int32_t>(std::min<int64_t>(now - before, kLongestStepMS)),
                    [this](FunctionRef<void()> call) {
                      try {
                        call();
                      } catch (const std::exception&) {
                        TryFixException(std::current_exception());
                      }
                    });
  OnUpdate();
  events_.Purge();
}

void EventManager::UpdateRootEvents() {
  const auto elapsed = static_cast<int32_t>(CUtils::TickTimeMS() - lastUpdateTickMS_);
  for (int32_t index = rootEvents_.Count() - 1; index >= 0; --index) {
    const Ref<BaseEvent> e = RootAt(index);
    if (!e) continue;
    if (IsRoot(*e)) {
      e->InternalUpdate(elapsed);
    } else {
      rootEvents_.RemoveAt(index);
    }
  }
}

// None past the end: an event that stops or disposes its manager shortens the list under the walk.
Ref<BaseEvent> EventManager::RootAt(int32_t index) {
  const auto reading = rootEvents_.LockRead();
  return index < reading.Data().Count() ? reading.Data()[index] : nullptr;
}

bool EventManager::IsRoot(const BaseEvent& e) const {
  // A root that was continued is stepped by its container, from that one's first step on.
  if (const auto parent = e.Parent(); parent && parent->Mgr())
    return parent->onlyContinue_ && parent->FrameIndex() == 0;
  return e.State() == EventState::NotStart || IsEventRegistered(e);
}

void EventManager::ReStart() {
  if (restarter_ == std::this_thread::get_id()) return LogError("A restart can't ask for another one");
  needRestart_ = true;
}

void EventManager::Pause() {
  paused_ = true;
  Log("Pause");
  OnPause();
}

void EventManager::Stop(const Text& reason) {
  const auto updating = LockUpdating();
  InnerStop(reason);
}

void EventManager::InnerStop(const Text& reason) {
  OnBeforeStop();
  StopAllEvents(reason);
  OnStop();
  paused_ = true;
}

void EventManager::StopAllEvents(const Text& resultReason) {
  for (int32_t index = 0; const Ref<BaseEvent> e = RootAt(index); ++index) e->Stop(false, resultReason);
  UpdateRootEvents();  // outside the update the requests wait for a pass
}

void EventManager::Disposing() {
  const auto self = shared_from_this();  // the factory may be its only owner
  counted_.Dispose();
  MessageBroker().CloseChannel(Address());
  EventManagerFactory::Instance()->RemoveEventManager(Address());

  // Nobody gets a second try, so the error of a hook waits until the rest is done.
  std::exception_ptr failure;
  const auto attempt = [&](void (EventManager::*hook)()) {
    try {
      (this->*hook)();
    } catch (const std::exception&) {
      if (!failure) failure = std::current_exception();
    }
  };
  {
    const auto updating = LockUpdating();
    attempt(&EventManager::OnBeforeStop);
    StopAllEvents("Dispose");
    attempt(&EventManager::OnStop);
    paused_ = true;
  }

  // The first two are emptied rather than disposed: a sender on another thread may still be inside them.
  closed_ = true;
  served_.Clear();
  rootEvents_.Clear();
  events_.Clear();
  timeTasks_.Dispose();
  OnNamedMessage.Clear();
  cache_.Dispose();
  if (failure) std::rethrow_exception(failure);
}

Ref<TimeTaskMS> EventManager::AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) {
  return timeTasks_.AddTimeTask(intervalMS, delayMS, repeat, std::move(handler));
}

Ref<TimeTaskMS> EventManager::AddTimeDelayMS(int32_t delayMS, TickHandler handler) {
  return timeTasks_.AddTimeDelayMS(delayMS, std::move(handler));
}

Ref<TimeTaskMS> EventManager::AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) {
  return timeTasks_.AddTimePeriodicMS(intervalMS, std::move(handler));
}

void EventManager::PutObject(const std::string& key, const Any& obj) {
  if (obj) {
    cache_.AddOrUpdate(key, obj);
  } else {
    cache_.Remove(key);
  }
}

}  // namespace QuarnCore::GameEvent
