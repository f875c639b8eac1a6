/*
 * Turns bundle entries into bytes and back, and defines how asset names are compared. Reading
 * moves a cursor through the bytes and checks every entry before accepting it; writing puts the
 * same fields out in the same order. Both sides use ChecksumOf, so a change to it or to the field
 * order makes existing bundles unreadable.
 */
#include "engine/bundles/bundle_format.h"

#include <zlib.h>

#include <set>

namespace QuarnCore::Engine {
namespace {

constexpr uint32_t kBundleVersion = 1;

uint32_t ChecksumOf(const BundleEntry& entry) {
  const auto kind = static_cast<uLong>(entry.Kind);
  const uLong named = crc32_z(kind, reinterpret_cast<const Bytef*>(entry.Name.data()), entry.Name.size());
  // An empty span may have a null pointer, for which zlib returns its initial value and forgets
  // the checksum so far.
  return static_cast<uint32_t>(entry.Content.empty() ? named
                                                     : crc32_z(named, entry.Content.data(), entry.Content.size()));
}

struct BundleCursor {
  std::span<const uint8_t> Take(size_t count) {
    if (count > rest.size()) throw FormatError("The bundle is cut short");
    // Returns the front part and keeps the remainder: with 10 bytes left, Take(4) gives the first
    // 4 and leaves 6.
    return std::exchange(rest, rest.subspan(count)).first(count);
  }
  uint32_t Number() {
    const auto bytes = Take(4);
    // The bytes 1, 2, 0, 0 make 1 + 2 * 256 = 513. The last byte is widened to unsigned first, as
    // its shift could reach the sign bit of an int.
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24;
  }
  std::string Letters(size_t count) {
    const auto bytes = Take(count);
    return {bytes.begin(), bytes.end()};
  }

  std::span<const uint8_t> rest;
};

void AppendNumber(std::string& out, size_t number) {
  // Writes the low 32 bits, lowest byte first, as Number() reads them.
  for (int shift = 0; shift < 32; shift += 8) out += static_cast<char>(number >> shift);
}

}  // namespace

std::vector<BundleEntry> ReadBundleEntries(std::span<const uint8_t> bytes) {
  BundleCursor cursor{bytes};
  if (cursor.Letters(BundleSignature.size()) != BundleSignature) throw FormatError("No bundle");
  if (cursor.Number() != kBundleVersion) throw FormatError("A bundle of another version");
  std::vector<BundleEntry> entries;
  std::set<std::string> names;
  // The count is not used to reserve memory; one that is too high ends in the cut-short error.
  for (uint32_t left = cursor.Number(); left > 0; --left) {
    const uint32_t kind = cursor.Number();
    // Braced initialisers are evaluated from left to right, and the length is read before the
    // letters it counts.
    BundleEntry entry{static_cast<AssetKind>(kind), cursor.Letters(cursor.Number()), {}};
    const uint32_t checksum = cursor.Number();
    entry.Content = cursor.Take(cursor.Number());
    // The name is recorded only once kind and checksum have passed, and the entry number in the
    // error counts from 0.
    if (kind > static_cast<uint32_t>(AssetKind::Manifest) || checksum != ChecksumOf(entry) ||
        !names.insert(entry.Name).second) {
      throw FormatError("The bundle is damaged at entry " + std::to_string(entries.size()));
    }
    entries.push_back(std::move(entry));
  }
  if (!cursor.rest.empty()) throw FormatError("Bytes follow the bundle's last entry");
  return entries;
}

Ref<ByteArray> WriteBundleEntries(std::span<const BundleEntry> entries) {
  std::string out(BundleSignature);
  AppendNumber(out, kBundleVersion);
  AppendNumber(out, entries.size());
  std::set<std::string> names;
  // Copied, because the name is changed to its key form before its length and checksum are
  // written.
  for (BundleEntry entry : entries) {
    entry.Name = BundleKey(entry.Name);
    if (!names.insert(entry.Name).second) throw ArgumentError("Twice in one bundle : " + entry.Name);
    AppendNumber(out, static_cast<size_t>(entry.Kind));
    AppendNumber(out, entry.Name.size());
    out += entry.Name;
    AppendNumber(out, ChecksumOf(entry));
    AppendNumber(out, entry.Content.size());
    out.append(entry.Content.begin(), entry.Content.end());
  }
  return ToBytes(out);
}

std::string BundleKey(std::string_view name) {
  std::string key(name);
  for (char& letter : key) {
    // Only ASCII letters change, so other UTF-8 bytes and the length stay as they are: "Icon.PNG"
    // becomes "icon.png".
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  }
  return key;
}

// From "a/b/c.xml", "x.png" gives "x.png", "a/x.png" and "a/b/x.png".
std::vector<std::string> KeysNamedBy(std::string_view from, std::string_view name) {
  std::vector<std::string> keys{BundleKey(name)};
  for (size_t slash = from.find('/'); slash != std::string_view::npos; slash = from.find('/', slash + 1)) {
    keys.push_back(BundleKey(from.substr(0, slash + 1)) + keys.front());
  }
  return keys;
}

}  // namespace QuarnCore::Engine
