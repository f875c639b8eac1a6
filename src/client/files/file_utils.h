#pragma once

#include <functional>
#include <string>
#include <vector>

namespace QuarnCore::Client {

// Takes the package archives out of the installed zip file. Each file appears whole or not at all, and none outside
// the folder that was given.
struct FileUtils {
  // The entries below a folder "MPQ", by their names from there on. A file that exists stays as it is. An error is
  // logged and ends the unpacking.
  static void UnpackFiles(const std::string& file, const std::string& dir);
  // Of the entries in the folders below one named "MPQ"; an error is logged.
  static int32_t CountFiles(const std::string& file);

  // Starts a thread that copies the entries whose names end with those listed, under the listed names; an earlier one
  // is stopped. After an error, which is logged, the copy never counts as finished. `act` is not called.
  static void CopyZipFiles(const std::string& zipfile, std::vector<std::string> list, const std::string& dir,
                           const std::function<void(const std::string&)>& act = nullptr);
  // Whether the copy has finished. `progress` nears 1 with the bytes copied, whose sum is not known.
  static bool GetProgress(int64_t& current, int64_t& total, float& progress);
  // A copy of nothing counts as finished.
  static void TryResetCopy();
};

}  // namespace QuarnCore::Client
