/*
 * Replaces the process's logger factory with one that writes to memory, and puts the former one
 * back at the end. Recorders that overlap must therefore end in reverse order. The loggers share
 * one Lines object, whose lock guards both the text and the errors.
 */
#include "support/core/log_recorder.h"

#include <mutex>
#include <utility>

using namespace QuarnCore;

struct LogRecorder::Lines : Log::LoggerFactory, std::enable_shared_from_this<Lines> {
  struct Recorder : Log::Logger {
    Recorder(const TextArg& name, Ref<Lines> lines) : Logger(name), lines(std::move(lines)) {}
    void Print(Log::LoggerLevel level, const TextArg&, const std::string& text, const std::exception* error) override {
      std::lock_guard guard(lines->lock);
      // An exception follows its message, as in "load failed | no file"; `errors` gets the message
      // alone.
      lines->text += text + (error ? std::string(" | ") + error->what() : "") + "\n";
      if (level == Log::LoggerLevel::ERROR || level == Log::LoggerLevel::FATAL) lines->errors.push_back(text);
    }
    Ref<Lines> lines;  // a logger may outlive the test
  };
  // shared_from_this needs a Lines owned by a Ref, as the constructor's New makes it.
  Ref<Log::Logger> CreateLogger(const TextArg& name) override { return New<Recorder>(name, shared_from_this()); }

  std::mutex lock;
  std::string text;
  std::vector<std::string> errors;
};

LogRecorder::LogRecorder() : lines_(New<Lines>()), replaced_(Log::LoggerFactory::CurrentFactory()) {
  Log::LoggerFactory::SetFactory(lines_);
}

LogRecorder::~LogRecorder() {
  Log::LoggerFactory::SetFactory(replaced_);
}

std::string LogRecorder::Text() const {
  std::lock_guard guard(lines_->lock);
  return lines_->text;
}

std::vector<std::string> LogRecorder::TakeErrors() {
  std::lock_guard guard(lines_->lock);
  return std::exchange(lines_->errors, {});
}
