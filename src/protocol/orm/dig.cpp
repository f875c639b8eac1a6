/*
 * Stores values of several types as text with a type tag and turns them back into typed values.
 * The constructors write text and tag together, and Value reads the text by that tag.
 * PublicObjects and RecordObjects apply Value to whole maps of properties.
 */
#include "protocol/orm/dig.h"

#include "core/text/number_text.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "io/json/mini_json.h"
#include "protocol/orm/enums.h"
#include "reflection/records/type_builder.h"

namespace Tabrine::Core::ORM {
namespace {

using QuarnCore::Hollen3D::MiniJSON::Json;
using Values = HashMap<std::string, Any>;

// Text that can't be read as T is returned as text instead of failing, so "abc" tagged Int yields
// "abc". Callers must check what the Any holds.
template <class T>
Any NumberOrText(const std::string& text) {
  T number{};
  return QuarnCore::ReadNumber(text, number) == QuarnCore::NumberReading::Done ? Any(number) : Any(text);
}

Ref<Values> ValuesOf(const Ref<HashMap<std::string, Ref<DigDotData>>>& properties) {
  auto values = New<Values>();
  if (!properties) return values;
  // A null property keeps its key and gets an empty Any.
  for (const auto& entry : *properties) values->Add(entry.Key, entry.Value ? entry.Value->Value() : Any());
  return values;
}

// Content and DataType must change together, because the tag decides how Value reads the text.
void Set(DigDotData& data, Text content, DigDotDataType type) {
  data.Content = std::move(content);
  data.DataType = static_cast<int32_t>(type);
}

}  // namespace

DigDotData::DigDotData(Text text) {
  Set(*this, std::move(text), DigDotDataType::String);
}
DigDotData::DigDotData(int32_t value) {
  Set(*this, QuarnCore::ToText(value), DigDotDataType::Int);
}
DigDotData::DigDotData(int64_t value) {
  Set(*this, QuarnCore::ToText(value), DigDotDataType::Long);
}
DigDotData::DigDotData(float value) {
  Set(*this, QuarnCore::ToExactText(value), DigDotDataType::Float);
}
DigDotData::DigDotData(double value) {
  Set(*this, QuarnCore::ToExactText(value), DigDotDataType::Double);
}
DigDotData::DigDotData(const Ref<Values>& json) {
  Set(*this, Json::Serialize(json), DigDotDataType::JObject);
}
DigDotData::DigDotData(const Ref<ArrayList<Any>>& json) {
  Set(*this, Json::Serialize(json), DigDotDataType::JObjectList);
}

Any DigDotData::Value() const {
  // Missing or blank content is returned as it is, whatever the tag says, so it never reaches the
  // number or JSON readers.
  if (!Content || QuarnCore::CUtils::Trim(*Content).empty()) return Content;
  switch (static_cast<DigDotDataType>(DataType)) {
    case DigDotDataType::Int:
      return NumberOrText<int32_t>(*Content);
    case DigDotDataType::Long:
      return NumberOrText<int64_t>(*Content);
    case DigDotDataType::JObject:
    case DigDotDataType::JObjectList:
      return Json::Deserialize(Content);
    case DigDotDataType::Float:
      return NumberOrText<float>(*Content);
    case DigDotDataType::Double:
      return NumberOrText<double>(*Content);
    // String and any tag without a case above come back as plain text.
    default:
      return Content;
  }
}

Ref<Values> DigData::PublicObjects() const {
  return ValuesOf(PublicProperties);
}

Ref<HashMap<std::string, Ref<Values>>> DigData::RecordObjects() const {
  auto records = New<HashMap<std::string, Ref<Values>>>();
  if (!RecordProperties) return records;
  // A null inner map becomes an empty one, so the keys of the result match those of
  // RecordProperties.
  for (const auto& entry : *RecordProperties) records->Add(entry.Key, ValuesOf(entry.Value));
  return records;
}

}  // namespace Tabrine::Core::ORM
