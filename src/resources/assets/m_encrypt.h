#pragma once

#include <string>
#include <string_view>

#include "resources/assets/names.h"

namespace AssetMgr {

// The reversible scrambling of script bundles. It keeps the curious out, and is no cipher. A password has at least 8
// characters, or is an ArgumentError; its first 16 UTF-16 units count.
struct MEncrypt {
  // A new array; none and empty ones come back themselves.
  static Ref<ByteArray> Encrypt(const Ref<ByteArray>& bytes, std::string_view password);
  static Ref<ByteArray> Decrypt(const Ref<ByteArray>& bytes, std::string_view password);

  // Between a text and the Base64 form of its scrambled bytes.
  static std::string Encrypt(std::string_view str, std::string_view password);
  static std::string Decrypt(std::string_view str, std::string_view password);
};

}  // namespace AssetMgr
