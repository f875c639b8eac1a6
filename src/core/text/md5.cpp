/*
 * Computes MD5 digests of streams, byte ranges, arrays, encoded texts and files, and gives them as
 * lower-case hexadecimal text. Each calculation makes its own Digest, feeds it through Add and
 * ends with one Finish, so calls share no state. Streams and files pass through in blocks, so
 * their size does not decide how much memory is used.
 */
#include "core/text/md5.h"

#include <openssl/evp.h>

#include <cstdio>
#include <memory>
#include <vector>

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/streams/memory_stream.h"
#include "core/text/text_bytes.h"

namespace QuarnCore {
namespace {

constexpr size_t kBlock = 1 << 16;

class Digest {
 public:
  Digest() { Check(context_ && EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr)); }

  void Add(std::span<const uint8_t> data) { Check(EVP_DigestUpdate(context_.get(), data.data(), data.size())); }
  // Comes last and once: OpenSSL takes no more data after the final step unless the context is
  // initialised again. For MD5 the size comes back as 16, which makes 32 digits.
  std::string Finish() {
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    Check(EVP_DigestFinal_ex(context_.get(), digest, &size));
    return CMD5::ToHexString({digest, size});
  }

 private:
  static void Check(bool done) {
    if (!done) {
      throw InvalidOperationError("The MD5 digest is not available");
    }
  }
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_{EVP_MD_CTX_new(), &EVP_MD_CTX_free};
};

}  // namespace

std::string CMD5::ToHexString(std::span<const uint8_t> data) {
  std::string hex = CUtils::BinToHex(data);
  for (char& digit : hex) {
    digit |= 0x20;  // lower case; leaves 0 to 9 alone
  }
  return hex;
}

// Digests from the stream's current position, without rewinding, and leaves the stream at its end.
std::string CMD5::CalculateMD5(IO::Stream& stream) {
  Digest digest;
  std::vector<uint8_t> block(kBlock);
  while (int32_t count = stream.Read(block)) {
    digest.Add({block.data(), static_cast<size_t>(count)});
  }
  return digest.Finish();
}

std::string CMD5::CalculateMD5(std::span<const uint8_t> data) {
  Digest digest;
  digest.Add(data);
  return digest.Finish();
}

std::string CMD5::CalculateMD5(const Ref<Array<uint8_t>>& data) {
  if (!data) {
    throw ArgumentNullError("There are no bytes to digest");
  }
  return CalculateMD5(std::span<const uint8_t>(data->begin(), data->end()));
}

std::string CMD5::CalculateMD5(std::string_view text, const TextEncoding& encoding) {
  // GetBytes leaves out the preamble, so UTF8 and UTF8_BOM give the same digest.
  std::string bytes = encoding.GetBytes(text);
  return CalculateMD5(BytesOfText(bytes));
}

std::string CMD5::OfFile(const std::string& path) {
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> input(std::fopen(path.c_str(), "rb"), &std::fclose);
  Digest digest;
  std::vector<uint8_t> block(kBlock);
  while (input) {
    size_t count = std::fread(block.data(), 1, block.size(), input.get());
    if (count == 0) {
      break;
    }
    digest.Add({block.data(), count});
  }
  // A failed open skips the loop, and a read error ends it just as the end of the file does.
  // Without this test the digest of nothing, or of a part, would be returned.
  if (!input || std::ferror(input.get())) {
    throw IOError("Cannot read file: " + path);
  }
  return digest.Finish();
}

}  // namespace QuarnCore
