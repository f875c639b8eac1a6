#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/function_ref.h"
#include "resources/zip/zip_archive.h"

namespace QuarnCore::Zelkin::ZipUtil {

// The bytes of one entry, from front to back. It keeps the zip file open until it is disposed.
class OpenStream final : public IO::Stream {
 public:
  OpenStream(Ref<IO::ZipReader> zfile, const IO::ZipEntry& zentry);

  bool CanRead() const { return etream != nullptr; }
  bool CanSeek() const { return false; }
  bool CanWrite() const { return false; }

  int32_t Read(std::span<uint8_t> data) override;
  int64_t Length() const override { return zentry.Size; }
  void Dispose() override;
  void Write(std::span<const uint8_t>) override { Refuse(); }
  void SetPosition(int64_t) override { Refuse(); }
  void SetLength(int64_t) override { Refuse(); }
  void Flush() override { Refuse(); }

 private:
  [[noreturn]] static void Refuse() { throw NotSupportedError("Specified method is not supported."); }

  Ref<IO::ZipReader> zfile;
  const IO::ZipEntry zentry;
  std::unique_ptr<IO::Stream> etream;
};

// Null when there is no such entry.
std::unique_ptr<OpenStream> LoadZipFirstEntry(const std::string& file);
std::unique_ptr<OpenStream> LoadZipEntry(const std::string& file, FunctionRef<bool(const IO::ZipEntry&)> select);
// Until `select` gives true, which is then the result.
bool ForEachZipEntry(const std::string& file, FunctionRef<bool(const IO::ZipEntry&, OpenStream&)> select);

// Zips the files directly in the folder `args[0]` into `args[1]`. What goes wrong is told on the standard output.
void Main(const std::vector<std::string>& args);

}  // namespace QuarnCore::Zelkin::ZipUtil
