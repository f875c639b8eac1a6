/*
 * Joins an executor to its zone: the shared namespace and the zone's API go in at construction,
 * and its arguments are made here.
 */
#include "zone/trigger/adapter/event_trigger_adapter.h"

#include "zone/trigger/adapter/zone_event_name_space.h"

namespace QuarnCore::GameData::EventTrigger {

IEditorValueAdapter::IEditorValueAdapter(ZoneEventTriggerAdapterAPI api, Ref<IEventDataNode> evt,
                                         WeakRef<IEventExecutorCollection> group)
    : EventExecutor(ZoneEventNameSpace::Instance(), std::move(evt), std::move(group)), api_(std::move(api)) {}

SharedArguments IEditorValueAdapter::CreateEventArguments() {
  return New<EventArguments>();
}

// With a null event and an API made from the scene alone, UnitAPI() gives none here.
BindValuesAdapter::BindValuesAdapter(IZone& scene, WeakRef<IEventExecutorCollection> group)
    : IEditorValueAdapter(ZoneEventTriggerAdapterAPI(scene), nullptr, std::move(group)) {}

}  // namespace QuarnCore::GameData::EventTrigger
