#pragma once

#include "io/input_stream.h"
#include "io/output_stream.h"

namespace QuarnCore::IO {

// The typed writer and reader over any byte stream, which stays the caller's until `Dispose` disposes it too.
class OutputStream final : public IOutputStream {
 public:
  OutputStream(Stream* stream, const IExternalizableFactory* factory) : IOutputStream(stream, factory) {}

  using IOStream::SetStream;

 private:
  void Disposing() override {
    if (Stream* stream = GetStream()) stream->Dispose();
  }
};

class InputStream final : public IInputStream {
 public:
  InputStream(Stream* stream, const IExternalizableFactory* factory) : IInputStream(stream, factory) {}

  using IOStream::SetStream;

 private:
  void Disposing() override {
    if (Stream* stream = GetStream()) stream->Dispose();
  }
};

// The typed writer and reader in memory: over a buffer of their own, or over a given one, which `Dispose` leaves open.
class MemoryOutputStream final : public IOutputStream {
 public:
  explicit MemoryOutputStream(const IExternalizableFactory* factory = nullptr) : IOutputStream(&own_, factory) {}
  MemoryOutputStream(MemoryStream* stream, const IExternalizableFactory* factory) : IOutputStream(stream, factory) {}

  // Null while none is set.
  MemoryStream* Buffer() const { return static_cast<MemoryStream*>(GetStream()); }
  void SetStream(MemoryStream* stream) { IOStream::SetStream(stream); }
  // For pools: starts anew over the given buffer, or over its own, emptied.
  void Renew(MemoryStream* stream, const IExternalizableFactory* factory) {
    if (!stream) own_.SetLength(0);
    IOStream::Renew(stream ? stream : &own_, factory);
  }
  // Discards what was written and keeps the room.
  void Reset() {
    SetPosition(0);
    _stream->SetLength(0);
  }

 private:
  MemoryStream own_;
};

class MemoryInputStream final : public IInputStream {
 public:
  explicit MemoryInputStream(const IExternalizableFactory* factory = nullptr) : IInputStream(&own_, factory) {}
  MemoryInputStream(MemoryStream* stream, const IExternalizableFactory* factory) : IInputStream(stream, factory) {}

  // Null while none is set.
  MemoryStream* Buffer() const { return static_cast<MemoryStream*>(GetStream()); }
  void SetStream(MemoryStream* stream) { IOStream::SetStream(stream); }
  // For pools: starts anew over the given buffer, or over its own, emptied.
  void Renew(MemoryStream* stream, const IExternalizableFactory* factory) {
    if (!stream) own_.SetLength(0);
    IOStream::Renew(stream ? stream : &own_, factory);
  }
  void Reset() { SetPosition(0); }

 private:
  MemoryStream own_;
};

}  // namespace QuarnCore::IO
