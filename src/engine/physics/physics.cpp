#include "engine/physics/physics.h"

#include <vector>

#include "engine/log/engine_log.h"
#include "engine/scene/roster.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Engine {
namespace {

struct PlacedCollider {
  Collider* collider;
  const Body* body;
  Solid solid;
};

struct TouchingPair {
  Ref<Collider> older;
  Ref<Collider> newer;
  bool isTrigger;

  auto Ids() const { return std::pair(older->Id(), newer->Id()); }
};

// The lists keep their room from step to step.
struct Contacts {
  void FindPairs();

  std::vector<PlacedCollider> placed;
  std::vector<TouchingPair> before;
  std::vector<TouchingPair> now;
};

const Body* BodyOf(const Collider& collider) {
  for (Ref<Transform> at = collider.GetTransform(); at; at = at->Parent()) {
    if (const Ref<Body> body = at->Owner()->Get<Body>(); body && body->IsRunning()) return body.get();
  }
  return nullptr;
}

void Contacts::FindPairs() {
  placed.clear();
  if (Roster<Body>::All().empty()) return;
  for (Collider* collider : Roster<Collider>::All()) {
    // Before its start, the components beside it could not be told of the entry.
    if (collider->HasStarted()) placed.push_back({collider, BodyOf(*collider), collider->InWorld()});
  }
  for (auto a = placed.begin(); a != placed.end(); ++a) {
    for (auto b = a + 1; b != placed.end(); ++b) {
      if (a->body == b->body || !a->solid.Overlaps(b->solid)) continue;
      now.push_back({RefTo(a->collider), RefTo(b->collider), a->collider->IsTrigger || b->collider->IsTrigger});
    }
  }
}

}  // namespace

void Physics::Step() {
  Contacts& contacts = PerEngine<Contacts>();
  contacts.before.swap(contacts.now);
  contacts.now.clear();
  contacts.FindPairs();

  const auto report = [](const TouchingPair& pair, Overlap::Stage when) {
    Tell({when, pair.isTrigger, pair.older, pair.newer});
    Tell({when, pair.isTrigger, pair.newer, pair.older});
  };
  auto old = contacts.before.begin();
  const auto end = contacts.before.end();
  for (TouchingPair& pair : contacts.now) {
    for (; old != end && old->Ids() < pair.Ids(); ++old) report(*old, Overlap::Stage::Exit);
    const bool stays = old != end && old->Ids() == pair.Ids();
    if (stays) ++old;
    // An earlier handler of this step may have taken one of the two away.
    if (pair.older->IsRunning() && pair.newer->IsRunning()) {
      report(pair, stays ? Overlap::Stage::Stay : Overlap::Stage::Enter);
    } else if (!stays) {
      pair.older = nullptr;
    }
  }
  for (; old != end; ++old) report(*old, Overlap::Stage::Exit);
  std::erase_if(contacts.now, [](const TouchingPair& pair) { return !pair.older; });
  contacts.before.clear();
}

void Physics::Tell(const Overlap& overlap) {
  const Ref<SceneObject> object = overlap.Own->Owner();
  if (!object) return;
  for (const Ref<Component>& component : std::vector(object->Components())) {
    if (component->IsRunning() && component->HasStarted()) Guarded([&] { component->OnOverlap(overlap); });
  }
}

std::optional<RayHit> Physics::Cast(const Geometry::Ray& ray, float distance, int32_t layerMask) {
  const Geometry::Ray unit(ray.Position, DirectionOf(ray.Direction));
  std::optional<RayHit> nearest;
  for (Collider* collider : Roster<Collider>::All()) {
    if (!collider->Owner()->IsInLayers(layerMask)) continue;
    const std::optional<float> hit = collider->InWorld().HitBy(unit);
    if (!hit || !(nearest ? *hit < nearest->Distance : *hit <= distance)) continue;
    nearest = RayHit{RefTo(collider), unit.Position + unit.Direction * *hit, *hit};
  }
  return nearest;
}

}  // namespace QuarnCore::Engine
