#pragma once

#include "io/input_stream.h"
#include "io/output_stream.h"

namespace QuarnCore::IO {

// The typed writer and reader over any byte stream, which stays the caller's until `Dispose` disposes it too.
class OutputStream final : public IOutputStream {
 public:
  OutputStream(Stream* stream, const IExternalizableFactory* factory) : IOutputStream(stream, factory) {}

 private:
  void Disposing() override {
    if (Stream* stream = GetStream()) stream->Dispose();
  }
};

class InputStream final : public IInputStream {
 public:
  InputStream(Stream* stream, const IExternalizableFactory* factory) : IInputStream(stream, factory) {}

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

  using IOStream::Renew;
  void Renew(const IExternalizableFactory* factory) {
    own_.SetLength(0);
    Renew(&own_, factory);
  }
  // Null when the stream below is no memory stream.
  MemoryStream* Buffer() const { return dynamic_cast<MemoryStream*>(GetStream()); }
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

  MemoryStream* Buffer() const { return dynamic_cast<MemoryStream*>(GetStream()); }
  void Reset() { SetPosition(0); }

 private:
  MemoryStream own_;
};

}  // namespace QuarnCore::IO
