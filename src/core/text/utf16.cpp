#include "core/text/utf16.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "core/text/ascii_units.h"

namespace QuarnCore::Utf16 {
namespace {

static_assert(std::endian::native == std::endian::little, "raw units are copied as they lie in memory");

constexpr char32_t kReplacement = 0xFFFD;

bool IsHigh(char32_t unit) {
  return (unit & 0xFC00) == 0xD800;
}
bool IsLow(char32_t unit) {
  return (unit & 0xFC00) == 0xDC00;
}

struct Step {
  char32_t code;
  size_t bytes;
};

// The code point at the start of `p`, surrogates included; U+FFFD for a byte that begins none.
Step Next(const char* p, size_t left) {
  auto byte = [p](size_t i) { return static_cast<uint8_t>(p[i]); };
  auto follows = [&](size_t count) {
    if (left <= count) {
      return false;
    }
    for (size_t i = 1; i <= count; ++i) {
      if ((byte(i) & 0xC0) != 0x80) {
        return false;
      }
    }
    return true;
  };
  char32_t lead = byte(0);
  if (lead < 0x80) {
    return {lead, 1};
  }
  if (lead >= 0xC2 && lead < 0xE0 && follows(1)) {
    return {(lead & 0x1F) << 6 | (byte(1) & 0x3Fu), 2};
  }
  if (lead >= 0xE0 && lead < 0xF0 && follows(2)) {
    char32_t code = (lead & 0x0F) << 12 | (byte(1) & 0x3Fu) << 6 | (byte(2) & 0x3Fu);
    if (code >= 0x800) {
      return {code, 3};
    }
  }
  if (lead >= 0xF0 && lead < 0xF5 && follows(3)) {
    char32_t code = (lead & 0x07) << 18 | (byte(1) & 0x3Fu) << 12 | (byte(2) & 0x3Fu) << 6 | (byte(3) & 0x3Fu);
    if (code >= 0x10000 && code < 0x110000) {
      return {code, 4};
    }
  }
  return {kReplacement, 1};
}

// Bytes without their top bit at the start of the text, counted eight at a time.
size_t AsciiPrefix(const char* p, size_t size) {
  size_t i = 0;
  for (uint64_t word; i + 8 <= size; i += 8) {
    std::memcpy(&word, p + i, 8);
    if (word & 0x8080808080808080) {
      break;
    }
  }
  while (i < size && static_cast<uint8_t>(p[i]) < 0x80) {
    ++i;
  }
  return i;
}

// Calls `ascii(bytes, count)` for runs of ASCII and `other(code, bytes)` for each code point between them.
template <class Ascii, class Other>
void Walk(std::string_view text, Ascii ascii, Other other) {
  const char* p = text.data();
  const char* end = p + text.size();
  while (p < end) {
    if (static_cast<uint8_t>(*p) < 0x80) {
      size_t count = AsciiPrefix(p, static_cast<size_t>(end - p));
      ascii(p, count);
      p += count;
    } else {
      Step step = Next(p, static_cast<size_t>(end - p));
      other(step.code, step.bytes);
      p += step.bytes;
    }
  }
}

char16_t UnitAt(const uint8_t* bytes, size_t i) {
  char16_t unit;
  std::memcpy(&unit, bytes + 2 * i, 2);
  return unit;
}

// Calls `take(code)` for each code point of raw units, unpaired surrogates as they are.
template <class Take>
void WalkUnits(const uint8_t* bytes, size_t units, Take take) {
  for (size_t i = 0; i < units; ++i) {
    char32_t code = UnitAt(bytes, i);
    if (IsHigh(code) && i + 1 < units && IsLow(UnitAt(bytes, i + 1))) {
      code = 0x10000 + ((code - 0xD800) << 10) + (UnitAt(bytes, ++i) - 0xDC00u);
    }
    take(code);
  }
}

size_t Utf8Size(char32_t code) {
  return code < 0x80 ? 1 : code < 0x800 ? 2 : code < 0x10000 ? 3 : 4;
}

char* PutUtf8(char32_t code, char* out) {
  auto put = [&](char32_t byte) { *out++ = static_cast<char>(byte); };
  if (code < 0x80) {
    put(code);
    return out;
  }
  if (code < 0x800) {
    put(0xC0 | code >> 6);
  } else {
    if (code < 0x10000) {
      put(0xE0 | code >> 12);
    } else {
      put(0xF0 | code >> 18);
      put(0x80 | (code >> 12 & 0x3F));
    }
    put(0x80 | (code >> 6 & 0x3F));
  }
  put(0x80 | (code & 0x3F));
  return out;
}

}  // namespace

size_t Length(std::string_view text) {
  size_t units = 0;
  Walk(
      text, [&](const char*, size_t count) { units += count; },
      [&](char32_t code, size_t) { units += code < 0x10000 ? 1 : 2; });
  return units;
}

size_t Encode(std::string_view text, uint8_t* out) {
  uint8_t* start = out;
  auto put = [&](char32_t unit) {
    *out++ = static_cast<uint8_t>(unit);
    *out++ = static_cast<uint8_t>(unit >> 8);
  };
  Walk(
      text,
      [&](const char* p, size_t count) {
        EncodeAscii({p, count}, out);
        out += 2 * count;
      },
      [&](char32_t code, size_t) {
        if (code < 0x10000) {
          put(code);
        } else {
          put(0xD7C0 + (code >> 10));
          put(0xDC00 | (code & 0x3FF));
        }
      });
  return static_cast<size_t>(out - start) / 2;
}

std::string Decode(const uint8_t* bytes, size_t units) {
  std::string text;
  Decode(bytes, units, text);
  return text;
}

void Decode(const uint8_t* bytes, size_t units, std::string& text) {
  text.resize(units);
  if (DecodeAscii(bytes, units, text.data())) {
    return;
  }
  size_t size = 0;
  WalkUnits(bytes, units, [&](char32_t code) { size += Utf8Size(code); });
  text.resize(size);
  char* out = text.data();
  WalkUnits(bytes, units, [&](char32_t code) { out = PutUtf8(code, out); });
}

std::u16string ToUnits(std::string_view text) {
  std::u16string units(text.size(), u'\0');
  units.resize(Encode(text, reinterpret_cast<uint8_t*>(units.data())));
  return units;
}

std::string FromUnits(std::u16string_view units) {
  return Decode(reinterpret_cast<const uint8_t*>(units.data()), units.size());
}

std::string TextOf(char32_t code) {
  char bytes[4];
  return std::string(bytes, PutUtf8(code, bytes));
}

std::string Substring(std::string_view text, size_t start, size_t count) {
  if (AsciiPrefix(text.data(), text.size()) == text.size()) {
    return std::string(text.substr(std::min(start, text.size()), count));
  }
  std::u16string units = ToUnits(text);
  return FromUnits(std::u16string_view(units).substr(std::min(start, units.size()), count));
}

std::string Repair(std::string_view text) {
  auto broken = [](char32_t code) { return (code & ~char32_t{0x7FF}) == 0xD800; };
  bool sound = true;
  Walk(
      text, [](const char*, size_t) {},
      [&](char32_t code, size_t bytes) { sound = sound && bytes > 1 && !broken(code); });
  if (sound) {
    return std::string(text);
  }
  std::u16string units = ToUnits(text);
  std::string repaired;
  WalkUnits(reinterpret_cast<const uint8_t*>(units.data()), units.size(),
            [&](char32_t code) { repaired += TextOf(broken(code) ? kReplacement : code); });
  return repaired;
}

size_t ByteAtUnit(std::string_view text, size_t unit) {
  size_t units = 0;
  size_t byte = 0;
  while (units < unit && byte < text.size()) {
    Step step = Next(text.data() + byte, text.size() - byte);
    units += step.code < 0x10000 ? 1 : 2;
    byte += step.bytes;
  }
  return byte;
}

}  // namespace QuarnCore::Utf16
