#pragma once

#include "engine/assets/color.h"

// The colours in which the developers' overlays say how things stand.
namespace QuarnCore::Client::SignalColors {

inline constexpr Engine::Color Red{1, 0, 0, 1};
inline constexpr Engine::Color Yellow{1, 0.92156863f, 0.015686275f, 1};
inline constexpr Engine::Color Green{0, 1, 0, 1};

}  // namespace QuarnCore::Client::SignalColors
