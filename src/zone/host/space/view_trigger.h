#pragma once

#include "core/disposable.h"
#include "core/time/time_interval.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

class ViewTrigger;

class IViewTriggerListener {
 public:
  virtual void OnObjectEnterView(ViewTrigger& trigger, InstanceUnit& unit) = 0;
  virtual void OnObjectLeaveView(ViewTrigger&, InstanceUnit&) {}
  virtual bool Select(ViewTrigger&, InstanceUnit&) { return true; }

 protected:
  ~IViewTriggerListener() = default;
};

// Keeps the list of the units inside a shape, and reports who enters and leaves. It looks at its first update, then
// periodically and whenever something near has changed its cell; so a move within a cell may be reported late.
//
// Listeners may disable or dispose it, but not destroy it. It holds the units it sees until it is disposed.
class ViewTrigger : public Disposable {
 public:
  ~ViewTrigger() override;

  Event<ViewTrigger&, InstanceUnit&> OnObjectEnterView;
  Event<ViewTrigger&, InstanceUnit&> OnObjectLeaveView;
  AskEvent<bool, ViewTrigger&, InstanceUnit&> OnSelect;

  InstanceZone& Zone() const { return zone_; }
  void SetListener(IViewTriggerListener* listener) { mViewListener = listener; }
  bool Enable() const { return mEnable; }
  // Disabling reports everybody as leaving. Enabled again, it has seen nobody yet, also when it was disabled in the
  // middle of a look.
  void SetEnable(bool enable);
  // Nobody enters while that many are in view.
  void SetMaxViewd(int32_t max) { mMaxViewd = max; }

  // Once a step, with the place of its owner.
  virtual void LookUpdate(const Vector3& pos);
  virtual void Check();

  // In the order they entered.
  const ArrayList<Ref<InstanceUnit>>& InViewed() const { return mViewd; }
  // Reports everybody as leaving, the last first.
  void ClearViewd();
  // Only those for whom the test holds.
  void ClearViewd(FunctionRef<bool(InstanceUnit&)> leaves);
  // Without tests or reports; but a disabled one takes nobody in.
  void AddViewed(InstanceUnit& unit);
  // Without a report. The next look finds it entering again, if it is still there.
  void ForgetViewed(InstanceUnit& unit);
  InstanceUnit* GetRandomViewed(IRandom& random) const;
  void GetRandomViewedList(IRandom& random, UnitList& ret) const;
  InstanceUnit* ForEachViewd(FunctionRef<bool(InstanceUnit&)> predicate) const;

 protected:
  explicit ViewTrigger(InstanceZone& zone);
  void Disposing() override;

  virtual void MoveTo(const Vector3& pos) = 0;
  virtual bool IsNearChanged() const = 0;
  virtual bool TestInView(const InstanceUnit& unit) const = 0;
  // The units in the cells around the shape.
  virtual void CollectNear(UnitList& list) const = 0;

 private:
  bool IsViewed(const InstanceUnit& unit) const;
  bool onSelect(InstanceUnit& unit);
  void onObjectEnterView(InstanceUnit& unit);
  void onObjectLeaveView(InstanceUnit& unit);

  InstanceZone& zone_;
  bool mEnable = true;
  int32_t mMaxViewd = INT32_MAX;
  IViewTriggerListener* mViewListener = nullptr;
  ArrayList<Ref<InstanceUnit>> mViewd;
  TimeInterval mCheckRate;
};

}  // namespace QuarnCore::Game3D::Host
