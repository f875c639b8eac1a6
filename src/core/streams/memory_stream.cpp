#include "core/streams/memory_stream.h"

#include <cstring>

#include "core/collections/array.h"
#include "core/streams/stream_ext.h"

namespace QuarnCore::IO {

namespace {

constexpr int64_t kMaxLength = MemoryStream::MemStreamMaxLength;

void CheckRange(const Ref<ByteArray>& buffer, int32_t offset, int32_t count) {
  if (!buffer) throw ArgumentNullError("SR.ArgumentNull_Buffer");
  if (offset < 0 || count < 0) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_NeedNonNegNum");
  if (count > buffer->Count() - offset) throw ArgumentError("SR.Argument_InvalidOffLen");
}

std::span<uint8_t> Range(const Ref<ByteArray>& buffer, int32_t offset, int32_t count) {
  CheckRange(buffer, offset, count);
  return {buffer->begin() + offset, static_cast<size_t>(count)};
}

Ref<ByteArray> CopyOf(std::span<const uint8_t> bytes) {
  auto copy = New<ByteArray>(static_cast<int32_t>(bytes.size()));
  if (!bytes.empty()) std::memcpy(copy->begin(), bytes.data(), bytes.size());
  return copy;
}

}  // namespace

std::span<uint8_t> ByteSegment::Bytes() const {
  if (!array) return {};
  return Range(array, offset, count);
}

MemoryStream::MemoryStream(int32_t capacity) {
  if (capacity < 0) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_NegativeCapacity");
  SetStorage(capacity);
}

MemoryStream::MemoryStream(Ref<ByteArray> buffer) {
  if (!buffer) throw ArgumentNullError("SR.ArgumentNull_Buffer");
  buffer_ = std::move(buffer);
  data_ = buffer_->begin();
  capacity_ = buffer_->Count();
  Place(capacity_, 0);
}

MemoryStream::MemoryStream(Ref<ByteArray> buffer, int32_t index, int32_t count) {
  CheckRange(buffer, index, count);
  buffer_ = std::move(buffer);
  data_ = buffer_->begin();
  origin_ = index;
  capacity_ = index + count;
  Place(capacity_, index);
}

void MemoryStream::Place(int64_t length, int64_t position) {
  readable_ = data_ + length;
  const bool inside = position <= length;
  cursor_ = inside ? data_ + position : readable_;
  writable_ = inside ? data_ + capacity_ : readable_;
  MarkPosition(position - origin_);
}

void MemoryStream::SetStorage(int64_t size) {
  const int64_t length = RawLength();
  const int64_t position = RawPosition();
  auto buffer = New<ByteArray>(static_cast<int32_t>(size));
  if (length > 0) std::memcpy(buffer->begin(), data_, length);
  buffer_ = std::move(buffer);
  data_ = buffer_->begin();
  capacity_ = static_cast<int32_t>(size);
  Place(length, position);
}

bool MemoryStream::Grow(int64_t end) {
  if (end > kMaxLength) throw IOError("SR.IO_StreamTooLong");
  if (end <= capacity_) return false;
  SetStorage(std::max({end, int64_t{256}, std::min(2 * int64_t{capacity_}, kMaxLength)}));
  return true;
}

int32_t MemoryStream::Read(std::span<uint8_t> data) {
  const int64_t left = RawLength() - RawPosition();
  if (left <= 0 || data.empty()) return 0;
  const auto count = std::min(data.size(), static_cast<size_t>(left));
  std::memmove(data.data(), TryTake(count), count);
  return static_cast<int32_t>(count);
}

int32_t MemoryStream::Read(const Ref<ByteArray>& buffer, int32_t offset, int32_t count) {
  return Read(Range(buffer, offset, count));
}

int32_t MemoryStream::ReadByte() {
  const uint8_t* taken = TryTake(1);
  return taken ? *taken : -1;
}

void MemoryStream::Write(std::span<const uint8_t> data) {
  const int64_t position = RawPosition();
  const int64_t length = RawLength();
  const int64_t end = position + static_cast<int64_t>(data.size());
  const Ref<ByteArray> source_may_be_here = end > capacity_ ? buffer_ : nullptr;
  const bool fresh = Grow(end);
  if (!fresh && position > length) std::memset(data_ + length, 0, position - length);
  if (!data.empty()) std::memmove(data_ + position, data.data(), data.size());
  Place(std::max(length, end), end);
}

void MemoryStream::Write(const Ref<ByteArray>& buffer, int32_t offset, int32_t count) {
  Write(Range(buffer, offset, count));
}

void MemoryStream::WriteByte(uint8_t value) {
  if (uint8_t* room = TryRoom(1)) {
    *room = value;
  } else {
    Write({&value, 1});
  }
}

void MemoryStream::SetPosition(int64_t value) {
  if (value < 0) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_NeedNonNegNum");
  if (value > kMaxLength) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_StreamLength");
  Place(RawLength(), origin_ + value);
}

void MemoryStream::SetLength(int64_t value) {
  if (value < 0 || value > kMaxLength - origin_) {
    throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_StreamLength");
  }
  const int64_t length = RawLength();
  const int64_t end = origin_ + value;
  if (!Grow(end) && end > length) std::memset(data_ + length, 0, end - length);
  Place(end, std::min(RawPosition(), end));
}

int64_t MemoryStream::Seek(int64_t offset, SeekOrigin origin) {
  if (offset > kMaxLength) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_StreamLength");
  int64_t base = 0;
  switch (origin) {
    case SeekOrigin::Begin:
      base = origin_;
      break;
    case SeekOrigin::Current:
      base = RawPosition();
      break;
    case SeekOrigin::End:
      base = RawLength();
      break;
    default:
      throw ArgumentError("SR.Argument_InvalidSeekOrigin");
  }
  if (offset < origin_ - base) throw IOError("SR.IO_SeekBeforeBegin");
  SetPosition(base + offset - origin_);
  return RawPosition();
}

void MemoryStream::SetCapacity(int32_t value) {
  if (value < Length()) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_SmallCapacity");
  if (value != Capacity()) SetStorage(int64_t{origin_} + value);
}

void MemoryStream::Expand(int32_t count) {
  const int64_t needed = Position() + count;
  if (needed > kMaxLength) throw IOError("SR.IO_StreamTooLong");
  SetCapacity(std::max(Capacity(), static_cast<int32_t>(needed)));
}

bool MemoryStream::TryGetBuffer(ByteSegment& segment) const {
  segment = {buffer_, origin_, static_cast<int32_t>(Length())};
  return true;
}

Ref<ByteArray> MemoryStream::ToArray() const {
  return CopyOf(Bytes());
}

void MemoryStream::WriteTo(Stream& stream) const {
  stream.Write(Bytes());
}

namespace IOUtil {

void FailAtEnd() {
  throw EOFException("EOF of stream");
}

void ReadToEnd(Stream& input, std::span<uint8_t> data) {
  while (!data.empty()) {
    const int32_t count = StreamExt::Read(input, data);
    if (count == 0) FailAtEnd();
    data = data.subspan(count);
  }
}

void ReadToEnd(Stream& input, const Ref<ByteArray>& data, int32_t offset, int32_t count) {
  if (count != 0) ReadToEnd(input, Range(data, offset, count));
}

// The count may be a lie, so room is made as the bytes arrive.
static Ref<ByteArray> ReadPieces(Stream& input, int32_t count) {
  MemoryStream arrived;
  uint8_t piece[16384];
  while (arrived.Length() < count) {
    const auto next = std::span(piece).first(std::min<int64_t>(sizeof piece, count - arrived.Length()));
    ReadToEnd(input, next);
    arrived.Write(next);
  }
  return arrived.ToArray();
}

Ref<ByteArray> ReadExpect(Stream& input, int32_t count) {
  if (count < 0) throw ArgumentOutOfRangeError("SR.ArgumentOutOfRange_NeedNonNegNum");
  if (!input.HasLength()) return ReadPieces(input, count);
  if (count > input.BytesLeft()) FailAtEnd();
  auto data = New<ByteArray>(count);
  ReadToEnd(input, data, 0, count);
  return data;
}

uint8_t TryReadByte(Stream& input) {
  if (const uint8_t* taken = input.TryTake(1)) return *taken;
  uint8_t value = 0;
  ReadToEnd(input, {&value, 1});
  return value;
}

void WriteToEnd(Stream& output, const Ref<ByteArray>& data, int32_t offset, int32_t count) {
  output.Write(Range(data, offset, count));
}

ByteSegment ToArraySegment(const MemoryStream& stream, bool copy) {
  ByteSegment view;
  stream.TryGetBuffer(view);
  return copy ? ByteSegment{stream.ToArray(), 0, view.count} : view;
}

ByteSegment ToArraySegment(const MemoryStream& stream, int32_t offset, int32_t length, bool copy) {
  const ByteSegment view{stream.GetBuffer(), offset, length};
  return copy ? ByteSegment{CopyOf(view.Bytes()), 0, length} : view;
}

}  // namespace IOUtil

}  // namespace QuarnCore::IO
