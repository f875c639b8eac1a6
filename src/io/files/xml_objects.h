#pragma once

#include <string>
#include <string_view>

#include "reflection/any.h"

namespace QuarnCore::IO {

// The XML form of objects lives above the streams, which installs it here. Until then both uses fail.
struct XmlObjects {
  using Writer = std::string (*)(const Any& data, std::string_view root_name);
  using Reader = Any (*)(std::string_view xml, const Type& type);
  static void Install(Writer writer, Reader reader);

  // UTF-8 text with the root element "root".
  static std::string ToText(const Any& data);
  static Any FromText(std::string_view xml, const Type& type);
};

}  // namespace QuarnCore::IO
