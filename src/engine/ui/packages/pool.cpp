#include "engine/ui/packages/pool.h"

#include <algorithm>

#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine::Ui {

Ref<Widget> Pool::Take(const std::string& url) {
  std::erase_if(waiting_, [](const Ref<Widget>& it) { return it->IsDisposed(); });
  Ref<Widget> widget;
  while (!widget) {
    const auto found = std::ranges::find_if(waiting_, [&](const Ref<Widget>& it) { return it->Url() == url; });
    if (found == waiting_.end()) break;
    if (!(*found)->IsOutdated()) widget = *found;
    waiting_.erase(found);
  }
  if (!widget) {
    widget = Factory::Make(url);
    if (widget && OnMade) OnMade(widget);
  }
  if (widget) widget->TakenAt = HandlerList::Latest();
  return widget;
}

void Pool::Give(Ref<Widget> widget) {
  widget->RemoveFromParent();
  if (const auto group = As<Group>(widget)) group->StopTransitions();
  if (const auto taken = std::exchange(widget->TakenAt, std::nullopt)) {
    widget->EachEvent([&](HandlerList& event) { event.LetReplace(*taken); });
  }
  if (!widget->IsDisposed() && std::ranges::count(waiting_, widget) == 0) waiting_.push_back(std::move(widget));
}

void Pool::Clear() {
  for (const Ref<Widget>& widget : std::exchange(waiting_, {})) widget->Dispose();
}

}  // namespace QuarnCore::Engine::Ui
