#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "core/values.h"

namespace QuarnCore::MPQ::Updater {

// The full path of a key, which may begin with a separator. One that leads out of the root is an ArgumentError.
std::string PathOfKey(const std::string& root, std::string_view key);

// Letters count without regard to case.
bool HasSuffix(std::string_view text, std::string_view suffix);

// One entry of a version list, bound to its local file.
class RemoteFileInfo {
 public:
  RemoteFileInfo(std::string md5, int64_t size, std::string key, std::string file, Text userdata);

  // Of the disk as it is now.
  bool Exists() const;
  int64_t LocalLength() const;
  bool IsCompletion() const { return Exists() && LocalLength() == size; }

  const std::string md5;
  const int64_t size;
  const std::string key;
  const std::string file;  // the full path
  const Text userdata;     // for the host
};

using FileRecords = std::vector<Ref<RemoteFileInfo>>;
using FileMap = HashMap<std::string, Ref<RemoteFileInfo>>;

// The two places where an entry's file may lie (see PathOfKey).
struct Placement {
  Placement(const std::string& bundle_root, const std::string& save_root, const std::string& key,
            const std::string& md5, int64_t size, const Text& userdata);

  // A file of the listed length in the bundle root stands in for the download.
  bool InBundle() const { return bundled->IsCompletion(); }

  const Ref<RemoteFileInfo> bundled;
  const Ref<RemoteFileInfo> saved;
};

// Whether the bundle root, with its records by key, serves the entry, or for a package its archive.
bool ExistsInBundle(const FileMap& bundleFiles, const RemoteFileInfo& inf);

// The entries that take part in an update, by their local paths and by what they are.
struct ListedFiles {
  enum class Kind { Package, Archive, Plain };

  Kind Add(const Ref<RemoteFileInfo>& record);
  // The packages, then the plain files.
  FileRecords Downloadable() const;
  // What a package unpacks to; none when that is not listed.
  Ref<RemoteFileInfo> ArchiveOf(const RemoteFileInfo& package) const;
  bool IsUnpacked(const RemoteFileInfo& package) const;

  FileMap _all_files;
  FileMap _zip_files;
  FileMap _mpq_files;
  FileMap _bin_files;
};

}  // namespace QuarnCore::MPQ::Updater
