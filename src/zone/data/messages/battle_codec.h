#pragma once

#include "core/log/logger.h"
#include "io/io_stream_pool.h"
#include "net/messages/package_codec.h"

namespace QuarnCore::GameData::Zone {

class TemplateManager;

}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::GameData {

// One zone message as bytes and back: its type id, then its body, in the current factory's message codec. The framed
// forms put the length of both in front.
//
// A type or id that the codec doesn't know is logged and gives false. Every other failure is raised, among them an
// InvalidCastError for an object that is no message.
class BattleCodec : public IO::IOStreamPool, public Protocol::INetPackageCodec {
 public:
  static constexpr int32_t FIXED_HEADER_SIZE = 4;
  static const IO::ByteSegment& ZERO_BUFF();

  // Unless it is made for a single thread, any may use it.
  BattleCodec(Ref<Zone::TemplateManager> templates, bool singleThread);

  const Ref<Zone::TemplateManager>& Templates() const { return templates; }

  virtual bool doDecode(IO::IInputStream& input, Ref<Object>& message);
  virtual bool doEncode(IO::IOutputStream& output, const Ref<Object>& message);
  bool doDecode(IO::Stream& input, Ref<Object>& message) override;
  bool doEncode(IO::Stream& output, const Ref<Object>& message) override;
  virtual bool doDecode(const IO::ByteSegment& input, Ref<Object>& message);
  // ZERO_BUFF when it gives false.
  virtual bool doEncode(const Ref<Object>& message, IO::ByteSegment& output);
  // Null when it gives false.
  virtual bool doEncodeWithHead(const Ref<Object>& message, Ref<IO::ByteArray>& bytes);
  // At the stream's position, which ends at the start of the frame again.
  virtual bool doEncodeWithHead(const Ref<Object>& message, IO::Stream& buffer);

 private:
  const Ref<Log::Logger> log;
  const Ref<Zone::TemplateManager> templates;
};

}  // namespace QuarnCore::GameData
