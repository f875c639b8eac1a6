#include "core/errors.h"

#include <string_view>

namespace QuarnCore {

Exception::Exception(std::string message, std::exception_ptr inner, SourceLocation where) {
  std::string_view file = where.file_name();
  if (auto slash = file.rfind('/'); slash != std::string_view::npos) file.remove_prefix(slash + 1);
  std::string stack = "   at ";
  stack.append(where.function_name()).append(" (").append(file).append(":");
  stack.append(std::to_string(where.line())).append(")");
  state_ = std::make_shared<const State>(State{std::move(message), std::move(inner), std::move(stack)});
}

Exception::Exception(std::string message, Stack stack)
    : state_(std::make_shared<const State>(State{std::move(message), nullptr, std::move(stack.text)})) {}

std::string MessageOf(const std::exception_ptr& error) {
  if (!error) return "null";
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown error";
  }
}

}  // namespace QuarnCore

#ifdef __SANITIZE_THREAD__
// The thread sanitizer does not see how the C++ library counts the holders of a caught error, and takes the last one's
// clean-up for a race.
extern "C" const char* __tsan_default_suppressions() {
  return "race:std::__exception_ptr::exception_ptr::_M_release\n";
}
#endif
