#pragma once

#include "io/registry/message_factory_generator.h"

namespace Tabrine::Core {

// The registry of the game connection: every message and record that travels, with its id and codec.
class Serializer : public QuarnCore::IO::MessageFactoryGenerator {
 public:
  Serializer();
};

}  // namespace Tabrine::Core
