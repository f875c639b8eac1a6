#pragma once

#include "core/disposable.h"
#include "core/pools/memory_stream_pool.h"
#include "core/pools/object_pool.h"
#include "io/binary_message.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {

// Typed readers, writers and buffers of one registry, and the conversions between objects and bytes that its codecs
// share. Made for one thread, it takes no lock; else any thread may use it.
//
// Two forms: a BinaryMessage holds the body alone under the route of its type id; a byte array holds head and body.
class IOStreamPool : public Disposable {
 public:
  IOStreamPool(const IExternalizableFactory& factory, bool singleThread);

  const IExternalizableFactory& Factory() const { return factory_; }
  bool IsSingleThread() const { return own_ != nullptr; }

  // An empty buffer, or one with a copy of the bytes, at position 0.
  AutoReleaseMemoryStream AllocStream();
  AutoReleaseMemoryStream AllocStream(const ByteSegment& bytes);
  AutoReleaseMemoryStream AllocStream(const Ref<ByteArray>& bytes);
  // Over a buffer that outlives the loan.
  Loan<MemoryInputStream> AllocInputAutoRelease(MemoryStream& stream);
  Loan<MemoryOutputStream> AllocOutputAutoRelease(MemoryStream& stream);

  // Null for a route without a codec.
  Ref<Object> DecodeBinary(const BinaryMessage& bin);
  Ref<Object> DecodeBinary(const BinaryMessage& bin, const TypeCodec& codec) { return DecodeBinary(bin.buffer, codec); }
  Ref<Object> DecodeBinary(const ByteSegment& input, const TypeCodec& codec);
  // False for a route without a codec; an object that is no T is an InvalidCastError.
  template <class T>
  bool TryDecodeBinary(const BinaryMessage& input, Ref<T>& message) {
    message = Any(DecodeBinary(input)).As<Ref<T>>();
    return message != nullptr;
  }
  Ref<Object> ToSerializable(const BinaryMessage& bin) { return DecodeBinary(bin); }
  template <class T>
  Ref<T> ToSerializable(const BinaryMessage& bin) {
    Ref<T> message;
    TryDecodeBinary(bin, message);
    return message;
  }

  BinaryMessage EncodeBinary(const Object& message, const TypeCodec& codec);
  // False, and a message without route and body, for an object without a codec.
  bool TryEncodeBinary(const Object& message, BinaryMessage& binary);
  BinaryMessage ToBinary(const Object& message) {
    BinaryMessage binary;
    TryEncodeBinary(message, binary);
    return binary;
  }

  Ref<Object> FromBinaryNoHead(const Ref<ByteArray>& bytes);
  Ref<ByteArray> ToBinaryNoHead(const Ref<Object>& msg);

  // A full copy, or the object itself when it is marked to be handed on without one.
  Ref<Object> CloneSerializable(const Ref<Object>& msg);
  template <class T>
  Ref<T> CloneSerializable(const Ref<T>& msg) {
    return StaticCast<T>(CloneSerializable(Ref<Object>(msg)));
  }

 protected:
  void Disposing() override;

 private:
  struct Own {
    SingleThreadObjectPool<MemoryInputStream> input_pool;
    SingleThreadObjectPool<MemoryOutputStream> output_pool;
    SingleThreadMemoryStreamObjectPool stream_pool;
  };

  const IExternalizableFactory& factory_;
  const std::unique_ptr<Own> own_;  // of one thread; without it the pools of the process serve
};

}  // namespace QuarnCore::IO
