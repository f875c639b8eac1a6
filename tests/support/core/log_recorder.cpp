#include "support/core/log_recorder.h"

#include <mutex>

using namespace QuarnCore;

struct LogRecorder::Lines : Log::LoggerFactory, std::enable_shared_from_this<Lines> {
  struct Recorder : Log::Logger {
    Recorder(const TextArg& name, Ref<Lines> lines) : Logger(name), lines(std::move(lines)) {}
    void Print(Log::LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) override {
      std::lock_guard guard(lines->lock);
      lines->text += text + (error ? std::string(" | ") + error->what() : "") + "\n";
    }
    Ref<Lines> lines;  // a logger may outlive the test
  };
  Ref<Log::Logger> CreateLogger(const TextArg& name) override { return New<Recorder>(name, shared_from_this()); }

  std::mutex lock;
  std::string text;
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
