/*
 * Keeps what typed readers and writers have in common: a byte stream, the limits taken from a
 * factory, and a small table of codecs in front of that factory. Construction and Renew both pass
 * through SetStream and SetFactory, so either way the limits and the table match the factory in
 * use. When there is no byte stream, a shared object that throws takes its place, so callers can
 * use the pointer without a null check.
 */
#include "io/io_stream.h"

#include "io/registry/type_codec.h"

namespace QuarnCore::IO {

namespace {

// Stands below a typed stream that has no byte stream.
class NoStream final : public Stream {
 public:
  int32_t Read(std::span<uint8_t>) override { Fail(); }
  void Write(std::span<const uint8_t>) override { Fail(); }
  void SetPosition(int64_t) override { Fail(); }
  int64_t Length() const override { Fail(); }
  void SetLength(int64_t) override { Fail(); }

  [[noreturn]] static void Fail() { throw NullReferenceError("The typed stream has no byte stream"); }
};

NoStream no_stream;

}  // namespace

IOStream::IOStream(Stream* stream, const IExternalizableFactory* factory, bool sends) : tally_(sends) {
  SetStream(stream);
  SetFactory(factory);
}

IOStream::~IOStream() = default;

void IOStream::SetFactory(const IExternalizableFactory* factory) {
  factory_ = factory;
  // The table holds codecs of the previous factory, which FindCodec would return without asking
  // the new one. Key 0 marks a free place, since ids give odd keys and no type lies at address 0.
  known_.fill({});
  ARRAY_LIMIT = factory ? factory->ArrayLimit() : DEFAULT_ARRAY_LIMIT;
  BYTES_LIMIT = factory ? factory->BytesLimit() : DEFAULT_BYTES_LIMIT;
  NESTING_LIMIT = factory ? factory->NestingLimit() : DEFAULT_NESTING_LIMIT;
  if (factory) USE_VLQ = factory->UseVLQ();
}

void IOStream::Renew(Stream* stream, const IExternalizableFactory* factory) {
  // Must precede SetFactory, which leaves the integer form alone when the factory is null; the
  // last borrower's choice would otherwise stay.
  USE_VLQ = false;
  Statistics = false;
  disposed_ = false;
  SetStream(stream);
  SetFactory(factory);
}

void IOStream::SetStream(Stream* stream) {
  _stream = stream ? stream : &no_stream;
}

Stream* IOStream::GetStream() const {
  return _stream == &no_stream ? nullptr : _stream;
}

int64_t IOStream::Position() const {
  // NoStream doesn't override Position, so a missing byte stream has to be caught here.
  if (_stream == &no_stream) NoStream::Fail();
  return _stream->Position();
}

ByteSegment IOStream::GetBufferSegment(int32_t offset, int32_t count) const {
  const auto* memory = dynamic_cast<const MemoryStream*>(_stream);
  if (!memory) throw NotImplementedError("The stream has no memory buffer");
  const ByteSegment segment{memory->GetBuffer(), offset, count};
  segment.Bytes();  // checks the range
  return segment;
}

const TypeCodec* IOStream::LookUp(const Type& type) {
  return Keep(reinterpret_cast<uintptr_t>(&type), factory_ ? factory_->GetCodec(type) : nullptr);
}

const TypeCodec* IOStream::LookUp(int32_t id) {
  return Keep(KeyOf(id), factory_ ? factory_->GetCodec(id) : nullptr);
}

const TypeCodec* IOStream::Keep(uintptr_t key, const TypeCodec* codec) {
  // Each key has one of 16 places, and a newcomer replaces what is there. Id 5 has the key 5 * 2 +
  // 1 = 11. Misses aren't kept, so the factory is asked again next time.
  if (codec) known_[PlaceOf(key)] = {key, codec};
  return codec;
}

void IOStream::CountUndecoded(int32_t route, int64_t used) {
  if (!Measures()) return;
  if (const TypeCodec* codec = FindCodec(route)) tally_.Add(codec->MessageType, used, 1);
}

void IOStream::Dispose() {
  if (disposed_) return;
  Disposing();
  disposed_ = true;  // a failure leaves it to be tried again
}

void IOStream::FailAtCount(int32_t count) const {
  // Callers come here only with a count out of range, so one within the limit must be negative:
  // with a limit of 65535, -1 ends here and 70000 below.
  if (count <= ARRAY_LIMIT) throw IOError("Collection count below zero : " + std::to_string(count));
  throw IOError("Collection overflow : " + std::to_string(count) + " > " + std::to_string(ARRAY_LIMIT));
}

}  // namespace QuarnCore::IO
