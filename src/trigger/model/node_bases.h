#pragma once

#include "trigger/model/event_externalizable.h"
#include "trigger/model/event_interfaces.h"
#include "trigger/model/shared_text.h"

// The five kinds of node. `api` is the executor that runs the event. A field that a node needs and that is none is a
// NullReferenceError, which ends the firing like any other error.
namespace QuarnCore::EventTrigger {

struct AbstractAction : EventExternalizable {
  virtual void DoAction(EventExecutor& api, const SharedArguments& args) const = 0;
  // Told to each action, condition and trigger of an event when its executor is disposed.
  virtual void Dispose(EventExecutor&) const {}

  QUARN_NODE_BASE(AbstractAction);
};

struct AbstractCondition : EventExternalizable {
  virtual bool Test(EventExecutor& api, const IEventArguments& args) const = 0;
  virtual void Dispose(EventExecutor&) const {}

  QUARN_NODE_BASE(AbstractCondition);
};

struct AbstractTrigger : EventExternalizable {
  // Once, when the executor starts: has it fired from now on by what the trigger waits for.
  virtual void Listen(EventExecutor& api, const SharedArguments& args) const = 0;
  virtual void Dispose(EventExecutor&) const {}

  QUARN_NODE_BASE(AbstractTrigger);
};

struct AbstractValue : EventExternalizable, IEventValue {
  virtual Any GetEnvValue(EventExecutor& api, const IEventArguments& args) const = 0;
  // With fresh, empty arguments.
  Any GetEnvValue(EventExecutor& api) const final;

  QUARN_NODE_BASE(AbstractValue);
};

// "Namespace.Name`1[[Argument.Full.Name]]".
std::string ClosedTypeName(std::string_view definition, std::initializer_list<const Type*> arguments);

template <class T>
struct AbstractValueOf : AbstractValue {
  using Result = T;

  virtual T GetValue(EventExecutor& api, const IEventArguments& args) const = 0;
  // None when the value is no V.
  template <class V>
  Ref<V> GetValueAs(EventExecutor& api, const IEventArguments& args) const {
    return As<V>(GetValue(api, args));
  }
  using AbstractValue::GetEnvValue;
  Any GetEnvValue(EventExecutor& api, const IEventArguments& args) const final { return Any(GetValue(api, args)); }

  template <class D>
  static void Describe(D& d) {
    d.Class(ClosedTypeName("QuarnCore.EventTrigger.Data.AbstractValue", {&TypeOf<T>()}), Base<AbstractValue>);
  }
};

// A variable of one event, which every firing sets anew before it tests the conditions.
struct EventLocalVar : EventExternalizable {
  Text Key = "LocalVarName";

  virtual Any GetValue(EventExecutor& api, const IEventArguments& args) const {
    return GetAbstractValue()->GetEnvValue(api, args);
  }
  // The node that gives the value.
  virtual Ref<AbstractValue> GetAbstractValue() const = 0;

  QUARN_NODE_BASE(EventLocalVar);
};

}  // namespace QuarnCore::EventTrigger
