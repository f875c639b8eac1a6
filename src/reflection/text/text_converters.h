#pragma once

#include <string>

#include "core/collections/hash_map.h"
#include "reflection/type.h"

namespace QuarnCore {

// The text form of one type.
struct ITextConverter {
  virtual ~ITextConverter() = default;
  virtual const Type& ParserType() const = 0;
  // `type` is the declared type. None when the value has no text.
  virtual Text Encode(const Type& type, const Any& value) const = 0;
  // A text in another form is an error.
  virtual Any Decode(const Type& type, const std::string& text) const = 0;
};

// Single values as text and back, strictly, where Parser is lenient. Filled at first and only read afterwards, from any
// thread.
class TextConverters {
 public:
  // For texts, characters, bytes, booleans, numbers, dates, time spans and all enumerations.
  TextConverters();
  virtual ~TextConverters() = default;

  // Replaces the converter of its type.
  void Regist(Ref<const ITextConverter> converter);
  // That of exactly this type, or the one of all enumerations; false and null for others.
  virtual bool TryGetConverter(const Type& type, const ITextConverter*& converter) const;
  // None when the type has no converter.
  Any Decode(const Type& type, const std::string& text) const;
  // By the value's own type: empty when that has no converter, none when the converter gives none. A value that is none
  // is a NullReferenceError.
  Text Encode(const Type& type, const Any& value) const;

 private:
  HashMap<const Type*, Ref<const ITextConverter>> converters;
  Ref<const ITextConverter> enumConverter;
};

}  // namespace QuarnCore
