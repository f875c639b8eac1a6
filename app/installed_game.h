#pragma once

#include <string>

namespace Program {

// The folders of an installed game, and its version. An IOError names a file that it lacks, without which the client
// would wait for ever.
struct InstalledGame {
  explicit InstalledGame(const std::string& folder);

  const std::string Folder;
  const std::string StreamingFolder;
  // The release that was installed. It is the application's version, which names the client's cache: updates of an
  // older release never hide the scripts of a newer one.
  const std::string Version;
};

}  // namespace Program
