#pragma once

#include <iosfwd>

#include "core/text/text_arg.h"
#include "io/encodings/windowless_stream.h"
#include "io/input_stream.h"
#include "io/output_stream.h"

// Typed values as plain text in UTF-8. 5, "ab", none, "" and true are
//
//   5,2,ab,-1,0,True,
//
// Numbers are decimal, whatever their width. A text stands behind its count of UTF-16 units, so it may hold anything;
// characters, dates and bytes (in hex) travel as texts. Memory images are a NotImplementedError. The position is what
// was last set, the length 0. `Dispose` lets go of the writer or reader.
namespace QuarnCore::IO {

class TextOutputStream : public IOutputStream {
 public:
  TextOutputStream(Ref<std::ostream> writer, const IExternalizableFactory* factory)
      : IOutputStream(&position_, factory), output(std::move(writer)) {}

  char16_t Separator = u',';      // behind every value
  char16_t SizeSeparator = u',';  // behind the count of a text

  const Ref<std::ostream>& GetWriter() const { return output; }
  void SetWriter(Ref<std::ostream> writer) { output = std::move(writer); }
  // What a writer into memory holds; empty for others.
  std::string ToString() const;

  // Without separators.
  void WriteLine(const TextArg& value = "");
  void PutNext(const TextArg& value) { PutNext(value, Separator); }
  virtual void PutNext(const TextArg& value, char16_t separator);
  // The counted form.
  virtual void Put(TextRef text);

 protected:
  void WriteNumbers(DataType kind, const void* first, size_t size) override;
  void WriteVarying(DataType kind, const void* value, size_t size) override { WriteNumbers(kind, value, size); }
  void WriteText(TextRef text) override { Put(text); }
  void WriteDateTime(DateTime time) override { Put(time.ToStamp()); }
  void WriteBlock(const ByteSegment& bytes) override;
  void WriteRaw(std::span<const uint8_t> bytes) override;
  void WriteImage(const void*, size_t, const char*) override { FailAsNotImplemented(); }
  void Disposing() override;

 private:
  void Append(std::string_view text);

  WindowlessStream position_;
  Ref<std::ostream> output;
};

// The end of the input before a separator is an EOFException, a text in the wrong form a FormatError or OverflowError.
class TextInputStream : public IInputStream {
 public:
  TextInputStream(Ref<std::istream> reader, const IExternalizableFactory* factory)
      : IInputStream(&position_, factory), input(std::move(reader)) {}

  char16_t Separator = u',';
  char16_t SizeSeparator = u',';

  const Ref<std::istream>& GetReader() const { return input; }
  void SetReader(Ref<std::istream> reader) { input = std::move(reader); }
  // Tells the kind of reader, not what it holds: that may be long, or secret.
  std::string ToString() const { return "TextReader"; }

  // Without its line break; none at the end.
  Text ReadLine();
  std::string GetNext() { return GetNext(Separator); }
  virtual std::string GetNext(char16_t separator);
  // The counted form; none also for a count that is no number.
  virtual Text Get();

 protected:
  void ReadNumber(DataType kind, void* value, size_t size) override;
  void ReadVarying(DataType kind, void* value, size_t size) override { ReadNumber(kind, value, size); }
  bool ReadText(std::string& text) override;
  DateTime ReadDateTime() override;
  Ref<ByteArray> ReadBlock() override;
  void ReadRaw(std::span<uint8_t> bytes) override;
  void ReadImage(void*, size_t) override { FailAsNotImplemented(); }
  int64_t MostBytesLeft() const override;
  void Disposing() override { input = nullptr; }

 private:
  // The bytes of the next character.
  std::string NextCharacter();
  template <class T>
  T Parse();

  WindowlessStream position_;
  Ref<std::istream> input;
};

}  // namespace QuarnCore::IO
