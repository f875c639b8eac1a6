/*
 * Reads a local file as a Transfer, at most 1 MiB a poll, and reports 200 or 404 as a web server
 * would. A missing file has already ended in the constructor, and Poll's first check then keeps it
 * away from the null file_.
 */
#include "engine/web/transfer.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"

namespace QuarnCore::Engine {
namespace {

class FileTransfer final : public Transfer {
 public:
  explicit FileTransfer(const std::string& path) {
    if (!IO::CFiles::FileExists(path)) {
      Status = 404;
      Error = "No such file : " + path;
      Ended = true;
      return;
    }
    file_ = std::make_unique<IO::FileStream>(path, IO::FileStream::Access::Read);
    Status = 200;
    Length = file_->Length();
  }

  void Poll() override {
    if (Ended) return;
    constexpr int64_t kPiece = 1 << 20;
    // A file of 2.5 MiB takes three polls: 1, 1 and 0.5 MiB. An empty one ends with the first
    // poll, without data.
    Data.resize(static_cast<size_t>(std::min(Length - file_->Position(), kPiece)));
    IO::IOUtil::ReadToEnd(*file_, {reinterpret_cast<uint8_t*>(Data.data()), Data.size()});
    Ended = file_->Position() == Length;
  }

 private:
  std::unique_ptr<IO::FileStream> file_;
};

}  // namespace

// Callers make such addresses both with and without escaping the path.
std::unique_ptr<Transfer> StartFileTransfer(const std::string& url) {
  constexpr std::string_view kScheme = "file://";
  if (!url.starts_with(kScheme)) return std::make_unique<FileTransfer>(url);
  const std::string path = url.substr(kScheme.size());
  // The path as written goes first, so a file whose name really contains "%20" is found under that
  // name.
  return std::make_unique<FileTransfer>(IO::CFiles::FileExists(path) ? path : UnescapeUrl(path));
}

}  // namespace QuarnCore::Engine
