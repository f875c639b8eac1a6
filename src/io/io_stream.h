#pragma once

#include <array>
#include <atomic>
#include <cstdint>

#include "core/memory_stream.h"
#include "io/message_statistics.h"

namespace QuarnCore {
class Type;
}

namespace QuarnCore::IO {

class IExternalizableFactory;
class TypeCodec;

// What typed writers and readers share: the byte stream below, the limits that guard against damaged and hostile
// bytes, and the registry that names types. Used by one thread at a time.
class IOStream {
 public:
  static constexpr int32_t NULL_MESSAGE_CODE = -1;    // heads a null object
  static constexpr int32_t INVALID_MESSAGE_CODE = 0;  // heads an object whose type has no id; its name follows

  // What streams without a factory and new factories start from.
  static inline int32_t DEFAULT_ARRAY_LIMIT = 65535;
  static inline int32_t DEFAULT_BYTES_LIMIT = 10485760;
  static inline int32_t DEFAULT_NESTING_LIMIT = 500;
  // The master switch of the statistics; each stream has its own besides.
  static inline std::atomic<bool> EnableStatistics = true;

  IOStream(const IOStream&) = delete;
  IOStream& operator=(const IOStream&) = delete;
  virtual ~IOStream();

  int32_t ARRAY_LIMIT = 0;    // most elements of a collection
  int32_t BYTES_LIMIT = 0;    // longest byte block
  int32_t NESTING_LIMIT = 0;  // most objects, lists and maps inside one another
  bool USE_VLQ = false;       // whether the variable-length operations write groups of 7 bits, or fixed widths
  bool Statistics = false;

  const IExternalizableFactory* Factory() const { return factory_; }
  // Takes over the factory's limits and integer form. None restores the default limits and keeps the integer form.
  void SetFactory(const IExternalizableFactory* factory);

  // Null when there is none.
  Stream* GetStream() const;
  int64_t Position() const { return _stream->Position(); }
  void SetPosition(int64_t value) { _stream->SetPosition(value); }
  int64_t Length() const { return _stream->Length(); }
  // A view of the memory stream's whole buffer, `offset` counted from its start. Other byte streams have none.
  ByteSegment GetBufferSegment(int32_t offset, int32_t count) const;

  // Releases the byte stream if this stream owns it. Later calls do nothing.
  void Dispose();

 protected:
  IOStream(Stream* stream, const IExternalizableFactory* factory, bool sends);
  virtual void Disposing() {}

  // Null detaches; every use then fails until another stream is set.
  void SetStream(Stream* stream);
  // Starts anew over another byte stream, with every setting as the factory has it. For streams that pools lend.
  void Renew(Stream* stream, const IExternalizableFactory* factory);

  // What stands around the body of every object, list and map that travels as one: the bound on nesting, and the
  // measure of its bytes while both statistics switches are on.
  class BodyScope {
   public:
    explicit BodyScope(IOStream& stream) : stream_(stream) {
      if (stream_.depth_ >= stream_.NESTING_LIMIT) stream_.FailAtDepth();
      // The switches are read once for a message, whatever it holds.
      if (stream_.depth_++ == 0) {
        stream_.measures_ = stream_.Statistics && EnableStatistics.load(std::memory_order_relaxed);
      }
      if (stream_.measures_) start_ = stream_._stream->Here();
    }
    ~BodyScope() { --stream_.depth_; }
    BodyScope(const BodyScope&) = delete;
    BodyScope& operator=(const BodyScope&) = delete;

    bool IsMeasured() const { return start_ >= 0; }
    // Counts the body, or the `count` bodies, once they are complete.
    void Done(const Type& type, int32_t count = 1) {
      if (IsMeasured()) stream_.tally_.Add(type, stream_._stream->Here() - start_, count);
    }

   private:
    IOStream& stream_;
    int64_t start_ = -1;
  };

  // The codec with an id that the factory holds; null when there is none.
  const TypeCodec* FindCodec(const Type& type) {
    const auto key = reinterpret_cast<uintptr_t>(&type);
    const Known& known = known_[PlaceOf(key)];
    return known.key == key ? known.codec : LookUp(type);
  }
  const TypeCodec* FindCodec(int32_t id) {
    const uintptr_t key = KeyOf(id);
    const Known& known = known_[PlaceOf(key)];
    return known.key == key ? known.codec : LookUp(id);
  }

  Stream* _stream;  // never null

 private:
  [[noreturn]] void FailAtDepth();

  // The codecs found lately, by the address of the type or by the id: a message holds few types many times.
  struct Known {
    uintptr_t key = 0;
    const TypeCodec* codec = nullptr;
  };
  // Odd, which no address of a type is.
  static uintptr_t KeyOf(int32_t id) { return uintptr_t{static_cast<uint32_t>(id)} << 1 | 1; }
  static size_t PlaceOf(uintptr_t key) { return (key * 0x9E3779B97F4A7C15u) >> 60; }
  const TypeCodec* LookUp(const Type& type);
  const TypeCodec* LookUp(int32_t id);
  const TypeCodec* Keep(uintptr_t key, const TypeCodec* codec);

  const IExternalizableFactory* factory_ = nullptr;
  std::array<Known, 16> known_;
  StatisticsTally tally_;
  int32_t depth_ = 0;
  bool measures_ = false;
  bool disposed_ = false;
};

}  // namespace QuarnCore::IO
