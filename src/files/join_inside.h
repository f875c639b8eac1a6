#pragma once

#include <string>
#include <string_view>

namespace QuarnCore::IO {

// The path of `name`, which comes from outside (an archive, a package list, a script), below the directory `root`.
// Raises an ArgumentError for a name that leads out of the root, to the root itself, or to another drive. Either slash
// parts segments; links inside the root are followed.
std::string JoinInside(std::string_view root, std::string_view name);

}  // namespace QuarnCore::IO
