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

}  // namespace QuarnCore::Xml
