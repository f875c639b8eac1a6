#pragma once

#include <exception>
#include <memory>
#include <source_location>
#include <string>
#include <utility>

namespace QuarnCore {

#ifdef __cpp_lib_source_location
using SourceLocation = std::source_location;
#else  // for compilers that the standard library offers none
class SourceLocation {
 public:
  static constexpr SourceLocation current(const char* file = __builtin_FILE(),
                                          const char* function = __builtin_FUNCTION(),
                                          unsigned line = __builtin_LINE()) {
    return {file, function, line};
  }
  constexpr const char* file_name() const { return file_; }
  constexpr const char* function_name() const { return function_; }
  constexpr unsigned line() const { return line_; }

 private:
  constexpr SourceLocation(const char* file, const char* function, unsigned line)
      : file_(file), function_(function), line_(line) {}

  const char* file_;
  const char* function_;
  unsigned line_;
};
#endif

// Base of every error of the system: a message, the error that caused it, and where it was made.
class Exception : public std::exception {
 public:
  explicit Exception(std::string message, std::exception_ptr inner = nullptr,
                     SourceLocation where = SourceLocation::current());

  const char* what() const noexcept override { return Message().c_str(); }
  const std::string& Message() const;
  // The cause, or null.
  const std::exception_ptr& InnerException() const;
  // "   at function (file:line)" for the line that made it, then one "   at caller" a line. The names are looked up
  // when this is first asked.
  const std::string& StackTrace() const;

 protected:
  // For errors that come with a stack trace of their own, such as a script's.
  struct Stack {
    std::string text;
  };
  Exception(std::string message, Stack stack);

 private:
  struct State;
  std::shared_ptr<State> state_;  // copies made while an error is thrown share it
};

// Each kind of error is a class of its own, so that callers catch what they can mend.
#define QUARN_ERROR(name, base)                                            \
  class name : public base {                                               \
   public:                                                                 \
    explicit name(std::string message, std::exception_ptr inner = nullptr, \
                  SourceLocation where = SourceLocation::current())        \
        : base(std::move(message), std::move(inner), where) {}             \
  }

QUARN_ERROR(ArgumentError, Exception);
QUARN_ERROR(ArgumentOutOfRangeError, ArgumentError);
QUARN_ERROR(ArgumentNullError, ArgumentError);
QUARN_ERROR(NullReferenceError, Exception);
QUARN_ERROR(InvalidCastError, Exception);
QUARN_ERROR(InvalidOperationError, Exception);
QUARN_ERROR(NotImplementedError, Exception);
QUARN_ERROR(NotSupportedError, Exception);
QUARN_ERROR(FormatError, Exception);
QUARN_ERROR(OverflowError, Exception);
QUARN_ERROR(KeyNotFoundError, Exception);
QUARN_ERROR(DuplicateKeyError, ArgumentError);
QUARN_ERROR(IOError, Exception);
QUARN_ERROR(EOFException, IOError);

template <class T>
void RequireArgument(const T& argument, const char* name, SourceLocation where = SourceLocation::current()) {
  if (!argument) throw ArgumentNullError(std::string("Value cannot be null. Parameter name: ") + name, nullptr, where);
}

// The message of any error, also of one that is not ours.
std::string MessageOf(const std::exception_ptr& error);

}  // namespace QuarnCore
