/*
 * Sets up a piece of scenery from its editor data, posts an event to the zone whenever it is
 * switched, and registers a blocking one with the space once it is added.
 */
#include "zone/host/flags/zone_decoration.h"

#include "zone/data/messages/events/zone_events.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(ZoneDecoration) {
  d.Class("QuarnCore.Game3D.Host.Instance.ZoneDecoration", Base<InstanceFlag>, Implements<IEditDecoration>);
}

ZoneDecoration::ZoneDecoration(InstanceZone& zone, const Ref<Editor::DecorationData>& data) : InstanceFlag(zone, data) {
  MarkKind(kKind.bit);
  mStaticBlockable = data->Blockable;
  mDirection = data->StripDirection;
  mZoneShape = data->ToZoneShape();
  // Serves both events: it captures nothing and reads the name and the current state from the flag
  // it is given.
  const auto tellClients = [](InstanceFlag& flag) {
    flag.Parent().PostEvent(New<Zone::DecorationChangedEvent>(flag.Name(), flag.Enable()));
  };
  OnFlagEnabled.Subscribe(tellClients);
  OnFlagDisabled.Subscribe(tellClients);
}

Ref<Editor::DecorationData> ZoneDecoration::Data() const {
  return StaticCast<Editor::DecorationData>(EditorData());
}

int32_t ZoneDecoration::BlockValue() const {
  return Data()->BlockValue;
}

bool ZoneDecoration::Touch(const InstanceZonePosition& object) const {
  // Without a shape nothing touches it, and the space is not asked.
  return ZoneShape() && ZoneSpace::TouchObject2(object, *this);
}

void ZoneDecoration::LendShapeTo(InstanceUnit& unit) const {
  unit.FaceTo(Direction());
  unit.Transport(Position());
  unit.SetZoneShape(ZoneShape());
}

void ZoneDecoration::onAdded() {
  InstanceFlag::onAdded();
  if (StaticBlockable()) Parent().Space().swapSpace(mCurrentSpaceTag);
}

void ZoneDecoration::Disposing() {
  // Called for every decoration, also one that did not block and so never put its tag into the
  // space.
  Parent().Space().clearSpace(mCurrentSpaceTag);
  InstanceFlag::Disposing();
}

}  // namespace QuarnCore::Game3D::Host
