/*
 * Holds an exclusive lock on a file in the home folder through an open descriptor, from
 * construction until destruction.
 */
#include "home_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "core/errors.h"
#include "io/files/cfiles.h"

namespace Program {

using QuarnCore::IOError;

namespace {

int OpenLockFile(const std::string& home) {
  QuarnCore::IO::CFiles::CreateDir(home);
  const std::string path = home + "/lock";
  // Without O_CLOEXEC a program started from this one would inherit the descriptor and could keep
  // the lock after the client has ended.
  const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file < 0) throw IOError("Can not write " + path + ": " + std::strerror(errno));
  return file;
}

}  // namespace

HomeLock::HomeLock(const std::string& home) : file_(OpenLockFile(home)) {
  // LOCK_NB makes a taken lock fail at once instead of waiting. Any other error lets the client go
  // on without a lock.
  if (flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;  // some file systems know no locks
  // A constructor that throws gets no destructor call, so the descriptor must be closed here.
  close(file_);
  throw IOError("Another client is using the home " + home);
}

HomeLock::~HomeLock() {
  close(file_);
}

}  // namespace Program
