#include "io/files/gzip.h"

#include <zlib.h>

#include "core/collections/array.h"
#include "core/log/exception_ext.h"

namespace QuarnCore::IO::IOUtil {

namespace {

constexpr int kGzipWindow = 15 + 16;  // the largest window, in the gzip frame
constexpr uLong kSignature = 2;       // the bytes by which a member is told from filling
constexpr size_t kPiece = 16384;

// One run of the library over pieces of input and output.
class Pipe {
 public:
  using End = int (*)(z_stream*);
  Pipe(Stream& src, Stream& dst, End end) : src_(src), dst_(dst), end_(end) {}
  ~Pipe() { end_(&state); }
  Pipe(const Pipe&) = delete;
  Pipe& operator=(const Pipe&) = delete;

  // False at the end of the source.
  bool Fill() {
    const int32_t count = src_.Read(in_);
    state.next_in = in_;
    state.avail_in = static_cast<uInt>(count);
    return count > 0;
  }
  // Runs `step` and passes on what it made.
  template <class Step>
  int Run(Step step) {
    state.next_out = out_;
    state.avail_out = kPiece;
    const int result = step(&state);
    const size_t made = kPiece - state.avail_out;
    if (made > 0) dst_.Write({out_, made});
    total += static_cast<int64_t>(made);
    return result;
  }

  z_stream state{};
  int64_t total = 0;

 private:
  Stream& src_;
  Stream& dst_;
  const End end_;
  uint8_t in_[kPiece];
  uint8_t out_[kPiece];
};

template <class Convert>
Ref<ByteArray> ConvertAll(const Ref<ByteArray>& data, const Convert& convert) {
  if (!data) throw NullReferenceError("No data");
  try {
    MemoryStream source(data);
    MemoryStream target;  // of its own: one large file would leave its room in a pool for good
    convert(source, target);
    return target.ToArray();
  } catch (const std::exception& error) {
    ExceptionExt::PrintStackTrace(error);
    return nullptr;
  }
}

}  // namespace

void Zip(Stream& src, Stream& dst) {
  Pipe pipe(src, dst, &deflateEnd);
  if (deflateInit2(&pipe.state, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw IOError("Can not start to compress");
  }
  for (bool more = true; more;) {
    more = pipe.Fill();
    const int flush = more ? Z_NO_FLUSH : Z_FINISH;
    do {
      pipe.Run([flush](z_stream* state) { return deflate(state, flush); });
    } while (pipe.state.avail_out == 0);
  }
  dst.Flush();
}

void Unzip(Stream& src, Stream& dst, int64_t limit) {
  Pipe pipe(src, dst, &inflateEnd);
  if (inflateInit2(&pipe.state, kGzipWindow) != Z_OK) throw IOError("Can not start to decompress");
  bool complete = false;  // a member of the data has ended; what follows is another one, or filling that is no data
  while (pipe.Fill()) {
    do {
      const int result = pipe.Run([](z_stream* state) { return inflate(state, Z_NO_FLUSH); });
      if (pipe.total > limit) throw IOError("Unzip overflow : > " + std::to_string(limit));
      if (result == Z_STREAM_END) {
        complete = true;
        inflateReset(&pipe.state);
      } else if (result != Z_OK && result != Z_BUF_ERROR) {
        if (complete && pipe.state.total_in <= kSignature) return dst.Flush();
        throw IOError(std::string("Damaged gzip data : ") + (pipe.state.msg ? pipe.state.msg : "no reason given"));
      }
    } while (pipe.state.avail_in > 0 || pipe.state.avail_out == 0);
  }
  // Nothing at all unfolds to nothing, and a single byte of filling can't be told from the start of a member.
  if (pipe.state.total_in > (complete ? 1 : 0)) FailAtEnd();
  dst.Flush();
}

Ref<ByteArray> Zip(const Ref<ByteArray>& data) {
  return ConvertAll(data, [](Stream& src, Stream& dst) { Zip(src, dst); });
}

Ref<ByteArray> Unzip(const Ref<ByteArray>& data, int64_t limit) {
  return ConvertAll(data, [limit](Stream& src, Stream& dst) { Unzip(src, dst, limit); });
}

}  // namespace QuarnCore::IO::IOUtil
