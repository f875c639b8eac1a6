/*
 * Passes a button's title and icon on to its named children, and sizes a bar's fill by its value.
 */
#include "engine/ui/widgets/controls.h"

#include <algorithm>

#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/shapes.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(Button) {
  d.Class("QuarnCore.Engine.Ui.Button", Base<Group>);
}

QUARN_DESCRIBE(Bar) {
  d.Class("QuarnCore.Engine.Ui.Bar", Base<Group>);
}

void Button::SetTitle(std::string title) {
  title_ = std::move(title);
  if (const auto label = Find<Label>("title")) label->SetContent(title_);
}

void Button::SetIcon(std::string url) {
  icon_ = std::move(url);
  if (const auto image = Find<Image>("icon")) image->SetSource(icon_);
}

Vector2 Bar::SizeOf(const Widget& child, Vector2 wanted) const {
  if (child.Name != "fill") return wanted;
  // 25 of 100 makes a fill of 200 wide 50 wide. Values above the maximum count as full, and a
  // maximum of 0 gives 0 without a division.
  const double share = Value > 0 && Max > 0 ? std::min(1.0, Value / Max) : 0;
  return {static_cast<float>(wanted.X * share), wanted.Y};
}

}  // namespace QuarnCore::Engine::Ui
