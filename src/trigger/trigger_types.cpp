/*
 * Assembles the module of node types: single types are added by template argument, larger groups
 * by functions that each receive the module. It is built on the first call, and later calls give
 * the same one.
 */
#include "trigger/trigger_types.h"

#include "data/data_types.h"
#include "trigger/model/node_builder.h"
#include "trigger/nodes/catalogue.h"
#include "trigger/nodes/core_values.h"
#include "trigger/nodes/default_nodes.h"
#include "trigger/runtime/formula_helper.h"

namespace QuarnCore {
namespace {

Module TriggerModule() {
  using namespace EventTrigger;
  using namespace Formula;
  Module module{"QuarnCore.EventTrigger", {}, {&DataTypes}};
  AddNodes<NumericComparisonOP, ObjectComparisonOP, BooleanOP, NumericOP>(module);
  AddNodes<EventExternalizable, AbstractAction, AbstractCondition, AbstractTrigger, AbstractValue, EventLocalVar>(
      module);
  AddNodes<BooleanValue, IntegerValue, RealValue, StringValue>(module);
  AddNodes<BooleanValue::VALUE, IntegerValue::VALUE, RealValue::VALUE, StringValue::NULL_, StringValue::VALUE>(module);
  AddNodes<DoNoting, AlwaysTrue>(module);
  for (const auto add :
       {AddFlowNodes, AddCoreTriggers, AddCoreVariables, AddBooleanValues, AddNumberValues, AddStringValues})
    add(module);
  return module;
}

}  // namespace

const Module& TriggerTypes() {
  // Allocated and not deleted, so the reference stays valid while other statics are destroyed at
  // exit.
  static const Module& module = *new Module(TriggerModule());
  return module;
}

}  // namespace QuarnCore
