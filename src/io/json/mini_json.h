#pragma once

#include "reflection/any.h"

namespace QuarnCore::Hollen3D::MiniJSON {

// Plain JSON, as other programs read and write it.
struct Json {
  // A HashMap<std::string, Any>, an ArrayList<Any>, a text, an int64_t, a double, a bool, or none for "null" and for no
  // text. A FormatError for what is no JSON.
  static Any Deserialize(const Text& json);
  // Without white space and in ASCII alone. Maps and lists of all kinds; what JSON has no form for goes as a text.
  static std::string Serialize(const Any& value);
};

}  // namespace QuarnCore::Hollen3D::MiniJSON
