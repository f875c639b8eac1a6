#pragma once

#include "core/errors.h"

namespace QuarnCore::Engine {

// What the headless engine cannot do; the message ends in "not available".
QUARN_ERROR(NotAvailableError, NotSupportedError);

[[noreturn]] inline void FailNotAvailable(const std::string& what) {
  throw NotAvailableError(what + ": not available");
}

}  // namespace QuarnCore::Engine
