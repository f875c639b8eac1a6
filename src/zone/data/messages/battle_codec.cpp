#include "zone/data/messages/battle_codec.h"

#include "core/finally.h"
#include "io/byte_order.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/messages/message.h"

namespace QuarnCore::GameData {

const IO::ByteSegment& BattleCodec::ZERO_BUFF() {
  static const IO::ByteSegment empty{New<IO::ByteArray>(), 0, 0};
  return empty;
}

BattleCodec::BattleCodec(Ref<Zone::TemplateManager> templates, bool singleThread)
    : IOStreamPool(ZoneDataFactory::Factory().MessageCodec(), singleThread),
      log(Log::LoggerFactory::GetLogger("BattleCodec")),
      templates(std::move(templates)) {}

bool BattleCodec::doDecode(IO::IInputStream& input, Ref<Object>& message) {
  message = nullptr;
  const int32_t id = input.GetS32();
  const Type* type = Factory().GetType(id);
  if (!type) {
    log->Error("Unknow Protocol : >>>" + std::to_string(id) + "<<<");
    return false;
  }
  const auto read = Cast<Protocol::IMessage>(IO::TypeCodec::Create(*type));
  {
    const IO::IOStream::NestingScope whole(input);
    read->ReadExternal(input);
  }
  if (auto* hooks = dynamic_cast<Zone::BattleMessage*>(read.get())) hooks->EndRead(*templates);
  message = read;
  return true;
}

bool BattleCodec::doEncode(IO::IOutputStream& output, const Ref<Object>& message) {
  const auto written = Cast<Protocol::IMessage>(message);
  const Type& type = written->RuntimeType();
  const int32_t id = Factory().GetTypeID(type);
  if (id == 0) {
    log->Error("Unknow Protocol : >>>0<<< - " + type.FullName());
    return false;
  }
  if (auto* hooks = dynamic_cast<Zone::BattleMessage*>(written.get())) hooks->BeforeWrite(*templates);
  output.PutS32(id);
  written->WriteExternal(output);
  return true;
}

bool BattleCodec::doDecode(IO::Stream& input, Ref<Object>& message) {
  if (auto* memory = dynamic_cast<IO::MemoryStream*>(&input)) return doDecode(*AllocInputAutoRelease(*memory), message);
  IO::InputStream reader(&input, &Factory());
  return doDecode(reader, message);
}

bool BattleCodec::doEncode(IO::Stream& output, const Ref<Object>& message) {
  if (auto* memory = dynamic_cast<IO::MemoryStream*>(&output))
    return doEncode(*AllocOutputAutoRelease(*memory), message);
  IO::OutputStream writer(&output, &Factory());
  return doEncode(writer, message);
}

bool BattleCodec::doDecode(const IO::ByteSegment& input, Ref<Object>& message) {
  return doDecode(*AllocStream(input), message);
}

bool BattleCodec::doEncode(const Ref<Object>& message, IO::ByteSegment& output) {
  auto buffer = AllocStream();
  const bool encoded = doEncode(*buffer, message);
  output = encoded ? IO::IOUtil::ToArraySegment(*buffer, true) : ZERO_BUFF();
  return encoded;
}

bool BattleCodec::doEncodeWithHead(const Ref<Object>& message, Ref<IO::ByteArray>& bytes) {
  auto buffer = AllocStream();
  bytes = doEncodeWithHead(message, *buffer) ? buffer->ToArray() : nullptr;
  return bytes != nullptr;
}

bool BattleCodec::doEncodeWithHead(const Ref<Object>& message, IO::Stream& buffer) {
  const int64_t start = buffer.Position();
  const Finally restored{[&] { buffer.SetPosition(start); }};
  IO::LittleEdian::PutS32(buffer, 0);
  if (!doEncode(buffer, message)) return false;
  const int64_t length = buffer.Position() - start - FIXED_HEADER_SIZE;
  buffer.SetPosition(start);
  IO::LittleEdian::PutS32(buffer, static_cast<int32_t>(length));
  return true;
}

}  // namespace QuarnCore::GameData
