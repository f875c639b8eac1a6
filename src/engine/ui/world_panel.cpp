/*
 * Shows a package component in the scene. OnStart builds it from the two names unless Build has
 * already run, and DrawOn draws nothing while there is none.
 */
#include "engine/ui/world_panel.h"

#include "engine/ui/packages/factory.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(WorldPanel) {
  d.Class("QuarnCore.Engine.WorldPanel", Base<Renderer>);
  QUARN_FIELD(PackageName);
  QUARN_FIELD(ComponentName);
}

const Ref<Group>& WorldPanel::Build() {
  built_ = true;
  // The new component is made before the old one is let go, so an error in Make leaves content_ as
  // it was.
  const Ref<Group> earlier = std::exchange(content_, As<Group>(Factory::Make(PackageName, ComponentName)));
  if (earlier) earlier->Dispose();
  return content_;
}

void WorldPanel::OnStart() {
  if (!built_ && !ComponentName.empty()) Build();
}

void WorldPanel::OnDestroy() {
  if (content_) content_->Dispose();
}

void WorldPanel::DrawOn(const Pen& pen, const PlaneView& plane) const {
  if (content_) content_->Draw(pen.At(plane.From({}, Vector2::One, PixelsAUnit)));
}

}  // namespace QuarnCore::Engine::Ui
