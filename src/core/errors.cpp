#include "core/errors.h"

#include <mutex>
#include <string_view>

#include "core/call_stack.h"
#include "core/values.h"

namespace QuarnCore {

// Gives every program some initialised thread-local data. With only zeroed such data, mold 1.10 now and then lets the
// read-only range begin a page before its segment, and the loader refuses the program.
[[gnu::used, gnu::retain]] static thread_local char threadDataAnchor = 1;

struct Exception::State {
  std::string message;
  std::exception_ptr inner;
  SourceLocation where;
  CallStack callers;
  std::once_flag named;
  std::string stack;

  void NameCallers() {
    const std::string_view maker = where.function_name();
    stack =
        "   at " + CallStack::Frame{std::string(maker), where.file_name(), static_cast<int>(where.line())}.ToString();
    bool inMaker = true;
    for (const CallStack::Frame& frame : callers.Frames()) {
      const std::string_view name = std::string_view(frame.function).substr(0, frame.function.find('('));
      const bool isConstructor = name.ends_with("Error") || name.ends_with("Exception");
      inMaker = inMaker && (isConstructor || maker.find(name) != maker.npos);
      if (!inMaker && !name.empty()) stack += "\n   at " + frame.ToString();
    }
  }
};

Exception::Exception(std::string message, std::exception_ptr inner, SourceLocation where)
    : state_(std::make_shared<State>()) {
  state_->message = std::move(message);
  state_->inner = std::move(inner);
  state_->where = where;
  state_->callers = CallStack::Take(CallStack::kOfErrors);
}

Exception::Exception(std::string message, Stack stack) : state_(std::make_shared<State>()) {
  state_->message = std::move(message);
  std::call_once(state_->named, [&] { state_->stack = std::move(stack.text); });
}

const std::string& Exception::Message() const {
  return state_->message;
}

const std::exception_ptr& Exception::InnerException() const {
  return state_->inner;
}

const std::string& Exception::StackTrace() const {
  std::call_once(state_->named, &State::NameCallers, *state_);
  return state_->stack;
}

void FailNullReference() {
  throw NullReferenceError("Object reference not set to an instance of an object.");
}

void FailInvalidCast() {
  throw InvalidCastError("Specified cast is not valid.");
}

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
