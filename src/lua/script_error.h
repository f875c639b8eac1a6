#pragma once

#include "core/errors.h"

namespace QuarnCore::Lua {

// An error of a script: its text, which begins with file and line when the script's error has them, and the script's
// own calls as the stack trace.
class ScriptError : public Exception {
 public:
  ScriptError(std::string message, std::string traceback)
      : Exception(std::move(message), Stack{std::move(traceback)}) {}
};

// Scripts were called from a thread that is not theirs.
QUARN_ERROR(WrongThreadError, InvalidOperationError);

}  // namespace QuarnCore::Lua
