/*
 * Compares the screen's height over width with a reference ratio, once at the start, and picks the
 * side to fit by. Later changes of the screen are not followed, as the components are gone by
 * then.
 */
#include "client/ui/relays/screen_adapters.h"

#include "engine/canvas/canvas.h"
#include "engine/scene/scene_object.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

using Engine::Vector2;

QUARN_DESCRIBE(CanvasScalerAdapter) {
  d.Class("CanvasScalerAdapter", Base<Engine::Component>);
}

QUARN_DESCRIBE(ImageScaleAdapter) {
  d.Class("ImageScaleAdapter", Base<Engine::Component>);
  QUARN_FIELD(refRatio);
}

namespace {

bool IsScreenTallerThan(float ratio) {
  return Engine::Screen::Size().Y / Engine::Screen::Size().X > ratio;
}

}  // namespace

void CanvasScalerAdapter::OnStart() {
  if (const auto scaler = Owner()->Get<Engine::CanvasScaler>()) {
    scaler->MatchHeight = IsScreenTallerThan(scaler->ReferenceSize.Y / scaler->ReferenceSize.X) ? 1 : 0;
  }
  Engine::Destroy(RefTo(this));
}

void ImageScaleAdapter::OnStart() {
  constexpr float kOverflow = 50000;  // so much room that only the other side limits the picture
  if (const auto image = Owner()->Get<Engine::CanvasImage>()) {
    image->KeepsAspect = true;
    const auto rect = Owner()->GetOrAdd<Engine::CanvasRect>();
    // On a screen of 1080 by 2400 the ratio is 2.22, above 1.78, so the height is filled. A
    // picture of the reference ratio is then 1350 wide and covers the 1080. On an equal ratio the
    // width is filled.
    const bool fillsHeight = IsScreenTallerThan(refRatio);
    rect->AnchorMin = fillsHeight ? Vector2(0.5f, 0) : Vector2(0, 0.5f);
    rect->AnchorMax = fillsHeight ? Vector2(0.5f, 1) : Vector2(1, 0.5f);
    rect->ExtraSize = fillsHeight ? Vector2(kOverflow, 0) : Vector2(0, kOverflow);
  }
  Engine::Destroy(RefTo(this));
}

}  // namespace QuarnCore::Client
