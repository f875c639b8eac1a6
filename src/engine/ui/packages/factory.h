#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/ui/widgets/widget.h"

namespace QuarnCore::Engine::Ui {

// Makes widgets of the items of loaded packages: a component as its descriptor says, a picture as an Image.
struct Factory {
  using Made = std::function<void(const Ref<Widget>& widget)>;

  // None, with a line in the log, when the item is missing or its description is wrong.
  static Ref<Widget> Make(std::string_view url);
  static Ref<Widget> Make(const std::string& package, const std::string& item);
  // In the next UI phase of a frame. The item counts as in use until `made` has returned.
  static void MakeLater(const std::string& package, const std::string& item, Made made);

  // ---- For the frame ----
  static void MakeWaiting();
};

}  // namespace QuarnCore::Engine::Ui
