#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/disposable.h"
#include "zone/host/objects/object_kind.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// What the rules of replacement ask of a state, one bit each.
enum class StateKind : uint16_t {
  Idle = 1 << 0,
  Skill = 1 << 1,
  Damage = 1 << 2,
  Stun = 1 << 3,
  Dead = 1 << 4,
  Rebirth = 1 << 5,
  Pick = 1 << 6,
  Forced = 1 << 7,            // it takes over whatever the running state answers
  NoneControllable = 1 << 8,  // the unit's controller can't steer it
  Controllable = 1 << 9,      // one of a player's ways to move
  Spawn = 1 << 10,
  Chase = 1 << 11,
  SkillOrder = 1 << 12,  // unlike other forced orders, it has to wait for the end of a stun
};

// What a unit is doing. A state is made with New for one unit, offered to it, and started at the unit's next state
// update. It ends by asking the unit what to do next, or by offering a successor.
//
// A state that holds a unit or another state may close a cycle; the unit breaks it by dropping all of its states.
class State : public Disposable, public std::enable_shared_from_this<State> {
 public:
  using StateStopHandler = std::function<void(InstanceUnit&, State&)>;

  InstanceUnit& unit;
  InstanceZone& zone;
  Event<InstanceUnit&, State&> OnStart;
  Event<InstanceUnit&, State&> OnStop;

  bool Is(StateKind kind) const { return (kinds_ & static_cast<uint16_t>(kind)) != 0; }
  // Null when it is no T; quick for a class that declares `static constexpr KindOf<T, StateKind> kKind`.
  template <class T>
  T* AsKind() {
    return CastByKind<T>(this);
  }
  // "StateSkill". Clients get it as the reason why a pick has stopped.
  virtual std::string_view ClassName() const = 0;
  // A skill that may interrupt hits, stuns and flight.
  virtual bool IsCounterSkill() const { return false; }
  bool IsStarted() const { return m_started; }

  // Whether the new state may replace this one. It may have effects, and is asked for forced changes too.
  virtual bool onBlock(State& newState) = 0;
  // For the next stop only. When the state is replaced before it has started, it runs with the zone's next tasks.
  void AddStopOnce(StateStopHandler handler);

  // For the unit. Starting a started state, and stopping one that is not, do nothing.
  void start();
  void update() { onUpdate(); }
  void stop();
  // It was accepted, but will not start.
  void PassOver();

 protected:
  explicit State(InstanceUnit& owner);
  void MarkKind(StateKind kind) { kinds_ |= static_cast<uint16_t>(kind); }
  // Whether the unit is at most that far from the point, height included.
  bool IsWithin(const Vector3& point, float range) const;

  virtual void onStart() = 0;
  virtual void onUpdate() = 0;
  virtual void onStop() {}
  void Disposing() override;

 private:
  uint16_t kinds_ = 0;
  bool m_started = false;
  ArrayList<StateStopHandler> mStopOnce;
};

}  // namespace QuarnCore::Game3D::Host
