#pragma once

#include <string>

#include "core/nesting.h"

namespace QuarnCore::Xml {

// A malformed document, or one past the limits below.
QUARN_ERROR(XmlError, Exception);

// An XmlError for what can't be an element's name, which would make the document unreadable.
void CheckName(const std::string& name);

// How many array cells a document may ask for without an element that fills them.
inline constexpr int64_t kMostSpareCells = 1 << 22;

}  // namespace QuarnCore::Xml
