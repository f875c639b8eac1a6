#pragma once

#include <memory>
#include <string>

#include "core/streams/memory_stream.h"
#include "files/properties.h"

namespace QuarnCore::Http {

class HttpConnection;

// The head of a reply, and its body as a stream.
class HttpResponse {
 public:
  // Reads the head; an error when it is cut, broken or endless. The connection outlives the response.
  explicit HttpResponse(HttpConnection& connection);

  // The number in the status line; 0 when there is none.
  int32_t StatusCode() const;
  bool IsSuccess() const { return StatusCode() / 100 == 2; }
  // The announced bytes, or the chunks; nothing for a reply that has neither. A body that ends early is an IOError.
  IO::Stream& InputStream() const { return *body_; }
  // What is left of the body. Memory grows with what arrives, not with what was announced.
  Ref<IO::ByteArray> ReadContentToEnd() const;
  std::string ToString() const;

  Properties Params;
  std::string Status;
  Text ContentType;
  int64_t ContentLength = 0;
  std::string Location;
  bool IsGzip = false;  // the body is handed on as it came
  bool IsChunk = false;

 private:
  void TakeLine(const std::string& line);

  std::unique_ptr<IO::Stream> body_;
};

}  // namespace QuarnCore::Http
