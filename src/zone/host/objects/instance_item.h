#pragma once

#include "zone/data/templates/item_template.h"
#include "zone/host/objects/instance_zone_entity.h"
#include "zone/host/space/view_shapes.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// An item that lies in the zone. A `Pickable` one is taken by a pick that takes time, any other by whoever touches it
// once its delay is over: it is offered to whoever stands on it, alive, until he has taken it. It goes when its life
// time or its picks are used up.
class InstanceItem : public InstanceZoneEntity, public virtual IZoneItem, private IViewTriggerListener {
 public:
  static constexpr KindOf<InstanceItem> kKind{ObjectKind::Item};
  InstanceItem(InstanceZone& zone, const AddItem& add);
  ~InstanceItem() override;
  // The zone calls this right after construction.
  void Init(const AddItem& add);

  // Further conditions of a pick; a touch does not ask them.
  VetoEvent<InstanceItem&, InstanceUnit&> OnTryPickItem;

  const Ref<ItemTemplate>& Info() const { return mData; }
  const Ref<ItemTemplate>& TemplateData() const override { return mData; }
  int32_t TemplateID() const final { return mData->ID; }
  // Empty, never none, when the record gave none.
  const Text& Name() const final { return mName; }
  const Text& Alias() const;
  void SetAlias(const Text& alias);
  virtual uint8_t Force() const { return mForce; }
  virtual void SetForce(uint8_t force) { mForce = force; }
  // May be none, and may have left the zone.
  InstanceUnit* ItemCreater() const { return mItemCreater.get(); }
  // What is left of its life; 0 for one that does not expire.
  int32_t ExpireTimeMS() const { return mRemovedExpire ? mRemovedExpire->ExpireTimeMS() : 0; }

  bool Moveable() const override { return false; }
  bool ClientVisible() const override { return mClientVisible; }
  float Weight() const override { return 0; }
  bool IntersectMap() const override { return false; }
  bool IntersectObj() const override { return false; }
  Ref<Zone::SyncItemInfo> GenSyncItemInfo(bool net);
  Ref<Zone::SyncObjectInfo> GenSyncInfo(bool net) final;

  // ---- The picks that are left. They count only for a template with `RemoveOnFinishPick`. ----

  int32_t PickTimes() const;
  void SetPickTimes(int32_t times);
  bool HasPickTimes() const { return !mData->RemoveOnFinishPick || PickTimes() != 0; }
  bool RemoveOnFinish() const { return !HasPickTimes(); }
  void ReducePickTimes();
  virtual bool ContinuousPick() const { return mData->ContinuousPick; }

  // ---- Picking. Both kinds of pick make the item the unit's target, also when they are refused. ----

  virtual bool IsPickable(InstanceUnit& unit);
  // Starts the unit's timed pick.
  virtual bool PickItem(InstanceUnit& unit);
  // At once and from anywhere. True when the pick was allowed, even if the unit had no room for the item.
  virtual bool DirectPickItem(InstanceUnit& unit);
  void PickFinish(InstanceUnit& unit) { OnPickEnd(unit); }

  void ReleaseReferences() override;
  QUARN_DESCRIBED(InstanceItem);

 protected:
  virtual TimeExpire CreateLifeTimeExpire(int32_t lifeTimeMS, const AddItem&) { return TimeExpire(lifeTimeMS); }
  virtual void OnPickBegin(InstanceUnit&) {}
  virtual void OnPickEnd(InstanceUnit&) {}

  void onAdded() override;
  void onUpdate() override;
  void ClearEvents() override;
  void Disposing() override;

 private:
  void OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) override;
  bool IsMeantFor(const InstanceUnit& unit) const;
  bool ListenersAllowPick(InstanceUnit& unit);
  bool CompletePick(InstanceUnit& unit);
  // Whether it takes it.
  bool OfferTo(InstanceUnit& unit);

  const Text mName;
  const Ref<ItemTemplate> mData;
  const bool mClientVisible;
  uint8_t mForce;
  Ref<InstanceUnit> mItemCreater;
  const Ref<Zone::SyncItemInfo> mSyncInfo;
  ViewTriggerCylinderCenter mViewTrigger;
  std::optional<TimeExpire> mViewTriggerTimer;  // none for an item that is picked
  std::optional<TimeExpire> mRemovedExpire;
};

}  // namespace QuarnCore::Game3D::Host
