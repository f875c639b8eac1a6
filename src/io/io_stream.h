#pragma once

#include <array>
#include <atomic>
#include <cstdint>

#include "core/nesting.h"
#include "core/streams/memory_stream.h"
#include "io/registry/message_statistics.h"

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
  static inline int32_t DEFAULT_NESTING_LIMIT = kMostNested;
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
  int64_t Position() const;
  void SetPosition(int64_t value) { _stream->SetPosition(value); }
  int64_t Length() const { return _stream->Length(); }
  // A view of the memory stream's whole buffer, `offset` counted from its start. Other byte streams have none.
  ByteSegment GetBufferSegment(int32_t offset, int32_t count) const;

  // Around the body of every object, list and map that travels as one, also by those who write or read a body by hand.
  // It bounds how deep they nest, and the outermost one begins a new count of what packed data unfolds to. The scopes
  // are compiled in everywhere, or their members would live in memory for the sake of the way that a failure takes.
  class NestingScope : NestingLevel<IOError> {
   public:
    [[gnu::always_inline]] explicit NestingScope(IOStream& stream)
        : NestingLevel(stream.depth_, stream.NESTING_LIMIT), stream_(stream) {
      if (stream.depth_ == 1) stream.unfolded_ = 0;
    }

   protected:
    IOStream& stream_;
  };

  // Releases the byte stream if this stream owns it. Later calls do nothing.
  void Dispose();

 protected:
  IOStream(Stream* stream, const IExternalizableFactory* factory, bool sends);
  virtual void Disposing() {}

  // Null detaches; every use then fails until another stream is set.
  void SetStream(Stream* stream);
  // Starts anew over another byte stream, with every setting as the factory has it. For streams that pools lend.
  void Renew(Stream* stream, const IExternalizableFactory* factory);

  // A NestingScope around bodies of one type that follow one another, each behind `kHead` bytes that don't count. While
  // both statistics switches are on, those that were reported as done are counted at the end, also when a later one
  // fails.
  template <int32_t kHead>
  class BodiesScope : NestingScope {
   public:
    [[gnu::always_inline]] BodiesScope(IOStream& stream, const Type& type) : NestingScope(stream) {
      if (!stream.Measures()) return;
      counters_ = &stream.tally_.Of(type);
      end_ = start_ = stream._stream->Position();
    }
    [[gnu::always_inline]] ~BodiesScope() {
      if (counters_) counters_->Add(end_ - start_ - count_ * kHead, static_cast<int32_t>(count_));
    }
    [[gnu::always_inline]] void Done(int64_t count = 1) {
      count_ += count;
      if (counters_) end_ = stream_._stream->Position();
    }

   private:
    StatisticsTally::Entry* counters_ = nullptr;
    int64_t start_ = 0;
    int64_t end_ = 0;
    int64_t count_ = 0;
  };
  static constexpr int32_t kHeadSize = 4;
  using BodyScope = BodiesScope<0>;
  using HeadedScope = BodiesScope<kHeadSize>;

  // How many bytes packed data has unfolded to in the outermost scope. Whoever unfolds more adds to it.
  int64_t& Unfolded() {
    if (depth_ == 0) unfolded_ = 0;
    return unfolded_;
  }

  // For the count of a collection that lies above the limit, or below that of none.
  [[noreturn]] void FailAtCount(int32_t count) const;
  // Counts the body of a message that stays undecoded, if its route names a type.
  void CountUndecoded(int32_t route, int64_t used);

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
  // Game traffic is measured, so that is the way to keep straight.
  [[gnu::always_inline]] bool Measures() const {
    return __builtin_expect(Statistics, true) &&
           __builtin_expect(EnableStatistics.load(std::memory_order_relaxed), true);
  }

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
  int64_t unfolded_ = 0;
  bool disposed_ = false;
};

}  // namespace QuarnCore::IO
