#pragma once

#include "core/log/logger.h"
#include "io/registry/type_codec.h"
#include "net/messages/package_codec.h"

namespace QuarnCore::Protocol {

// A body is the type id of an IMessage in 32 bits, then what the message writes. A type or an id that the factory does
// not know is logged and refused.
class SimpleExternalizableCodec : public INetPackageCodec {
 public:
  explicit SimpleExternalizableCodec(Ref<const IO::IExternalizableFactory> externalizableFactory);

  const IO::IExternalizableFactory& Factory() const { return *factory; }
  bool doDecode(IO::Stream& input, Ref<Object>& message) override;
  bool doEncode(IO::Stream& output, const Ref<Object>& message) override;

 private:
  const Ref<Log::Logger> log;
  const Ref<const IO::IExternalizableFactory> factory;
};

}  // namespace QuarnCore::Protocol
