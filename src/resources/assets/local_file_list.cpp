/*
 * Keeps a set of names in a text file and changes it in step with the files that it names. A
 * change reads the old list, merges the names, writes the result aside, lets the caller move its
 * files, and only then swaps the list in. Changes wait for each other on one lock, while plain
 * reads take none.
 */
#include "resources/assets/local_file_list.h"

#include <mutex>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "resources/assets/asset_config.h"

namespace AssetMgr::LocalFileList {

std::vector<std::string> LinesOf(std::string text) {
  // CR LF turns into two line feeds, and the empty piece between them is dropped below: "a\r\nb"
  // gives a and b.
  text = CUtils::ReplaceAll(std::move(text), '\r', '\n');
  std::vector<std::string> lines;
  for (const std::string_view line : CUtils::Split(text, '\n')) {
    if (!line.empty()) lines.emplace_back(line);
  }
  return lines;
}

Names Read(const std::string& path) {
  const std::vector<std::string> lines = LinesOf(CUtils::ReadAllText(path));
  return {lines.begin(), lines.end()};
}

Names ReadIfPresent(const std::string& path) {
  return IO::CFiles::FileExists(path) ? Read(path) : Names();
}

void Change(const std::string& path, const Names& come, const Names& gone, FunctionRef<void()> putInPlace) {
  // One lock serves all paths. It is not recursive, so `putInPlace` must not call Change.
  static std::mutex lock;
  const std::lock_guard guard(lock);
  Names names = ReadIfPresent(path);
  names.insert(come.begin(), come.end());
  // Removal comes second, so a name in both sets ends up outside the list.
  for (const std::string& name : gone) names.erase(name);
  // The version comes last, so that a list that was cut has lost it.
  std::string text, version;
  for (const std::string& name : names) (name == AssetConfig::VERSION_FILE_NAME ? version : text) += name + "\n";
  IO::CFiles::CreateFile(path);
  const std::string aside =
      IO::WriteAside(path, [&](IO::Stream& output) { output.Write(BytesOfText(text + version)); });
  try {
    putInPlace();
  } catch (...) {
    IO::CFiles::DeleteFile(aside);
    throw;
  }
  IO::PutInPlace(aside, path);
}

}  // namespace AssetMgr::LocalFileList
