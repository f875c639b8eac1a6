/*
 * Keeps the life cycle that all states share. A state that was accepted either starts and later
 * stops, or is passed over; both ways empty the stop-once list before its handlers run, so each
 * runs once.
 */
#include "zone/host/states/state.h"

#include "zone/host/combat/collider.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

State::State(InstanceUnit& owner) : unit(owner), zone(owner.Parent()) {}

void State::AddStopOnce(StateStopHandler handler) {
  if (handler) mStopOnce.Add(std::move(handler));
}

void State::start() {
  if (std::exchange(m_started, true)) return;
  onStart();
  OnStart(unit, *this);
}

void State::stop() {
  // Cleared before onStop, so that a stop from within does nothing.
  if (!std::exchange(m_started, false)) return;
  onStop();
  for (const StateStopHandler& handler : std::exchange(mStopOnce, {})) handler(unit, *this);
  OnStop(unit, *this);
}

// Not at once: a handler may offer the next state, and two rows of orders would replace each other without end.
void State::PassOver() {
  if (m_started || mStopOnce.Count() == 0) return;
  // The task holds the state and its unit, which may be dropped before it runs.
  zone.Run([held = shared_from_this(), owner = Hold(unit), handlers = std::exchange(mStopOnce, {})] {
    for (const StateStopHandler& handler : handlers) handler(*owner, *held);
  });
}

bool State::IsWithin(const Vector3& point, float range) const {
  return Collider::Holds(BoundingSphere(unit.Position(), range), point);
}

void State::Disposing() {
  ClearAll(OnStart, OnStop, mStopOnce);
}

}  // namespace QuarnCore::Game3D::Host
