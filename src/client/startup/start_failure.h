#pragma once

#include <exception>

#include "core/event.h"

namespace QuarnCore::Client {

// A start that has failed stands still for ever: nothing is left that would go on with it. Who runs the client listens,
// and ends the run; without a listener the error goes to the log. Main thread only, as long as the engine.
struct StartFailure {
  static Event<std::exception_ptr>& OnReport();
  static void Report(const std::exception_ptr& error);
};

}  // namespace QuarnCore::Client
