#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Support {

struct ArchivedFile {
  std::string key;
  std::string content;
  int64_t date = 0;
};

// The bytes of a package archive; the client itself writes none.
std::string ArchiveBytes(const std::vector<ArchivedFile>& files);
// As a zlib stream.
std::string Deflated(const std::string& bytes);

}  // namespace Support
