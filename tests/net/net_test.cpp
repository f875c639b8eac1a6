/*
 * Keeps lines from several threads behind one lock, and gives tests their way to wait: pump,
 * check, sleep a millisecond, for up to thirty seconds.
 */
#include "net/net_test.h"

#include <chrono>
#include <thread>

using namespace QuarnCore;

void SharedLines::Add(std::string line) {
  std::lock_guard guard(lock_);
  lines_.push_back(std::move(line));
}

std::vector<std::string> SharedLines::Take() {
  std::lock_guard guard(lock_);
  // Taking and emptying happen under one lock, so no line added meanwhile gets lost.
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
