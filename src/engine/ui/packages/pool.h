#pragma once

#include <string>
#include <vector>

#include "engine/ui/packages/factory.h"

namespace QuarnCore::Engine::Ui {

// Widgets that wait to be used again, by the URL of their item. They keep their packages in use. One whose package was
// loaded anew meanwhile is disposed instead. What an earlier use has subscribed to a widget, or to anything inside it,
// goes when the present one subscribes to the same event.
class Pool {
 public:
  // For each widget that the pool had to make.
  Factory::Made OnMade;

  // The one that has waited longest, or a new one; none when that can't be made.
  Ref<Widget> Take(const std::string& url);
  // Takes it off its parent, and stops its transitions. One that is disposed or here already is ignored.
  void Give(Ref<Widget> widget);
  int32_t Count() const { return static_cast<int32_t>(waiting_.size()); }
  // Disposes them.
  void Clear();

 private:
  std::vector<Ref<Widget>> waiting_;
};

}  // namespace QuarnCore::Engine::Ui
