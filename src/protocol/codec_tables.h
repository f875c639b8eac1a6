#pragma once

#include <vector>

#include "io/registry/message_factory_generator.h"

namespace Tabrine::Core::Codec {

// The codecs of all classes that travel, one table for each schema file.
std::vector<QuarnCore::IO::CodecTable> Tables();

}  // namespace Tabrine::Core::Codec
