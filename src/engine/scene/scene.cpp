/*
 * Decides which components are called and in which order, and when destroyed objects go. Enabled
 * components wait in unstarted_ until StartNewComponents starts them and puts them in the phase
 * lists; Call runs one list. Retired objects stop running at once but stay whole until
 * DestroyRetired. Handlers may add, retire or destroy objects in the middle of these loops, which
 * shapes how the loops are written.
 */
#include "engine/scene/scene.h"

#include <algorithm>

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/scene/tree_copier.h"

namespace QuarnCore::Engine {

Scene& Scene::Current() {
  return PerEngine<Scene>();
}

void Scene::Load(const SceneObject& sceneTemplate) {
  TreeCopier copier;
  for (const Ref<SceneObject>& root : sceneTemplate.children_) copier.CopyTree(*root, nullptr);
  copier.Finish();
}

// An order of -5 comes before 0; with equal orders the lower id, thus the older component, comes
// first.
bool Scene::IsCalledBefore(const Ref<Component>& a, const Ref<Component>& b) {
  return std::pair(a->order_, a->Id()) < std::pair(b->order_, b->Id());
}

// Those that a start makes are started too. One that no longer runs comes back when it is enabled again.
void Scene::StartNewComponents() {
  if (unstarted_.empty()) return;
  while (!unstarted_.empty()) {
    // OnStart may queue more, so the queue is emptied first and the outer loop takes the new ones.
    std::vector<Ref<Component>> batch = std::exchange(unstarted_, {});
    std::sort(batch.begin(), batch.end(), [](const auto& a, const auto& b) { return a->Id() < b->Id(); });
    for (const Ref<Component>& component : batch) {
      if (!component->running_ || std::exchange(component->started_, true)) continue;
      // Each joins every phase; the base class bodies clear the bits of those it doesn't override,
      // and Call then removes it there.
      for (auto& called : phases_) called.push_back(component);
      Guarded([&] { component->OnStart(); });
    }
  }
  for (auto& called : phases_) {
    // The lists were sorted before, so only what follows the sorted front is sorted: 1 4 7 2 9
    // splits into 1 4 7 and 2 9, which are then merged.
    const auto unsorted = std::is_sorted_until(called.begin(), called.end(), IsCalledBefore);
    std::sort(unsorted, called.end(), IsCalledBefore);
    std::inplace_merge(called.begin(), unsorted, called.end(), IsCalledBefore);
  }
}

void Scene::Call(Phase phase) {
  static constexpr void (Component::*kCalls[])() = {&Component::OnFixedStep, &Component::OnUpdate,
                                                    &Component::OnLateUpdate, &Component::OnGui};
  const auto index = static_cast<size_t>(phase);
  bool anyLeft = false;
  for (const Ref<Component>& held : phases_[index]) {
    Component& component = *held;
    if (component.running_) Guarded([&] { (component.*kCalls[index])(); });
    anyLeft |= !component.Has(phase);
  }
  if (anyLeft) std::erase_if(phases_[index], [&](const Ref<Component>& component) { return !component->Has(phase); });
}

void Scene::Retire(const Ref<EngineObject>& object) {
  if (std::exchange(object->retired_, true)) return;
  const Ref<EngineObject> held = object;
  retired_.push_back(held);
  held->Retire();
}

void Scene::DestroyRetired() {
  // By index, since handlers run by Retire can add to delayed_ and move its storage.
  for (size_t i = 0; i < delayed_.size(); ++i) {
    if (delayed_[i].left.Advance()) Retire(std::exchange(delayed_[i].object, nullptr));
  }
  std::erase_if(delayed_, [](const Delayed& delayed) { return !Alive(delayed.object); });
  // What handlers retire meanwhile lands behind and is destroyed in the same pass.
  for (size_t i = 0; i < retired_.size(); ++i) DestroyNow(retired_[i]);
  retired_.clear();
}

void Scene::DestroyAll() {
  // Handlers may create new roots or retire more, so this repeats until both lists are empty.
  while (!roots_.empty() || !retired_.empty()) {
    while (!roots_.empty()) DestroyNow(roots_.back());
    DestroyRetired();
  }
  // Components go while all that their destructors may ask for is still there.
  for (auto& called : phases_) called.clear();
  unstarted_.clear();
  delayed_.clear();
}

void Scene::NotifyRunning(FunctionRef<void(Component&)> notify) {
  // Collected beforehand, as a handler may change the tree; running_ is checked at each call
  // because an earlier handler may have disabled a later component.
  std::vector<Ref<Component>> all;
  for (const Ref<SceneObject>& root : roots_) {
    for (Ref<Component>& component : root->AllInTree<Component>(false)) all.push_back(std::move(component));
  }
  std::sort(all.begin(), all.end(), IsCalledBefore);
  for (const Ref<Component>& component : all) {
    if (component->running_) Guarded([&] { notify(*component); });
  }
}

void Scene::NotifyPause(bool paused) {
  NotifyRunning([&](Component& component) { component.OnPause(paused); });
}

void Scene::NotifyFocus(bool focused) {
  NotifyRunning([&](Component& component) { component.OnFocus(focused); });
}

void Scene::NotifyQuit() {
  NotifyRunning([](Component& component) { component.OnQuit(); });
}

}  // namespace QuarnCore::Engine
