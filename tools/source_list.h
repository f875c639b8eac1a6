#pragma once

#include <algorithm>
#include <cstdio>
#include <initializer_list>
#include <string>
#include <string_view>

#include "io/files/cfiles.h"

// The sources in a folder, of these kinds if any are named. What else lies there is told in one line.
inline QuarnCore::IO::CFiles::FileList ListSourcesAndTellOthers(const std::string& folder,
                                                                std::initializer_list<std::string_view> kinds = {}) {
  using namespace QuarnCore::IO;
  CFiles::FileList others, sources = CFiles::ListSources(folder, &others);
  std::erase_if(sources, [&](const std::string& file) {
    const bool is_other =
        kinds.size() > 0 && std::ranges::none_of(kinds, [&](auto kind) { return file.ends_with(kind); });
    if (is_other) others.push_back(file);
    return is_other;
  });
  if (!others.empty()) {
    std::fprintf(stderr, "Passed over what is no source: %s%s\n",
                 CFiles::GetSuffixPath(folder, others[0], false).c_str(),
                 others.size() > 1 ? (" and " + std::to_string(others.size() - 1) + " more").c_str() : "");
  }
  return sources;
}
