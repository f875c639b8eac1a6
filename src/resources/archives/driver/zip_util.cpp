/*
 * Gives the entries of a zip file as forward-only streams, and packs the files of one folder into
 * a new zip. Each stream shares ownership of the reader it came from, so it can outlive the
 * function that opened it.
 */
#include "resources/archives/driver/zip_util.h"

#include <cstdio>
#include <ctime>

#include "io/files/cfiles.h"

namespace QuarnCore::Zelkin::ZipUtil {

OpenStream::OpenStream(Ref<IO::ZipReader> zfile, const IO::ZipEntry& zentry)
    : zfile(zfile), zentry(zentry), etream(zfile->Open(zentry)) {}

int32_t OpenStream::Read(std::span<uint8_t> data) {
  if (!etream) throw InvalidOperationError("The zip file is closed");
  const int32_t count = etream->Read(data);
  MarkPosition(Position() + count);
  return count;
}

// The entry stream goes before the reader it was opened from. A second call changes nothing, and a
// later Read throws.
void OpenStream::Dispose() {
  etream = nullptr;
  zfile = nullptr;
}

std::unique_ptr<OpenStream> LoadZipFirstEntry(const std::string& file) {
  return LoadZipEntry(file, [](const IO::ZipEntry&) { return true; });
}

std::unique_ptr<OpenStream> LoadZipEntry(const std::string& file, FunctionRef<bool(const IO::ZipEntry&)> select) {
  const auto zip = New<IO::ZipReader>(file);
  for (const IO::ZipEntry& entry : zip->Entries()) {
    if (select(entry)) return std::make_unique<OpenStream>(zip, entry);
  }
  return nullptr;
}

bool ForEachZipEntry(const std::string& file, FunctionRef<bool(const IO::ZipEntry&, OpenStream&)> select) {
  const auto zip = New<IO::ZipReader>(file);
  for (const IO::ZipEntry& entry : zip->Entries()) {
    // Opened before `select` is asked, and gone at the end of the turn, so `select` must not keep
    // a reference to it.
    OpenStream stream(zip, entry);
    if (select(entry, stream)) return true;
  }
  return false;
}

void Main(const std::vector<std::string>& args) {
  if (args.size() < 2) {
    std::puts("Usage: CreateZipFile Path ZipFile");
    return;
  }
  if (!IO::CFiles::DirectoryExists(args[0])) {
    std::printf("Cannot find directory '%s'\n", args[0].c_str());
    return;
  }
  try {
    IO::ZipWriter zip(args[1], 9);
    zip.DateEntries(std::time(nullptr));
    for (const std::string& file : IO::CFiles::ListAllFiles(args[0], false)) {
      // Stored under the bare file name: "data/a.txt" becomes "a.txt".
      zip.AddFile(IO::CFiles::FileName(file), file);
    }
    // Inside the try, so that a failure to complete the zip is printed as well.
    zip.Finish();
  } catch (const std::exception& error) {
    std::printf("Exception during processing %s\n", error.what());
  }
}

}  // namespace QuarnCore::Zelkin::ZipUtil
