#include "engine/physics/physics.h"

#include <algorithm>
#include <vector>

#include "engine/log/engine_log.h"
#include "engine/scene/roster.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Engine {
namespace {

const Body* BodyOf(const Collider& collider) {
  for (Ref<Transform> at = collider.GetTransform(); at; at = at->Parent()) {
    if (const Ref<Body> body = at->Owner()->Get<Body>(); body && body->IsRunning()) return body.get();
  }
  return nullptr;
}

}  // namespace

// What one step has found. A crowd has far more pairs than colliders, so a pair holds nothing of its own.
struct Physics::Contacts {
  struct Side {
    Ref<Collider> collider;  // held until the next step, which may report its exit
    const Body* body;
    Solid solid;
    bool hearsStays;
  };
  struct Pair {
    Side* older;
    Side* newer;
    bool isTrigger;

    auto Ids() const { return std::pair(older->collider->Id(), newer->collider->Id()); }
    // An earlier handler of a step may have taken one of the two away.
    bool Runs() const { return older->collider->IsRunning() && newer->collider->IsRunning(); }
    void Report(Overlap::Stage when) const {
      Tell(*older, *newer, when, isTrigger);
      Tell(*newer, *older, when, isTrigger);
    }
  };

  static void Tell(Side& own, const Side& other, Overlap::Stage when, bool isTrigger);
  void Find();
  void Clear() { pairs.clear(), sides.clear(); }

  // These keep their room from step to step.
  std::vector<Side> sides;
  std::vector<Pair> pairs;
};

void Physics::Contacts::Find() {
  if (Roster<Body>::All().empty()) return;
  for (Collider* collider : Roster<Collider>::All()) {
    // Before its start, the components beside it could not be told of the entry.
    if (!collider->HasStarted()) continue;
    sides.push_back({RefTo(collider), BodyOf(*collider), collider->InWorld(), HearsStays(*collider)});
  }
  for (auto a = sides.begin(); a != sides.end(); ++a) {
    for (auto b = a + 1; b != sides.end(); ++b) {
      if (a->body == b->body || !a->solid.Overlaps(b->solid)) continue;
      pairs.push_back({&*a, &*b, a->collider->IsTrigger || b->collider->IsTrigger});
    }
  }
}

void Physics::Step() {
  auto& [before, now] = PerEngine<std::pair<Contacts, Contacts>>();
  std::swap(before, now);
  now.Find();

  auto old = before.pairs.begin();
  const auto end = before.pairs.end();
  for (Contacts::Pair& pair : now.pairs) {
    for (; old != end && old->Ids() < pair.Ids(); ++old) old->Report(Overlap::Stage::Exit);
    const bool stays = old != end && old->Ids() == pair.Ids();
    if (stays) ++old;
    if (pair.Runs()) {
      pair.Report(stays ? Overlap::Stage::Stay : Overlap::Stage::Enter);
    } else if (!stays) {
      pair.older = nullptr;
    }
  }
  for (; old != end; ++old) old->Report(Overlap::Stage::Exit);
  std::erase_if(now.pairs, [](const Contacts::Pair& pair) { return !pair.older; });
  before.Clear();
}

bool Physics::HearsStays(const Collider& collider) {
  const auto hears = [](const Ref<Component>& component) {
    return component->IsRunning() && component->HasStarted() && component->hearsStays_;
  };
  return collider.owner_ && std::ranges::any_of(collider.owner_->Components(), hears);
}

void Physics::Contacts::Tell(Side& own, const Side& other, Overlap::Stage when, bool isTrigger) {
  const bool stays = when == Overlap::Stage::Stay;
  if (stays && !own.hearsStays) return;
  const Ref<SceneObject> object = own.collider->Owner();
  if (!object) return;
  const Overlap overlap{when, isTrigger, own.collider, other.collider};
  for (const Ref<Component>& component : std::vector(object->Components())) {
    if (!component->IsRunning() || !component->HasStarted()) continue;
    Guarded([&] { stays ? component->OnOverlapStay(overlap) : component->OnOverlap(overlap); });
  }
  if (stays) own.hearsStays = HearsStays(*own.collider);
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
