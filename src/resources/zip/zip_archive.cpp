/*
 * Reads and writes zip archives through libzip. The reader lists its entries once, in its
 * constructor, and then opens them by index as streams that read from the archive it holds. The
 * writer queues sources, and their bytes are read when Finish closes the archive, so buffers and
 * files have to last until then. Both own their handle with zip_discard as deleter, which drops
 * whatever was not closed.
 */
#include "resources/zip/zip_archive.h"

#include <unicode/unistr.h>
#include <zip.h>

#include <algorithm>
#include <cstring>

#include "core/streams/forward_stream.h"
#include "io/files/cfiles.h"

namespace QuarnCore::IO {

namespace {

constexpr char kNameCodePage[] = "GB18030";

[[noreturn]] void FailZip(const std::string& path, const std::string& reason) {
  throw IOError("Zip file " + path + " : " + reason);
}

::zip* OpenZip(const std::string& path, int flags) {
  int code = 0;
  if (::zip* archive = zip_open(path.c_str(), flags, &code)) return archive;
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  // The text belongs to the error object, so it is copied before zip_error_fini frees it.
  const std::string reason = zip_error_strerror(&error);
  zip_error_fini(&error);
  FailZip(path, reason);
}

std::string NameOfEntry(::zip* archive, uint64_t index, const char* raw) {
  // The strict reading changes every name beyond ASCII that is not marked as UTF-8.
  const char* strict = zip_get_name(archive, index, ZIP_FL_ENC_STRICT);
  // Equal readings mean that the raw bytes are already right as UTF-8. Otherwise they are decoded:
  // the bytes D6 D0 read strictly as two CP437 signs, differ from the raw ones, and become E4 B8
  // AD.
  if (strict && std::strcmp(strict, raw) == 0) return raw;
  std::string name;
  return icu::UnicodeString(raw, kNameCodePage).toUTF8String(name);
}

std::string StoredName(const std::string& name) {
  const icu::UnicodeString text = icu::UnicodeString::fromUTF8(name);
  // A GB18030 character takes at most four bytes and comes from at least one byte of UTF-8, so
  // this is room enough. A name of three bytes gets twelve, and the resize cuts them to the length
  // that was written.
  std::string stored(4 * name.size(), '\0');
  stored.resize(text.extract(0, text.length(), stored.data(), static_cast<uint32_t>(stored.size()), kNameCodePage));
  return stored;
}

class ZipEntryStream final : public ForwardStream {
 public:
  ZipEntryStream(zip_file_t* file, std::string place, int64_t size)
      : file_(file, &zip_fclose), place_(std::move(place)), left_(size) {}

  int32_t Read(std::span<uint8_t> data) override {
    // The count has to fit the int32_t result, so a larger span is filled in part.
    const int64_t count = zip_fread(file_.get(), data.data(), std::min<size_t>(data.size(), INT32_MAX));
    if (count < 0) FailZip(place_, zip_file_strerror(file_.get()));
    // With 10 bytes declared, reads of 8 and 4 leave 2 and then -2, which fails.
    if ((left_ -= count) < 0) FailZip(place_, "The entry is longer than declared");
    return static_cast<int32_t>(count);
  }

 private:
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file_;
  const std::string place_;
  int64_t left_;
};

}  // namespace

ZipReader::ZipReader(std::string path) : path_(std::move(path)), archive_(OpenZip(path_, ZIP_RDONLY), &zip_discard) {
  const auto count = static_cast<uint64_t>(zip_get_num_entries(archive_.get(), 0));
  for (uint64_t index = 0; index < count; ++index) {
    zip_stat_t status;
    if (zip_stat_index(archive_.get(), index, ZIP_FL_ENC_RAW, &status) != 0) {
      FailZip(path_, zip_strerror(archive_.get()));
    }
    // Capped so that the cast can't turn a huge declared size negative.
    const auto size = static_cast<int64_t>(std::min<uint64_t>(status.size, INT64_MAX));
    entries_.push_back({index, NameOfEntry(archive_.get(), index, status.name), size});
  }
}

const ZipEntry* ZipReader::Find(std::string_view name) const {
  // Among entries of the same name the first one wins. The pointer stays valid as long as the
  // reader, whose list doesn't change after construction.
  const auto found =
      std::find_if(entries_.begin(), entries_.end(), [&](const ZipEntry& it) { return it.Name == name; });
  return found == entries_.end() ? nullptr : &*found;
}

std::unique_ptr<Stream> ZipReader::Open(const ZipEntry& entry) const {
  const std::string place = path_ + ", entry " + entry.Name;
  zip_file_t* file = zip_fopen_index(archive_.get(), entry.Index, 0);
  if (!file) FailZip(place, zip_strerror(archive_.get()));
  return std::make_unique<ZipEntryStream>(file, place, entry.Size);
}

// `contents_` is declared before `archive_`, so the archive is discarded before the buffers that
// it points into.
ZipWriter::ZipWriter(std::string path, int32_t level)
    : path_(std::move(path)), level_(level), archive_(OpenZip(path_, ZIP_CREATE | ZIP_TRUNCATE), &zip_discard) {}

void ZipWriter::Add(const std::string& name, std::string content) {
  // The string sits behind a pointer because a growing vector would move it, and with it the
  // characters of a short one, while the source still points there.
  const std::string& kept = *contents_.emplace_back(std::make_unique<std::string>(std::move(content)));
  AddSource(name, zip_source_buffer(archive_.get(), kept.data(), kept.size(), 0));
}

void ZipWriter::AddFile(const std::string& name, const std::string& file) {
  AddSource(name, zip_source_file(archive_.get(), file.c_str(), 0, 0));
}

void ZipWriter::AddSource(const std::string& name, zip_source* source) {
  constexpr uint16_t kFirstDate = 1 << 5 | 1;  // 1980-01-01
  constexpr uint32_t kPlainFile = 0100644u << 16;
  ::zip* archive = archive_.get();
  // The name is already encoded, and the CP437 flag has its bytes stored as they are, without the
  // UTF-8 mark. An accepted source belongs to the archive; a refused one is still ours to free.
  const int64_t index = source ? zip_file_add(archive, StoredName(name).c_str(), source, ZIP_FL_ENC_CP437) : -1;
  if (index < 0) zip_source_free(source);
  if (index < 0 || zip_set_file_compression(archive, index, level_ ? ZIP_CM_DEFLATE : ZIP_CM_STORE, level_) != 0 ||
      (date_ ? zip_file_set_mtime(archive, index, date_, 0) : zip_file_set_dostime(archive, index, 0, kFirstDate, 0)) !=
          0 ||
      zip_file_set_external_attributes(archive, index, 0, ZIP_OPSYS_UNIX, kPlainFile) != 0) {
    FailZip(path_ + ", entry " + name, zip_strerror(archive));
  }
}

void ZipWriter::Finish() {
  if (zip_get_num_entries(archive_.get(), 0) == 0) {  // of which the library makes no file
    // The end record alone, 4 bytes of signature and 18 zeros, is a valid archive of no entries.
    return CFiles::WriteAllText(path_, std::string("PK\5\6").append(18, '\0'));
  }
  // A failed close leaves the archive open, so its error can be read and the deleter still frees
  // it.
  if (zip_close(archive_.get()) != 0) FailZip(path_, zip_strerror(archive_.get()));
  archive_.release();  // closing has freed it
}

}  // namespace QuarnCore::IO
