#pragma once

#include <functional>

#include "zone/data/helpers/once_invoke_list.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Handlers that each wait for one unit, and run once.
class OnceListeners {
 public:
  using Handler = std::function<void(InstanceUnit&)>;

  // The pool outlives it.
  explicit OnceListeners(AbstractCollectionPool& pool) : entries_(pool) {}

  int32_t Count() const { return entries_.Count(); }
  void Add(InstanceUnit& unit, Handler handler);
  // Runs those of this unit that are there now; then drops them, and those of units that have left the zone.
  void Invoke(InstanceUnit& unit);
  void Clear() { entries_.Clear(); }

 private:
  struct OnceEvent {
    Ref<InstanceUnit> unit;
    Handler handler;  // empty once it has run
    bool IsDone() const;
  };
  GameData::Helper::OnceInvokeList<OnceEvent> entries_;
};

// The side of a region or an area that tells who comes and goes. Whoever has been told to enter is there, and leaves
// once: when he walks out or leaves the zone, or when the flag is switched off. Flag is that class, Edit its interface.
template <class Flag, class Edit>
class UnitTraffic : public Edit {
 public:
  Event<Flag&, InstanceUnit&> OnUnitEnter;
  Event<Flag&, InstanceUnit&> OnUnitLeave;

  void ListenUnitEnterOnce(const Ref<IZoneUnit>& unit, typename Edit::UnitHandler handler) final;
  void ListenUnitLeaveOnce(const Ref<IZoneUnit>& unit, typename Edit::UnitHandler handler) final;

 protected:
  explicit UnitTraffic(AbstractCollectionPool& pool) : mEnterOnceList(pool), mLeaveOnceList(pool) {}

  bool HasListeners() const;
  void ReportEnter(InstanceUnit& unit);
  void ReportLeave(InstanceUnit& unit);
  void ClearListeners();

 private:
  void Listen(OnceListeners& list, const Ref<IZoneUnit>& unit, typename Edit::UnitHandler handler);

  OnceListeners mEnterOnceList;
  OnceListeners mLeaveOnceList;
};
extern template class UnitTraffic<ZoneArea, IEditArea>;
extern template class UnitTraffic<ZoneRegion, IEditRegion>;

}  // namespace QuarnCore::Game3D::Host
