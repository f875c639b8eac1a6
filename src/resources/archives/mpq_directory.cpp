/*
 * Files entries into a tree by the parts of their keys and finds directories by path. Nodes point
 * at each other with plain pointers, which hold because a deque doesn't move its elements when it
 * grows at the back.
 */
#include "resources/archives/mpq_directory.h"

#include "core/text/text_utils.h"

namespace QuarnCore::MPQ {

std::string MPQPathNode::FullPath() const {
  std::string path = "/" + name_;
  for (const MPQPathNode* above = parent_; above && !above->IsRoot(); above = above->parent_) {
    path.insert(0, "/" + above->name_);
  }
  return path;
}

// "/a/b" splits into "", "a" and "b", and the walk starts at index 1. "/a/" therefore gives the
// same directory as "/a".
const MPQDirectoryInfo* DirectoryTree::Find(std::string_view path) const {
  const std::vector<std::string_view> names = CUtils::Split(path, kSeparator);
  const MPQDirectoryInfo* directory = &Root();
  for (size_t i = 1; directory && i < names.size() && !names[i].empty(); ++i) {
    directory = directory->GetDirectory(names[i]);
  }
  return directory;
}

void DirectoryTree::File(const Ref<MPQFileEntry>& entry) {
  const std::vector<std::string_view> names = CUtils::Split(entry->key, kSeparator);
  MPQDirectoryInfo* directory = &directories_.front();
  for (size_t i = 1; i + 1 < names.size(); ++i) {
    MPQDirectoryInfo* child = directory->dirs.Get(names[i]);
    if (!child) {
      child = &directories_.emplace_back(directory, names[i]);
      directory->dirs.Add(child->Name(), child);
    }
    directory = child;
  }
  // A replaced file's node stays in files_, so pointers to it given out earlier remain valid.
  MPQFileInfo& file = files_.emplace_back(directory, names.back(), entry);
  directory->files.Put(file.Name(), &file);
}

}  // namespace QuarnCore::MPQ
