#pragma once

#include <functional>
#include <string>

#include "engine/pictures/draw_list.h"

namespace QuarnCore::Engine {

class Camera;

// Pictures of the live state. Nothing is drawn unless one of these is called. Rectangles count from the bottom left, as
// the screen does; textures have no alpha.
struct Capture {
  // The cameras with their stacks, the widgets, the canvases and the immediate GUI, in this order.
  static DrawList ListScreen();
  // The camera's background and what it sees, in a picture of that size.
  static DrawList ListCamera(const Camera& camera, Vector2 size);

  static Ref<Texture> OfScreen();
  static Ref<Texture> OfScreen(const RectangleF& area);
  // The camera draws into a target of the rectangle's size, from which the rectangle is read.
  static Ref<Texture> OfCamera(const Camera& camera, const RectangleF& area);

  // Replaces the file by a PNG. An IOError when it can't be written.
  static void Save(const Texture& picture, const std::string& path);
  // Calls it when the screen stands as this frame leaves it. A failure is logged.
  static void AtFrameEnd(std::function<void()> take);
  // That screen. A failure is logged.
  static void SaveScreenAtFrameEnd(std::string path);

  // ---- For the frame ----
  static void TakeRequested();
};

}  // namespace QuarnCore::Engine
