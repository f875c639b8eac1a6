#pragma once

#include <string>

#include "io/files/file_stream.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {

template <class T = void>
class FileHeadStruct;

// A kind of file: letters in front, a version, and one content object. The collection and byte limits of the streams
// it is saved to and loaded from are lifted and stay so.
template <>
class FileHeadStruct<> {
 public:
  virtual ~FileHeadStruct() = default;

  int32_t Version = 0;
  Any Chunk;

  void Write(IOutputStream& output) const;
  // Fails, and changes nothing, when the file begins with other letters.
  void Read(IInputStream& input);

  static void Save(const FileHeadStruct& chunk, IOutputStream& output);
  static void Save(const FileHeadStruct& chunk, Stream& stream);
  static Ref<ByteArray> Save(const FileHeadStruct& chunk);
  // The file at the path is replaced when the new one is whole.
  static void Save(const FileHeadStruct& chunk, const std::string& file);

  template <class FT>
  static FT Load(IInputStream& input) {
    FT chunk;
    LoadInto(chunk, input);
    return chunk;
  }
  template <class FT>
  static FT Load(Stream& stream) {
    FT chunk;
    LoadInto(chunk, stream);
    return chunk;
  }
  template <class FT>
  static FT Load(const Ref<ByteArray>& bytes) {
    MemoryStream stream(bytes);
    return Load<FT>(static_cast<Stream&>(stream));
  }
  template <class FT>
  static FT Load(const std::string& file) {
    FileStream stream(file, FileStream::Access::Read);
    return Load<FT>(static_cast<Stream&>(stream));
  }

 protected:
  // The registry of the content's types.
  virtual const IExternalizableFactory* Codec() const = 0;
  virtual std::string Head() const = 0;
  virtual Any ReadContent(IInputStream& input) = 0;
  virtual void WriteContent(IOutputStream& output, const Any& content) const = 0;

 private:
  static void LoadInto(FileHeadStruct& chunk, IInputStream& input);
  static void LoadInto(FileHeadStruct& chunk, Stream& stream);
};

// With a content of one class.
template <class T>
class FileHeadStruct : public FileHeadStruct<> {
 public:
  // A content of another class is an InvalidCastError.
  Ref<T> GetChunk() const { return Chunk.As<Ref<T>>(); }
  void SetChunk(const Ref<T>& value) { Chunk = value; }

 protected:
  virtual void WriteTContent(IOutputStream& output, const Ref<T>& content) const = 0;
  virtual Ref<T> ReadTContent(IInputStream& input) = 0;

 private:
  Any ReadContent(IInputStream& input) final { return ReadTContent(input); }
  void WriteContent(IOutputStream& output, const Any& content) const final {
    WriteTContent(output, content.As<Ref<T>>());
  }
};

// With a content that writes itself.
template <class T>
class ExternalizableFileHeadStruct : public FileHeadStruct<T> {
 protected:
  void WriteTContent(IOutputStream& output, const Ref<T>& content) const override { output.PutExt(content); }
  Ref<T> ReadTContent(IInputStream& input) override { return input.GetExt<T>(); }
};

}  // namespace QuarnCore::IO
