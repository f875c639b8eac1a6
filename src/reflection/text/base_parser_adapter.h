#pragma once

#include <string>
#include <string_view>

#include "reflection/text/parser.h"

namespace QuarnCore {

// The usual conversions. Nesting that goes deeper than any data does, as in an object that holds itself, ends the
// whole conversion as a logged failure.
class BaseParserAdapter : public ParserAdapter {
 public:
  static char REGION_L;
  static char REGION_R;
  static char SEPARATOR;
  static constexpr char field_split = '=';

  bool TryParse(const Text& text, const Type& type, Any& value) override;
  Text ToString(const Any& value) override;

  virtual bool DecodeArray(std::string_view text, const Type& type, Any& array);
  virtual bool EnocdeArray(const Any& array, std::string& text);
  virtual bool DecodeList(std::string_view text, const Type& type, Any& list);
  virtual bool EncodeList(const Any& list, std::string& text);
  virtual bool DecodeDictionary(std::string_view text, const Type& type, Any& map);
  virtual bool EncodeDictionary(const Any& map, std::string& text);
  virtual bool DecodeFields(std::string_view text, const Type& type, Any& object);
  virtual bool EncodeFields(const Any& object, std::string& text);
  // Whether elements of this type are written in braces.
  virtual bool IsRegionElement(const Type& type);

  // Walks the elements of a text, or of a range of it. The text outlives the iterator.
  class TextRegionIterator {
   public:
    explicit TextRegionIterator(std::string_view text) : TextRegionIterator(text, 0, text.size()) {}
    TextRegionIterator(std::string_view text, size_t start, size_t end) : text(text), i(start), endIndex(end) {}

    bool MoveNext() { return GetRegion(i, endIndex); }
    std::string_view Current() const { return current; }
    void Reset() {
      i = 0;
      current = {};
    }
    void Dispose() { *this = TextRegionIterator({}); }

   private:
    bool GetRegion(size_t start, size_t end);

    std::string_view text;
    size_t i;  // where the next element starts
    size_t endIndex;
    std::string_view current;
  };

 private:
  bool Decode(const Text& text, const Type& type, Any& value);
  Text Encode(const Any& value);
  void EncodeElement(const Any& value, bool braced, std::string& text);
  void EncodeElements(const ListOps& list, const Any& value, std::string& text);
};

}  // namespace QuarnCore
