#pragma once

#include <utility>

#include "core/pools/loan.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {

using AutoReleaseInput = Loan<MemoryInputStream>;
using AutoReleaseOutput = Loan<MemoryOutputStream>;

struct AutoStreamParts {
  MemoryStream buffer;
  MemoryInputStream input{&buffer, nullptr};
  MemoryOutputStream output{&buffer, nullptr};
};

// A borrowed buffer with a reader and a writer over it.
class AutoStream {
 public:
  explicit AutoStream(Loan<AutoStreamParts> parts) : parts_(std::move(parts)) {}

  MemoryStream& Buffer() const { return parts_->buffer; }
  MemoryInputStream& Input() const { return parts_->input; }
  MemoryOutputStream& Output() const { return parts_->output; }
  // Back to the start, so that what was written can be read.
  void Flip() const { Buffer().SetPosition(0); }
  void Dispose() { parts_.Dispose(); }

 private:
  Loan<AutoStreamParts> parts_;
};

// Typed memory streams for any thread. Each loan starts with the settings of its factory, or the defaults.
struct IOStreamObjectPool {
  // Over a buffer that stays the caller's and outlives the loan.
  static AutoReleaseInput AllocInputAutoRelease(const IExternalizableFactory* factory, MemoryStream& stream);
  static AutoReleaseOutput AllocOutputAutoRelease(const IExternalizableFactory* factory, MemoryStream& stream);
  // Over an empty buffer of its own.
  static AutoReleaseInput AllocInputAutoRelease(const IExternalizableFactory* factory);
  static AutoReleaseOutput AllocOutputAutoRelease(const IExternalizableFactory* factory);

  static AutoStream AllocAutoRelease(const IExternalizableFactory* factory);
  // With a copy of the bytes, at position 0.
  static AutoStream AllocAutoRelease(const IExternalizableFactory* factory, std::span<const uint8_t> data);
};

}  // namespace QuarnCore::IO
