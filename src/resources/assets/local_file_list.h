#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/function_ref.h"
#include "resources/assets/names.h"

// "local_list.bin": the files that updates have put into the local cache, one sub path a line. A bundle is local when
// it is listed here, whether or not its file exists. Any thread; the file is replaced whole or not at all.
namespace AssetMgr::LocalFileList {

using Names = std::set<std::string>;

// The lines of a text that are not empty.
std::vector<std::string> LinesOf(std::string text);
// An IOError when there is no list.
Names Read(const std::string& path);
// None when there is no list.
Names ReadIfPresent(const std::string& path);

// The names that `come` join the list, and those that are `gone` leave it. `putInPlace` does so with the files: the new
// list is written before and counts afterwards, so that no full disk can come between the two.
void Change(const std::string& path, const Names& come, const Names& gone, FunctionRef<void()> putInPlace);

}  // namespace AssetMgr::LocalFileList
