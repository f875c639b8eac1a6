#pragma once

#include <string>

#include "core/collections/hash_map.h"
#include "core/values.h"

namespace QuarnCore {

// What "a map of texts" means wherever it is named or handed on: in records, to scripts, in typed files. A value may be
// none.
using TextMap = HashMap<std::string, Text>;

}  // namespace QuarnCore
