/*
 * Gives 140 colour constants in two word layouts from one table of RGB values. Each value passes
 * through one helper that adds full alpha and rotates the word, so that a colour is written once
 * and the layouts can't disagree. The constants are plain uint32_t in either layout, so the
 * compiler doesn't notice when one is used in place of the other. The table holds two alphabetical
 * runs in alternating lines, AliceBlue to LightPink and LightSalmon to YellowGreen; look for a
 * name, or a place for a new one, in every second line.
 */
#pragma once

#include <bit>
#include <cstdint>

namespace QuarnCore::Colors {

// The named colours of CSS, fully opaque, as ARGB words rotated left by so many bits.
template <int kRotation>
class Named {
  // Alpha is the top byte before the rotation, and a rotation loses no bits: by 8, 0xFFRRGGBB
  // becomes 0xRRGGBBFF. It only moves the bytes round in a circle, so a layout with red and blue
  // exchanged can't be had from another kRotation, and one that is no multiple of 8 would split
  // the channels. It has to stand before the colours, whose initializers call it. Bits above the
  // lower 24 of `rgb` are lost in the alpha, which is always 0xFF.
  static constexpr auto Opaque = [](uint32_t rgb) { return std::rotl(0xFF000000 | rgb, kRotation); };

 public:
  // The argument is red, green, blue from the high byte down: this is 0xFFF0F8FF in ARGB and
  // 0xF0F8FFFF in RGBA.
  static constexpr uint32_t AliceBlue = Opaque(0xF0F8FF);
  static constexpr uint32_t LightSalmon = Opaque(0xFFA07A);
  static constexpr uint32_t AntiqueWhite = Opaque(0xFAEBD7);
  static constexpr uint32_t LightSeaGreen = Opaque(0x20B2AA);
  // The same value as Cyan, so a colour can't be turned back into one certain name.
  static constexpr uint32_t Aqua = Opaque(0x00FFFF);
  static constexpr uint32_t LightSkyBlue = Opaque(0x87CEFA);
  static constexpr uint32_t Aquamarine = Opaque(0x7FFFD4);
  static constexpr uint32_t LightSlateGray = Opaque(0x778899);
  static constexpr uint32_t Azure = Opaque(0xF0FFFF);
  static constexpr uint32_t LightSteelBlue = Opaque(0xB0C4DE);
  static constexpr uint32_t Beige = Opaque(0xF5F5DC);
  static constexpr uint32_t LightYellow = Opaque(0xFFFFE0);
  static constexpr uint32_t Bisque = Opaque(0xFFE4C4);
  // This is green at full strength; Green has only 0x80 in that channel.
  static constexpr uint32_t Lime = Opaque(0x00FF00);
  // Not the word 0, because the alpha is set: 0xFF000000 in ARGB and 0x000000FF in RGBA.
  static constexpr uint32_t Black = Opaque(0x000000);
  static constexpr uint32_t LimeGreen = Opaque(0x32CD32);
  static constexpr uint32_t BlanchedAlmond = Opaque(0xFFEBCD);
  static constexpr uint32_t Linen = Opaque(0xFAF0E6);
  // In ARGB this is 0xFF0000FF, the very word that RGBA has for Red, so a mix-up of the layouts
  // shows as another valid colour.
  static constexpr uint32_t Blue = Opaque(0x0000FF);
  // The same value as Fuschia.
  static constexpr uint32_t Magenta = Opaque(0xFF00FF);
  static constexpr uint32_t BlueViolet = Opaque(0x8A2BE2);
  static constexpr uint32_t Maroon = Opaque(0x800000);
  static constexpr uint32_t Brown = Opaque(0xA52A2A);
  static constexpr uint32_t MediumAquamarine = Opaque(0x66CDAA);
  static constexpr uint32_t BurlyWood = Opaque(0xDEB887);
  static constexpr uint32_t MediumBlue = Opaque(0x0000CD);
  static constexpr uint32_t CadetBlue = Opaque(0x5F9EA0);
  static constexpr uint32_t MediumOrchid = Opaque(0xBA55D3);
  static constexpr uint32_t Chartreuse = Opaque(0x7FFF00);
  static constexpr uint32_t MediumPurple = Opaque(0x9370DB);
  static constexpr uint32_t Chocolate = Opaque(0xD2691E);
  static constexpr uint32_t MediumSeaGreen = Opaque(0x3CB371);
  static constexpr uint32_t Coral = Opaque(0xFF7F50);
  static constexpr uint32_t MediumSlateBlue = Opaque(0x7B68EE);
  static constexpr uint32_t CornflowerBlue = Opaque(0x6495ED);
  static constexpr uint32_t MediumSpringGreen = Opaque(0x00FA9A);
  static constexpr uint32_t Cornsilk = Opaque(0xFFF8DC);
  static constexpr uint32_t MediumTurquoise = Opaque(0x48D1CC);
  static constexpr uint32_t Crimson = Opaque(0xDC143C);
  static constexpr uint32_t MediumVioletRed = Opaque(0xC71585);
  // The same value as Aqua. Its RGBA word 0x00FFFFFF, read as ARGB, would have an alpha of 0 and
  // be invisible.
  static constexpr uint32_t Cyan = Opaque(0x00FFFF);
  static constexpr uint32_t MidnightBlue = Opaque(0x191970);
  static constexpr uint32_t DarkBlue = Opaque(0x00008B);
  static constexpr uint32_t MintCream = Opaque(0xF5FFFA);
  static constexpr uint32_t DarkCyan = Opaque(0x008B8B);
  static constexpr uint32_t MistyRose = Opaque(0xFFE4E1);
  static constexpr uint32_t DarkGoldenrod = Opaque(0xB8860B);
  static constexpr uint32_t Moccasin = Opaque(0xFFE4B5);
  // Lighter than Gray, which has 0x80 in each channel. From dark to light the plain greys run
  // DimGray, Gray, DarkGray, Silver, LightGray, Gainsboro, WhiteSmoke.
  static constexpr uint32_t DarkGray = Opaque(0xA9A9A9);
  static constexpr uint32_t NavajoWhite = Opaque(0xFFDEAD);
  static constexpr uint32_t DarkGreen = Opaque(0x006400);
  // Darker than DarkBlue, which has 0x8B in the blue channel.
  static constexpr uint32_t Navy = Opaque(0x000080);
  static constexpr uint32_t DarkKhaki = Opaque(0xBDB76B);
  static constexpr uint32_t OldLace = Opaque(0xFDF5E6);
  static constexpr uint32_t DarkMagena = Opaque(0x8B008B);
  static constexpr uint32_t Olive = Opaque(0x808000);
  static constexpr uint32_t DarkOliveGreen = Opaque(0x556B2F);
  static constexpr uint32_t OliveDrab = Opaque(0x6B8E23);
  static constexpr uint32_t DarkOrange = Opaque(0xFF8C00);
  static constexpr uint32_t Orange = Opaque(0xFFA500);
  static constexpr uint32_t DarkOrchid = Opaque(0x9932CC);
  static constexpr uint32_t OrangeRed = Opaque(0xFF4500);
  static constexpr uint32_t DarkRed = Opaque(0x8B0000);
  static constexpr uint32_t Orchid = Opaque(0xDA70D6);
  static constexpr uint32_t DarkSalmon = Opaque(0xE9967A);
  static constexpr uint32_t PaleGoldenrod = Opaque(0xEEE8AA);
  // Lighter in every channel than both SeaGreen and MediumSeaGreen, whatever the name suggests.
  static constexpr uint32_t DarkSeaGreen = Opaque(0x8FBC8F);
  static constexpr uint32_t PaleGreen = Opaque(0x98FB98);
  static constexpr uint32_t DarkSlateBlue = Opaque(0x483D8B);
  static constexpr uint32_t PaleTurquoise = Opaque(0xAFEEEE);
  static constexpr uint32_t DarkSlateGray = Opaque(0x2F4F4F);
  static constexpr uint32_t PaleVioletRed = Opaque(0xDB7093);
  static constexpr uint32_t DarkTurquoise = Opaque(0x00CED1);
  static constexpr uint32_t PapayaWhip = Opaque(0xFFEFD5);
  static constexpr uint32_t DarkViolet = Opaque(0x9400D3);
  static constexpr uint32_t PeachPuff = Opaque(0xFFDAB9);
  static constexpr uint32_t DeepPink = Opaque(0xFF1493);
  static constexpr uint32_t Peru = Opaque(0xCD853F);
  static constexpr uint32_t DeepSkyBlue = Opaque(0x00BFFF);
  static constexpr uint32_t Pink = Opaque(0xFFC0CB);
  static constexpr uint32_t DimGray = Opaque(0x696969);
  static constexpr uint32_t Plum = Opaque(0xDDA0DD);
  static constexpr uint32_t DodgerBlue = Opaque(0x1E90FF);
  static constexpr uint32_t PowderBlue = Opaque(0xB0E0E6);
  static constexpr uint32_t Firebrick = Opaque(0xB22222);
  static constexpr uint32_t Purple = Opaque(0x800080);
  static constexpr uint32_t FloralWhite = Opaque(0xFFFAF0);
  // 0xFFFF0000 in ARGB and 0xFF0000FF in RGBA.
  static constexpr uint32_t Red = Opaque(0xFF0000);
  static constexpr uint32_t ForestGreen = Opaque(0x228B22);
  static constexpr uint32_t RosyBrown = Opaque(0xBC8F8F);
  // The same value as Magenta; a change to one has to be made to both.
  static constexpr uint32_t Fuschia = Opaque(0xFF00FF);
  static constexpr uint32_t RoyalBlue = Opaque(0x4169E1);
  static constexpr uint32_t Gainsboro = Opaque(0xDCDCDC);
  static constexpr uint32_t SaddleBrown = Opaque(0x8B4513);
  static constexpr uint32_t GhostWhite = Opaque(0xF8F8FF);
  static constexpr uint32_t Salmon = Opaque(0xFA8072);
  static constexpr uint32_t Gold = Opaque(0xFFD700);
  static constexpr uint32_t SandyBrown = Opaque(0xF4A460);
  static constexpr uint32_t Goldenrod = Opaque(0xDAA520);
  static constexpr uint32_t SeaGreen = Opaque(0x2E8B57);
  static constexpr uint32_t Gray = Opaque(0x808080);
  static constexpr uint32_t Seashell = Opaque(0xFFF5EE);
  // Half strength, 0x80 of 0xFF, but still lighter than DarkGreen with 0x64.
  static constexpr uint32_t Green = Opaque(0x008000);
  static constexpr uint32_t Sienna = Opaque(0xA0522D);
  static constexpr uint32_t GreenYellow = Opaque(0xADFF2F);
  static constexpr uint32_t Silver = Opaque(0xC0C0C0);
  static constexpr uint32_t Honeydew = Opaque(0xF0FFF0);
  static constexpr uint32_t SkyBlue = Opaque(0x87CEEB);
  static constexpr uint32_t HotPink = Opaque(0xFF69B4);
  static constexpr uint32_t SlateBlue = Opaque(0x6A5ACD);
  static constexpr uint32_t IndianRed = Opaque(0xCD5C5C);
  static constexpr uint32_t SlateGray = Opaque(0x708090);
  static constexpr uint32_t Indigo = Opaque(0x4B0082);
  static constexpr uint32_t Snow = Opaque(0xFFFAFA);
  static constexpr uint32_t Ivory = Opaque(0xFFFFF0);
  static constexpr uint32_t SpringGreen = Opaque(0x00FF7F);
  static constexpr uint32_t Khaki = Opaque(0xF0E68C);
  static constexpr uint32_t SteelBlue = Opaque(0x4682B4);
  static constexpr uint32_t Lavender = Opaque(0xE6E6FA);
  static constexpr uint32_t Tan = Opaque(0xD2B48C);
  static constexpr uint32_t LavenderBlush = Opaque(0xFFF0F5);
  static constexpr uint32_t Teal = Opaque(0x008080);
  static constexpr uint32_t LawnGreen = Opaque(0x7CFC00);
  static constexpr uint32_t Thistle = Opaque(0xD8BFD8);
  static constexpr uint32_t LemonChiffon = Opaque(0xFFFACD);
  static constexpr uint32_t Tomato = Opaque(0xFF6347);
  static constexpr uint32_t LightBlue = Opaque(0xADD8E6);
  static constexpr uint32_t Turquoise = Opaque(0x40E0D0);
  static constexpr uint32_t LightCoral = Opaque(0xF08080);
  static constexpr uint32_t Violet = Opaque(0xEE82EE);
  static constexpr uint32_t LightCyan = Opaque(0xE0FFFF);
  static constexpr uint32_t Wheat = Opaque(0xF5DEB3);
  static constexpr uint32_t LightGoldenrodYello = Opaque(0xFAFAD2);
  // All bits are set, so this is the one colour whose word is the same under every rotation; it
  // can't show whether the right layout was chosen.
  static constexpr uint32_t White = Opaque(0xFFFFFF);
  static constexpr uint32_t LightGreen = Opaque(0x90EE90);
  static constexpr uint32_t WhiteSmoke = Opaque(0xF5F5F5);
  static constexpr uint32_t LightGray = Opaque(0xD3D3D3);
  // Its RGBA word 0xFFFF00FF is Magenta in ARGB.
  static constexpr uint32_t Yellow = Opaque(0xFFFF00);
  static constexpr uint32_t LightPink = Opaque(0xFFB6C1);
  static constexpr uint32_t YellowGreen = Opaque(0x9ACD32);
};

using ARGB = Named<0>;
using RGBA = Named<8>;

}  // namespace QuarnCore::Colors
