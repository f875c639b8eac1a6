/*
 * Opens a package archive, reads its table of entries and serves their bytes. initEntrys must
 * succeed before anything is read, since it finds where the trunk starts and ties each entry to
 * its archive. Whole reads and EntryStream both end in ReadTrunk, which adds the trunk's start to
 * the entry's offset. A shared lock there keeps the handle from being closed during a read.
 */
#include "resources/archives/mpq_stream.h"

#include <fcntl.h>
#include <unistd.h>
#include <cerrno>
#include <cstring>
#include <mutex>

#include "core/collections/array.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"

namespace QuarnCore::MPQ {
namespace {

// The fixed fields of ReadRecord take 8+4+4+8+4+8 = 36 bytes, and three string lengths of 2 bytes
// make it 42.
constexpr int64_t kShortestRecord = 42;  // with three empty strings

// Takes the bytes as they lie in memory, so T must be a plain number and the file must have the
// machine's byte order.
template <class T>
T ReadField(IO::Stream& table) {
  T value;
  IO::IOUtil::ReadToEnd(table, {reinterpret_cast<uint8_t*>(&value), sizeof value});
  return value;
}

std::string ReadChars(IO::Stream& table, size_t count) {
  std::string text(count, '\0');
  IO::IOUtil::ReadToEnd(table, {reinterpret_cast<uint8_t*>(text.data()), count});
  return text;
}

std::string ReadString(IO::Stream& table) {
  return ReadChars(table, ReadField<uint16_t>(table));
}

// Moves past the marker's length even when it doesn't match. A file too short for it raises an
// error instead of giving false.
bool ReadMarker(IO::Stream& table, std::string_view marker) {
  return ReadChars(table, marker.size()) == marker;
}

// The fields that are dropped mean something to the packer alone.
Ref<MPQFileEntry> ReadRecord(IO::Stream& table) {
  // The order of these reads is the file format. Those without a target still have to be made, or
  // all later fields would shift.
  const auto entry = New<MPQFileEntry>();
  entry->hash = ReadField<int64_t>(table);
  ReadField<int32_t>(table);
  entry->key = ReadString(table);
  ReadField<int32_t>(table);
  ReadString(table);
  entry->f_start = ReadField<int64_t>(table);
  entry->f_size = ReadField<int32_t>(table);
  entry->f_date = ReadField<int64_t>(table);
  ReadString(table);
  return entry;
}

}  // namespace

DateTime MPQFileEntry::Date() const {
  return DateTime(1970, 1, 1).AddSeconds(static_cast<double>(f_date));
}

// Neither the hash nor the archive counts, so entries from two archives can be equal.
bool MPQFileEntry::Equals(const MPQFileEntry& b) const {
  return key == b.key && f_size == b.f_size && f_date == b.f_date && f_start == b.f_start;
}

std::string MPQFileEntry::ToString() const {
  return key + "(" + std::to_string(f_size) + ")";
}

Ref<IO::ByteArray> MPQFileEntry::GetFileData() const {
  const auto data = New<IO::ByteArray>(f_size);
  fs->ReadAll(*this, *data);
  return data;
}

// `info` is declared before `file_` and so is ready when the file is opened.
MPQStream::MPQStream(const std::string& file)
    : info(IO::CFiles::FullPath(file)), file_(::open(info.c_str(), O_RDONLY | O_CLOEXEC)) {
  if (file_ < 0) throw IOError("Can not open " + info + " : " + std::strerror(errno));
}

bool MPQStream::initEntrys(EntryList& list) {
  IO::FileStream table(info, IO::FileStream::Access::Read);
  if (!ReadMarker(table, FS_HEAD_START)) return false;
  // Skips 4 version bytes and 8 more; the version is not compared.
  ReadChars(table, sizeof VERSION + sizeof(int64_t));
  if (!ReadMarker(table, FS_ENTRY_START)) return false;
  const auto count = ReadField<int32_t>(table);
  if (count < 0) return false;
  // Checked before the vector is sized, so a damaged count can't demand huge memory: 1000 records
  // need at least 42000 bytes. The product is 64 bits wide and can't overflow.
  if (count * kShortestRecord > table.BytesLeft()) IO::IOUtil::FailAtEnd();

  // Collected apart, so `list` stays untouched on every failure.
  EntryList entries(count);
  for (Ref<MPQFileEntry>& entry : entries) entry = ReadRecord(table);
  if (!ReadMarker(table, FS_TRUNK_START)) return false;
  trunk_start = table.Position();

  const int64_t trunk_size = table.BytesLeft();
  for (const Ref<MPQFileEntry>& entry : entries) {
    // Subtracting avoids the overflow that f_start + f_size could have. In a trunk of 100 bytes,
    // an entry of 30 may start at 70 but not at 71.
    if (entry->f_start < 0 || entry->f_size < 0 || entry->f_start > trunk_size - entry->f_size) return false;
    entry->fs = shared_from_this();
  }
  list.insert(list.end(), entries.begin(), entries.end());
  return true;
}

void MPQStream::RequireOwn(const MPQFileEntry& entry) const {
  // Offsets mean something only in the entry's own archive; in another they would fetch unrelated
  // bytes.
  if (entry.fs.get() != this) throw IOError("MPQStream read error");
}

void MPQStream::ReadTrunk(int64_t offset, std::span<uint8_t> dst) const {
  const std::shared_lock guard(open_);
  // Tested under the lock, because a closed descriptor's number may already belong to another
  // file.
  if (file_ < 0) throw IOError("The archive is closed : " + info);
  while (!dst.empty()) {
    // pread may deliver less than asked, hence the loop, and it leaves the shared file position
    // alone.
    const ssize_t count = ::pread(file_, dst.data(), dst.size(), trunk_start + offset);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) throw IOError("Can not read " + info + " : " + std::strerror(errno));
    if (count == 0) IO::IOUtil::FailAtEnd();
    dst = dst.subspan(count);
    offset += count;
  }
}

// The length comes from `dst`, not from the entry, so `dst` must not be longer than f_size.
int32_t MPQStream::ReadAll(const MPQFileEntry& entry, std::span<uint8_t> dst) const {
  RequireOwn(entry);
  try {
    ReadTrunk(entry.f_start, dst);
  } catch (const std::exception& error) {
    throw IOError(std::string("MPQStream read error : ") + error.what(), std::current_exception());
  }
  return static_cast<int32_t>(dst.size());
}

std::unique_ptr<MPQStream::EntryStream> MPQStream::OpenStream(Ref<MPQFileEntry> entry) const {
  RequireOwn(*entry);
  return std::make_unique<EntryStream>(std::move(entry));
}

void MPQStream::Dispose() {
  const std::unique_lock guard(open_);
  // The handle becomes -1, so a second call, such as the destructor's, does nothing.
  if (file_ >= 0) ::close(std::exchange(file_, -1));
}

const MPQFileEntry& MPQStream::EntryStream::Open() const {
  if (!entry) throw InvalidOperationError("Cannot access a disposed object : EntryStream");
  return *entry;
}

void MPQStream::EntryStream::Refuse() {
  throw NotImplementedError("The method or operation is not implemented.");
}

int32_t MPQStream::EntryStream::Read(std::span<uint8_t> data) {
  const MPQFileEntry& file = Open();
  const int64_t pos = Position();
  if (pos < 0 || pos > file.f_size) {
    throw IOError("EOF Position Out Of Range : file=" + file.key + " pos=" + std::to_string(pos));
  }
  // At position 90 of 100, a request for 32 bytes gives 10; at 100 it gives 0, the end.
  const auto count = static_cast<int32_t>(std::min<size_t>(data.size(), file.f_size - pos));
  file.fs->ReadTrunk(file.f_start + pos, data.first(count));
  MarkPosition(pos + count);
  return count;
}

// The target isn't checked until the next Read. From the end, -10 in an entry of 100 bytes gives
// 90.
int64_t MPQStream::EntryStream::Seek(int64_t offset, IO::SeekOrigin origin) {
  if (origin == IO::SeekOrigin::Begin) SetPosition(offset);
  if (origin == IO::SeekOrigin::Current) SetPosition(Position() + offset);
  if (origin == IO::SeekOrigin::End) SetPosition(Length() + offset);
  return Position();
}

}  // namespace QuarnCore::MPQ
