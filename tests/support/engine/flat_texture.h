#pragma once

#include "engine/assets/texture.h"

namespace QuarnCore::Engine {

// Its left half in one colour and its right half in another, so that mirroring and cutting show.
inline Ref<Texture> TwoColorTexture(int32_t width, int32_t height, const Color& left, const Color& right) {
  const auto texture = New<Texture>(width, height);
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) texture->SetPixel(x, y, x < width / 2 ? left : right);
  }
  return texture;
}

}  // namespace QuarnCore::Engine
