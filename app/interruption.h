#pragma once

namespace QuarnCore::Engine {
class FrameLoop;
}

namespace Program {

// What SIGINT and SIGTERM do: the first ends the run after its frame, a second one ends the process at once, for a
// script that never comes back.
struct Interruption {
  static constexpr int kExitCode = 128;  // and the signal's number

  static void Handle();
  // The loop to quit, or none.
  static void SetLoop(QuarnCore::Engine::FrameLoop* loop);
  // The first signal that came, or 0.
  static int Signal();
};

}  // namespace Program
