/*
 * Lets a first signal ask the running loop to quit, and a later one end the process from within
 * the handler. The handler shares its state with the rest of the program through atomics, and the
 * loop must be unset before it is destroyed.
 */
#include "interruption.h"

#include <time.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <string_view>

#include "engine/frame_loop.h"

namespace Program {
namespace {

std::atomic<QuarnCore::Engine::FrameLoop*> runningLoop{nullptr};
std::atomic<int> firstSignal{0};
std::atomic<int64_t> firstTime{0};

int64_t Milliseconds() {
  timespec now{};
  // A monotonic clock, so a change of the system's time can't distort the gap between two signals.
  clock_gettime(CLOCK_MONOTONIC, &now);
  return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

void Interrupt(int signal) {
  // One key press may come twice: from the terminal, and from the program that has started this one.
  constexpr int64_t kOnePress = 200;
  constexpr std::string_view kTold = "tabrine: Interrupted\n";
  if (firstSignal == 0) {
    // Stored before the signal: a handler that interrupts this one and sees firstSignal set then
    // also finds a real time, not 0, which would look long past.
    firstTime = Milliseconds();
    firstSignal = signal;
    // Without a loop the signal is only recorded, and whoever is about to run one has to ask
    // Signal() first.
    if (auto* loop = runningLoop.load()) loop->Quit();
  } else if (Milliseconds() - firstTime >= kOnePress) {
    // write and _Exit may be called inside a signal handler, unlike fprintf and exit. A second
    // SIGINT, number 2, gives exit code 130.
    [[maybe_unused]] const auto written = write(STDERR_FILENO, kTold.data(), kTold.size());
    std::_Exit(Interruption::kExitCode + signal);
  }
}

}  // namespace

void Interruption::Handle() {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, Interrupt);
}

void Interruption::SetLoop(QuarnCore::Engine::FrameLoop* loop) {
  runningLoop = loop;
}

int Interruption::Signal() {
  return firstSignal;
}

}  // namespace Program
