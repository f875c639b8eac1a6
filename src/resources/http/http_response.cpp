#include "resources/http/http_response.h"

#include <charconv>

#include "core/text/text_utils.h"
#include "io/io_util.h"
#include "resources/http/http_connection.h"

namespace QuarnCore::Http {

namespace {

// One read of at most `left` bytes, which must be there.
int32_t ReadOwed(HttpConnection& connection, std::span<uint8_t> data, int64_t& left) {
  if (data.empty() || left == 0) return 0;
  const int32_t count = connection.Read(data.first(std::min(data.size(), static_cast<size_t>(left))));
  if (count == 0) IO::IOUtil::FailAtEnd();
  left -= count;
  return count;
}

class ResponseInputStream final : public IO::ForwardStream {
 public:
  ResponseInputStream(HttpConnection& connection, int64_t length) : connection_(connection), left_(length) {}

  int32_t Read(std::span<uint8_t> data) override { return ReadOwed(connection_, data, left_); }

 private:
  HttpConnection& connection_;
  int64_t left_;
};

class ChunkInputStream final : public IO::ForwardStream {
 public:
  explicit ChunkInputStream(HttpConnection& connection) : connection_(connection) {}

  int32_t Read(std::span<uint8_t> data) override {
    if (ended_) return 0;
    if (left_ == 0) left_ = ReadChunkSize();
    ended_ = left_ == 0;
    const int32_t count = ReadOwed(connection_, data, left_);
    if (count > 0 && left_ == 0) connection_.ReadLine();
    return count;
  }

 private:
  int64_t ReadChunkSize() {
    try {
      const std::string digits(CUtils::Trim(connection_.ReadLine()));
      int64_t size = 0;
      const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), size, 16);
      if (error != std::errc() || end != digits.data() + digits.size() || size < 0) throw FormatError("No chunk size");
      return size;
    } catch (const Exception&) {
      throw IOError("Maybe exists 'chunk-ext' field.", std::current_exception());
    }
  }

  HttpConnection& connection_;
  int64_t left_ = 0;  // of the current chunk
  bool ended_ = false;
};

bool Mentions(std::string_view value, std::string_view word) {
  for (size_t at = 0; at + word.size() <= value.size(); ++at) {
    if (CUtils::StringEqualsIgnoreCase(value.substr(at, word.size()), word)) return true;
  }
  return false;
}

}  // namespace

HttpResponse::HttpResponse(HttpConnection& connection) {
  constexpr size_t kLargestHead = 256 * 1024;
  size_t size = 0;
  for (std::string line; !(line = connection.ReadLine()).empty();) {
    if ((size += line.size()) > kLargestHead) throw IOError("The head of the reply is too large");
    TakeLine(line);
  }
  if (IsChunk) {
    body_ = std::make_unique<ChunkInputStream>(connection);
  } else {
    body_ = std::make_unique<ResponseInputStream>(connection, ContentLength);
  }
}

void HttpResponse::TakeLine(const std::string& line) {
  const auto is = [&](std::string_view name) { return CUtils::StringStartWithIgnoreCase(line, name); };
  const auto value = [&] {
    const size_t colon = line.find(':');
    if (colon == std::string::npos) throw FormatError("A header of the reply has no value");
    return std::string(CUtils::Trim(std::string_view(line).substr(colon + 1)));
  };
  if (Status.empty() && is("HTTP")) {
    Status = line;
    return;
  }
  Params.TryParseLine(line, PropertiesFormat::HTTP());
  if (is("Content-Length")) {
    ContentLength = ParseNumber<int64_t>(value());
    if (ContentLength < 0) throw FormatError("The length of the reply is negative");
  } else if (is("Content-Type")) {
    ContentType = value();
  } else if (is("Location")) {
    Location = value();
  } else if (is("Content-Encoding")) {
    IsGzip = Mentions(value(), "gzip");
  } else if (is("Transfer-Encoding")) {
    IsChunk = Mentions(value(), "chunked");
  }
}

int32_t HttpResponse::StatusCode() const {
  int32_t code = 0;
  std::from_chars(Status.data() + (Status.find(' ') + 1), Status.data() + Status.size(), code);
  return code;
}

Ref<IO::ByteArray> HttpResponse::ReadContentToEnd() const {
  return IO::IOUtil::ReadToEnd(*body_);
}

std::string HttpResponse::ToString() const {
  std::string text = Status;
  for (const auto& param : Params) text += param.Key + " : " + param.Value.value_or("") + "\r\n";
  return text;
}

}  // namespace QuarnCore::Http
