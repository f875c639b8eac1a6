#pragma once

#include <string>
#include <string_view>

#include "core/log/logger.h"
#include "io/json/json_node.h"
#include "io/json/json_reader.h"
#include "reflection/access/dynamic_type_factory.h"
#include "reflection/text/parser.h"
#include "reflection/text/text_converters.h"

namespace QuarnCore::Json {

// Has no settings yet.
struct JsonFormat {
  static const Ref<const JsonFormat>& Default();
};

// Objects as typed JSON, and back.
//
// Every single value is a quoted text, and a string has its length in front instead of escapes: "3+abc". Null is "".
// Containers and objects are JSON objects with short keys; "@t" names the type where the place doesn't tell it:
//
//   {"@c":"2","@A":["1","2"]}      an array          {"@M":{"1+a":"1"}}         a map
//   {"@L":["1","2"]}               a list            {"@C":{"x":"1","s":""}}    an object with its fields
//   {"@t":"System.Int32","@V":"5"} a value that isn't of the declared type
//   {"@c":"0"}                     nothing to tell
//
// A name in a text creates only a type marked as data that fits its place. A damaged text is an error as a whole;
// fields that the class no longer has are logged and left out.
class JsonParser : public ParserAdapter {
 public:
  using JsonReader = Json::JsonReader;
  using JsonNode = Json::JsonNode;

  explicit JsonParser(Ref<const JsonFormat> format = JsonFormat::Default());

  // Against the object's own type.
  Text ToString(const Any& obj) override;
  // Never false: a damaged text is an error.
  bool TryParse(const Text& text, const Type& type, Any& result) override;

  // What the parser asks of the type model.
  virtual Ref<Reflection::IDynamicTypeInfo> GetTypeInfo(const Type& type) const;
  virtual const Type* GetType(const std::string& name) const;
  virtual std::string TypeToString(const Type& type) const;
  // Room for a text.
  virtual std::string CreateStringBuilder() const;

  // With no declared type, the text tells the type in any case.
  virtual std::string EncodeObject(const Any& obj, const Type* decleardType);
  template <class T>
  std::string EncodeObject(const T& obj) {
    return EncodeObject(Any(obj), &TypeOf<T>());
  }
  virtual Any DecodeObject(std::string_view text, const Type* type);
  // An InvalidCastError when the text holds no T.
  template <class T>
  T DecodeObject(std::string_view text) {
    return DecodeObject(text, &TypeOf<T>()).template As<T>();
  }

 private:
  // The converter for a type's single values, or null.
  const ITextConverter* ConverterOf(const Type& type) const;
  const Type& KeyTypeOf(const Any& map, const ITextConverter*& converter) const;

  // `converter` is that of the declared type, where it is known already.
  void EncodeObject(std::string& output, const Type* declared, const ITextConverter* converter, const Any& value,
                    int32_t depth);
  void EncodePrimitive(std::string& output, const Type* declared, const ITextConverter& converter, const Any& value);
  void EncodeList(std::string& output, const Any& list, int32_t depth);
  void EncodeDictionary(std::string& output, const Any& map, int32_t depth);
  void EncodeFields(std::string& output, const Any& value, int32_t depth);

  Any DecodeObject(JsonReader& reader, const Type* declared, const ITextConverter* converter, int32_t depth);
  Any DecodePrimitive(JsonReader& reader, const Type* declared, const ITextConverter* converter);
  const Type* DecodeType(JsonReader& reader, const Type* declared) const;
  Any DecodeArray(JsonReader& reader, const Type& type, int32_t count, int32_t depth);
  Any DecodeList(JsonReader& reader, const Type& type, int32_t depth);
  Any DecodeDictionary(JsonReader& reader, const Type& type, int32_t depth);
  Any DecodeFields(JsonReader& reader, const Type& type, int32_t depth);

  const Ref<const JsonFormat> format;
  const TextConverters converters;
  const Ref<Log::Logger> log;
};

// One parser for everybody. A call uses the one that is current when it starts.
struct JsonUtil {
  static void SetParser(Ref<JsonParser> parser);
  static std::string EncodeObject(const Any& obj, const Type* decleardType);
  template <class T>
  static std::string EncodeObject(const T& obj) {
    return EncodeObject(Any(obj), &TypeOf<T>());
  }
  static Any DecodeObject(std::string_view text, const Type* type);
  template <class T>
  static T DecodeObject(std::string_view text) {
    return DecodeObject(text, &TypeOf<T>()).template As<T>();
  }
};

}  // namespace QuarnCore::Json
