#include "protocol/serializer.h"

#include "protocol/codec_tables.h"

namespace Tabrine::Core {

Serializer::Serializer() : MessageFactoryGenerator("Serializer") {
  std::vector<QuarnCore::IO::CodecRow> rows;
  for (const auto table : Codec::Tables()) rows.insert(rows.end(), table.begin(), table.end());
  RegistCodeGenFields("Tabrine.Core.Serializer", rows);
}

}  // namespace Tabrine::Core
