/*
 * Copies the arguments of one firing and narrows its single flag to the kind a caller asks for.
 */
#include "zone/trigger/adapter/event_arguments.h"

#include "zone/data/interfaces/edit_flag.h"

namespace QuarnCore::GameData::EventTrigger {

EventArguments::EventArguments() = default;
EventArguments::EventArguments(const EventArguments&) = default;
EventArguments& EventArguments::operator=(const EventArguments&) = default;
EventArguments::~EventArguments() = default;

Ref<EventArguments> EventArguments::Copy() const {
  // Members are copied one by one, so both sets refer to the same objects: giving the copy another
  // TriggingUnit leaves the original alone, but changing the unit itself shows in both.
  return New<EventArguments>(*this);
}

Ref<IEditRegion> EventArguments::TriggingRegion() const {
  return As<IEditRegion>(TriggingFlag);
}

Ref<IEditWayPoint> EventArguments::TriggingPoint() const {
  return As<IEditWayPoint>(TriggingFlag);
}

Ref<IEditDecoration> EventArguments::TriggingDecoration() const {
  return As<IEditDecoration>(TriggingFlag);
}

Ref<IEditArea> EventArguments::TriggingArea() const {
  return As<IEditArea>(TriggingFlag);
}

}  // namespace QuarnCore::GameData::EventTrigger
