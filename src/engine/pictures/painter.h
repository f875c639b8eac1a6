#pragma once

#include "engine/pictures/draw_list.h"

namespace QuarnCore::Engine {

// The pixels of a part of the list's picture, on black and without alpha. The area is in pixels from the top left; an
// ArgumentOutOfRangeError when no texture can have its size.
Ref<Texture> Paint(const DrawList& list, const Geometry::Rectangle& area);

}  // namespace QuarnCore::Engine
