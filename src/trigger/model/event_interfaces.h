#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/type.h"

// How nodes see the event that holds them, the firing they run in, and the other events of their group.
namespace QuarnCore::EventTrigger {

class EventExecutor;
struct AbstractAction;
struct AbstractCondition;
struct AbstractTrigger;
struct EventLocalVar;

template <class Node>
using NodeList = Ref<ArrayList<Ref<Node>>>;

struct IEventData {
  virtual ~IEventData() = default;
  virtual Text EventName() const = 0;
  virtual void SetEventName(Text value) = 0;

  QUARN_DESCRIBED(IEventData);
};

// One event of a scene or of a unit. A list that is none counts as empty; entries that are none are passed over.
struct IEventDataNode : IEventData {
  virtual bool EventIsActive() const = 0;
  virtual void SetEventIsActive(bool value) = 0;
  virtual Text EventComment() const = 0;
  virtual void SetEventComment(Text value) = 0;
  virtual Text EventTreePath() const = 0;
  virtual void SetEventTreePath(Text value) = 0;
  virtual int32_t EventDelayTimeMS() const = 0;
  virtual void SetEventDelayTimeMS(int32_t value) = 0;

  virtual NodeList<EventLocalVar> EventLocalVars() const = 0;
  virtual NodeList<AbstractTrigger> EventTriggers() const = 0;
  virtual NodeList<AbstractCondition> EventConditions() const = 0;
  virtual NodeList<AbstractAction> EventActions() const = 0;

  QUARN_DESCRIBED(IEventDataNode);
};

// What gives a variable its first value, outside any firing.
struct IEventValue {
  virtual ~IEventValue() = default;
  virtual Any GetEnvValue(EventExecutor& api) const = 0;

  QUARN_DESCRIBED(IEventValue);
};

// The declaration of a variable. Those who implement it have fields named Key, Value and SyncToClient.
struct IEnvironmentVar {
  virtual ~IEnvironmentVar() = default;
  virtual Text GetKey() const = 0;
  virtual void SetKey(Text value) = 0;
  virtual Any GetValue() const = 0;
  virtual void SetValue(Any value) = 0;
  virtual bool GetSyncToClient() const = 0;
  virtual void SetSyncToClient(bool value) = 0;

  QUARN_DESCRIBED(IEnvironmentVar);
};

// The arguments of one firing. An executor's kind decides what else they hold.
class IEventArguments {
 public:
  using AttributeMap = HashMap<Any, Any>;

  virtual ~IEventArguments() = default;

  EventExecutor* API = nullptr;  // reserved
  Any Tag;
  int32_t IteratingInt32 = 0;  // the counter of the loop under way

  // Made at the first call. Copies taken after that share it.
  AttributeMap& Attributes();
  // None for a key that the attributes don't have.
  Any GetAttribute(const Any& key) const;

 private:
  Ref<AttributeMap> attributes_;
};

// Actions and triggers may keep the arguments for later; values and conditions only look at them.
using SharedArguments = Ref<IEventArguments>;

// The executors of the events that were bound together.
struct IEventExecutorCollection {
  virtual ~IEventExecutorCollection() = default;
  // Makes an executor for each event, then starts them all.
  virtual void Bind(const ArrayList<Ref<IEventDataNode>>& events) = 0;
  // These find, and do, nothing for an unknown name.
  virtual Ref<EventExecutor> GetEditEvent(const Text& name) const = 0;
  virtual void EventActive(const Text& name) = 0;
  virtual void EventDeactive(const Text& name) = 0;
};

}  // namespace QuarnCore::EventTrigger
