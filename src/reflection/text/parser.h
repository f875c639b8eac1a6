#pragma once

#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "core/text/text_utils.h"
#include "reflection/type.h"

// Values of any described type as text, and back: the leaf form of XML and JSON data, tables and properties.
//
// Numbers, dates and texts have the forms of core/text/parser.h. Lists, maps, arrays and the fields of objects are
// elements separated by ","; an element that may hold separators itself stands in braces: "{1,{a}},{2,{b}}" is a map,
// "{x=1},{y=2}" an object.
namespace QuarnCore {

// Does every conversion of Parser.
class ParserAdapter {
 public:
  virtual ~ParserAdapter() = default;
  virtual bool TryParse(const Text& text, const Type& type, Any& value) = 0;
  // None when the value has no text form.
  virtual Text ToString(const Any& value) = 0;
};

// The own text form of one type, or of a family of types.
class TypeParserAdapter {
 public:
  virtual ~TypeParserAdapter() = default;
  virtual const Type& ParserType() const = 0;
  // Whether it serves every type that `Accept` admits rather than `ParserType` alone.
  virtual bool IsAssignableFrom() const = 0;
  virtual bool Accept(const Type& type) const = 0;
  virtual bool TryParse(const Text& text, Any& value) = 0;
  virtual Text ToString(const Any& value) = 0;
};

// Nothing here raises an error: failures are logged on the logger "Parser" and reported by the result.
// Adapters and formats are set at start-up; conversions run on any thread.
struct Parser {
  // None when the text is no such value.
  static Any StringToObject(const Text& text, const Type& type);
  static bool TryStringToObject(const Text& text, const Type& type, Any& value);
  static Text ObjectToString(const Any& value);

  // The default of T when the text is no such value.
  template <class T>
  static T StringToObject(const Text& text) {
    T value{};
    TryStringToObject(text, value);
    return value;
  }
  template <class T>
  static bool TryStringToObject(const Text& text, T& value) {
    Any read;
    if (TryStringToObject(text, TypeOf<T>(), read) && read.TryGet(value)) return true;
    value = T();
    return false;
  }

  // A DuplicateKeyError for a second adapter of exactly one type.
  static void RegistParser(Ref<TypeParserAdapter> adapter);
  // The adapter of exactly this type, else the first registered one that accepts it, else null.
  static TypeParserAdapter* GetTypeAdapter(const Type& type);

  static const Ref<ParserAdapter>& Adapter();
  static void SetAdapter(Ref<ParserAdapter> adapter);

  // How floating-point numbers are written: "0.00" gives two decimals, "0.0#" one or two. Empty, the general form.
  static std::string FloatFormat;

  static constexpr std::string_view DateTimeFormat = "yyyyMMdd_HHmmss_fff";
};

// Lists written as plain pieces between one separator, without braces.
template <class T>
class ListParser : public TypeParserAdapter {
 public:
  explicit ListParser(char splitChar) : SplitChar(splitChar) {}

  const char SplitChar;

  const Type& ParserType() const override { return TypeOf<ArrayList<T>>(); }
  bool IsAssignableFrom() const override { return true; }
  bool Accept(const Type& type) const override { return type.Accepts(ParserType()); }

  bool TryParse(const Text& text, Any& value) override {
    if (!text) return false;
    auto list = New<ArrayList<T>>();
    for (std::string_view piece : CUtils::Split(*text, SplitChar)) list->Add(StringToElement(std::string(piece)));
    value = Any(std::move(list));
    return true;
  }
  Text ToString(const Any& value) override {
    auto list = value.As<Ref<ArrayList<T>>>();
    std::string text;
    for (int32_t i = 0; i < list->Count(); ++i) {
      if (i > 0) text += SplitChar;
      text += ElementToString((*list)[i]).value_or("");
    }
    return text;
  }

  // A piece that cannot be read is the element type's default.
  virtual T StringToElement(const std::string& text) { return Parser::StringToObject<T>(text); }
  virtual Text ElementToString(const T& value) { return Parser::ObjectToString(value); }
};

}  // namespace QuarnCore
