#pragma once

#include "core/streams/memory_stream.h"

namespace QuarnCore::IO {

// Stands below the typed streams of the other encodings. It opens no window, so every value takes their virtual way.
// It passes bytes to the stream behind it; without one it only remembers a position, and its length is 0.
class WindowlessStream final : public Stream {
 public:
  Stream* Behind() const { return behind_; }
  void SetBehind(Stream* stream) {
    behind_ = stream;
    MarkPosition(stream ? stream->Position() : 0);
  }

  int32_t Read(std::span<uint8_t> data) override {
    const int32_t count = Required(behind_).Read(data);
    MarkPosition(behind_->Position());
    return count;
  }
  void Write(std::span<const uint8_t> data) override {
    Required(behind_).Write(data);
    MarkPosition(behind_->Position());
  }
  void SetPosition(int64_t value) override {
    if (behind_) behind_->SetPosition(value);
    MarkPosition(value);
  }
  int64_t Length() const override { return behind_ ? behind_->Length() : 0; }
  bool HasLength() const override { return behind_ && behind_->HasLength(); }
  void SetLength(int64_t value) override { Required(behind_).SetLength(value); }
  void Dispose() override {
    if (behind_) behind_->Dispose();
  }

 private:
  Stream* behind_ = nullptr;
};

// For what an encoding has no form for.
[[noreturn]] inline void FailAsNotImplemented() {
  throw NotImplementedError("The method or operation is not implemented.");
}

}  // namespace QuarnCore::IO
