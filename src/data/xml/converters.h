#pragma once

#include "data/xml/xml_serializer.h"

namespace QuarnCore::Xml {

// What was registered for all serializers, in the order of registration.
struct ConverterLists {
  std::vector<XmlSerializer::TypeConverter> OfTypes;
  std::vector<XmlSerializer::FieldConverter> OfFields;
};
ConverterLists& Converters();

// Numbers, texts, bytes, types and the like, which an element holds as text.
bool IsSingleValue(const Type& type);

struct MapEntry {
  std::string text;
  Any key;
  Any value;
};
// In the order of documents: by the texts of their keys.
std::vector<MapEntry> SortedEntries(const Any& map);

}  // namespace QuarnCore::Xml
