/*
 * Gives a scene object its switch, its tag and its place, copied from the editor's data when it is
 * built. Changes are stored first and announced afterwards, so listeners already read the new
 * state.
 */
#include "zone/host/flags/instance_flag.h"

#include "zone/data/messages/events/client_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/scene/scene_object_data.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

QUARN_DESCRIBE(InstanceFlag) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceFlag", Base<InstanceZonePosition>, Mark::Abstract,
          Implements<IEditFlag>);
}

// The base is built before mPos and so must only keep the address, not read it. The other members
// read mPdata, which therefore has to stay declared ahead of them.
InstanceFlag::InstanceFlag(InstanceZone& zone, Ref<Editor::SceneObjectData> data)
    : InstanceZonePosition(zone, &mPos),
      mPdata(std::move(data)),
      mPos(mPdata->Position()),
      mName(mPdata->Name),
      mAlias(mPdata->Alias),
      mSrcTag(mPdata->Tag),
      mTag(mSrcTag) {
  MarkKind(kKind.bit);
  mBodySize = mBodyHitSize = mPdata->Radius();
  mBodyHeight = mPdata->Height;
  BindAttributes(mPdata->Attributes);
}

void InstanceFlag::SetEnable(bool enable) {
  // The first call gets through even when nothing changes. The switch starts as true, so a first
  // SetEnable(true) raises OnFlagEnabled and a second one does nothing.
  if (std::exchange(mEnableTriggerd, true) && enable == mEnable) return;
  mEnable = enable;
  (enable ? OnFlagEnabled : OnFlagDisabled)(*this);
}

void InstanceFlag::SetTag(const Text& tag) {
  if (tag == mTag) return;
  mTag = tag;
  Parent().PostEvent(New<Zone::FlagTagChangedEvent>(mName, mTag));
}

void InstanceFlag::LookAtTarget(const Text& target) {
  Parent().PostEvent(New<Zone::LookAtEvent>(target, 0.0f, 0.0f));
}

void InstanceFlag::clearEvents() {
  ClearAll(OnInit, OnFlagEnabled, OnFlagDisabled);
}

void InstanceFlag::Disposing() {
  InstanceZonePosition::Disposing();
  clearEvents();
}

void InstanceFlag::ReleaseReferences() {
  clearEvents();
  InstanceZonePosition::ReleaseReferences();
}

}  // namespace QuarnCore::Game3D::Host
