// Runs a program against a game server of this machine that lives as long as the program.

#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdio>
#include <cstring>

#include "game_server/game_server.h"
#include "protocol/client/session.h"
#include "protocol/serializer.h"

using namespace QuarnCore;
using namespace Tabrine::Core::Protocol::Client;

// Answers a login with session 1 and an enter-game request with the server ID it carried, both set
// up before the program is spawned. The program's exit code becomes this one's; a program killed
// by a signal gives 128 plus its number, so signal 9 gives 137.
int main(int argc, char** argv) {
  if (argc < 2) {
    std::fputs("usage: game_server PROGRAM [ARGUMENT]...\n  The server's HOST:PORT is the program's first argument.\n",
               stderr);
    return 2;
  }
  GameServer server(New<Tabrine::Core::Serializer>());
  server.HeartbeatIntervalMS = 1000;
  server.OnLogin([](auto&) {
    auto answer = New<ClientEnterServerResponse>();
    answer->s2c_sessionId = 1;
    return answer;
  });
  server.OnRequest(TypeOf<ClientEnterGameRequest>(), [](const GameServer::Message& request) {
    auto answer = New<ClientEnterGameResponse>();
    answer->s2c_serverId = As<ClientEnterGameRequest>(request)->c2s_serverID;
    return answer;
  });

  std::string address = server.Address();
  std::vector<char*> arguments{argv[1], address.data()};
  // The range runs one past argv[argc], so it takes along the null pointer that must end the list.
  arguments.insert(arguments.end(), argv + 2, argv + argc + 1);
  pid_t program;
  if (posix_spawnp(&program, argv[1], nullptr, nullptr, arguments.data(), environ) != 0) {
    std::perror(argv[1]);
    return 1;
  }
  // Set after the spawn, since an ignored signal stays ignored in a program started later.
  std::signal(SIGINT, SIG_IGN);  // the program gets it too, and ends
  int status = 0;
  waitpid(program, &status, 0);
  if (WIFEXITED(status)) return WEXITSTATUS(status);
  std::fprintf(stderr, "%s: %s\n", argv[1], strsignal(WTERMSIG(status)));
  return 128 + WTERMSIG(status);
}
