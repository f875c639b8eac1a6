/*
 * Turns text into bytes and back: repaired UTF-8, Base64, hexadecimal digits and percent escapes.
 * ReadAllText and FromBase64 both end in DecodeUTF8, which drops a leading byte-order mark and
 * then repairs the rest, while ToBase64 repairs its text first through UTF8.GetBytes. BinToBase64
 * and Base64ToBin carry bytes of any value and repair nothing. The functions share nothing but
 * constants, and malformed Base64 or hexadecimal input ends in a FormatError, not in a partial
 * result.
 */
#include "core/text/encoding.h"

#include <cstdio>
#include <memory>

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/text/base64.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"

namespace QuarnCore {
namespace {

constexpr std::string_view kMark = "\xEF\xBB\xBF";

int HexDigit(char c) {
  return c >= '0' && c <= '9'   ? c - '0'
         : c >= 'a' && c <= 'f' ? c - 'a' + 10
         : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                : -1;
}

constexpr std::string_view kBase64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string TextEncoding::GetBytes(std::string_view text) const {
  return Utf16::Repair(text);
}
// Unlike DecodeUTF8, this keeps a leading byte-order mark in the text.
std::string TextEncoding::GetString(std::span<const uint8_t> data) const {
  return Utf16::Repair(TextOfBytes(data));
}

namespace CUtils {

std::string DecodeUTF8(std::span<const uint8_t> data) {
  return DecodeUTF8(TextOfBytes(data));
}

std::string DecodeUTF8(std::string_view data) {
  if (data.size() > kMark.size() && data.starts_with(kMark)) {
    data.remove_prefix(kMark.size());
  }
  return Utf16::Repair(data);
}

std::string ReadAllText(const std::string& path) {
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"), &std::fclose);
  std::string data;
  char block[1 << 16];
  while (file) {
    size_t count = std::fread(block, 1, sizeof block, file.get());
    data.append(block, count);
    // fread gives 0 at the end of the file and on an error alike; ferror below tells them apart.
    if (count == 0) {
      break;
    }
  }
  if (!file || std::ferror(file.get())) {
    throw IOError("Cannot read file: " + path);
  }
  return DecodeUTF8(data);
}

std::string ToBase64(std::string_view text) {
  const std::string bytes = UTF8.GetBytes(text);
  return BinToBase64(BytesOfText(bytes));
}

std::string FromBase64(std::string_view base64) {
  return DecodeUTF8(Base64ToBin(base64));
}

std::string BinToBase64(std::span<const uint8_t> bytes) {
  std::string base64;
  base64.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t i = 0; i < bytes.size(); i += 3) {
    // Places past the end count as zero bits. The single byte 0x41 makes the group 0x410000 and
    // the digits QQAA, which the padding loop below turns into QQ==.
    auto byte = [&](size_t at) { return at < bytes.size() ? bytes[at] : 0u; };
    uint32_t group = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
    for (int shift = 18; shift >= 0; shift -= 6) {
      base64 += kBase64[group >> shift & 63];
    }
  }
  // A size that leaves 0, 1 or 2 bytes over after full groups gets 0, 2 or 1 padding signs.
  for (size_t i = 0; i < (3 - bytes.size() % 3) % 3; ++i) {
    base64[base64.size() - 1 - i] = '=';
  }
  return base64;
}

std::string Base64ToBin(std::string_view base64) {
  std::string bytes;
  bytes.reserve(base64.size() / 4 * 3);
  uint32_t group = 0;
  size_t digits = 0;
  size_t padding = 0;
  for (char c : base64) {
    if (c == ' ' || c == '\t' || c == '\r' || c == '\n') {
      continue;
    }
    size_t digit = c == '=' ? 0 : kBase64.find(c);
    padding += c == '=';
    // Padding may stand only in the third or fourth place of a group, and nothing but more padding
    // may follow it. So QQ== passes, while Q=== and QQ=A fail.
    if (digit == std::string_view::npos || padding > 2 || (padding && (c != '=' || digits % 4 < 2))) {
      throw FormatError("Not a Base64 text");
    }
    // The group is not cleared between rounds: older digits move above bit 23, and the casts below
    // keep only eight bits each.
    group = group << 6 | static_cast<uint32_t>(digit);
    if (++digits % 4 == 0) {
      for (int shift : {16, 8, 0}) {
        bytes += static_cast<char>(group >> shift);
      }
    }
  }
  if (digits % 4 != 0) {
    throw FormatError("Not a Base64 text");
  }
  // Each padding sign went in as six zero bits, so QQ== gave the bytes 0x41, 0, 0; one byte is
  // dropped for each sign, which leaves 0x41.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::string BinToHex(std::span<const uint8_t> bin) {
  std::string hex;
  hex.reserve(2 * bin.size());
  for (uint8_t byte : bin) {
    hex += "0123456789ABCDEF"[byte >> 4];
    hex += "0123456789ABCDEF"[byte & 15];
  }
  return hex;
}

std::string BinToHex(std::span<const uint8_t> bin, int32_t offset, int32_t length) {
  // The signs are tested before the casts, and the sum is taken in size_t, where two large int32_t
  // values cannot overflow.
  if (offset < 0 || length < 0 || static_cast<size_t>(offset) + static_cast<size_t>(length) > bin.size()) {
    throw ArgumentOutOfRangeError("The range lies outside the bytes");
  }
  return BinToHex(bin.subspan(static_cast<size_t>(offset), static_cast<size_t>(length)));
}

Text BinToHex(const Ref<Array<uint8_t>>& bin) {
  return bin ? BinToHex(bin, 0, bin->Length()) : std::nullopt;
}

Text BinToHex(const Ref<Array<uint8_t>>& bin, int32_t offset, int32_t length) {
  return bin ? Text(BinToHex(std::span<const uint8_t>(bin->begin(), bin->end()), offset, length)) : std::nullopt;
}

Ref<Array<uint8_t>> HexToBin(std::string_view hex) {
  // With the 0 in front every pair has two characters: F0A becomes 0F0A and gives the bytes 0x0F
  // and 0x0A.
  std::string padded = (hex.size() % 2 ? "0" : "") + std::string(hex);
  auto bin = New<Array<uint8_t>>(static_cast<int32_t>(padded.size() / 2));
  uint8_t* out = bin->begin();
  for (size_t i = 0; i < padded.size(); i += 2) {
    int value = 0;
    std::string_view pair = Trim(std::string_view(padded).substr(i, 2));
    for (char c : pair) {
      int digit = HexDigit(c);
      // -1 marks a bad digit and must end the loop at once, or the next digit would be added to
      // it.
      value = digit < 0 ? -1 : value * 16 + digit;
      if (value < 0) {
        break;
      }
    }
    if (pair.empty() || value < 0) {
      throw FormatError("Not a hexadecimal text");
    }
    *out++ = static_cast<uint8_t>(value);
  }
  return bin;
}

std::string EscapeAsUri(std::string_view address) {
  constexpr std::string_view kNever = "\"<>\\^`{|}";
  std::string escaped;
  for (const char letter : address) {
    const auto byte = static_cast<uint8_t>(letter);
    // Works byte by byte, so a character beyond ASCII gets one escape for each of its UTF-8 bytes;
    // a blank becomes %20.
    if (byte > ' ' && byte < 0x7F && kNever.find(letter) == kNever.npos) {
      escaped += letter;
    } else {
      (escaped += '%') += BinToHex({&byte, 1});
    }
  }
  return escaped;
}

}  // namespace CUtils
}  // namespace QuarnCore
