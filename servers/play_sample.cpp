// Runs the client with the sample game, against servers of this machine that live as long as it does. Arguments go to
// the client.

#include <atomic>
#include <csignal>
#include <cstdio>
#include <exception>

#include "servers/sample_servers.h"

int main(int argc, char** argv) {
  constexpr int kMostSeconds = 300;
  static std::atomic<const Support::ChildProcess*> running;
  try {
    Support::SampleServers servers;
    auto command = servers.ClientCommand(Support::SampleFolder() + "/home");
    command.Arguments.insert(command.Arguments.end(), argv + 1, argv + argc);
    Support::ChildProcess client(command);

    running = &client;
    for (const int signal : {SIGINT, SIGTERM}) {
      std::signal(signal, [](int number) {
        if (const auto* child = running.load()) child->Signal(number);
      });
    }
    const int code = client.Wait(kMostSeconds);
    running = nullptr;
    const bool hasToldWhy = code <= 128 || code == 128 + SIGINT || code == 128 + SIGTERM;
    if (!hasToldWhy) std::fprintf(stderr, "The client was ended by signal %d.\n", code - 128);
    return code;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
