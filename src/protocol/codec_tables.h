#pragma once

#include <vector>

#include "io/registry/message_factory_generator.h"

namespace Tabrine::Core::Codec {

// The codecs of all classes that travel, one table for each schema file.
std::vector<QuarnCore::IO::CodecTable> Tables();
// Appends every class and enumeration of the schema, in its order.
void AddTypes(QuarnCore::Module& module);

}  // namespace Tabrine::Core::Codec
