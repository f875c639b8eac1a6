/*
 * Writes a message as its type id and then its own fields, and reads it back by creating an object
 * from the id. Both directions ask the factory, so two peers must have the same ids for the same
 * types.
 */
#include "net/framed/simple_externalizable_codec.h"

#include "io/memory_streams.h"
#include "net/framed/net_message.h"

namespace QuarnCore::Protocol {
namespace {

std::string UnknownProtocol(int32_t id) {
  return "Unknow Protocol : >>>0x" + IO::TypeCodec::IdText(id) + "<<<";
}

}  // namespace

SimpleExternalizableCodec::SimpleExternalizableCodec(Ref<const IO::IExternalizableFactory> externalizableFactory)
    : log(Log::LoggerFactory::GetLogger("SimpleExternalizableCodec")), factory(std::move(externalizableFactory)) {}

bool SimpleExternalizableCodec::doEncode(IO::Stream& output, const Ref<Object>& message) {
  const IMessage& body = *Cast<IMessage>(message);
  const int32_t id = factory->GetTypeID(body.RuntimeType());
  // Zero counts as an unknown type. The refusal comes before anything is written.
  if (id == 0) {
    log->Error(UnknownProtocol(id) + " - " + body.RuntimeType().FullName());
    return false;
  }
  IO::OutputStream writer(&output, factory.get());
  writer.PutS32(id);
  writer.EncodeExternalizable(body);
  return true;
}

bool SimpleExternalizableCodec::doDecode(IO::Stream& input, Ref<Object>& message) {
  message = nullptr;
  IO::InputStream reader(&input, factory.get());
  const int32_t id = reader.GetS32();
  const Type* type = factory->GetType(id);
  if (!type) {
    log->Error(UnknownProtocol(id));
    return false;
  }
  const auto body = Cast<IMessage>(IO::TypeCodec::Create(*type));
  reader.DecodeExternalizable(*body);
  // Handed out only after the fields are read, so an error on the way leaves the caller with null.
  message = body;
  return true;
}

}  // namespace QuarnCore::Protocol
