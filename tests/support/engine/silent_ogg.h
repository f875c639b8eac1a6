#pragma once

#include <string>

namespace QuarnCore::Engine {

// The bytes of an Ogg Vorbis file that is silent for that long.
std::string SilentOgg(float seconds);

}  // namespace QuarnCore::Engine
