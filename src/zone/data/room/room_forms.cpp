/*
 * Writes and reads an object as a block with its byte length in front. Put learns the length only
 * after writing the object, then goes back to fill it in; Read uses it to find the end of the
 * block, whatever the object itself consumed.
 */
#include "zone/data/room/room_forms.h"

namespace QuarnCore::IO::WireAs {

namespace {

void CheckBoxSize(const IOStream& stream, int64_t size) {
  // Sizes come in as 64 bits, so Put can test them before narrowing to the 32-bit length.
  if (size > stream.BYTES_LIMIT) throw IOError("Bytes overflow : " + std::to_string(size));
}

}  // namespace

void Boxed::Put(IOutputStream& output, const Ref<IExternalizable>& value) {
  const int64_t head = output.Position();
  // The 0 holds the place of the length until the object has been written.
  output.PutS32(0);
  const int64_t start = output.Position();
  output.PutExt(value);
  const int64_t end = output.Position();
  // A position that did not move means the stream doesn't track positions, so the length could not
  // be filled in.
  if (end == start) throw NotImplementedError("An encoding without positions has no form for a block of an object");
  CheckBoxSize(output, end - start);
  output.SetPosition(head);
  output.PutS32(static_cast<int32_t>(end - start));
  // Without this step the next write would land on the object just written.
  output.SetPosition(end);
}

Ref<IExternalizable> Boxed::Read(IInputStream& input) {
  const int32_t size = input.GetS32();
  // Zero and negative lengths both mean no object.
  if (size < 1) return nullptr;
  CheckBoxSize(input, size);
  input.Demand(size);
  const int64_t end = input.Position() + size;
  Ref<IExternalizable> value = input.GetExtAny();
  // With a length of 20 read and the position at 104, the block ends at 124. An object that stops
  // at 118 has its last 6 bytes skipped; one that runs to 130 fails.
  if (input.Position() > end) IOUtil::FailAtEnd();
  input.SetPosition(end);
  return value;
}

}  // namespace QuarnCore::IO::WireAs
