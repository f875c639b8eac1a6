/*
 * Carries a message from a logger call to its output. The level is tested first, then the message
 * becomes text, is formatted and shortened, and goes to the virtual print step, which by default
 * writes to the console. Lazy loggers pass that step on to a logger obtained at their first print.
 * The factory that makes loggers is shared by the whole process and guarded by its own lock.
 */
#include "core/log/logger.h"

#include <unistd.h>

#include <cstdio>

#include "core/errors.h"
#include "core/log/exception_ext.h"

namespace QuarnCore::Log {
namespace {

// One for the whole process: the lines of all loggers reach the console whole, each in its own colour.
std::mutex console_lock;

// The tests run from the highest flag down: ERROR, FATAL and BI are red, WARNNING yellow, and
// FINE, DEBUG and TRACE (1, 2, 4) white. LOG and INFO, 8 and 16, fall through to no colour.
const char* ColourOf(LoggerLevel level) {
  const auto value = static_cast<uint32_t>(level);
  if (value >= 64) return "\x1b[31m";
  if (value >= 32) return "\x1b[33m";
  if (value <= 7) return "\x1b[37m";
  return "";
}

void WriteToConsole(LoggerLevel level, std::string lines) {
  static const bool coloured = isatty(STDOUT_FILENO) != 0;
  if (const char* colour = ColourOf(level); coloured && *colour) lines = colour + lines + "\x1b[0m";
  std::lock_guard guard(console_lock);
  if (std::fwrite(lines.data(), 1, lines.size(), stdout) != lines.size() || std::fflush(stdout) != 0) {
    // Clears the stream's error state, so that a later line isn't judged by this failure.
    std::clearerr(stdout);
    throw IOError("The console refused a log line");
  }
}

std::string NameOf(const TextArg& owner) {
  if (owner.IsNone()) throw NullReferenceError("A logger needs an owner");
  return owner.ToString();
}

// An error may quote a text of any length, such as one that was too long to send.
constexpr size_t kLongestText = 16 * 1024;

std::string Shortened(std::string text) {
  if (text.size() <= kLongestText) return text;
  // `text[end]` is the first byte to be dropped. While it is a UTF-8 continuation byte, the cut
  // moves back, by 3 bytes at most: from 16384 to 16381 if a four-byte character has only its last
  // byte past the limit.
  size_t end = kLongestText;
  while (end > kLongestText - 3 && (text[end] & 0xC0) == 0x80) --end;  // not inside a character
  text.resize(end);
  return text + " ...";
}

class DummyLogger final : public BlankLogger {};

struct Factory {
  std::mutex lock;
  Ref<LoggerFactory> current = New<LoggerFactory>();
};

// Never destroyed: class-wide loggers print until the very end of the process.
Factory& TheFactory() {
  static Factory& factory = *new Factory;
  return factory;
}

}  // namespace

Logger::Logger(const TextArg& owner) : mName(NameOf(owner)) {}

void Logger::WriteCaught(LoggerLevel level, const std::exception_ptr& error) {
  if (!error) throw NullReferenceError("There is no error to log");
  Write(level, error);
}

std::exception_ptr Logger::Guarded(FunctionRef<void()> work) {
  try {
    work();
    // Null tells the caller that the work ended without an error.
    return nullptr;
  } catch (...) {
    std::exception_ptr error = std::current_exception();
    Error(error);
    return error;
  }
}

void Logger::LogLevelInternal(LoggerLevel level, const std::locale* culture, const TextArg& message,
                              const ErrorArg& error, std::span<const TextArg> args) {
  if (!IsLevelEnable(level)) return;

  const std::exception* attached = error.Error();
  const std::exception_ptr* caught = error.Caught();
  std::string text;
  if (message.IsNone()) {
    text = "null";
  } else if (message.Error() || message.CaughtError()) {
    // An error given as the message takes the place of the attached one, so its stack and inner
    // errors are printed. The format arguments play no part then.
    attached = message.Error();
    caught = message.CaughtError();
    message.AppendTo(text);
  } else {
    message.AppendTo(text, culture);
    // What the line reports matters more than its shape, so a failing format must not hide it.
    try {
      // The assignment happens only after formatting succeeds, so on an error `text` still holds
      // the raw format.
      if (!args.empty()) text = FormatText(text, args, culture);
    } catch (const std::exception&) {
    }
  }

  text = Shortened(std::move(text));
  if (!caught) return Print(level, message, text, attached);
  try {
    // Print takes a plain reference, so the caught error is rethrown to get one, and printed
    // inside the handler, where it is alive. Something thrown that is no std::exception is printed
    // by its text alone.
    std::rethrow_exception(*caught);
  } catch (const std::exception& known) {
    Print(level, message, text, &known);
  } catch (...) {
    Print(level, message, text, nullptr);
  }
}

void Logger::Print(LoggerLevel level, const TextArg&, const std::string& text, const std::exception* error) {
  std::string lines = mName + " - " + text;
  if (error) {
    lines += ExceptionExt::StackTrim(*error);
    ExceptionExt::EachInner(*error, [&](const std::exception& inner) {
      // The caller shortened only the main text, so each inner message is cut here by itself.
      lines.append("\nInnerException : ").append(Shortened(inner.what())).append(ExceptionExt::StackTrim(inner));
    });
  }
  lines += '\n';
  WriteToConsole(level, std::move(lines));
}

LazyLogger::LazyLogger(const TextArg& owner, Create create) : Logger(owner), create_(std::move(create)) {}

LazyLogger& LazyLogger::Default() {
  static LazyLogger& logger = *new LazyLogger("LazyLogger");
  return logger;
}

void LazyLogger::Print(LoggerLevel level, const TextArg& message, const std::string& text,
                       const std::exception* error) {
  // Threads that print at the same time wait until the logger is made. If making it throws, the
  // flag stays unset and the next print tries again.
  std::call_once(made_, [this] {
    inner_ = create_ ? create_(Owner()) : LoggerFactory::GetLogger(Owner());
    if (!inner_) throw NullReferenceError("No logger was made for " + Owner());
  });
  inner_->Print(level, message, text, error);
}

Ref<Logger> LoggerFactory::CreateLogger(const TextArg& owner) {
  return New<ConsoleLogger>(owner);
}

Ref<LoggerFactory> LoggerFactory::CurrentFactory() {
  Factory& factory = TheFactory();
  std::lock_guard guard(factory.lock);
  return factory.current;
}

void LoggerFactory::SetFactory(Ref<LoggerFactory> factory) {
  if (!factory) throw NullReferenceError("There must always be a logger factory");
  Factory& known = TheFactory();
  std::lock_guard guard(known.lock);
  // After the swap the parameter holds the old factory, which is released once the lock is, so its
  // destructor may use the factory functions.
  known.current.swap(factory);
}

Ref<Logger> LoggerFactory::GetLogger(const TextArg& owner) {
  // The returned reference keeps the factory alive during the call, even if another is set
  // meanwhile, and the lock is already free when the logger is made.
  return CurrentFactory()->CreateLogger(owner);
}

Ref<Logger> LoggerFactory::Dummy() {
  return New<DummyLogger>();
}

}  // namespace QuarnCore::Log
