#pragma once

#include <cstdint>
#include <string_view>

namespace QuarnCore::IO {
class IInputStream;
class IOutputStream;
}  // namespace QuarnCore::IO

// What the voxel files are made of: four letters, then a block that begins with its own length in 8 bytes.
namespace QuarnCore::Voxel::Data::VoxelIO {

void PutFileHead(IO::IOutputStream& output, std::string_view head);
// Fails with "Bad File Head" at other letters.
void GetFileHead(IO::IInputStream& input, std::string_view head);
// Whether these letters come next. The position stays.
bool PeekFileHead(IO::IInputStream& input, std::string_view head);

// Fails with an IOError that names what is wrong with a stored value.
void Require(bool valid, const char* what);

// A block being written. Its length is filled in when the scope ends.
class [[nodiscard]] PutHeadAction {
 public:
  explicit PutHeadAction(IO::IOutputStream& output);
  PutHeadAction(const PutHeadAction&) = delete;
  PutHeadAction& operator=(const PutHeadAction&) = delete;
  ~PutHeadAction();

  // Ends it now; only this way tells of a failure.
  void Dispose();

 private:
  IO::IOutputStream* output_;
  const int64_t start_;
};

// A block being read, which lies inside the stream. When the scope ends the stream moves to the end of the block, so a
// reader passes what a newer writer has added.
class [[nodiscard]] GetHeadAction {
 public:
  explicit GetHeadAction(IO::IInputStream& input);
  GetHeadAction(const GetHeadAction&) = delete;
  GetHeadAction& operator=(const GetHeadAction&) = delete;
  ~GetHeadAction();

  // Fails unless the rest of the block can hold so many items of at least that many bytes.
  void RequireRoom(int64_t count, int64_t bytesEach, const char* what) const;
  // Ends it now, and fails when more was read than the block holds.
  void Dispose();

 private:
  IO::IInputStream* input_;
  int64_t end_;
};

inline PutHeadAction BeginPutHeadLength(IO::IOutputStream& output) {
  return PutHeadAction(output);
}
inline GetHeadAction BeginGetHeadLength(IO::IInputStream& input) {
  return GetHeadAction(input);
}

}  // namespace QuarnCore::Voxel::Data::VoxelIO
