#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <span>
#include <string>

#include "core/function_ref.h"
#include "core/text/text_arg.h"
#include "core/values.h"

namespace QuarnCore::Log {

// A level is one flag, a mask any combination of them.
enum class LoggerLevel : uint32_t {
  FINE = 1,
  DEBUG = 2,
  TRACE = 4,
  LOG = 8,
  INFO = 16,
  WARNNING = 32,
  ERROR = 64,
  FATAL = 128,
  BI = 256,
  RELEASE = INFO | WARNNING | ERROR | FATAL | BI,
};

// An error attached to a line: nothing, an error in hand, or a caught one.
class ErrorArg {
 public:
  ErrorArg() = default;
  ErrorArg(std::nullptr_t) {}
  ErrorArg(const std::exception& error) : error_(&error) {}
  ErrorArg(const std::exception_ptr& caught) : caught_(caught ? &caught : nullptr) {}

  const std::exception* Error() const { return error_; }
  const std::exception_ptr* Caught() const { return caught_; }

 private:
  const std::exception* error_ = nullptr;
  const std::exception_ptr* caught_ = nullptr;
};

// A named output of log lines, usable from any thread. A message is a text, an error or any value with a text form.
// A line whose level is off costs one test: no text is made.
// The `...Format` operations take (format, arguments...), (format, list of arguments) or (culture, format, list).
class Logger {
 public:
  virtual ~Logger() = default;
  Logger(const Logger&) = delete;
  Logger& operator=(const Logger&) = delete;

  uint32_t Level() const { return mLevelFlag.load(std::memory_order_relaxed); }
  const std::string& Name() const { return mName; }
  const std::string& Owner() const { return mName; }

  void SetLevelFlag(uint32_t mask) { mLevelFlag.store(mask, std::memory_order_relaxed); }
  void SetLevelFlag(LoggerLevel mask) { SetLevelFlag(static_cast<uint32_t>(mask)); }
  void SetLevelEnable(LoggerLevel level) { SetLevelFlag(Level() | static_cast<uint32_t>(level)); }
  void SetLevelDisable(LoggerLevel level) { SetLevelFlag(Level() & ~static_cast<uint32_t>(level)); }
  bool IsLevelEnable(LoggerLevel level) const { return (Level() & static_cast<uint32_t>(level)) != 0; }
  bool IsDebugEnabled() const { return IsLevelEnable(LoggerLevel::DEBUG); }
  bool IsInfoEnabled() const { return IsLevelEnable(LoggerLevel::INFO); }
  bool IsWarnEnabled() const { return IsLevelEnable(LoggerLevel::WARNNING); }
  bool IsErrorEnabled() const { return IsLevelEnable(LoggerLevel::ERROR); }
  bool IsFatalEnabled() const { return IsLevelEnable(LoggerLevel::FATAL); }
  bool IsBIEnabled() const { return IsLevelEnable(LoggerLevel::BI); }

  void Fine(const TextArg& message) { Write(LoggerLevel::FINE, message); }
  void Trace(const TextArg& message) { Write(LoggerLevel::TRACE, message); }
  void Log(const TextArg& message) { Write(LoggerLevel::LOG, message); }

  void Debug(const TextArg& message, const ErrorArg& error = {}) { Write(LoggerLevel::DEBUG, message, error); }
  void Info(const TextArg& message, const ErrorArg& error = {}) { Write(LoggerLevel::INFO, message, error); }
  void Warn(const TextArg& message, const ErrorArg& error = {}) { Write(LoggerLevel::WARNNING, message, error); }
  void Error(const TextArg& message, const ErrorArg& error = {}) { Write(LoggerLevel::ERROR, message, error); }
  void Fatal(const TextArg& message, const ErrorArg& error = {}) { Write(LoggerLevel::FATAL, message, error); }
  void BI(const TextArg& message, const ErrorArg& error = {}) { Write(LoggerLevel::BI, message, error); }

  // A caught error as the whole message must be there, even when the level is off.
  void Warn(const std::exception_ptr& error) { WriteCaught(LoggerLevel::WARNNING, error); }
  void Error(const std::exception_ptr& error) { WriteCaught(LoggerLevel::ERROR, error); }
  void Fatal(const std::exception_ptr& error) { WriteCaught(LoggerLevel::FATAL, error); }

  template <class... Args>
  void DebugFormat(const Args&... args) {
    WriteFormat(LoggerLevel::DEBUG, args...);
  }
  template <class... Args>
  void InfoFormat(const Args&... args) {
    WriteFormat(LoggerLevel::INFO, args...);
  }
  template <class... Args>
  void WarnFormat(const Args&... args) {
    WriteFormat(LoggerLevel::WARNNING, args...);
  }
  template <class... Args>
  void ErrorFormat(const Args&... args) {
    WriteFormat(LoggerLevel::ERROR, args...);
  }
  template <class... Args>
  void FatalFormat(const Args&... args) {
    WriteFormat(LoggerLevel::FATAL, args...);
  }
  template <class... Args>
  void BIFormat(const Args&... args) {
    WriteFormat(LoggerLevel::BI, args...);
  }

  // Runs `work`: an error of any kind that leaves it is logged and given back, so that the caller can go on.
  std::exception_ptr Guarded(FunctionRef<void()> work);

  // The output step: the message as it was given, its text, and the attached error or null.
  // The default writes to the console, coloured by level.
  virtual void Print(LoggerLevel level, const TextArg& message, const std::string& text, const std::exception* error);

 protected:
  // Raises a NullReferenceError without an owner.
  explicit Logger(const TextArg& owner);

  // Makes the text and prints it. A format that does not fit its arguments is printed as it stands.
  virtual void LogLevelInternal(LoggerLevel level, const std::locale* culture, const TextArg& message,
                                const ErrorArg& error, std::span<const TextArg> args);

 private:
  void Write(LoggerLevel level, const TextArg& message, const ErrorArg& error = {}) {
    if (IsLevelEnable(level)) LogLevelInternal(level, nullptr, message, error, {});
  }
  void WriteCaught(LoggerLevel level, const std::exception_ptr& error);

  template <class... Args>
  void WriteFormat(LoggerLevel level, const TextArg& format, const Args&... args) {
    if (!IsLevelEnable(level)) return;
    const TextArg list[] = {TextArg(args)..., TextArg(std::nullopt)};
    LogLevelInternal(level, nullptr, format, {}, std::span<const TextArg>(list, sizeof...(args)));
  }
  void WriteFormat(LoggerLevel level, const TextArg& format, std::span<const TextArg> args) {
    if (IsLevelEnable(level)) LogLevelInternal(level, nullptr, format, {}, args);
  }
  void WriteFormat(LoggerLevel level, const std::locale& culture, const TextArg& format,
                   std::span<const TextArg> args) {
    if (IsLevelEnable(level)) LogLevelInternal(level, &culture, format, {}, args);
  }

  std::atomic<uint32_t> mLevelFlag{0xFFFFFFFF};
  const std::string mName;
};

// Prints to the process console.
class ConsoleLogger : public Logger {
 public:
  explicit ConsoleLogger(const TextArg& name) : Logger(name) {}
};

// Prints nothing.
class BlankLogger : public Logger {
 public:
  BlankLogger() : Logger("") {}
  void Print(LoggerLevel, const TextArg&, const std::string&, const std::exception*) override {}
};

// Obtains the real logger at its first print, so that a class-wide logger may be made before the program has chosen
// its outputs. Only the output step of the real logger is used; the level mask is this one's own.
class LazyLogger : public Logger {
 public:
  using Create = std::function<Ref<Logger>(const std::string& owner)>;

  explicit LazyLogger(const TextArg& owner, Create create = nullptr);
  static LazyLogger& Default();

  void Print(LoggerLevel level, const TextArg& message, const std::string& text, const std::exception* error) override;

 private:
  const Create create_;
  std::once_flag made_;
  Ref<Logger> inner_;
};

// Makes the loggers of the whole process. The current factory makes console loggers until another is set;
// a logger stays with the factory that made it.
class LoggerFactory {
 public:
  virtual ~LoggerFactory() = default;
  virtual Ref<Logger> CreateLogger(const TextArg& owner);

  static Ref<LoggerFactory> CurrentFactory();
  static void SetFactory(Ref<LoggerFactory> factory);
  // A new logger on every call.
  static Ref<Logger> GetLogger(const TextArg& owner);
  // A new silent logger on every call.
  static Ref<Logger> Dummy();
};

}  // namespace QuarnCore::Log
