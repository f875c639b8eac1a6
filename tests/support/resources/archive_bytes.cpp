/*
 * Builds package archives in memory and deflates bytes, as input for tests. One pass over the
 * files fills the table and the trunk together.
 */
#include "support/resources/archive_bytes.h"

#include <zlib.h>

namespace Support {
namespace {

template <class T>
std::string Raw(T value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}

std::string Counted(const std::string& text) {
  // The length takes two bytes, so a text may have at most 65,535.
  return Raw<uint16_t>(text.size()) + text;
}

}  // namespace

std::string ArchiveBytes(const std::vector<ArchivedFile>& files) {
  std::string table = "MFFS" + std::string("any!") + Raw<int64_t>(-1) + "MFET" + Raw<int32_t>(files.size());
  std::string trunk;
  for (const ArchivedFile& file : files) {
    // The trunk's size before the append is the file's offset: contents of 3 and 5 bytes start at
    // 0 and 3.
    table += Raw<int64_t>(77) + Raw(1) + Counted(file.key) + Raw(2) + Counted("x") + Raw<int64_t>(trunk.size()) +
             Raw<int32_t>(file.content.size()) + Raw(file.date) + Counted("yz");
    trunk += file.content;
  }
  return table + "MFTK" + trunk;
}

std::string Deflated(const std::string& bytes) {
  // compressBound gives the worst case. compress then puts the real size into `size`, and the
  // unused tail is cut off.
  uLongf size = compressBound(bytes.size());
  std::string packed(size, '\0');
  compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
  return packed.substr(0, size);
}

}  // namespace Support
