/*
 * Keeps given widgets in the order they came and hands them out again by URL. Take falls back on
 * the factory when none fits, and calls BeginUse on old and new ones alike.
 */
#include "engine/ui/packages/pool.h"

#include <algorithm>

#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine::Ui {

namespace {

Ref<Widget> TakeWaiting(std::vector<Ref<Widget>>& waiting, const std::string& url) {
  std::erase_if(waiting, [](const Ref<Widget>& it) { return it->IsDisposed(); });
  for (;;) {
    const auto found = std::ranges::find_if(waiting, [&](const Ref<Widget>& it) { return it->Url() == url; });
    if (found == waiting.end()) return nullptr;
    // Held by a reference of its own, as erasing the entry drops the pool's. An outdated one is
    // left out and the search goes on.
    const Ref<Widget> widget = *found;
    waiting.erase(found);
    if (!widget->IsOutdated()) return widget;
    if (!widget->IsOnScreen()) widget->Dispose();  // else it is its window's
  }
}

}  // namespace

Ref<Widget> Pool::Take(const std::string& url) {
  Ref<Widget> widget = TakeWaiting(waiting_, url);
  if (!widget) {
    widget = Factory::Make(url);
    if (!widget) return nullptr;
    if (OnMade) OnMade(widget);
  }
  widget->BeginUse();
  return widget;
}

void Pool::Give(Ref<Widget> widget) {
  widget->RemoveFromParent();
  if (const auto group = As<Group>(widget)) group->StopTransitions();
  if (!widget->IsDisposed() && std::ranges::count(waiting_, widget) == 0) waiting_.push_back(std::move(widget));
}

void Pool::Clear() {
  // The list is emptied first, so whatever a Dispose sets off finds the pool empty and can't
  // disturb this loop.
  for (const Ref<Widget>& widget : std::exchange(waiting_, {})) widget->Dispose();
}

}  // namespace QuarnCore::Engine::Ui
