/*
 * Registers the shape and image types, and finds an image's picture by its URL.
 */
#include "engine/ui/widgets/shapes.h"

#include "engine/log/engine_log.h"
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
  if (IsDisposed()) return;
  const Ref<const Item> item = Package::FindItem(url);
  // An empty URL is a way to ask for no picture, so it isn't logged. Without an item the former
  // picture is taken off.
  if (!item && !url.empty()) EngineLog::Warning("There is no picture " + std::string(url));
  picture_.Set(item);
}

}  // namespace QuarnCore::Engine::Ui
