#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>

#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore {
template <class T>
class Array;
}

namespace QuarnCore::IO {

using ByteArray = Array<uint8_t>;

// A view of part of a shared byte array. No array means no bytes at all, which is not the same as zero bytes.
struct ByteSegment {
  Ref<ByteArray> array;
  int32_t offset = 0;
  int32_t count = 0;

  // Fails when the view lies outside its array.
  std::span<uint8_t> Bytes() const;
};

enum class SeekOrigin { Begin = 0, Current = 1, End = 2 };

// A stream of bytes with a position. Used by one thread at a time.
//
// A stream that holds the bytes around its position in memory opens a window onto them. TryTake and TryRoom then serve
// small reads and writes without a virtual call; where they give null, Read and Write do the same work.
class Stream {
 public:
  Stream() = default;
  Stream(const Stream&) = delete;
  Stream& operator=(const Stream&) = delete;
  virtual ~Stream() = default;

  // One read of at most data.size() bytes; gives their count, 0 only at the end of the stream.
  virtual int32_t Read(std::span<uint8_t> data) = 0;
  virtual void Write(std::span<const uint8_t> data) = 0;
  int64_t Position() const { return reinterpret_cast<intptr_t>(cursor_) - zero_; }
  virtual void SetPosition(int64_t value) = 0;
  virtual int64_t Length() const = 0;
  virtual void SetLength(int64_t value) = 0;
  // False where the length reads as 0 because nobody knows it. BytesLeft then tells nothing either.
  virtual bool HasLength() const { return true; }
  int64_t BytesLeft() const { return Length() - Position(); }
  virtual void Flush() {}
  virtual void Dispose() {}

  // The next `count` bytes, which are then passed; null when they are not in the window.
  [[gnu::always_inline]] const uint8_t* TryTake(size_t count) {
    const uint8_t* taken = Peek(count);
    if (taken) cursor_ += count;
    return taken;
  }
  // The same without passing them.
  [[gnu::always_inline]] const uint8_t* Peek(size_t count) const { return Window(readable_, count); }
  // Room for the next `count` bytes, which the caller fills at once; null when the window has no such room.
  [[gnu::always_inline]] uint8_t* TryRoom(size_t count) {
    uint8_t* room = PeekRoom(count);
    if (room) cursor_ += count;
    return room;
  }
  // The same for at most `count` bytes: the position follows with `Pass`, as far as the room was filled.
  [[gnu::always_inline]] uint8_t* PeekRoom(size_t count) const { return Window(writable_, count); }
  // Moves the position to a place in what `Peek` or `PeekRoom` gave.
  void Pass(const uint8_t* end) { cursor_ = const_cast<uint8_t*>(end); }

 protected:
  // Says which position the cursor stands for, whenever it or the position was moved by other means than the window.
  void MarkPosition(int64_t position) { zero_ = reinterpret_cast<intptr_t>(cursor_) - position; }

  uint8_t* cursor_ = nullptr;    // the position
  uint8_t* readable_ = nullptr;  // end of the bytes that can be taken; bytes written through the window lie behind it
  uint8_t* writable_ = nullptr;  // end of the room

 private:
  [[gnu::always_inline]] uint8_t* Window(const uint8_t* end, size_t count) const {
    if (end - cursor_ < static_cast<ptrdiff_t>(count)) return nullptr;
    if (__builtin_constant_p(count > 0) && count > 0 && !cursor_) __builtin_unreachable();  // spares a second test
    return cursor_;
  }

  int64_t zero_ = 0;  // the address that position 0 would have
};

// The system's own growable byte stream: always writable, its buffer always open to callers, usable also after Dispose.
class MemoryStream : public Stream {
 public:
  static constexpr int32_t MemStreamMaxLength = 0x7fffffff;

  MemoryStream() : MemoryStream(0) {}
  explicit MemoryStream(int32_t capacity);
  // These work in the caller's array itself.
  explicit MemoryStream(Ref<ByteArray> buffer);
  MemoryStream(Ref<ByteArray> buffer, int32_t index, int32_t count);

  int32_t Read(std::span<uint8_t> data) override;
  int32_t Read(const Ref<ByteArray>& buffer, int32_t offset, int32_t count);
  // -1 at the end.
  int32_t ReadByte();
  // The data may lie in this stream's own buffer.
  void Write(std::span<const uint8_t> data) override;
  void Write(const Ref<ByteArray>& buffer, int32_t offset, int32_t count);
  void WriteByte(uint8_t value);

  // A position past the end is allowed; a write there fills the gap with zeros.
  void SetPosition(int64_t value) override;
  bool CanRead() const { return true; }
  bool CanSeek() const { return true; }
  bool CanWrite() const { return true; }
  int64_t Length() const override { return RawLength() - origin_; }
  void SetLength(int64_t value) override;
  // Gives the new position counted from the start of the buffer.
  int64_t Seek(int64_t offset, SeekOrigin origin);

  int32_t Capacity() const { return capacity_ - origin_; }
  void SetCapacity(int32_t value);
  void Expand(int32_t count);

  // The whole buffer, also when the stream covers only a part of it. A growing stream moves to a new one.
  const Ref<ByteArray>& GetBuffer() const { return buffer_; }
  bool TryGetBuffer(ByteSegment& segment) const;
  // The bytes between the start and the end of the data.
  std::span<uint8_t> Bytes() const { return {data_ + origin_, static_cast<size_t>(Length())}; }
  Ref<ByteArray> ToArray() const;
  void WriteTo(Stream& stream) const;

 private:
  int64_t RawPosition() const { return origin_ + Position(); }
  int64_t RawLength() const { return std::max(readable_, cursor_) - data_; }
  // Sets the end of the data and the position, and opens the window unless the position lies past the end.
  void Place(int64_t length, int64_t position);
  void SetStorage(int64_t size);
  bool Grow(int64_t end);

  Ref<ByteArray> buffer_;
  uint8_t* data_ = nullptr;  // the first byte of the buffer
  int32_t origin_ = 0;       // where the stream's data begins in the buffer
  int32_t capacity_ = 0;
};

namespace IOUtil {

// These deliver exactly the bytes asked for, or fail with EOFException "EOF of stream".
void ReadToEnd(Stream& input, std::span<uint8_t> data);
void ReadToEnd(Stream& input, const Ref<ByteArray>& data, int32_t offset, int32_t count);
// Makes no more room than the stream can fill.
Ref<ByteArray> ReadExpect(Stream& input, int32_t count);
uint8_t TryReadByte(Stream& input);

void WriteToEnd(Stream& output, const Ref<ByteArray>& data, int32_t offset, int32_t count);

// The content of a memory stream, or a range of its buffer: a copy, or a view that shares the buffer.
ByteSegment ToArraySegment(const MemoryStream& stream, bool copy);
ByteSegment ToArraySegment(const MemoryStream& stream, int32_t offset, int32_t length, bool copy);

[[noreturn]] void FailAtEnd();

}  // namespace IOUtil

}  // namespace QuarnCore::IO
