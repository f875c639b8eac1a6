/*
 * Frames voxel data as four letters and blocks that carry their length. A block's constructor
 * writes or reads the length, the caller handles the content, and Dispose or the destructor closes
 * the block. Both directions set the stream position, so the stream must support that.
 */
#include "voxel/terrain/voxel_io.h"

#include <array>
#include <utility>

#include "core/text/text_bytes.h"
#include "io/input_stream.h"

namespace QuarnCore::Voxel::Data::VoxelIO {
namespace {

using Letters = std::array<char, 4>;
constexpr int64_t kLengthBytes = 8;

bool TakeLetters(IO::IInputStream& input, std::string_view head) {
  const auto letters = input.GetFixed<Letters>();
  return std::string_view(letters.data(), letters.size()) == head;
}

// A scope that was not ended by hand is being left by an error, which is the one to report.
template <class Scope>
void EndQuietly(Scope& scope) {
  // Destructors are noexcept by default, so an exception that escaped through them would end the
  // program.
  try {
    scope.Dispose();
  } catch (const std::exception&) {
  }
}

}  // namespace

void PutFileHead(IO::IOutputStream& output, std::string_view head) {
  output.PutRawData(BytesOfText(head));
}

void GetFileHead(IO::IInputStream& input, std::string_view head) {
  if (!TakeLetters(input, head)) throw IOError("Bad File Head");
}

bool PeekFileHead(IO::IInputStream& input, std::string_view head) {
  const int64_t position = input.Position();
  if (input.Length() - position < int64_t{sizeof(Letters)}) return false;
  const bool found = TakeLetters(input, head);
  input.SetPosition(position);
  return found;
}

void Require(bool valid, const char* what) {
  if (!valid) throw IOError(std::string("Bad voxel data : ") + what);
}

PutHeadAction::PutHeadAction(IO::IOutputStream& output) : output_(&output), start_(output.Position()) {
  output.PutS64(0);
}

PutHeadAction::~PutHeadAction() {
  EndQuietly(*this);
}

void PutHeadAction::Dispose() {
  // Clearing the pointer first makes a second call do nothing, so the destructor does not retry a
  // Dispose that failed.
  IO::IOutputStream* output = std::exchange(output_, nullptr);
  if (!output) return;
  // The length counts its own 8 bytes: a block begun at 4 with 20 bytes of content ends at 32 and
  // stores 28.
  const int64_t end = output->Position();
  output->SetPosition(start_);
  output->PutS64(end - start_);
  output->SetPosition(end);
}

GetHeadAction::GetHeadAction(IO::IInputStream& input) : input_(&input) {
  const int64_t start = input.Position();
  const int64_t length = input.GetS64();
  Require(length >= kLengthBytes, "block length");
  input.Demand(length - kLengthBytes);
  end_ = start + length;
}

GetHeadAction::~GetHeadAction() {
  EndQuietly(*this);
}

void GetHeadAction::RequireRoom(int64_t count, int64_t bytesEach, const char* what) const {
  // Dividing the room instead of multiplying the count avoids overflow on a huge stored count.
  // With 20 bytes left and 8 for each item, 2 items pass and 3 fail.
  Require(count >= 0 && count <= (end_ - input_->Position()) / bytesEach, what);
}

void GetHeadAction::Dispose() {
  IO::IInputStream* input = std::exchange(input_, nullptr);
  if (!input) return;
  const bool fits = input->Position() <= end_;
  // The move comes before the check, so the stream stands at the block's end even when the check
  // throws.
  input->SetPosition(end_);
  Require(fits, "block length");
}

}  // namespace QuarnCore::Voxel::Data::VoxelIO
