#pragma once

namespace QuarnCore {

struct Module;

// What objects that write themselves are by name.
const Module& IoTypes();

}  // namespace QuarnCore
