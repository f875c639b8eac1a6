/*
 * Keeps a picture as four bytes a pixel, whether or not it has alpha, and converts it from and to
 * PNG with libpng's simplified interface. Without alpha the fourth byte is held at 255 by the
 * constructor and SetPixel, and ToPng leaves it out. Pixel and SetPixel both go through OffsetOf,
 * which checks the coordinates.
 */
#include "engine/assets/texture.h"

#include <png.h>

#include <algorithm>

#include "core/numbers/numbers.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Texture) {
  d.Class("QuarnCore.Engine.Texture", Base<Asset>);
}

namespace {

// The library wants the structure zeroed with its version set before use. The destructor frees
// what a read or write left behind, on every way out.
struct PngImage : png_image {
  PngImage() : png_image() { version = PNG_IMAGE_VERSION; }
  ~PngImage() { png_image_free(this); }
};

// Takes 64 bits so that a PNG's unsigned side beyond the range of int32_t is compared as it is,
// not as a negative number.
bool IsTextureSide(int64_t pixels) {
  return pixels >= 1 && pixels <= Texture::MostPixelsASide;
}

// Rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128, and 1 gives 255.5, cut to 255.
uint8_t ChannelByte(float channel) {
  return static_cast<uint8_t>(TruncateToInt(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5));
}

}  // namespace

Texture::Texture(int32_t width, int32_t height, bool hasAlpha) : width_(width), height_(height), hasAlpha_(hasAlpha) {
  if (!IsTextureSide(width) || !IsTextureSide(height)) throw ArgumentOutOfRangeError("No size of a texture");
  pixels_.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  for (size_t alpha = 3; !hasAlpha && alpha < pixels_.size(); alpha += 4) pixels_[alpha] = 255;
}

bool Texture::LoadPng(std::span<const uint8_t> png) {
  PngImage image;
  if (png.empty() || !png_image_begin_read_from_memory(&image, png.data(), png.size())) return false;
  // Only the header has been read so far, so an oversized picture is refused before memory is
  // taken for its pixels.
  if (!IsTextureSide(image.width) || !IsTextureSide(image.height)) return false;
  // Must be read before the next line replaces the file's format with the one wanted for the
  // output.
  const bool hasAlpha = (image.format & PNG_FORMAT_FLAG_ALPHA) != 0;
  image.format = PNG_FORMAT_RGBA;
  image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // what names no gamma is like any other picture
  std::vector<uint8_t> pixels(PNG_IMAGE_SIZE(image));
  if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr)) return false;
  // The members change only after decoding has succeeded, which keeps the old picture intact on
  // failure.
  width_ = static_cast<int32_t>(image.width);
  height_ = static_cast<int32_t>(image.height);
  hasAlpha_ = hasAlpha;
  pixels_ = std::move(pixels);
  return true;
}

Ref<ByteArray> Texture::ToPng() const {
  if (IsDestroyed()) throw InvalidOperationError("The texture is destroyed");
  PngImage image;
  image.width = static_cast<png_uint_32>(width_);
  image.height = static_cast<png_uint_32>(height_);
  image.format = hasAlpha_ ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;

  // PNG_FORMAT_RGB expects three bytes a pixel without gaps, so two pixels shrink from 8 bytes to
  // 6. With alpha this stays empty and pixels_ is written directly.
  std::vector<uint8_t> opaque(hasAlpha_ ? 0 : pixels_.size() / 4 * 3);
  for (size_t pixel = 0; pixel < opaque.size() / 3; ++pixel) std::copy_n(&pixels_[pixel * 4], 3, &opaque[pixel * 3]);

  std::vector<uint8_t> png(PNG_IMAGE_PNG_SIZE_MAX(image));
  // Goes in as the buffer's capacity and comes back as the length actually written.
  png_alloc_size_t size = png.size();
  if (!png_image_write_to_memory(&image, png.data(), &size, 0, (hasAlpha_ ? pixels_ : opaque).data(), 0, nullptr)) {
    throw IOError(std::string("Cannot write a PNG : ") + image.message);
  }
  return ToBytes(std::span<const uint8_t>(png.data(), size));
}

// In a picture 4 wide, x = 2 and y = 1 give (1 * 4 + 2) * 4 = 24. After Dismantle both sides are
// 0, so any coordinate throws.
size_t Texture::OffsetOf(int32_t x, int32_t y) const {
  if (x < 0 || x >= width_ || y < 0 || y >= height_) throw ArgumentOutOfRangeError("No pixel of the texture");
  return (static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x)) * 4;
}

Color Texture::Pixel(int32_t x, int32_t y) const {
  const uint8_t* at = &pixels_[OffsetOf(x, y)];
  return {at[0] / 255.0f, at[1] / 255.0f, at[2] / 255.0f, at[3] / 255.0f};
}

void Texture::SetPixel(int32_t x, int32_t y, const Color& color) {
  uint8_t* at = &pixels_[OffsetOf(x, y)];
  for (const float channel : {color.R, color.G, color.B, hasAlpha_ ? color.A : 1}) *at++ = ChannelByte(channel);
}

void Texture::Dismantle() {
  width_ = height_ = 0;
  // Assigning a new vector gives the memory back, which clear() need not do.
  pixels_ = std::vector<uint8_t>();
}

}  // namespace QuarnCore::Engine
