#pragma once

#include "core/collections/array_list.h"
#include "core/event.h"
#include "core/function_ref.h"
#include "reflection/any.h"
#include "zone/mirror/space/layer_terrain.h"

namespace QuarnCore::Game3D::Slave {

// A behaviour that a game attaches to the actor. It is stepped before and after the actor's own update, until it says
// that it has ended.
class AbstractAgent {
 public:
  virtual ~AbstractAgent() = default;

  Any Tag;
  Event<AbstractAgent&> OnStart;
  Event<AbstractAgent&> OnEnd;

  // None before it is attached and after it is disposed.
  Ref<LayerPlayer> Owner() const { return owner_.lock(); }
  LayerZone& Layer() const;
  virtual bool IsEnd() const = 0;
  // Whether several of its class may be attached at once.
  virtual bool IsDuplicate() const = 0;
  void Dispose();

 protected:
  virtual void OnInit(LayerPlayer& /*actor*/) {}
  virtual void OnDispose() {}
  virtual void BeginUpdate(int32_t /*intervalMS*/) {}
  virtual void EndUpdate(int32_t /*intervalMS*/) {}

 private:
  friend class ActorAgents;

  WeakRef<LayerPlayer> owner_;
  bool m_Disposed = false;
};

class AbstractMoveAgent : public AbstractAgent {
 public:
  virtual Ref<ILayerWayPoint> WayPoints() const = 0;
  virtual bool IsFinish() const = 0;
};

// The agents of one actor, in the order they were attached. Their starts and ends are told at the next tick's begin.
class ActorAgents {
 public:
  explicit ActorAgents(LayerPlayer& actor) : actor_(actor) {}

  int32_t AgentCount() const { return agents_.Count(); }
  // None when it is attached already. Unless it IsDuplicate, it takes the place of those of its class, which are not
  // told.
  Ref<AbstractAgent> AddAgent(const Ref<AbstractAgent>& agent);
  template <class T>
  Ref<T> AddAgentAs(const Ref<T>& agent) {
    return AddAgent(agent) ? agent : nullptr;
  }
  bool RemoveAgent(const Ref<AbstractAgent>& agent);
  template <class T>
  Ref<T> GetAgentByType() const {
    for (const Ref<AbstractAgent>& agent : agents_) {
      if (Ref<T> found = As<T>(agent)) return found;
    }
    return nullptr;
  }
  // Those that are attached now; the action may attach and detach any.
  void ForEachAgent(FunctionRef<void(const Ref<AbstractAgent>&)> action) const;

  void BeginUpdate() { Step(&AbstractAgent::BeginUpdate); }
  void EndUpdate() { Step(&AbstractAgent::EndUpdate); }
  // Ends and disposes all at once.
  void Clear();

 private:
  void Step(void (AbstractAgent::*step)(int32_t));

  LayerPlayer& actor_;
  ArrayList<Ref<AbstractAgent>> agents_;
};

}  // namespace QuarnCore::Game3D::Slave
