/*
 * Turns what the cameras, widgets, canvases and GUI show at the moment of the call into draw
 * lists, and paints these into textures that can be saved. Requests for the end of a frame wait in
 * a queue kept per engine until TakeRequested runs them. Rectangles arrive counted from the bottom
 * left and are flipped before they reach the painter.
 */
#include "engine/pictures/capture.h"

#include <algorithm>
#include <utility>

#include "engine/assets/texture.h"
#include "engine/canvas/canvas.h"
#include "engine/frame/per_engine.h"
#include "engine/immediate_gui/gui.h"
#include "engine/log/engine_log.h"
#include "engine/pictures/painter.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/root.h"
#include "engine/view/camera.h"
#include "io/files/file_stream.h"

namespace QuarnCore::Engine {
namespace {

struct CaptureRequests {
  std::vector<std::function<void()>> takes;
};

void DrawSeenBy(const Camera& camera, Vector2 size, const Pen& pen) {
  struct Seen {
    Ref<Renderer> renderer;
    float depth;
  };
  std::vector<Seen> seen;
  for (const auto& root : Scene::Current().Roots()) {
    for (const auto& renderer : root->AllInTree<Renderer>(false)) {
      if (!renderer->IsRunning() || !renderer->Owner()->IsInLayers(camera.LayerMask)) continue;
      // The object's position alone decides: a large one whose origin lies outside the near and
      // far planes is dropped whole.
      const float depth = camera.WorldToScreen(renderer->GetTransform()->Position(), size).Z;
      if (depth >= camera.Near && depth <= camera.Far) seen.push_back({renderer, depth});
    }
  }
  // Lower SortingOrder first, then the farther one, hence the minus: at equal order, depth 10 is
  // drawn before depth 5. Ties keep the order of the scene's tree.
  std::ranges::stable_sort(seen, {}, [](const Seen& it) { return std::pair(it.renderer->SortingOrder, -it.depth); });
  for (const Seen& it : seen) it.renderer->Draw(pen, camera, size);
}

// Overlays are drawn over the base camera's picture, and their own backgrounds are not used.
void DrawWithStack(const Camera& camera, Vector2 size, const Pen& pen) {
  pen.Shape(size, {camera.Background});
  DrawSeenBy(camera, size, pen);
  if (!camera.Stack) return;
  for (const Ref<Camera>& overlay : *camera.Stack) {
    if (Alive(overlay) && overlay->IsRunning()) DrawSeenBy(*overlay, size, pen);
  }
}

// In a picture 600 high, an area with Y 100 and height 200 starts 600 - 100 - 200 = 300 from the
// top.
Geometry::Rectangle FromTheTop(const RectangleF& area, int32_t pictureHeight) {
  const int32_t height = TruncateToInt(area.Height);
  return {TruncateToInt(area.X), pictureHeight - TruncateToInt(area.Y) - height, TruncateToInt(area.Width), height};
}

}  // namespace

DrawList Capture::ListScreen() {
  DrawList list;
  const Pen pen(list);
  for (const Ref<Camera>& camera : Camera::All()) {
    if (!camera->IsOverlay) DrawWithStack(*camera, Screen::Size(), pen);
  }
  if (const auto root = Ui::Root::IfMade()) root->Draw(pen);
  Canvas::DrawAll(pen);
  Gui::Draw(pen);
  return list;
}

DrawList Capture::ListCamera(const Camera& camera, Vector2 size) {
  DrawList list;
  DrawWithStack(camera, size, Pen(list));
  return list;
}

Ref<Texture> Capture::OfScreen() {
  return Paint(ListScreen(), {0, 0, Screen::Width(), Screen::Height()});
}

Ref<Texture> Capture::OfScreen(const RectangleF& area) {
  return Paint(ListScreen(), FromTheTop(area, Screen::Height()));
}

Ref<Texture> Capture::OfCamera(const Camera& camera, const RectangleF& area) {
  // The whole view is fitted to this size, so an area that doesn't start at (0, 0) reads past its
  // edge.
  const Vector2 size(std::trunc(area.Width), std::trunc(area.Height));
  return Paint(ListCamera(camera, size), FromTheTop(area, TruncateToInt(size.Y)));
}

void Capture::Save(const Texture& picture, const std::string& path) {
  // Encoded first, so that a failure here leaves the old file alone.
  const Ref<ByteArray> png = picture.ToPng();
  IO::ReplaceFile(path, [&](IO::Stream& file) { file.Write(AsSpan(*png)); });
}

void Capture::AtFrameEnd(std::function<void()> take) {
  PerEngine<CaptureRequests>().takes.push_back(std::move(take));
}

void Capture::SaveScreenAtFrameEnd(std::string path) {
  AtFrameEnd([path = std::move(path)] { Save(*OfScreen(), path); });
}

void Capture::TakeRequested() {
  // The queue is emptied before the calls, so a take that requests another one doesn't disturb
  // this loop; the new one waits for the next call.
  for (const auto& take : std::exchange(PerEngine<CaptureRequests>().takes, {})) Guarded(take);
}

}  // namespace QuarnCore::Engine
