#pragma once

#include "zone/trigger/adapter/event_trigger_adapter.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {

using GameData::EventTrigger::EventArguments, GameData::EventTrigger::EventTriggerAdapter,
    GameData::EventTrigger::ZoneEventTriggerAdapterAPI;
using QuarnCore::EventTrigger::EventExecutor, QuarnCore::EventTrigger::IEventDataNode,
    QuarnCore::EventTrigger::IEventExecutorCollection;

// An executor whose hooks subscribe to the events of the simulation; one of another kind of zone is an
// InvalidCastError. The subscriptions hold it until it is disposed. An error of a firing is logged, and the zone's step
// goes on.
Ref<EventTriggerAdapter> NewZoneEventTriggerAdapter(ZoneEventTriggerAdapterAPI api, Ref<IEventDataNode> evt,
                                                    WeakRef<IEventExecutorCollection> group);

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
