/*
 * Builds the codec that the tests hand to both client and server: a table ties seven message types
 * to their numbers, and a generator takes the table over in one call. The table is static and
 * built once, while every call of the function makes a new generator.
 */
#include "net/messages.h"

#include "io/codec/wire_codec.h"

// The base's fields are written, read and copied where it is described.
namespace QuarnCore::IO {
// Declared extern, so this unit doesn't instantiate them itself; the program links only if another
// unit does so for the three bases.
extern template void WriteFields(IOutputStream&, const Protocol::Request&);
extern template void ReadFields(IInputStream&, Protocol::Request&);
extern template void CopyFields(const IExternalizableFactory&, const Protocol::Request&, Protocol::Request&);
extern template void WriteFields(IOutputStream&, const Protocol::Notify&);
extern template void ReadFields(IInputStream&, Protocol::Notify&);
extern template void CopyFields(const IExternalizableFactory&, const Protocol::Notify&, Protocol::Notify&);
extern template void WriteFields(IOutputStream&, const Protocol::Response&);
extern template void ReadFields(IInputStream&, Protocol::Response&);
extern template void CopyFields(const IExternalizableFactory&, const Protocol::Response&, Protocol::Response&);
}  // namespace QuarnCore::IO

namespace Game {

using namespace QuarnCore;

Ref<IO::MessageFactoryGenerator> Codec() {
  // A type without a row here has no codec: sending Unknown or reading the number 88 fails in the
  // package tests.
  static const IO::CodecRow rows[] = {IO::CodecOf<Login>(kLogin),  IO::CodecOf<LoginAnswer>(kLoginAnswer),
                                      IO::CodecOf<Ask>(kAsk),      IO::CodecOf<Tell>(kTell),
                                      IO::CodecOf<News>(kNews),    IO::CodecOf<LocalNews>(kLocalNews),
                                      IO::CodecOf<Gossip>(kGossip)};
  auto codec = New<IO::MessageFactoryGenerator>();
  codec->RegistCodeGenFields("Game", rows);
  return codec;
}

}  // namespace Game
