#include "net/connector/gate_factory.h"

#include <atomic>

namespace QuarnCore::Sandrel {
namespace {

std::atomic<GateFactory*> in_force{nullptr};

}  // namespace

GateFactory::GateFactory() {
  in_force = this;
}

GateFactory::~GateFactory() {
  GateFactory* self = this;
  in_force.compare_exchange_strong(self, nullptr);
}

GateFactory& GateFactory::Instance() {
  if (GateFactory* factory = in_force) return *factory;
  static GateFactory& usual = *new GateFactory;  // threads may use it until the process ends
  return usual;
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
