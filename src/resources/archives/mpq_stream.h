#pragma once

#include <memory>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <vector>

#include "core/streams/memory_stream.h"
#include "core/time/date_time.h"

namespace QuarnCore::MPQ {

class MPQStream;

// One file inside an archive. It keeps the archive open.
struct MPQFileEntry {
  const std::string& Key() const { return key; }
  int32_t Size() const { return f_size; }
  DateTime Date() const;
  bool Equals(const MPQFileEntry& b) const;
  std::string ToString() const;
  Ref<IO::ByteArray> GetFileData() const;

  int64_t hash = 0;
  std::string key;
  int64_t f_start = 0;  // from the start of the trunk
  int32_t f_size = 0;
  int64_t f_date = 0;  // seconds since 1970
  Ref<MPQStream> fs;
};

using EntryList = std::vector<Ref<MPQFileEntry>>;

// One open archive: a head, the table of its entries, and the trunk with their bytes. Reads go by position, so any
// number of threads share its one handle without waiting for one another.
class MPQStream : public std::enable_shared_from_this<MPQStream> {
 public:
  class EntryStream;

  static constexpr std::string_view FS_HEAD_START = "MFFS";
  static constexpr std::string_view FS_ENTRY_START = "MFET";
  static constexpr std::string_view FS_TRUNK_START = "MFTK";
  static constexpr std::string_view FS_END = "MFED";
  static constexpr uint8_t VERSION[] = {2, 0, 0, 1};

  // To be held by a Ref. An IOError when the file cannot be opened.
  explicit MPQStream(const std::string& file);
  ~MPQStream() { Dispose(); }

  const std::string& MPQFile() const { return info; }
  int64_t TrunkStart() const { return trunk_start; }

  // Adds the entries in file order. False for a wrong head and for an entry whose bytes lie outside the file; an
  // EOFException for a file that ends inside the table.
  bool initEntrys(EntryList& list);
  // Fills `dst` from the start of the entry, and gives its length.
  int32_t ReadAll(const MPQFileEntry& entry, std::span<uint8_t> dst) const;
  std::unique_ptr<EntryStream> OpenStream(Ref<MPQFileEntry> entry) const;
  // Waits for the reads under way; later ones fail.
  void Dispose();

 private:
  void RequireOwn(const MPQFileEntry& entry) const;
  void ReadTrunk(int64_t offset, std::span<uint8_t> dst) const;

  const std::string info;
  int64_t trunk_start = 0;
  mutable std::shared_mutex open_;  // held alone only to close
  int file_;
};

// The bytes of one entry. Any position can be set; a read outside the entry is an IOError.
class MPQStream::EntryStream final : public IO::Stream {
 public:
  explicit EntryStream(Ref<MPQFileEntry> entry) : entry(std::move(entry)) {}

  bool CanRead() const { return true; }
  bool CanSeek() const { return true; }
  bool CanWrite() const { return false; }

  int32_t Read(std::span<uint8_t> data) override;
  int64_t Length() const override { return Open().f_size; }
  void SetPosition(int64_t value) override { MarkPosition(value); }
  int64_t Seek(int64_t offset, IO::SeekOrigin origin);
  void Write(std::span<const uint8_t>) override { Refuse(); }
  void SetLength(int64_t) override { Refuse(); }
  void Dispose() override { entry = nullptr; }

 private:
  const MPQFileEntry& Open() const;
  [[noreturn]] static void Refuse();

  Ref<MPQFileEntry> entry;
};

}  // namespace QuarnCore::MPQ
