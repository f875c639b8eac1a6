/*
 * Unpacks compressed packages, from a file or from memory. Inflater pulls packed pieces from a
 * callback whenever its input runs dry, so files and memory share one decoder. For a file, the
 * suffix picks the stream, the listed number of bytes is copied into a replacement file, and the
 * rest is read only to reach the checksum. A stop leaves the replacement as an exception and
 * reaches the caller as false.
 */
#include "resources/archives/driver/unzip.h"

#include <zlib.h>
#include <functional>
#include <vector>

#include "core/streams/forward_stream.h"
#include "io/files/file_stream.h"
#include "resources/archives/driver/zip_util.h"

namespace QuarnCore::Zelkin {
namespace {

// The bytes of a zlib stream, or of the members of a gzip stream.
class Inflater final : public IO::ForwardStream {
 public:
  // Adding 16 to the window bits makes zlib expect a gzip header and trailer instead of its own.
  enum Frame { kZlib = MAX_WBITS, kGzip = MAX_WBITS + 16 };
  // The next piece of packed bytes, valid until the next call; empty at the end.
  using Source = std::function<std::span<const uint8_t>()>;

  Inflater(Frame frame, Source source) : frame_(frame), source_(std::move(source)) {
    if (inflateInit2(&state_, frame) != Z_OK) throw IOError("Can not start to decompress");
  }
  ~Inflater() override { inflateEnd(&state_); }

  // Loops until `data` is full or the stream has ended, so a short count means the end.
  int32_t Read(std::span<uint8_t> data) override {
    const auto room = static_cast<uInt>(std::min<size_t>(data.size(), INT32_MAX));
    state_.next_out = data.data();
    state_.avail_out = room;
    while (state_.avail_out > 0 && !ended_) Step();
    return static_cast<int32_t>(room - state_.avail_out);
  }

 private:
  // One call of inflate. An empty piece is no error yet: zlib may still hold output, and it
  // answers Z_BUF_ERROR only when it can't move on.
  void Step() {
    if (state_.avail_in == 0) {
      const std::span<const uint8_t> piece = source_();
      state_.next_in = const_cast<uint8_t*>(piece.data());
      state_.avail_in = static_cast<uInt>(piece.size());
    }
    const int result = inflate(&state_, Z_NO_FLUSH);
    if (result == Z_OK) return;
    // The checksum has matched here. Gzip goes on to look for a further member; the reset sets
    // total_out to 0, so a failure before that member yields a byte counts as the end.
    if (result == Z_STREAM_END) {
      ended_ = frame_ == kZlib;
      hasWholeMember_ = true;
      inflateReset(&state_);
    } else if (hasWholeMember_ && state_.total_out == 0) {
      ended_ = true;  // there may be padding behind the last member
    } else if (result == Z_BUF_ERROR) {
      throw EOFException("EOF of stream");
    } else {
      throw IOError(std::string("Damaged package : ") + (state_.msg ? state_.msg : "no reason given"));
    }
  }

  const Frame frame_;
  const Source source_;
  z_stream state_{};
  bool hasWholeMember_ = false;
  bool ended_ = false;
};

std::unique_ptr<IO::Stream> InflateFile(Inflater::Frame frame, const std::string& path) {
  const auto file = New<IO::FileStream>(path, IO::FileStream::Access::Read);
  // The closure owns both the file and the buffer, so the span it returns stays valid after the
  // call.
  return std::make_unique<Inflater>(frame, [file, piece = std::vector<uint8_t>(1 << 18)]() mutable {
    return std::span(piece).first(file->Read(piece));
  });
}

std::unique_ptr<IO::Stream> OpenPackage(const std::string& path, std::string_view suffix) {
  using MPQ::Updater::HasSuffix;
  if (HasSuffix(suffix, ".zip")) {
    if (auto first = ZipUtil::LoadZipFirstEntry(path)) return first;
  } else if (HasSuffix(suffix, ".mgz")) {
    return InflateFile(Inflater::kGzip, path);
  } else if (HasSuffix(suffix, ".z")) {
    return InflateFile(Inflater::kZlib, path);
  }
  // A zip without entries ends up here too. The empty stream then fails the copy, unless the
  // listed size is 0.
  return std::make_unique<IO::MemoryStream>();
}

// The checksum lies behind the last byte.
bool ReadOnToTheEnd(const MPQ::Updater::MPQUpdater& updater, IO::Stream& package) {
  std::vector<uint8_t> rest(1 << 16);
  while (package.Read(rest) > 0) {
    if (updater.IsDisposing()) return false;
  }
  return true;
}

struct Stopped {};

}  // namespace

bool Unzip::Zelkin_RunUnzipMPQ(MPQ::Updater::MPQUpdater& updater, const MPQ::Updater::RemoteFileInfo& zip_file,
                               const MPQ::Updater::RemoteFileInfo& mpq_file,
                               Concurrent::AtomicLong& current_unzip_bytes, std::string_view suffix) {
  const std::unique_ptr<IO::Stream> package = OpenPackage(zip_file.file, suffix);
  try {
    IO::ReplaceFile(mpq_file.file, [&](IO::Stream& archive) {
      const bool whole = MPQ::CopyUntilStopped(updater, *package, archive, mpq_file.size, current_unzip_bytes) &&
                         ReadOnToTheEnd(updater, *package);
      // Leaving by an exception keeps ReplaceFile from putting an incomplete archive in place.
      if (!whole) throw Stopped();
    });
    return true;
  } catch (const Stopped&) {
    return false;
  }
}

bool Unzip::Zelkin_DecompressZ(std::span<const uint8_t> src, std::span<uint8_t> dst) {
  // Hands out the whole of `src` once and an empty span from then on, which marks the end.
  Inflater inflater(Inflater::kZlib, [&] { return std::exchange(src, {}); });
  IO::IOUtil::ReadToEnd(inflater, dst);
  uint8_t next = 0;
  inflater.Read({&next, 1});  // checks the sum, if the stream ends here
  return true;
}

}  // namespace QuarnCore::Zelkin
