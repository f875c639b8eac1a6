// The client program: runs the frame loop, and visits a game server when it is given one.

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <optional>
#include <string_view>

#include "core/log/logger.h"
#include "engine/frame_loop.h"
#include "net/transport/ip_util.h"
#include "protocol/start_protocol.h"
#include "visit.h"

namespace {

using namespace QuarnCore;

Engine::FrameLoop* running = nullptr;

int Usage(FILE* out) {
  std::fputs(
      "usage: client [--frames N] [HOST:PORT]\n"
      "  HOST:PORT    the game server to visit; the client ends with the visit\n"
      "  --frames N   end after N frames; without it and a server the client runs until it is interrupted\n",
      out);
  return out == stdout ? 0 : 2;
}

int Refuse(const char* argument) {
  std::fprintf(stderr, "client: wrong argument: %s\n", argument);
  return Usage(stderr);
}

bool IsServer(const char* text) {
  Text host;
  int32_t port;
  return Net::IPUtil::TryParseHostPort(text, host, port) && !host->empty() && port > 0 && port < 65536;
}

}  // namespace

int main(int argc, char** argv) {
  int64_t frames = 0;
  const char* server = nullptr;
  for (int i = 1; i < argc; ++i) {
    std::string_view option = argv[i];
    if (option == "--help") return Usage(stdout);
    if (IsServer(argv[i])) {
      server = argv[i];
      continue;
    }
    if (option != "--frames" || i + 1 == argc) return Refuse(argv[i]);
    std::string_view value = argv[++i];
    auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), frames);
    if (error != std::errc() || end != value.data() + value.size() || frames < 1) {
      return Refuse(argv[i]);
    }
  }

  Tabrine::Core::StartProtocol();
  Engine::FrameLoop loop;
  running = &loop;
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { running->Quit(); });

  auto log = Log::LoggerFactory::GetLogger("Client");
  loop.OnUpdate.Subscribe([&](float) {
    if (loop.FrameCount() == 0) log->InfoFormat("Ready at {0} frames a second", loop.TargetFrameRate);
  });
  std::optional<Visit> visit;
  bool failed = false;
  if (server) {
    visit.emplace(server, [&](bool entered) {
      failed = !entered;
      loop.Quit();
    });
    loop.OnUpdate.Subscribe([&](float seconds) { visit->Update(seconds); });
  }
  loop.OnQuit.Subscribe([&] { log->InfoFormat("Ended after {0} frames", loop.FrameCount()); });
  loop.Run(frames);
  return failed ? 1 : 0;
}
