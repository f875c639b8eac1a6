#pragma once

#include "io/encodings/windowless_stream.h"
#include "io/input_stream.h"
#include "io/output_stream.h"

// A second binary encoding. Numbers and byte blocks are those of the usual one; a text is an unsigned 16-bit count and
// that many bytes of UTF-8, and none travels as the empty text. Variable-length integers and memory images are a
// NotImplementedError, and so is all that needs them: collections, dates and time spans.
//
// The byte stream stays the caller's until `Dispose` disposes it too.
namespace QuarnCore::IO {

class JavaOutputStream final : public IOutputStream {
 public:
  JavaOutputStream(Stream* stream, const IExternalizableFactory* factory) : IOutputStream(&bytes_, factory) {
    SetStream(stream);
  }

  Stream* GetStream() const { return bytes_.Behind(); }
  void SetStream(Stream* stream) { bytes_.SetBehind(stream); }
  int64_t Position() const { return Required(GetStream()).Position(); }

 private:
  void WriteText(TextRef text) override;
  void WriteVarying(DataType, const void*, size_t) override { FailAsNotImplemented(); }
  void WriteImage(const void*, size_t, const char*) override { FailAsNotImplemented(); }
  void Disposing() override { bytes_.Dispose(); }

  WindowlessStream bytes_;
};

class JavaInputStream final : public IInputStream {
 public:
  JavaInputStream(Stream* stream, const IExternalizableFactory* factory) : IInputStream(&bytes_, factory) {
    SetStream(stream);
  }

  Stream* GetStream() const { return bytes_.Behind(); }
  void SetStream(Stream* stream) { bytes_.SetBehind(stream); }
  int64_t Position() const { return Required(GetStream()).Position(); }

 private:
  bool ReadText(std::string& text) override;
  void ReadVarying(DataType, void*, size_t) override { FailAsNotImplemented(); }
  void ReadImage(void*, size_t) override { FailAsNotImplemented(); }
  int64_t MostBytesLeft() const override { return MostBytesIn(Required(GetStream())); }
  void Disposing() override { bytes_.Dispose(); }

  WindowlessStream bytes_;
};

}  // namespace QuarnCore::IO
