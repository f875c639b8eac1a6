/*
 * Ties an executor to a zone's arguments and finds the zone's interfaces on that executor by
 * dynamic_cast, anew at each request. A KeptScope builds a fresh ZoneScope from what it keeps when
 * its script goes on.
 */
#include "zone/trigger/bases/zone_scope.h"

#include <typeinfo>

namespace QuarnCore::GameData::EventTrigger {

// The typeid test wants the exact class, so arguments of a class derived from EventArguments are
// refused too. It has to pass before the static_cast.
ZoneScope::ZoneScope(EventExecutor& executor, const IEventArguments& arguments)
    : api(executor),
      args(typeid(arguments) == typeid(EventArguments)
               ? static_cast<const EventArguments&>(arguments)
               : throw InvalidCastError("A node of a zone needs the arguments of a zone")) {}

IEditorValueAdapter& ZoneScope::Adapter() const {
  return Required(dynamic_cast<IEditorValueAdapter*>(&api));
}

bool ZoneScope::HasZone() const {
  return dynamic_cast<IEditorValueAdapter*>(&api) != nullptr;
}

EventTriggerAdapter& ZoneScope::Hooks() const {
  return Required(dynamic_cast<EventTriggerAdapter*>(&api));
}

bool ZoneScope::HasHooks() const {
  return dynamic_cast<EventTriggerAdapter*>(&api) != nullptr;
}

void ZoneScope::Run(const Ref<AbstractAction>& action) const {
  action->DoAction(api, args.Copy());
}

void KeptScope::Resume(FunctionRef<void(const ZoneScope&)> script) const {
  api->Resume([&] { script(ZoneScope(*api, args)); });
}

}  // namespace QuarnCore::GameData::EventTrigger
