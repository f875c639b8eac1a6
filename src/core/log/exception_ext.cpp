/*
 * Turns errors into log text and walks their chains of causes. Only the project's own exception
 * type carries a stack trace and an inner error, so other errors yield an empty trace and end the
 * walk.
 */
#include "core/log/exception_ext.h"

#include "core/errors.h"
#include "core/log/logger.h"

namespace QuarnCore {

Log::Logger& ExceptionExt::Logger() {
  static Log::LazyLogger& logger = *new Log::LazyLogger("Exception");  // pool threads outlive the statics
  return logger;
}

std::string ExceptionExt::StackTrim(const std::exception& err) {
  const auto* known = dynamic_cast<const Exception*>(&err);
  if (!known || known->StackTrace().empty()) return {};
  const std::string& stack = known->StackTrace();
  // For a trace of white space only, the search gives npos, and npos + 1 wraps to 0, which leaves
  // just the line break.
  return "\n" + stack.substr(0, stack.find_last_not_of(" \t\r\n\v\f") + 1);
}

void ExceptionExt::PrintStackTrace(const std::exception& err, std::string_view prefix) {
  Logger().Error(std::string(prefix) + err.what(), err);
}

void ExceptionExt::PrintStackTrace(const std::exception_ptr& err, std::string_view prefix) {
  if (!err) throw NullReferenceError("PrintStackTrace needs an error");
  Logger().Error(std::string(prefix) + MessageOf(err), err);
}

void ExceptionExt::EachInner(const std::exception& err, const std::function<void(const std::exception&)>& visit) {
  const auto* known = dynamic_cast<const Exception*>(&err);
  if (!known || !known->InnerException()) return;
  try {
    // Rethrowing is the way to reach the object behind the pointer. The visitor's reference holds
    // only during the visit.
    std::rethrow_exception(known->InnerException());
  } catch (const std::exception& inner) {
    visit(inner);
    EachInner(inner, visit);
  } catch (...) {
    visit(Exception(MessageOf(known->InnerException())));
  }
}

}  // namespace QuarnCore
