/*
 * A colour of four floats with product, blend and equality, described field by field for
 * reflection.
 */
#pragma once

namespace QuarnCore::Engine {

// Channels from 0 to 1; the colours are not multiplied by alpha.
struct Color {
  float R = 0;
  float G = 0;
  float B = 0;
  float A = 1;

  // Only declared here, because Color is incomplete inside its own body; the constexpr definitions
  // follow the struct.
  static const Color White, Black, Clear;

  friend constexpr bool operator==(const Color&, const Color&) = default;
  friend constexpr Color operator*(const Color& a, const Color& b) {
    return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
  }
  // The amount is not clamped. From 0.2 to 0.6 at 0.25 gives 0.2 * 0.75 + 0.6 * 0.25 = 0.3.
  static constexpr Color Lerp(const Color& a, const Color& b, float amount) {
    const auto mix = [amount](float from, float to) { return from * (1 - amount) + to * amount; };
    return {mix(a.R, b.R), mix(a.G, b.G), mix(a.B, b.B), mix(a.A, b.A)};
  }

  template <class D>
  static void Describe(D& d) {
    d.Struct("QuarnCore.Engine.Color");
    d.Field("R", &Color::R);
    d.Field("G", &Color::G);
    d.Field("B", &Color::B);
    d.Field("A", &Color::A);
  }
};

inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

}  // namespace QuarnCore::Engine
