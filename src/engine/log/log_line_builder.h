#pragma once

#include <exception>
#include <mutex>
#include <string>
#include <string_view>

#include "core/log/logger.h"
#include "engine/log/engine_log.h"
#include "engine/log/fast_string.h"

namespace QuarnCore::Engine {

// What all loggers that write to the engine's log have in common: the form of a line and the choice of its output.
// Any number of threads may share one.
class LogLineBuilder {
 public:
  // "[name]text"; with an error "text : Type.Name\n" and its stack trace stand before that.
  std::string Build(std::string_view name, std::string_view text, const std::exception* error);

  // Error for an enabled ERROR or FATAL bit of the level, else Warning for an enabled WARNNING bit, else Log.
  static LogKind KindOf(const Log::Logger& logger, Log::LoggerLevel level);

 private:
  std::mutex lock_;
  Hollen3D::FastString sb{1024};
};

}  // namespace QuarnCore::Engine
