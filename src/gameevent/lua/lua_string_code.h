#pragma once

#include <string_view>

namespace QuarnCore::GameEvent {

struct LuaStringCode {
  // The built-in runtime of event scripts: the files of runtime/, which the build joins into one chunk.
  static const std::string_view Code;
};

}  // namespace QuarnCore::GameEvent
