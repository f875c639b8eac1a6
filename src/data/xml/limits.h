#pragma once

#include <string>

#include "core/errors.h"

namespace QuarnCore::Xml {

// A malformed document, or one past the limits below.
QUARN_ERROR(XmlError, Exception);

// An XmlError for what can't be an element's name, which would make the document unreadable.
void CheckName(const std::string& name);

// How deep elements may lie in one another.
inline constexpr int32_t kMostNested = 500;
// How many array cells a document may ask for without an element that fills them.
inline constexpr int64_t kMostSpareCells = 1 << 22;

// One value inside another.
class Nesting {
 public:
  explicit Nesting(int32_t& depth) : depth_(depth) {
    if (depth == kMostNested) throw XmlError("Nested too deep, or an object that holds itself");
    ++depth;
  }
  ~Nesting() { --depth_; }
  Nesting(const Nesting&) = delete;
  Nesting& operator=(const Nesting&) = delete;

 private:
  int32_t& depth_;
};

}  // namespace QuarnCore::Xml
