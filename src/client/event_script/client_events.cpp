#include "client/event_script/client_events.h"

namespace QuarnCore::Client {

using QuarnCore::GameEvent::EventArgumentAttribute;
using QuarnCore::GameEvent::EventAttribute;
using QuarnCore::GameEvent::EventOutputAttribute;

QUARN_DESCRIBE(ResetLocationEvent) {
  d.Class("EventScript.Client.Events.ResetLocationEvent", Base<CustomEvent>,
          EventAttribute("重置相机", "Camera.Async"));
  QUARN_FIELD(Pos, EventArgumentAttribute("坐标", 0));
  QUARN_FIELD(Angle, EventArgumentAttribute("角度", 1));
  QUARN_FIELD(Scale, EventArgumentAttribute("缩放", 2));
}

QUARN_DESCRIBE(GetActorUUIDEvent) {
  d.Class("EventScript.Client.Events.GetActorUUIDEvent", Base<CustomEvent>, EventAttribute("获取玩家的UUID", "Sync"));
  QUARN_FIELD(UUID, EventOutputAttribute("", 0));
}

void GetActorUUIDEvent::OnStart() {
  UUID = "SADADSADFKJ";
  Stop(true);
}

}  // namespace QuarnCore::Client
