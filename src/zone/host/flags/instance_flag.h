#pragma once

#include "zone/host/objects/instance_zone_position.h"

namespace QuarnCore::Game3D::Host {

// A named place of the scene, with a switch and a tag.
class InstanceFlag : public InstanceZonePosition, public virtual IEditFlag {
 public:
  static constexpr KindOf<InstanceFlag> kKind{ObjectKind::Flag};

  // When it is added to the zone.
  Event<InstanceFlag&> OnInit;
  // When the switch changes, and when it is set for the first time.
  Event<InstanceFlag&> OnFlagEnabled;
  Event<InstanceFlag&> OnFlagDisabled;

  const Ref<Editor::SceneObjectData>& EditorData() const { return mPdata; }
  const Text& Name() const { return mName; }
  const Text& EditName() const final { return mName; }
  const Text& Alias() const { return mAlias; }
  bool Enable() const final { return mEnable; }
  void SetEnable(bool enable) override;
  const Text& Tag() const final { return mTag; }
  // The tag that the scene gave it.
  const Text& SrcTag() const { return mSrcTag; }
  void SetTag(const Text& tag) override;
  const Ref<Data::IZoneShape>& ZoneShape() const final { return mZoneShape; }
  void SetZoneShape(Ref<Data::IZoneShape> shape) final { mZoneShape = std::move(shape); }
  Vector3 GetRandomMovablePos() override { return mPos; }
  void LookAtTarget(const Text& target);

  // For the zone: when it is added, in the first step, and in every step.
  virtual void onAdded() { OnInit(*this); }
  virtual void OnStart() {}
  virtual void update() {}
  void ReleaseReferences() override;

  QUARN_DESCRIBED(InstanceFlag);

 protected:
  InstanceFlag(InstanceZone& zone, Ref<Editor::SceneObjectData> data);
  virtual void clearEvents();
  void Disposing() override;

 private:
  const Ref<Editor::SceneObjectData> mPdata;
  const Vector3 mPos;
  const Text mName;
  const Text mAlias;
  const Text mSrcTag;
  Text mTag;
  bool mEnableTriggerd = false;
  bool mEnable = true;
};

}  // namespace QuarnCore::Game3D::Host
