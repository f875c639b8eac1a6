#include "core/numbers/colors.h"

#include <gtest/gtest.h>

#include <array>

namespace QuarnCore {
namespace {

TEST(ColorsTest, PacksChannelsInEachOrder) {
  EXPECT_EQ(Colors::RGBA2ARGB(0x11223344), 0x44112233u);
  EXPECT_EQ(Colors::ARGB2RGBA(0x44112233), 0x11223344u);
  EXPECT_EQ(Colors::EncodeARGB(1, 2, 3, 4), 0x04010203u);
  EXPECT_EQ(Colors::EncodeRGBA(1.f, 0.5f, 0.f, 1.f), 0xFF7F00FFu);
  EXPECT_EQ(Colors::RGBA::Tomato, 0xFF6347FFu);
  EXPECT_EQ(Colors::ARGB::DarkMagena, 0xFF8B008Bu);

  uint8_t r, g, b, a;
  Colors::DecodeABGR(0x04030201, r, g, b, a);
  EXPECT_EQ(Colors::EncodeRGBA(r, g, b, a), 0x01020304u);
  std::array<float, 4> parts;
  Colors::DecodeARGB(0x00FF7F33, parts[0], parts[1], parts[2], parts[3]);
  EXPECT_EQ(parts, (std::array{1.f, 127.f / 255, 0.2f, 0.f}));
}

}  // namespace
}  // namespace QuarnCore
