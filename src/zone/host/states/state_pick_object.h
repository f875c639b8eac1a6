#pragma once

#include <functional>

#include "core/time/time_expire.h"
#include "zone/host/states/state.h"

namespace QuarnCore::Game3D::Host {

// The unit works on an object for a time, which the client shows as a progress bar.
class StatePickObject : public State {
 public:
  static constexpr KindOf<StatePickObject, StateKind> kKind{StateKind::Pick};
  // False begins the pick again.
  using OnPickDone = std::function<bool(InstanceUnit&, InstanceZoneObject&)>;
  using OnPickBlock = std::function<void(InstanceUnit&, InstanceZoneObject&)>;
  // True breaks the pick off.
  using OnCheckPickable = std::function<bool(InstanceUnit&, InstanceZoneObject&, Text& reason)>;

  StatePickObject(InstanceUnit& owner, InstanceZoneObject& object, int32_t timeMS, Text status, OnPickDone done,
                  OnPickBlock block = nullptr);

  bool Force = false;  // it refuses every other state

  std::string_view ClassName() const override { return "StatePickObject"; }
  bool onBlock(State& newState) override;
  const Text& Status() const { return mStatus; }
  const Text& StopReason() const { return mStopReason; }
  // Gives the pick up, so that the unit may idle.
  void Stop(Text reason);
  void SetCheckTargetAcvite(OnCheckPickable check) { mCheckTargetActive = std::move(check); }

 protected:
  void onStart() override;
  void onUpdate() override;
  void onStop() override;
  void Disposing() override;

 private:
  void Announce();
  void Work();

  TimeExpire mTimer;
  const Ref<InstanceZoneObject> mPickable;
  bool mIsDone = false;
  Text mStopReason;
  const Text mStatus;
  OnPickDone mOnDone;
  OnPickBlock mOnBlock;
  OnCheckPickable mCheckTargetActive;
};

}  // namespace QuarnCore::Game3D::Host
