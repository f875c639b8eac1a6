/*
 * Tells listeners when a unit enters or leaves an area or a region. Lasting listeners sit in
 * events and the others in OnceListeners, where an entry waits for one given unit and is used up
 * by its first passing.
 */
#include "zone/host/flags/once_listeners.h"

#include "zone/host/flags/zone_area.h"
#include "zone/host/flags/zone_region.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

void OnceListeners::Add(InstanceUnit& unit, Handler handler) {
  // The entry holds its unit, so the pointer compared in Invoke stays valid while the entry waits.
  entries_.Add(OnceEvent{Hold(unit), std::move(handler)});
}

void OnceListeners::Invoke(InstanceUnit& unit) {
  entries_.Invoke([&](OnceEvent& entry) {
    // The handler is taken out before it is called, so it cannot run again if it makes the same
    // unit pass once more.
    if (entry.unit.get() == &unit && entry.handler) std::exchange(entry.handler, nullptr)(unit);
  });
}

bool OnceListeners::OnceEvent::IsDone() const {
  // An entry is also over when its unit is no longer enabled, even if the handler never ran.
  return !handler || !unit->Enable();
}

template <class Flag, class Edit>
void UnitTraffic<Flag, Edit>::Listen(OnceListeners& list, const Ref<IZoneUnit>& unit,
                                     typename Edit::UnitHandler handler) {
  // A unit that is not the host's own InstanceUnit is ignored without an error, as is an empty
  // handler.
  auto* own = dynamic_cast<InstanceUnit*>(unit.get());
  if (!own || !handler) return;
  // The flag is held only during the call. A reference kept in the closure would make the flag
  // hold itself through its own list.
  list.Add(*own,
           [this, handler = std::move(handler)](InstanceUnit& passing) { handler(Hold<Edit>(*this), Hold(passing)); });
}

template <class Flag, class Edit>
void UnitTraffic<Flag, Edit>::ListenUnitEnterOnce(const Ref<IZoneUnit>& unit, typename Edit::UnitHandler handler) {
  Listen(mEnterOnceList, unit, std::move(handler));
}

template <class Flag, class Edit>
void UnitTraffic<Flag, Edit>::ListenUnitLeaveOnce(const Ref<IZoneUnit>& unit, typename Edit::UnitHandler handler) {
  Listen(mLeaveOnceList, unit, std::move(handler));
}

template <class Flag, class Edit>
bool UnitTraffic<Flag, Edit>::HasListeners() const {
  return !OnUnitEnter.Empty() || !OnUnitLeave.Empty() || mEnterOnceList.Count() > 0 || mLeaveOnceList.Count() > 0;
}

template <class Flag, class Edit>
void UnitTraffic<Flag, Edit>::ReportEnter(InstanceUnit& unit) {
  // Lasting listeners hear of the unit before those that wait for it once.
  OnUnitEnter(static_cast<Flag&>(*this), unit);
  mEnterOnceList.Invoke(unit);
}

template <class Flag, class Edit>
void UnitTraffic<Flag, Edit>::ReportLeave(InstanceUnit& unit) {
  OnUnitLeave(static_cast<Flag&>(*this), unit);
  mLeaveOnceList.Invoke(unit);
}

template <class Flag, class Edit>
void UnitTraffic<Flag, Edit>::ClearListeners() {
  ClearAll(OnUnitEnter, OnUnitLeave, mEnterOnceList, mLeaveOnceList);
}

// The bodies of the template are in this file, so another kind of flag needs its own line here to
// link.
template class UnitTraffic<ZoneArea, IEditArea>;
template class UnitTraffic<ZoneRegion, IEditRegion>;

}  // namespace QuarnCore::Game3D::Host
