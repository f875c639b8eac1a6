#include "resources/assets/local_file_list.h"

#include <mutex>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"

namespace AssetMgr::LocalFileList {

namespace {

// `putInPlace` runs when the new list is written, and before it counts.
void ChangeList(
    const std::string& path, FunctionRef<void(Names&)> change, FunctionRef<void()> putInPlace = [] {}) {
  static std::mutex lock;
  std::lock_guard guard(lock);
  Names names = ReadIfPresent(path);
  change(names);
  std::string text;
  for (const std::string& name : names) (text += name) += '\n';
  IO::CFiles::CreateFile(path);
  const std::string aside = IO::WriteAside(path, [&](IO::Stream& output) { output.Write(BytesOfText(text)); });
  try {
    putInPlace();
  } catch (...) {
    IO::CFiles::DeleteFile(aside);
    throw;
  }
  IO::PutInPlace(aside, path);
}

}  // namespace

std::vector<std::string> ReadLines(const std::string& path) {
  const std::string text = CUtils::ReplaceAll(CUtils::ReadAllText(path), '\r', '\n');
  std::vector<std::string> lines;
  for (const std::string_view line : CUtils::Split(text, '\n')) {
    if (!line.empty()) lines.emplace_back(line);
  }
  return lines;
}

Names Read(const std::string& path) {
  const std::vector<std::string> lines = ReadLines(path);
  return {lines.begin(), lines.end()};
}

Names ReadIfPresent(const std::string& path) {
  return IO::CFiles::FileExists(path) ? Read(path) : Names();
}

void Add(const std::string& path, const Names& names, FunctionRef<void()> putInPlace) {
  const auto add = [&](Names& listed) { listed.insert(names.begin(), names.end()); };
  ChangeList(path, add, putInPlace);
}

void Remove(const std::string& path, const Names& names) {
  ChangeList(path, [&](Names& listed) {
    for (const std::string& name : names) listed.erase(name);
  });
}

}  // namespace AssetMgr::LocalFileList
