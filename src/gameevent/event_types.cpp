#include "gameevent/event_types.h"

#include "gameevent/kinds/composites.h"
#include "gameevent/kinds/immediates.h"
#include "gameevent/kinds/named_messages.h"
#include "gameevent/kinds/waits.h"
#include "gameevent/lua/lua_world_event.h"
#include "gameevent/remote/remote_local_event.h"
#include "gameevent/remote/remote_multi_local_event.h"
#include "gameevent/remote/remote_server_event.h"
#include "reflection/type.h"

namespace QuarnCore::GameEvent {

const Module& EventTypes() {
  static const Module& module = *new Module{
      "QuarnCore.GameEvent",
      {&TypeOf<EventState>, &TypeOf<BaseEvent>, &TypeOf<CustomEvent>,
       // by name, for scripts
       &TypeOf<DelaySecEvent>, &TypeOf<NextFrameEvent>, &TypeOf<ActionEvent>, &TypeOf<WaitAlwaysEvent>,
       &TypeOf<StopParentEvent>, &TypeOf<RandomPercentEvent>, &TypeOf<RandomIntegerEvent>, &TypeOf<RandomSingleEvent>,
       &TypeOf<GetAllEventManagerAddressEvent>, &TypeOf<SendNamedMessageEvent>, &TypeOf<PeriodicSecEvent>,
       &TypeOf<NamedMessageEvent>, &TypeOf<TodayTimeEvent::TodayTime>, &TypeOf<TodayTimeEvent>, &TypeOf<NewDayEvent>,
       &TypeOf<ParallelEvent>, &TypeOf<SelectorEvent>, &TypeOf<SequenceEvent>,
       // made by the managers
       &TypeOf<RemoteLocalEvent>, &TypeOf<RemoteMultiLocalEvent>, &TypeOf<RemoteServerEvent>, &TypeOf<LuaBaseEvent>,
       &TypeOf<LuaWorldEvent>},
      {&EventMessageTypes}};
  return module;
}

}  // namespace QuarnCore::GameEvent
