#include "servers/child_process.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstring>
#include <thread>

#include "core/errors.h"

namespace Support {
namespace {

std::vector<char*> Pointers(std::vector<std::string>& texts) {
  std::vector<char*> pointers;
  for (std::string& text : texts) pointers.push_back(text.data());
  pointers.push_back(nullptr);
  return pointers;
}

}  // namespace

ChildProcess::ChildProcess(Command command) {
  for (char** inherited = environ; *inherited; ++inherited) command.Environment.emplace_back(*inherited);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  const auto redirect = [&](int stream, const std::string& file) {
    if (!file.empty())
      posix_spawn_file_actions_addopen(&files, stream, file.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  };
  redirect(STDOUT_FILENO, command.OutputFile);
  redirect(STDERR_FILENO, command.ErrorFile);
  const std::string& program = command.Arguments.at(0);
  const int error = posix_spawn(&id_, program.c_str(), &files, nullptr, Pointers(command.Arguments).data(),
                                Pointers(command.Environment).data());
  posix_spawn_file_actions_destroy(&files);
  if (error != 0) throw QuarnCore::IOError("Can not start " + program + ": " + std::strerror(error));
}

ChildProcess::~ChildProcess() {
  if (id_ > 0) Wait(0);
}

void ChildProcess::Signal(int signal) const {
  if (id_ > 0) kill(id_, signal);
}

int ChildProcess::Wait(int mostSeconds) {
  using namespace std::chrono;
  const auto end = steady_clock::now() + seconds(mostSeconds);
  int status = 0;
  while (waitpid(id_, &status, WNOHANG) == 0) {
    if (steady_clock::now() >= end) Signal(SIGKILL);
    std::this_thread::sleep_for(milliseconds(5));
  }
  id_ = 0;
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

}  // namespace Support
