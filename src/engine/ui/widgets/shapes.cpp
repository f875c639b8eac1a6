#include "engine/ui/widgets/shapes.h"

#include "engine/ui/packages/package.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(Shape) {
  d.Class("QuarnCore.Engine.Ui.Shape", Base<Widget>);
}

QUARN_DESCRIBE(Image) {
  d.Class("QuarnCore.Engine.Ui.Image", Base<Widget>);
}

void Image::SetSource(std::string_view url) {
  if (!IsDisposed()) picture_.Set(Package::FindItem(url));
}

}  // namespace QuarnCore::Engine::Ui
