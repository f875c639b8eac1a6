#pragma once

#include <set>

#include "gameevent/managers/event_manager.h"

namespace QuarnCore::GameEvent {

// The kinds of managers, and the live managers by address, for the whole process. Usable from any thread. Listings are
// copies, in the order of registration.
class EventManagerFactory {
 public:
  using CreateManagerHandler = std::function<Ref<EventManager>(const std::string& type, const Text& id)>;
  using Managers = std::vector<Ref<EventManager>>;

  virtual ~EventManagerFactory() = default;

  // The first use runs the one scan of event classes: their modules are registered before it.
  static Ref<EventManagerFactory> Instance();
  // In place of that first use. After it, the scan fails.
  template <class T>
  static void SetFactory() {
    Install(New<T>());
  }

  // ---- Kinds ----

  // A name that is taken is a DuplicateKeyError.
  void RegisterName(const std::string& mgrName, CreateManagerHandler handler);
  bool ContainsName(const std::string& name) const;
  bool ContainsName(const std::string& name, bool ignoreCase, Text& realName) const;
  std::vector<std::string> AllNames() const;

  // ---- Managers ----

  // Not started; the factory keeps it until it is disposed. None for an unknown kind, or when its handler gives none.
  // An address that is in use is a DuplicateKeyError, and nothing is made.
  Ref<EventManager> CreateEventManager(const std::string& type, const Text& id);
  Ref<EventManager> GetEventManager(const std::string& address) const;
  Ref<EventManager> GetEventManager(const std::string& type, const Text& id) const;
  Ref<EventManager> FirstEventManager() const;
  Managers AllEventManager() const;
  HashMap<std::string, Managers> AllEventManagerMap() const;
  Managers GetEventManageByName(const std::string& name) const;

  // Hands the message to the managers of a kind, on this thread: to all, or to those whose id is in the array under
  // "UUID" of `config`. Gives their addresses.
  virtual std::vector<std::string> BroadcastMessage(const std::string& managerName, const Ref<EventMessage>& msg,
                                                    const UnionValue& config, const Ref<EventManager>& sender);

 private:
  friend class EventManager;

  static void Install(Ref<EventManagerFactory> factory);
  void RemoveEventManager(const std::string& address);

  mutable std::mutex mutex_;  // handlers and managers are called outside it
  HashMap<std::string, CreateManagerHandler> names_;
  HashMap<std::string, Ref<EventManager>> managers_;
  std::set<std::string> beingCreated_;  // addresses
};

}  // namespace QuarnCore::GameEvent
