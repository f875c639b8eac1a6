/*
 * Keeps bundles and their numbers in two maps that mirror each other, and for each asset the
 * number of its bundle. The binary and the text form are read by clearing the maps and filling
 * them entry by entry, so a fault leaves the entries read before it. The binary form carries the
 * numbers, while the text form numbers bundles anew in the order of their lines. There a bundle's
 * line must precede those of its assets, because an asset is resolved to a number as soon as it is
 * read.
 */
#include "resources/assets/manifest_data.h"

#include <cstdio>
#include <cstring>

#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "core/time/date_time.h"
#include "engine/log/engine_log.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_util.h"

namespace AssetMgr {

namespace {

// Reads from the front of bytes that it does not own, so they must outlive it. Integer and String
// both get their bytes from Take, which fails rather than pass the end.
class ManifestReader {
 public:
  explicit ManifestReader(std::span<const uint8_t> bytes) : left_(bytes) {}

  int32_t Integer() {
    int32_t value;
    // Copied rather than cast, because a text of any length may come before it and leave it
    // unaligned.
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  std::string String() {
    size_t length = 0;
    // The lowest seven bits come first, and a set high bit announces another group: 0xAC 0x02 is
    // 44 + (2 << 7) = 300. Five groups are the most, as the sixth would need a shift of 35.
    for (int shift = 0;; shift += 7) {
      if (shift > 28) throw FormatError("The length of a text has too many bytes");
      const uint8_t group = Take(1)[0];
      length |= size_t{group & 0x7fu} << shift;
      if (group < 0x80) break;
    }
    // Take checks the length before the string is made, so a false length fails without a large
    // allocation.
    const std::span<const uint8_t> text = Take(length);
    return {text.begin(), text.end()};
  }
  // As many of the announced records as the bytes left can hold.
  int32_t RoomFor(int32_t records) const {
    // One byte for the length of an empty text and four for the integer. With 50 bytes left, a
    // count of a million makes room for 10 records; a negative count makes room for none.
    constexpr size_t kSmallestRecord = 5;
    return std::clamp(records, 0, static_cast<int32_t>(left_.size() / kSmallestRecord));
  }

 private:
  std::span<const uint8_t> Take(size_t count) {
    if (count > left_.size()) IO::IOUtil::FailAtEnd();
    return std::exchange(left_, left_.subspan(count)).first(count);
  }

  std::span<const uint8_t> left_;
};

void WriteManifestInteger(IO::MemoryStream& output, int32_t value) {
  output.Write({reinterpret_cast<const uint8_t*>(&value), sizeof value});
}

void WriteManifestString(IO::MemoryStream& output, std::string_view text) {
  size_t length = text.size();
  // The cast keeps the low eight bits, with the high one set as the sign that more follow: 300
  // goes out as 0xAC, then 0x02.
  for (; length >= 0x80; length >>= 7) output.WriteByte(static_cast<uint8_t>(length | 0x80));
  output.WriteByte(static_cast<uint8_t>(length));
  output.Write(BytesOfText(text));
}

void WriteManifestRecords(IO::MemoryStream& output, const HashMap<std::string, int32_t>& records) {
  WriteManifestInteger(output, records.Count());
  for (const auto& record : records) {
    WriteManifestString(output, record.Key);
    WriteManifestInteger(output, record.Value);
  }
}

// Call it only inside a catch block, since it takes the error's text from the exception being
// handled.
void LogManifestError(const std::string& what) {
  Engine::EngineLog::Error(what + AssetUtil::ErrorText(std::current_exception()));
}

}  // namespace

ManifestData::ManifestData() {
  const DateTime now = DateTime::Now();
  char text[96];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d.%03d", now.Year(), now.Month(), now.Day(), now.Hour(),
                now.Minute(), now.Second(), now.Millisecond());
  creatTime = text;
}

bool ManifestData::FromBytes(const Ref<ByteArray>& bytes) {
  Clear();
  // No bytes count as an empty manifest and a success. The time of creation keeps its old value,
  // as Clear leaves it alone.
  if (!bytes || bytes->Length() == 0) return true;
  try {
    ManifestReader reader(*bytes);
    creatTime = reader.String();
    for (int32_t left = reader.Integer(); left > 0; --left) {
      // Read in a statement of its own: as arguments of one call, the text and the integer could
      // be read in either order.
      const std::string bundle = reader.String();
      PutAB(bundle, reader.Integer());
    }
    const int32_t assets = reader.Integer();
    // Only the reservation is bounded by the bytes left. The loop still expects the full count,
    // and so fails at the end of data that was cut short.
    assetDic.EnsureCapacity(reader.RoomFor(assets));
    for (int32_t left = assets; left > 0; --left) {
      std::string asset = reader.String();
      assetDic.Add(std::move(asset), reader.Integer());
    }
    return true;
  } catch (const Exception&) {
    LogManifestError("FromBytes Error:");
    return false;
  }
}

Ref<ByteArray> ManifestData::ToBytes() const {
  try {
    IO::MemoryStream output;
    WriteManifestString(output, creatTime);
    WriteManifestRecords(output, abDic);
    WriteManifestRecords(output, assetDic);
    return output.GetBuffer();
  } catch (...) {
    LogManifestError("ToBytes Error:");
    // Logged here and passed on, so that SaveFile does not write a partial result.
    throw;
  }
}

bool ManifestData::FromString(std::string_view text) {
  Clear();
  try {
    bool first = true;
    while (!text.empty()) {
      const std::string_view line = text.substr(0, text.find(SPLITER_LINE));
      // The last line may lack its CR LF. It then takes the rest of the text, and the minimum
      // keeps the removal from passing the end.
      text.remove_prefix(std::min(text.size(), line.size() + SPLITER_LINE.size()));
      if (line.empty()) continue;
      // The first line that is not empty is the time, whatever it contains.
      if (std::exchange(first, false)) {
        creatTime = line;
      } else if (!CUtils::Trim(line).empty()) {
        TakeLine(line);
      }
    }
    return true;
  } catch (const Exception&) {
    LogManifestError("FromString Error: str=");
    return false;
  }
}

// A line without a comma is a bundle. Otherwise empty parts are dropped and the first two count:
// "a,,b" puts asset a into bundle b, while "a," throws.
void ManifestData::TakeLine(std::string_view line) {
  std::vector<std::string_view> parts = CUtils::Split(line, SPLITER);
  if (parts.size() == 1) return PutAB(std::string(line));
  std::erase(parts, "");
  if (parts.size() < 2) throw FormatError("An asset has no bundle : " + std::string(line));
  PutAsset(std::string(parts[0]), parts[1]);
}

std::string ManifestData::ToString() const {
  std::string text = std::string(creatTime).append(SPLITER_LINE);
  // Bundles go first, since TakeLine can place an asset only in a bundle that it knows already.
  for (const auto& bundle : abDic) text.append(bundle.Key).append(SPLITER_LINE);
  for (const auto& asset : assetDic)
    text.append(asset.Key + SPLITER + abRevertDic.At(asset.Value)).append(SPLITER_LINE);
  return text;
}

void ManifestData::SaveFile(const std::string& path, bool saveBin, bool saveText) const {
  if (path.empty()) return Engine::EngineLog::Error("SaveFile error path is null");
  try {
    IO::CFiles::CreateFile(path);
    if (saveBin) IO::CFiles::WriteAllBytes(path, *ToBytes());
    if (saveText) IO::CFiles::WriteAllText(path + "_editor", std::string(CUtils::UTF8_BOM.Preamble()) + ToString());
  } catch (const Exception&) {
    LogManifestError("");
  }
}

void ManifestData::AddAB(const std::string& subPath) {
  Engine::EngineLog::Info("AddAB=" + subPath);
  PutAB(subPath);
}

void ManifestData::AddAsset(const std::string& assetSubPath, const std::string& abSubPath) {
  Engine::EngineLog::Info("AddAsset=" + assetSubPath + abSubPath);
  PutAsset(assetSubPath, abSubPath);
}

void ManifestData::PutAB(const std::string& subPath, int32_t index) {
  // A path that is listed already throws here, before the reverse map is touched.
  abDic.Add(subPath, index);
  abRevertDic.Add(index, subPath);
}

void ManifestData::PutAsset(const std::string& assetSubPath, std::string_view abSubPath) {
  assetDic.Add(assetSubPath, abDic.At(abSubPath));
}

void ManifestData::Clear() {
  abDic.Clear();
  abRevertDic.Clear();
  assetDic.Clear();
}

Text ManifestData::GetABPathByAssetPath(const std::string& assetSubPath) const {
  // Assets are looked up first, so a path that is both an asset and a bundle gives the bundle that
  // holds the asset.
  if (const int32_t* index = assetDic.Find(assetSubPath)) return abRevertDic.At(*index);
  if (ContainsAB(assetSubPath)) return assetSubPath;
  Engine::EngineLog::Error("GetABPathByAssetPath error 找不到assetSubPath=" + assetSubPath);
  return std::nullopt;
}

}  // namespace AssetMgr
