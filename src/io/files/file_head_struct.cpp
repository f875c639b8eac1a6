#include "io/files/file_head_struct.h"

#include "io/io_util.h"

namespace QuarnCore::IO {

namespace {

void LiftLimits(IOStream& stream) {
  stream.ARRAY_LIMIT = INT32_MAX;
  stream.BYTES_LIMIT = INT32_MAX;
}

}  // namespace

void FileHeadStruct<>::Write(IOutputStream& output) const {
  IOUtil::SaveFileHeadASCII(output, Head());
  output.PutS32(Version);
  WriteContent(output, Chunk);
}

void FileHeadStruct<>::Read(IInputStream& input) {
  std::string readed;
  if (!IOUtil::TryValidateFileHeadASCII(input, Head(), readed)) {
    throw Exception("Read " + Head() + " HEAD Error : " + readed);
  }
  Version = input.GetS32();
  Chunk = ReadContent(input);
}

void FileHeadStruct<>::Save(const FileHeadStruct& chunk, IOutputStream& output) {
  LiftLimits(output);
  chunk.Write(output);
}

void FileHeadStruct<>::Save(const FileHeadStruct& chunk, Stream& stream) {
  OutputStream output(&stream, chunk.Codec());
  Save(chunk, output);
}

Ref<ByteArray> FileHeadStruct<>::Save(const FileHeadStruct& chunk) {
  MemoryStream stream;
  Save(chunk, stream);
  return stream.ToArray();
}

void FileHeadStruct<>::Save(const FileHeadStruct& chunk, const std::string& file) {
  ReplaceFile(file, [&](Stream& stream) { Save(chunk, stream); });
}

void FileHeadStruct<>::LoadInto(FileHeadStruct& chunk, IInputStream& input) {
  LiftLimits(input);
  chunk.Read(input);
}

void FileHeadStruct<>::LoadInto(FileHeadStruct& chunk, Stream& stream) {
  InputStream input(&stream, chunk.Codec());
  LoadInto(chunk, input);
}

}  // namespace QuarnCore::IO
