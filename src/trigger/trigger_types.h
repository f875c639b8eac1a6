#pragma once

namespace QuarnCore {

struct Module;

// The nodes that need no zone.
const Module& TriggerTypes();

}  // namespace QuarnCore
