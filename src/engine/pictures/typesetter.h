#pragma once

#include <memory>
#include <vector>

#include "engine/pictures/draw_list.h"

typedef struct _cairo cairo_t;

namespace QuarnCore::Engine {

// Breaks texts into lines and turns their letters into outlines, for the painter. It keeps the fonts that it has
// opened.
class Typesetter {
 public:
  struct PlacedPicture {
    Cutout Picture;
    Vector2 Position;
  };

  Typesetter();
  ~Typesetter();

  // Adds the outlines of the item's letters to the path, in the item's own coordinates, and tells where its pictures
  // go. A NotAvailableError when it needs the built-in font and that is not installed.
  std::vector<PlacedPicture> Set(const DrawItem& item, cairo_t* path);

 private:
  class Faces;
  const std::unique_ptr<Faces> faces_;
};

}  // namespace QuarnCore::Engine
