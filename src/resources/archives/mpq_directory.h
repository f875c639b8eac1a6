#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "resources/archives/mpq_stream.h"

namespace QuarnCore::MPQ {

class MPQDirectoryInfo;

// A place in the directory tree of the keys. It lives as long as its file system.
class MPQPathNode {
 public:
  MPQPathNode(const MPQDirectoryInfo* parent, std::string_view name) : parent_(parent), name_(name) {}

  const MPQDirectoryInfo* Parent() const { return parent_; }
  const std::string& Name() const { return name_; }
  bool IsRoot() const { return parent_ == nullptr; }
  // "/" for the root.
  std::string FullPath() const;

 private:
  const MPQDirectoryInfo* const parent_;
  const std::string name_;
};

class MPQFileInfo : public MPQPathNode {
 public:
  MPQFileInfo(const MPQDirectoryInfo* parent, std::string_view name, Ref<MPQFileEntry> entry)
      : MPQPathNode(parent, name), Entry(std::move(entry)) {}

  const Ref<MPQFileEntry> Entry;
};

class MPQDirectoryInfo : public MPQPathNode {
 public:
  using MPQPathNode::MPQPathNode;

  // Null when there is no such child.
  const MPQDirectoryInfo* GetDirectory(std::string_view name) const { return dirs.Get(name); }
  const MPQFileInfo* GetFile(std::string_view name) const { return files.Get(name); }
  std::vector<const MPQDirectoryInfo*> GetDirectories() const { return {dirs.Values().begin(), dirs.Values().end()}; }
  std::vector<const MPQFileInfo*> GetFiles() const { return {files.Values().begin(), files.Values().end()}; }

 private:
  friend class DirectoryTree;

  HashMap<std::string, MPQFileInfo*> files;
  HashMap<std::string, MPQDirectoryInfo*> dirs;
};

// Owns the nodes side by side, so that no depth of a key can exhaust the stack. What stands before the first "/" of a
// key or a path is ignored.
class DirectoryTree {
 public:
  static constexpr char kSeparator = '/';

  DirectoryTree() { directories_.emplace_back(nullptr, ""); }
  DirectoryTree(const DirectoryTree&) = delete;
  DirectoryTree& operator=(const DirectoryTree&) = delete;

  const MPQDirectoryInfo& Root() const { return directories_.front(); }
  // An empty name ends the walk where it stands.
  const MPQDirectoryInfo* Find(std::string_view path) const;
  // Takes the place of a file of the same name.
  void File(const Ref<MPQFileEntry>& entry);

 private:
  std::deque<MPQDirectoryInfo> directories_;
  std::deque<MPQFileInfo> files_;
};

}  // namespace QuarnCore::MPQ
