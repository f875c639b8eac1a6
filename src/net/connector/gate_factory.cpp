#include "net/connector/gate_factory.h"

namespace QuarnCore::Sandrel {

GateFactory& GateFactory::Instance() {
  return CurrentOr<GateFactory>();
}

std::unique_ptr<IO::MemoryInputStream> GateFactory::CreateInputStream(IO::MemoryStream& stream,
                                                                      const IO::IExternalizableFactory& codec) {
  auto input = std::make_unique<IO::MemoryInputStream>(&stream, &codec);
  input->Statistics = true;
  return input;
}

std::unique_ptr<IO::MemoryOutputStream> GateFactory::CreateOutputStream(IO::MemoryStream& stream,
                                                                        const IO::IExternalizableFactory& codec) {
  auto output = std::make_unique<IO::MemoryOutputStream>(&stream, &codec);
  output->Statistics = true;
  return output;
}

bool GateFactory::CompressStream(IO::MemoryStream&, ISendMessage&) {
  return false;
}
bool GateFactory::DecompressStream(IO::MemoryStream&, IRecvMessage&) {
  return false;
}

}  // namespace QuarnCore::Sandrel
