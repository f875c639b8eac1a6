#include "resources/assets/local_file_list.h"

#include <mutex>

#include "core/function_ref.h"
#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"

namespace AssetMgr::LocalFileList {

namespace {

void ChangeList(const std::string& path, FunctionRef<void(Names&)> change) {
  static std::mutex lock;
  std::lock_guard guard(lock);
  Names names = ReadIfPresent(path);
  change(names);
  std::string text;
  for (const std::string& name : names) (text += name) += '\n';
  IO::CFiles::WriteAllText(path, text);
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

void Add(const std::string& path, const Names& names) {
  ChangeList(path, [&](Names& listed) { listed.insert(names.begin(), names.end()); });
}

void Remove(const std::string& path, const Names& names) {
  ChangeList(path, [&](Names& listed) {
    for (const std::string& name : names) listed.erase(name);
  });
}

}  // namespace AssetMgr::LocalFileList
