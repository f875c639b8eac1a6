#pragma once

#include <cstdint>
#include <string_view>

#include "reflection/attribute.h"

// What an event class says in its description, so that scripts can start it by name:
//
//   QUARN_DESCRIBE(RollEvent) {
//     d.Class("Game.RollEvent", Base<CustomEvent>, EventAttribute("rolls a die", "Sync"));
//     QUARN_FIELD(Sides, EventArgumentAttribute("how many sides", 0));
//     QUARN_FIELD(Value, EventOutputAttribute("what came up", 0));
//   }
//
// The class stands in a module that is registered before the manager factory is first used.
namespace QuarnCore::GameEvent {

struct EventAttribute : Attribute {
  constexpr EventAttribute(std::string_view desc, std::string_view category) : Desc(desc), Category(category) {}
  constexpr std::string_view AttributeName() const override { return "EventAttribute"; }

  std::string_view Desc;
  // "Sync" (ends within its start), "Async" or "Listen" (raises triggers), possibly behind a group: "Camera.Async".
  std::string_view Category;
};

// A field is addressed by its index or, without one, by its name.
struct EventFieldAttribute : Attribute {
  constexpr explicit EventFieldAttribute(std::string_view desc, int32_t index = -1) : Desc(desc), Index(index) {}
  constexpr std::string_view AttributeName() const override { return "EventFieldAttribute"; }

  constexpr bool IsNamedField() const { return Index < 0; }
  constexpr bool IsIndexField() const { return Index >= 0; }

  std::string_view Desc;
  int32_t Index;
  std::string_view Name;  // the field's own, in the Decorator's copy
};

// Filled from the event's `Arg` when it starts.
struct EventArgumentAttribute : EventFieldAttribute {
  using EventFieldAttribute::EventFieldAttribute;
  constexpr std::string_view AttributeName() const override { return "EventArgumentAttribute"; }
};

// Gathered into the event's `Output` when it stops.
struct EventOutputAttribute : EventFieldAttribute {
  using EventFieldAttribute::EventFieldAttribute;
  constexpr std::string_view AttributeName() const override { return "EventOutputAttribute"; }
};

}  // namespace QuarnCore::GameEvent
