#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset_kind.h"

namespace QuarnCore::Engine {

// The bytes of a bundle, with little-endian numbers:
//
//   the signature; u32 version (1); u32 number of entries
//   each entry: u32 kind; u32 length and UTF-8 of its lower-case name; u32 CRC-32 of name and content, begun with the
//   kind; u32 length and bytes of its content
inline constexpr std::string_view BundleSignature{"QBUNDLE\0", 8};

struct BundleEntry {
  AssetKind Kind = AssetKind::Text;
  std::string Name;
  std::span<const uint8_t> Content;
};

// The entries refer to `bytes`. A FormatError unless all of them are whole and unchanged, and no name comes twice.
std::vector<BundleEntry> ReadBundleEntries(std::span<const uint8_t> bytes);
// An ArgumentError when a name comes twice.
Ref<ByteArray> WriteBundleEntries(std::span<const BundleEntry> entries);

// The form in which names are stored and looked up.
std::string BundleKey(std::string_view name);
// The keys that "@name" in the template `from` may stand for, in the order they are tried: the name itself, then the
// name below each folder of `from`, outermost first.
std::vector<std::string> KeysNamedBy(std::string_view from, std::string_view name);

}  // namespace QuarnCore::Engine
