#include "engine/ui/packages/pool.h"

#include <algorithm>

namespace QuarnCore::Engine::Ui {

Ref<Widget> Pool::Take(const std::string& url) {
  std::erase_if(waiting_, [](const Ref<Widget>& it) { return it->IsDisposed(); });
  const auto found = std::ranges::find_if(waiting_, [&](const Ref<Widget>& it) { return it->Url() == url; });
  if (found != waiting_.end()) {
    const Ref<Widget> widget = *found;
    waiting_.erase(found);
    return widget;
  }
  const Ref<Widget> made = Factory::Make(url);
  if (made && OnMade) OnMade(made);
  return made;
}

void Pool::Give(Ref<Widget> widget) {
  widget->RemoveFromParent();
  if (!widget->IsDisposed() && std::ranges::count(waiting_, widget) == 0) waiting_.push_back(std::move(widget));
}

void Pool::Clear() {
  for (const Ref<Widget>& widget : std::exchange(waiting_, {})) widget->Dispose();
}

}  // namespace QuarnCore::Engine::Ui
