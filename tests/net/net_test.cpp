#include "net/net_test.h"

#include <chrono>
#include <thread>

using namespace QuarnCore;

struct LogRecorder::Lines : Log::LoggerFactory {
  struct Recorder : Log::Logger {
    Recorder(const TextArg& name, Lines& lines) : Logger(name), lines(lines) {}
    void Print(Log::LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) override {
      std::lock_guard guard(lines.lock);
      lines.text += text + (error ? std::string(" | ") + error->what() : "") + "\n";
    }
    Lines& lines;
  };
  Ref<Log::Logger> CreateLogger(const TextArg& name) override { return New<Recorder>(name, *this); }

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

void SharedLines::Add(std::string line) {
  std::lock_guard guard(lock_);
  lines_.push_back(std::move(line));
}

std::vector<std::string> SharedLines::Take() {
  std::lock_guard guard(lock_);
  return std::exchange(lines_, {});
}

size_t SharedLines::Count() const {
  std::lock_guard guard(lock_);
  return lines_.size();
}

bool NetTest::PumpUntil(const std::function<bool()>& condition) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  for (;;) {
    Pump();
    if (condition()) return true;
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

bool NetTest::PumpUntilEvents(size_t count) {
  return PumpUntil([&] { return events.size() >= count; });
}
