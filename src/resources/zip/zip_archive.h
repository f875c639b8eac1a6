#pragma once

#include <cstdint>
#include <ctime>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/streams/memory_stream.h"

struct zip;
struct zip_source;

// Zip files. Names of entries are UTF-8 here and GB18030 in the file, unless an entry says that its name is UTF-8.
// Every failure is an IOError that names the file.
namespace QuarnCore::IO {

struct ZipEntry {
  bool IsDirectory() const { return Name.ends_with('/') || Name.ends_with('\\'); }

  uint64_t Index = 0;
  std::string Name;  // as it came from outside: see JoinInside
  int64_t Size = 0;
};

class ZipReader {
 public:
  explicit ZipReader(std::string path);

  // In the order of the archive.
  const std::vector<ZipEntry>& Entries() const { return entries_; }
  const ZipEntry* Find(std::string_view name) const;
  // Reading fails when the content is damaged or longer than declared. The reader outlives the stream.
  std::unique_ptr<Stream> Open(const ZipEntry& entry) const;

 private:
  const std::string path_;
  const std::unique_ptr<::zip, void (*)(::zip*)> archive_;
  std::vector<ZipEntry> entries_;
};

// Equal content gives equal bytes: entries carry no time, unless they are given one.
class ZipWriter {
 public:
  // Levels go from 0, stored, to 9.
  explicit ZipWriter(std::string path, int32_t level = 6);

  // For those added from now on.
  void DateEntries(std::time_t date) { date_ = date; }
  void Add(const std::string& name, std::string content);
  // The file is read by `Finish`.
  void AddFile(const std::string& name, const std::string& file);
  // Puts the archive in place, whole. Without it nothing is written.
  void Finish();

 private:
  void AddSource(const std::string& name, zip_source* source);

  const std::string path_;
  const int32_t level_;
  std::time_t date_ = 0;
  std::vector<std::unique_ptr<std::string>> contents_;
  std::unique_ptr<::zip, void (*)(::zip*)> archive_;
};

}  // namespace QuarnCore::IO
