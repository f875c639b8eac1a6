#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/values.h"

namespace QuarnCore::Engine {

// The road that a WebRequest's bytes come by. It never waits, and calls nobody.
class Transfer {
 public:
  using Pairs = std::vector<std::pair<std::string, std::string>>;

  virtual ~Transfer() = default;
  // Does what can be done now; the members tell what has come.
  virtual void Poll() = 0;

  int32_t Status = 0;
  Pairs Headers;
  int64_t Length = -1;  // of the body, when it is known
  std::string Data;     // the piece that came with the last poll
  bool Ended = false;
  std::string Error;
};

// `body` makes it a POST.
std::unique_ptr<Transfer> StartHttpTransfer(const std::string& url, const Text& body, const Transfer::Pairs& headers);
// Of a "file://" address or a plain path.
std::unique_ptr<Transfer> StartFileTransfer(const std::string& url);

// Percent-encoding, as addresses and forms have it.
std::string EscapeForUrl(const std::string& text);
std::string UnescapeUrl(const std::string& text);

}  // namespace QuarnCore::Engine
