/*
 * Keeps the one factory of the process, which maps kind names to creation handlers and addresses
 * to live managers. CreateEventManager claims an address, runs the handler with the lock released
 * and then files the result; a manager that is disposed takes itself out through
 * RemoveEventManager. Lookups by name and broadcasts work on copies taken under the lock, so a
 * receiver may call back into the factory.
 */
#include "gameevent/managers/event_manager_factory.h"

#include "core/text/text_utils.h"

namespace QuarnCore::GameEvent {
namespace {

struct InstalledFactory {
  // Recursive, because Instance holds it while SetFactory goes on to Install, which locks it again
  // on the same thread.
  std::recursive_mutex mutex;
  Ref<EventManagerFactory> factory;
};

InstalledFactory& Installed() {
  // Never deleted, so the factory can still be reached while static objects are destroyed at exit.
  static InstalledFactory& installed = *new InstalledFactory;
  return installed;
}

}  // namespace

Ref<EventManagerFactory> EventManagerFactory::Instance() {
  const std::lock_guard lock(Installed().mutex);
  if (!Installed().factory) SetFactory<EventManagerFactory>();
  return Installed().factory;
}

void EventManagerFactory::Install(Ref<EventManagerFactory> factory) {
  const std::lock_guard lock(Installed().mutex);
  // In place before Init runs, so that a call of Instance from within the scan finds this factory
  // and does not begin another install.
  Installed().factory = std::move(factory);
  EventManager::Init();
}

// ---- kinds ----

void EventManagerFactory::RegisterName(const std::string& mgrName, CreateManagerHandler handler) {
  const std::lock_guard lock(mutex_);
  names_.Add(mgrName, std::move(handler));
}

bool EventManagerFactory::ContainsName(const std::string& name) const {
  const std::lock_guard lock(mutex_);
  return names_.ContainsKey(name);
}

bool EventManagerFactory::ContainsName(const std::string& name, bool ignoreCase, Text& realName) const {
  // The earliest registered match wins: with "Quest" and "quest" known, "QUEST" without regard to
  // case gives "Quest".
  for (const std::string& known : AllNames()) {
    if (ignoreCase ? CUtils::StringEqualsIgnoreCase(known, name) : known == name) {
      realName = known;
      return true;
    }
  }
  realName.reset();
  return false;
}

std::vector<std::string> EventManagerFactory::AllNames() const {
  std::vector<std::string> names;
  const std::lock_guard lock(mutex_);
  for (const auto& entry : names_) names.push_back(entry.Key);
  return names;
}

// ---- managers ----

Ref<EventManager> EventManagerFactory::CreateEventManager(const std::string& type, const Text& id) {
  // The address is claimed first, because a manager subscribes to it as soon as it is made.
  const std::string address = EventManager::GetAddress(type, id);
  std::unique_lock lock(mutex_);
  // A copy, since the handler is called after the lock is released.
  const CreateManagerHandler create = names_.Get(type);
  if (!create) return nullptr;
  // An address is taken when its manager is filed or still being made. The set covers the time in
  // which the lock is open, when a second call for the same address would find nothing in
  // managers_ yet.
  if (managers_.ContainsKey(address) || !beingCreated_.insert(address).second) {
    throw DuplicateKeyError("An event manager has the address " + address);
  }
  lock.unlock();

  Ref<EventManager> manager;
  std::exception_ptr failure;
  try {
    // The handler may come back to the factory, and mutex_ is not recursive, so holding it here
    // could deadlock.
    manager = create(type, id);
  } catch (...) {
    failure = std::current_exception();
  }

  lock.lock();
  // The claim is given back on every path, also after an error or an empty result, so the address
  // can be tried again. That is why the handler's error is held until here.
  beingCreated_.erase(address);
  if (failure) std::rethrow_exception(failure);
  // Filed under the address that the manager itself reports, because Disposing removes it by that
  // one.
  if (manager) managers_.Add(manager->Address(), manager);
  return manager;
}

void EventManagerFactory::RemoveEventManager(const std::string& address) {
  const std::lock_guard lock(mutex_);
  managers_.Remove(address);
}

Ref<EventManager> EventManagerFactory::GetEventManager(const std::string& address) const {
  const std::lock_guard lock(mutex_);
  return managers_.Get(address);
}

Ref<EventManager> EventManagerFactory::GetEventManager(const std::string& type, const Text& id) const {
  return GetEventManager(EventManager::GetAddress(type, id));
}

EventManagerFactory::Managers EventManagerFactory::AllEventManager() const {
  Managers all;
  const std::lock_guard lock(mutex_);
  // The copied references keep the managers in memory for the caller, though one may be disposed
  // in the meantime.
  for (const auto& entry : managers_) all.push_back(entry.Value);
  return all;
}

Ref<EventManager> EventManagerFactory::FirstEventManager() const {
  const Managers all = AllEventManager();
  return all.empty() ? nullptr : all.front();
}

HashMap<std::string, EventManagerFactory::Managers> EventManagerFactory::AllEventManagerMap() const {
  HashMap<std::string, Managers> byName;
  for (const Ref<EventManager>& manager : AllEventManager()) {
    byName.TryAdd(manager->Name(), {});
    byName.At(manager->Name()).push_back(manager);
  }
  return byName;
}

EventManagerFactory::Managers EventManagerFactory::GetEventManageByName(const std::string& name) const {
  Managers managers = AllEventManager();
  std::erase_if(managers, [&](const Ref<EventManager>& manager) { return manager->Name() != name; });
  return managers;
}

std::vector<std::string> EventManagerFactory::BroadcastMessage(const std::string& managerName,
                                                               const Ref<EventMessage>& msg, const UnionValue& config,
                                                               const Ref<EventManager>&) {
  // Anything but an array under "UUID" leaves the choice open and reaches every manager of the
  // name, while an empty array reaches none.
  const UnionValue chosen = config.IsMap() ? config["UUID"] : UnionValue();
  std::vector<std::string> receivers;
  for (const Ref<EventManager>& manager : GetEventManageByName(managerName)) {
    if (chosen.IsArray() && !chosen.ContainsValue(manager->UUID())) continue;
    manager->OnReceiveMessage(msg);
    receivers.push_back(manager->Address());
  }
  return receivers;
}

}  // namespace QuarnCore::GameEvent
