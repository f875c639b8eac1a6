#pragma once

#include "zone/trigger/bases/defined_node.h"

namespace QuarnCore::GameData::EventTrigger {

// Defines the many nodes that are no more than texts, fields and one function:
//
//   nodes.Action({"UnitAddMPAction", "单位添加MP", "单位", "给({Unit})添加({AddMP})MP"},
//                Unit(), Integer("AddMP", "增加MP", 10).Later())
//       .Does([](auto& scope, auto& unit, auto& mp) { unit->AddMP(scope.Value(mp)); });
//
// The texts are a node's name, menu, category and sentence; the operands are its fields, in stored order. They are all
// evaluated, in that order, and handed to the function behind the ZoneScope. When one of them is an object that is
// missing, the function is not called: an action does nothing, a trigger does not listen, and a value gives its empty
// result. Each entry needs a function of its own, which captures nothing.
//
// A node that prints itself, or has many fields, reads better as a class: see trigger/model/node_builder.h.
class Catalogue {
 public:
  explicit Catalogue(Module& module) : module(module) {}

  template <class... Operands>
  auto Action(const NodeTexts& texts, const Operands&... operands) {
    return Begin<Defined::Action<Operands...>>(texts, false, operands...);
  }
  template <class... Operands>
  auto Trigger(const NodeTexts& texts, const Operands&... operands) {
    return Begin<Defined::Trigger<Operands...>>(texts, false, operands...);
  }
  template <class Family, class... Operands>
  auto Value(const NodeTexts& texts, const Operands&... operands) {
    return Begin<Defined::Value<Family, Operands...>>(texts, false, operands...);
  }
  // A value whose class is nested in its family.
  template <class Family, class... Operands>
  auto Nested(const NodeTexts& texts, const Operands&... operands) {
    return Begin<Defined::Value<Family, Operands...>>(texts, true, operands...);
  }

  Module& module;

 private:
  template <class Shape, class... Operands>
  Defined::Entry<Shape> Begin(const NodeTexts& texts, bool nested, const Operands&... operands) {
    return {module, new typename Shape::Definition{{texts, nested}, {{operands}...}}};
  }
};

// ---- Each of these is a file of the folders triggers, actions, values and subjects ----

void AddHappeningTriggers(Catalogue& nodes);
void AddSceneTriggers(Catalogue& nodes);

void AddFlagActions(Catalogue& nodes);
void AddSpawnActions(Catalogue& nodes);
void AddUnitActions(Catalogue& nodes);
void AddIterationActions(Catalogue& nodes);
void AddUnitOrders(Catalogue& nodes);
void AddNpcOrders(Catalogue& nodes);
void AddPresentationActions(Catalogue& nodes);

void AddUnitValues(Catalogue& nodes);
void AddFlagAndItemValues(Catalogue& nodes);
void AddPositionValues(Catalogue& nodes);
void AddZoneConditions(Catalogue& nodes);
void AddZoneIntegers(Catalogue& nodes);
void AddRealsAndTexts(Catalogue& nodes);

void AddZoneVariables(Catalogue& nodes);
void AddAttributeValues(Catalogue& nodes);
void AddFieldValues(Catalogue& nodes);
void AddTemplateValues(Catalogue& nodes);
void AddQuestNodes(Catalogue& nodes);
void AddAoiNodes(Catalogue& nodes);

}  // namespace QuarnCore::GameData::EventTrigger
