#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace QuarnCore {

namespace Log {
class Logger;
}

// Errors as log text.
struct ExceptionExt {
  // The log of errors that come where no other is at hand.
  static Log::Logger& Logger();

  // One line break and the stack trace without trailing white space; empty for an error without a stack trace.
  static std::string StackTrim(const std::exception& err);

  // The message and the trimmed stack trace.
  static std::string MessageAndStack(const std::exception& err) { return err.what() + StackTrim(err); }

  // Logs the error with its message, behind the prefix when there is one.
  static void PrintStackTrace(const std::exception& err, std::string_view prefix = {});
  static void PrintStackTrace(const std::exception_ptr& err, std::string_view prefix = {});

  // Visits the inner errors, from the nearest to the first cause.
  static void EachInner(const std::exception& err, const std::function<void(const std::exception&)>& visit);
};

}  // namespace QuarnCore
