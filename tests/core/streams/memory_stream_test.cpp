/*
 * Checks the in-memory stream, its task-returning wrappers and the IOUtil helpers that read from
 * it or expose its buffer. The tests mostly fill an array with its own indices, move the single
 * stream position by reads, writes and seeks, and then compare the content with literal bytes. An
 * expected byte therefore also tells which offset it came from. Errors are compared by type and by
 * exact message, so a changed text breaks these tests.
 */
#include "core/streams/memory_stream.h"

#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "core/collections/array.h"
#include "core/streams/memory_stream_async.h"

namespace QuarnCore::IO {
namespace {

// Copies the whole content from its start, wherever the position stands, and leaves the position
// alone.
std::vector<uint8_t> Content(const MemoryStream& stream) {
  return {stream.Bytes().begin(), stream.Bytes().end()};
}

// Each byte equals its index; the cast wraps from 256 on, so larger counts would repeat values.
Ref<ByteArray> Numbered(int32_t count) {
  auto array = New<ByteArray>(count);
  for (int32_t i = 0; i < count; ++i) array->begin()[i] = static_cast<uint8_t>(i);
  return array;
}

// Catches Error and types derived from it. Another exception type passes through and fails the
// calling test, while a missing error is recorded and the test goes on.
template <class Error>
void ExpectError(const char* message, const std::function<void()>& act) {
  try {
    act();
    ADD_FAILURE() << "no error: " << message;
  } catch (const Error& error) {
    EXPECT_EQ(error.Message(), message);
  }
}

// Gives one byte a read, however many are asked for.
class Dripping : public MemoryStream {
 public:
  using MemoryStream::MemoryStream;
  int32_t Read(std::span<uint8_t> data) override {
    // The minimum keeps an empty request empty; taking the first byte of an empty span would be
    // undefined.
    return MemoryStream::Read(data.first(std::min<size_t>(1, data.size())));
  }
};

// The lengths reached are 1, 257 and 513, each one past the former capacity, so the buffer goes
// 256, 512, 1024. The last write needs 513 + 5000 = 5513 bytes, more than twice 1024, and gets
// exactly that.
TEST(MemoryStream, GrowsByDoubling) {
  MemoryStream stream;
  for (const auto& [count, capacity] : {std::pair{1, 256}, {256, 512}, {256, 1024}}) {
    for (int i = 0; i < count; ++i) stream.WriteByte(7);
    EXPECT_EQ(stream.Capacity(), capacity);
  }
  stream.Write(std::vector<uint8_t>(5000));
  EXPECT_EQ(stream.Capacity(), 5513);
}

// Shrinking to 2 leaves old 0xff bytes in the buffer, so growing to 4 has to clear bytes 2 and 3.
// A position beyond the end is allowed: reading there gives -1, and writing at 6 zeroes the gap at
// 4 and 5. Cutting the length to 0 pulls the position back but keeps the capacity.
TEST(MemoryStream, GapsAndNewLengthsReadAsZero) {
  MemoryStream stream;
  stream.Write(std::vector<uint8_t>(8, 0xff));
  stream.SetLength(2);
  stream.SetLength(4);
  stream.SetPosition(6);
  EXPECT_EQ(stream.Length(), 4);
  EXPECT_EQ(stream.ReadByte(), -1);
  stream.WriteByte(1);
  EXPECT_EQ(Content(stream), (std::vector<uint8_t>{0xff, 0xff, 0, 0, 0, 0, 1}));
  stream.SetLength(0);
  EXPECT_EQ(stream.Position(), 0);
  EXPECT_EQ(stream.Capacity(), 256);
}

// TryRoom gives null on a new stream because it has no capacity yet; after the first write there
// is room, and the call moves both position and length. TryTake(2) from position 1 covers the
// bytes 2 and 3, so the next ReadByte gives 4.
TEST(MemoryStream, WindowAndCallsShareOnePosition) {
  MemoryStream stream;
  EXPECT_EQ(stream.TryRoom(1), nullptr);
  stream.Write(std::vector<uint8_t>{1, 2, 3});
  *stream.TryRoom(1) = 4;
  EXPECT_EQ(stream.Length(), 4);
  EXPECT_EQ(stream.TryTake(1), nullptr);
  stream.SetPosition(1);
  EXPECT_EQ(*stream.TryTake(2), 2);
  EXPECT_EQ(stream.ReadByte(), 4);
  stream.SetPosition(0);
  stream.WriteByte(9);
  EXPECT_EQ(Content(stream), (std::vector<uint8_t>{9, 2, 3, 4}));
}

// The stream sees array elements 2 to 4 as its positions 0 to 2, so the write at position 1 lands
// in element 3.
TEST(MemoryStream, WorksInTheCallersArray) {
  auto array = Numbered(10);
  MemoryStream stream(array, 2, 3);
  EXPECT_EQ(stream.GetBuffer(), array);
  EXPECT_EQ(stream.Position(), 0);
  EXPECT_EQ(stream.ReadByte(), 2);
  stream.WriteByte(77);
  EXPECT_EQ(array->begin()[3], 77);
  stream.SetCapacity(6);
  EXPECT_EQ(Content(stream), (std::vector<uint8_t>{2, 77, 4}));
  EXPECT_EQ(stream.Capacity(), 6);
  stream.SetPosition(3);
  stream.Write(stream.Bytes());  // a source in its own buffer, which is replaced meanwhile
  // The first write filled the capacity of 6 exactly; this one needs 12, so the buffer changes
  // while the source still lies in the old one.
  stream.Write(stream.Bytes());
  EXPECT_EQ(Content(stream), (std::vector<uint8_t>{2, 77, 4, 2, 77, 4, 2, 77, 4, 2, 77, 4}));
}

TEST(MemoryStream, RefusesWithFixedTexts) {
  MemoryStream stream(Numbered(4));
  stream.SetPosition(3);
  ExpectError<IOError>("SR.IO_SeekBeforeBegin", [&] { stream.Seek(-1, SeekOrigin::Begin); });
  ExpectError<IOError>("SR.IO_SeekBeforeBegin", [&] { stream.Seek(INT64_MIN, SeekOrigin::End); });
  ExpectError<ArgumentError>("SR.Argument_InvalidSeekOrigin", [&] { stream.Seek(0, static_cast<SeekOrigin>(3)); });
  ExpectError<ArgumentOutOfRangeError>("SR.ArgumentOutOfRange_SmallCapacity", [&] { stream.SetCapacity(3); });
  ExpectError<ArgumentOutOfRangeError>("SR.ArgumentOutOfRange_StreamLength", [&] { stream.SetLength(-1); });
  ExpectError<ArgumentOutOfRangeError>("SR.ArgumentOutOfRange_NeedNonNegNum", [&] { stream.SetPosition(-1); });
  ExpectError<ArgumentOutOfRangeError>("SR.ArgumentOutOfRange_NegativeCapacity", [] { MemoryStream(-1); });
  ExpectError<ArgumentNullError>("SR.ArgumentNull_Buffer", [] { MemoryStream{Ref<ByteArray>()}; });
  ExpectError<ArgumentError>("SR.Argument_InvalidOffLen", [&] { stream.Write(Numbered(4), 2, 3); });
  // None of the refused calls may have moved the position.
  EXPECT_EQ(stream.Position(), 3);
  EXPECT_EQ(stream.Seek(-2, SeekOrigin::End), 2);
  // Setting the position to the limit is accepted; the write that would go past it is what fails.
  stream.SetPosition(MemoryStream::MemStreamMaxLength);
  ExpectError<IOError>("SR.IO_StreamTooLong", [&] { stream.WriteByte(1); });
}

// The read leaves the position at 2, and the refused write (offset 1 plus count 2 in an array of
// 2) does not move it. The copy therefore starts at byte 2 and leaves the source at its end.
TEST(MemoryStream, TasksAreCompleteAtOnce) {
  MemoryStream stream(Numbered(5));
  auto target = New<ByteArray>(2);
  EXPECT_EQ(ReadAsync(stream, target, 0, 2).get(), 2);
  EXPECT_THROW(WriteAsync(stream, target, 1, 2).get(), ArgumentError);
  std::stop_source stop;
  stop.request_stop();
  EXPECT_THROW(FlushAsync(stream, stop.get_token()).get(), OperationCanceledError);
  MemoryStream copy;
  CopyToAsync(stream, copy).get();
  EXPECT_EQ(Content(copy), (std::vector<uint8_t>{2, 3, 4}));
  EXPECT_EQ(stream.Position(), 5);
}

// A short read must be repeated until the target is full. Here three one-byte reads succeed and
// the fourth finds the end, so the error leaves 0, 1, 2 in the target. Asking for 0 bytes at the
// end is no error.
TEST(IOUtil, ReadsExactlyOrFails) {
  Dripping source(Numbered(3));
  std::vector<uint8_t> target(4);
  ExpectError<EOFException>("EOF of stream", [&] { IOUtil::ReadToEnd(source, target); });
  EXPECT_EQ(target, (std::vector<uint8_t>{0, 1, 2, 0}));
  EXPECT_EQ(IOUtil::ReadExpect(source, 0)->Count(), 0);
  ExpectError<EOFException>("EOF of stream", [&] { IOUtil::TryReadByte(source); });
  source.SetPosition(1);
  EXPECT_EQ(IOUtil::ReadExpect(source, 2)->begin()[1], 2);
}

// A shared segment shows later writes to the buffer, a copy keeps what it took. For a stream on
// part of an array, both forms must start at the stream's own first byte, here 2, not at the
// array's.
TEST(IOUtil, SegmentsShareOrCopy) {
  MemoryStream stream(Numbered(5));
  const auto shared = IOUtil::ToArraySegment(stream, false);
  const auto copy = IOUtil::ToArraySegment(stream, 1, 3, true);
  EXPECT_EQ(shared.array, stream.GetBuffer());
  EXPECT_EQ(shared.count, 5);
  stream.GetBuffer()->begin()[1] = 99;
  EXPECT_EQ(shared.Bytes()[1], 99);
  EXPECT_EQ(copy.Bytes().size(), 3u);
  EXPECT_EQ(copy.Bytes()[0], 1);
  EXPECT_THROW(IOUtil::ToArraySegment(stream, 3, 3, true), ArgumentError);
  const MemoryStream part(Numbered(5), 2, 3);
  for (const bool copied : {false, true}) EXPECT_EQ(IOUtil::ToArraySegment(part, copied).Bytes()[0], 2);
}

}  // namespace
}  // namespace QuarnCore::IO
