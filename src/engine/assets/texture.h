#pragma once

#include <span>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/color.h"

namespace QuarnCore::Engine {

// A picture in memory.
class Texture final : public Asset {
 public:
  static constexpr int32_t MostPixelsASide = 8192;

  // All clear, or all black without alpha. An ArgumentOutOfRangeError for a side outside 1 to MostPixelsASide.
  Texture(int32_t width, int32_t height, bool hasAlpha = true);

  // Takes size and pixels from a PNG file. False, and no change, when the bytes are none.
  bool LoadPng(std::span<const uint8_t> png);
  // 32 bits a pixel, or 24 without alpha.
  Ref<ByteArray> ToPng() const;

  int32_t Width() const { return width_; }
  int32_t Height() const { return height_; }
  bool HasAlpha() const { return hasAlpha_; }
  // Red, green, blue and alpha, a byte each, row by row from the top. Empty once it is destroyed.
  std::span<uint8_t> Pixels() { return pixels_; }
  std::span<const uint8_t> Pixels() const { return pixels_; }
  // Counted from the top left. An ArgumentOutOfRangeError outside the picture.
  Color Pixel(int32_t x, int32_t y) const;
  void SetPixel(int32_t x, int32_t y, const Color& color);

  // Only kept.
  bool Readable = true;

  int64_t ByteCount() const override { return static_cast<int64_t>(pixels_.size()); }
  QUARN_DESCRIBED(Texture);

 private:
  void Dismantle() override;
  size_t OffsetOf(int32_t x, int32_t y) const;

  int32_t width_;
  int32_t height_;
  bool hasAlpha_;
  std::vector<uint8_t> pixels_;
};

}  // namespace QuarnCore::Engine
