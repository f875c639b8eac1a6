/*
 * Runs the life of an actor's agents from attaching to disposal. Adding and removing change the
 * list at once, while the start and end events wait in the zone's task queue; Clear ends its
 * agents on the spot. Step removes an agent that has ended instead of stepping it.
 */
#include "zone/mirror/actor/agents.h"

#include <typeinfo>

#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Game3D::Slave {
namespace {

void EndAgent(AbstractAgent& agent) {
  // OnEnd must be raised first, as Dispose clears its listeners.
  agent.OnEnd(agent);
  agent.Dispose();
}

}  // namespace

LayerZone& AbstractAgent::Layer() const {
  return Owner()->Parent();
}

void AbstractAgent::Dispose() {
  if (std::exchange(m_Disposed, true)) return;
  OnStart.Clear();
  OnEnd.Clear();
  OnDispose();
  // The owner is released last, so OnDispose can still reach it.
  owner_.reset();
}

Ref<AbstractAgent> ActorAgents::AddAgent(const Ref<AbstractAgent>& agent) {
  if (agents_.Contains(agent)) return nullptr;
  AbstractAgent& added = *agent;
  // Walking backwards keeps RemoveAt from shifting places not yet seen. The typeid test matches
  // the exact class, so agents of derived classes stay.
  for (int32_t place = added.IsDuplicate() ? 0 : agents_.Count(); place-- > 0;) {
    if (AbstractAgent& present = *agents_[place]; typeid(present) == typeid(added)) agents_.RemoveAt(place);
  }
  agents_.Add(agent);
  added.owner_ = Hold(&actor_);
  added.OnInit(actor_);
  actor_.Parent().QueueTask([agent](LayerZone&) { agent->OnStart(*agent); });
  return agent;
}

bool ActorAgents::RemoveAgent(const Ref<AbstractAgent>& agent) {
  // The argument may refer to an element of the list itself, so a copy is held before Remove.
  const Ref<AbstractAgent> kept = agent;
  if (!agents_.Remove(kept)) return false;
  actor_.Parent().QueueTask([kept](LayerZone&) { EndAgent(*kept); });
  return true;
}

void ActorAgents::ForEachAgent(FunctionRef<void(const Ref<AbstractAgent>&)> action) const {
  if (agents_.Count() == 0) return;
  const auto present = actor_.ObjectPool().AllocList<Ref<AbstractAgent>>(agents_);
  for (const Ref<AbstractAgent>& agent : *present) action(agent);
}

void ActorAgents::Step(void (AbstractAgent::*step)(int32_t)) {
  ForEachAgent([&](const Ref<AbstractAgent>& agent) {
    if (agent->m_Disposed && !agents_.Contains(agent)) return;  // all were dropped earlier in this walk
    if (agent->IsEnd()) {
      RemoveAgent(agent);
    } else {
      ((*agent).*step)(actor_.Parent().CurrentIntervalMS());
    }
  });
}

void ActorAgents::Clear() {
  for (const Ref<AbstractAgent>& agent : std::exchange(agents_, {})) {
    actor_.Parent().Guarded([&] { EndAgent(*agent); });
  }
}

}  // namespace QuarnCore::Game3D::Slave
