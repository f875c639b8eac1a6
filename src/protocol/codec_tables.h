#pragma once

#include <span>
#include <vector>

#include "io/message_factory_generator.h"

namespace Tabrine::Core::Codec {

// The codecs of all classes that travel, one table for each schema file.
std::vector<std::span<const QuarnCore::IO::CodecRow>> Tables();

}  // namespace Tabrine::Core::Codec
