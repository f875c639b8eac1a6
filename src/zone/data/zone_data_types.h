#pragma once

namespace QuarnCore {

struct Module;

// Templates, scenes and zone messages. The factory's codecs and the loader register them.
const Module& ZoneDataTypes();

}  // namespace QuarnCore
