/*
 * Hands the codec tables to the registry's base class during construction, under one name.
 */
#include "protocol/serializer.h"

#include "protocol/codec_tables.h"

namespace Tabrine::Core {

Serializer::Serializer() : MessageFactoryGenerator("Serializer") {
  RegistCodeGenFields("Tabrine.Core.Serializer", Codec::Tables());
}

}  // namespace Tabrine::Core
