/*
 * Masks bytes with a key made from a password, and undoes it again. Both directions run through
 * Scramble and differ only in their shifts; the text forms wrap this in UTF-8 and Base64. The
 * length of the bytes stays the same.
 */
#include "resources/assets/m_encrypt.h"

#include "core/text/base64.h"
#include "core/text/encoding.h"
#include "core/text/utf16.h"
#include "engine/assets/asset.h"

namespace AssetMgr {

namespace {

std::string KeyOf(std::string_view password) {
  if (Utf16::Length(password) < 8) throw ArgumentError("password must more than 8 chars");
  // Doubling lets 8 units fill the 16 that are taken: "abcdefgh" gives "abcdefghabcdefgh". Other
  // than ASCII characters make the key longer than 16 bytes, hence the modulo by its size in
  // Scramble.
  const std::string twice = std::string(password).append(password);
  return CUtils::UTF8.GetBytes(Utf16::Substring(twice, 0, 16));
}

// Reverses each group of four, masking its bytes with the group's key byte shifted right by `shifts`.
Ref<ByteArray> Scramble(const Ref<ByteArray>& bytes, std::string_view password, const std::array<int, 4>& shifts) {
  if (!bytes || bytes->Length() == 0) return bytes;
  const std::string key = KeyOf(password);
  const auto keyAt = [&](size_t at) { return static_cast<uint8_t>(key[at % key.size()]); };
  const auto result = New<ByteArray>(bytes->Length());
  const uint8_t* in = bytes->begin();
  uint8_t* out = result->begin();
  const auto length = static_cast<size_t>(bytes->Length());
  size_t at = 0;
  for (; at + 4 <= length; at += 4) {
    // One key byte masks the whole group, the one at the group's first position.
    const uint8_t mask = keyAt(at);
    for (size_t i = 0; i < 4; ++i) out[at + i] = in[at + 3 - i] ^ (mask >> shifts[i]);
  }
  // The last one to three bytes keep their places, so the same step also undoes itself.
  for (; at < length; ++at) out[at] = in[at] ^ keyAt(at);
  return result;
}

}  // namespace

Ref<ByteArray> MEncrypt::Encrypt(const Ref<ByteArray>& bytes, std::string_view password) {
  return Scramble(bytes, password, {0, 1, 0, 2});
}

Ref<ByteArray> MEncrypt::Decrypt(const Ref<ByteArray>& bytes, std::string_view password) {
  // The shifts of Encrypt read backwards, since the byte that went from place 0 to 3 under shift 2
  // must come back under shift 2.
  return Scramble(bytes, password, {2, 0, 1, 0});
}

std::string MEncrypt::Encrypt(std::string_view str, std::string_view password) {
  return CUtils::BinToBase64(*Encrypt(Engine::ToBytes(CUtils::UTF8.GetBytes(str)), password));
}

std::string MEncrypt::Decrypt(std::string_view str, std::string_view password) {
  return CUtils::UTF8.GetString(*Decrypt(Engine::ToBytes(CUtils::Base64ToBin(str)), password));
}

}  // namespace AssetMgr
