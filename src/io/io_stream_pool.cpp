/*
 * Turns objects into bytes and back with the codecs of one factory. Each conversion borrows a
 * buffer, puts a reader or writer over it and lets that do the work; the loans end with the call.
 * The Alloc functions alone decide where loans come from: the pools in own_ when made for a single
 * thread, else those of the process.
 */
#include "io/io_stream_pool.h"

#include "core/collections/array.h"
#include "io/codec/clone_utils.h"
#include "io/io_stream_object_pool.h"

namespace QuarnCore::IO {

IOStreamPool::IOStreamPool(const IExternalizableFactory& factory, bool singleThread)
    : factory_(factory), own_(singleThread ? std::make_unique<Own>() : nullptr) {
  if (!singleThread) AsSynchronizedDisposing();
}

void IOStreamPool::Disposing() {
  // The pools of the process serve other users too, so they are left as they are.
  if (!own_) return;
  own_->input_pool.Dispose();
  own_->output_pool.Dispose();
  own_->stream_pool.Dispose();
}

AutoReleaseMemoryStream IOStreamPool::AllocStream() {
  return own_ ? own_->stream_pool.AllocAutoRelease() : MemoryStreamObjectPool::AllocAutoRelease();
}

AutoReleaseMemoryStream IOStreamPool::AllocStream(const ByteSegment& bytes) {
  auto stream = AllocStream();
  stream->Write(bytes.Bytes());
  // The write ends behind the last byte, and readers start at the current position.
  stream->SetPosition(0);
  return stream;
}

AutoReleaseMemoryStream IOStreamPool::AllocStream(const Ref<ByteArray>& bytes) {
  // A null array becomes a segment of length 0.
  return AllocStream(ByteSegment{bytes, 0, bytes ? bytes->Length() : 0});
}

Loan<MemoryInputStream> IOStreamPool::AllocInputAutoRelease(MemoryStream& stream) {
  if (!own_) return IOStreamObjectPool::AllocInputAutoRelease(&factory_, stream);
  auto input = own_->input_pool.Get();
  // Own pools hand out objects as they were last left, so renewal happens here; the process-wide
  // functions do it themselves.
  input->Renew(&stream, &factory_);
  return input;
}

Loan<MemoryOutputStream> IOStreamPool::AllocOutputAutoRelease(MemoryStream& stream) {
  if (!own_) return IOStreamObjectPool::AllocOutputAutoRelease(&factory_, stream);
  auto output = own_->output_pool.Get();
  output->Renew(&stream, &factory_);
  return output;
}

Ref<Object> IOStreamPool::DecodeBinary(const BinaryMessage& bin) {
  const TypeCodec* codec = factory_.GetCodec(bin.route);
  return codec ? DecodeBinary(bin.buffer, *codec) : nullptr;
}

Ref<Object> IOStreamPool::DecodeBinary(const ByteSegment& input, const TypeCodec& codec) {
  // The buffer is declared before the reader, so it is released after it and outlives its use,
  // also when decoding throws.
  auto stream = AllocStream(input);
  auto reader = AllocInputAutoRelease(*stream);
  auto message = codec.CreateToFill();
  reader->DecodeSerializable(codec, *message);
  return message;
}

BinaryMessage IOStreamPool::EncodeBinary(const Object& message, const TypeCodec& codec) {
  auto stream = AllocStream();
  auto writer = AllocOutputAutoRelease(*stream);
  writer->EncodeSerializable(codec, message);
  // The writer has put down the body alone, so the id goes along as the route, by which
  // DecodeBinary finds the codec again.
  return BinaryMessage::FromBuffer(codec.MessageID, *stream);
}

bool IOStreamPool::TryEncodeBinary(const Object& message, BinaryMessage& binary) {
  // Looks up the object's actual type, not the type of the caller's reference.
  const TypeCodec* codec = factory_.GetCodec(message.RuntimeType());
  binary = codec ? EncodeBinary(message, *codec) : BinaryMessage::Null();
  return codec != nullptr;
}

Ref<Object> IOStreamPool::FromBinaryNoHead(const Ref<ByteArray>& bytes) {
  auto stream = AllocStream(bytes);
  return AllocInputAutoRelease(*stream)->GetObjAny();
}

Ref<ByteArray> IOStreamPool::ToBinaryNoHead(const Ref<Object>& msg) {
  auto stream = AllocStream();
  // The writer is a temporary whose loan ends with this statement, before the bytes are copied
  // out.
  AllocOutputAutoRelease(*stream)->PutObj(msg);
  return stream->ToArray();
}

Ref<Object> IOStreamPool::CloneSerializable(const Ref<Object>& msg) {
  // A marked object comes back as the same reference, so later changes to it show on both sides.
  // Null fails the cast and goes on to Clone.
  return dynamic_cast<IRpcNoneSerializable*>(msg.get()) ? msg : CloneUtils::Clone(factory_, msg);
}

}  // namespace QuarnCore::IO
