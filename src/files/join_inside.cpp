#include "files/join_inside.h"

#include <vector>

#include "core/errors.h"

namespace QuarnCore::IO {

std::string JoinInside(std::string_view root, std::string_view name) {
  const auto refuse = [&]() { throw ArgumentError("Path leaves its root : " + std::string(name)); };
  constexpr std::string_view kSplit = "\\/";
  const bool drive = name.size() > 1 && name[1] == ':';
  if (name.empty() || kSplit.find(name[0]) != std::string_view::npos || drive ||
      name.find('\0') != std::string_view::npos) {
    refuse();
  }
  std::vector<std::string_view> segments;
  for (size_t at = 0; at <= name.size();) {
    const size_t end = std::min(name.find_first_of(kSplit, at), name.size());
    const std::string_view segment = name.substr(at, end - at);
    at = end + 1;
    if (segment == "..") {
      if (segments.empty()) refuse();
      segments.pop_back();
    } else if (!segment.empty() && segment != ".") {
      segments.push_back(segment);
    }
  }
  if (segments.empty()) refuse();
  std::string path(root);
  for (const std::string_view segment : segments) {
    if (!path.empty() && path.back() != '/') path += '/';
    path += segment;
  }
  return path;
}

}  // namespace QuarnCore::IO
