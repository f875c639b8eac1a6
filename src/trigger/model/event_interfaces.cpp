/*
 * Describes the interfaces that nodes implement, and keeps the attributes of a firing in a map
 * that is made on demand.
 */
#include "trigger/model/event_interfaces.h"

namespace QuarnCore::EventTrigger {

QUARN_DESCRIBE(IEventData) {
  d.Interface("QuarnCore.EventTrigger.IEventData");
}

QUARN_DESCRIBE(IEventDataNode) {
  d.Interface("QuarnCore.EventTrigger.IEventDataNode", Implements<IEventData>);
}

QUARN_DESCRIBE(IEventValue) {
  d.Interface("QuarnCore.EventTrigger.IEventValue");
}

QUARN_DESCRIBE(IEnvironmentVar) {
  d.Interface("QuarnCore.EventTrigger.IEnvironmentVar");
}

IEventArguments::AttributeMap& IEventArguments::Attributes() {
  if (!attributes_) attributes_ = New<AttributeMap>();
  return *attributes_;
}

Any IEventArguments::GetAttribute(const Any& key) const {
  // Looking up never creates the map; without one, or with a key that is none, the answer is none.
  return attributes_ && key ? attributes_->Get(key) : Any();
}

}  // namespace QuarnCore::EventTrigger
