#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "core/collections/hash_map.h"
#include "core/text/strict_numbers.h"
#include "io/serializable.h"
#include "reflection/access/conversions.h"
#include "reflection/text/parser.h"

namespace pugi {
class xml_node;
}

namespace QuarnCore {

// The line grammar of a properties text. A marker that is none has no meaning in it.
struct PropertiesFormat {
  Text SeparatorChar = "=";  // between key and value
  Text LinkNextLine;         // at the end of a line that goes on in the next one
  Text CommentChar = "#";    // at the start of a line that is a comment

  // "=" and "#".
  static const PropertiesFormat& Default();
  // The lines of an HTTP head: ":" and no comments.
  static const PropertiesFormat& HTTP();
};

// How keys are hashed and compared: exactly, unless other functions are given.
struct PropertiesComparer : KeyComparer<std::string> {
  size_t (*HashKey)(std::string_view key) = &HashText;
  bool (*EqualKeys)(std::string_view a, std::string_view b) = [](std::string_view a, std::string_view b) {
    return a == b;
  };

  size_t Hash(Lookup key) const { return HashKey(key); }
  bool Equals(const std::string& stored, Lookup key) const { return EqualKeys(stored, key); }
};

// Texts by key, with a text form of "key = value" lines. There are no escapes: a value ends with its line, and white
// space around keys and values is dropped. Entries are written in the map's order.
class Properties : public IO::IExternalizable, public HashMap<std::string, Text, PropertiesComparer> {
 public:
  using Map = HashMap<std::string, Text, PropertiesComparer>;
  // Receives each field that has no key.
  using NotExist = std::function<void(const FieldInfo& field)>;
  using Lines = std::span<const std::string>;

  using Map::Map;
  Properties() = default;
  // The entries of any map of texts.
  template <IHashMap M>
  requires(!std::derived_from<M, Map>) explicit Properties(const M& map, PropertiesComparer comparer = {})
      : Map(map.Count(), comparer) {
    for (const auto& entry : map) Add(entry.Key, entry.Value);
  }

  // ---- Reading text ----

  // The text forms of any keys and values.
  template <class M>
  static Properties Create(const M& map, PropertiesComparer comparer = {}) {
    Properties created(map.Count(), comparer);
    for (const auto& entry : map) created.Add(TextArg(entry.Key).ToString(), TextArg(entry.Value).ToString());
    return created;
  }
  static Properties ParseText(std::string_view text, const PropertiesFormat& format = PropertiesFormat::Default());
  static Properties ParseLines(Lines lines, const PropertiesFormat& format = PropertiesFormat::Default());
  static Properties ParseLines(Lines lines, int32_t index, int32_t count,
                               const PropertiesFormat& format = PropertiesFormat::Default());
  // One entry an argument.
  static Properties ParseArgs(Lines args, std::string_view separator);
  static Properties ParseArgs(Lines args, int32_t index, int32_t count, std::string_view separator);
  // None when there is no such resource.
  static std::optional<Properties> LoadFromResource(const std::string& path,
                                                    const PropertiesFormat& format = PropertiesFormat::Default());
  // The file beside a program or library that has its name with another extension, such as ".properties". An empty
  // `module` is this program.
  static Properties LoadFromCodeBase(const std::string& module, std::string_view extension);
  static Properties LoadFromCodeBase(const std::string& module, const PropertiesFormat& format,
                                     std::string_view extension);
  // The text of every element below `xml`, under the names on the way to it, joined by `sub_split`. None for no
  // element.
  static std::optional<Properties> LoadFromXML(const pugi::xml_node& xml, std::string_view sub_split);
  static std::optional<Properties> LoadFromXML(const pugi::xml_node& xml, bool includeAttribute,
                                               std::string_view sub_split);

  // These add to what the map holds, replacing equal keys, and give the number of lines that stored an entry. Lines
  // that are no entry are passed over.
  int32_t TryParseText(std::string_view text, const PropertiesFormat& format = PropertiesFormat::Default());
  // The last line of the range never goes on.
  int32_t TryParseLines(Lines lines, int32_t index, int32_t count,
                        const PropertiesFormat& format = PropertiesFormat::Default());
  int32_t TryParseLine(std::string_view line, const PropertiesFormat& format = PropertiesFormat::Default());

  std::string ToString() const { return ToString(" = "); }
  std::string ToString(std::string_view separator) const;

  // ---- Groups of keys with one prefix ----

  using Map::PutAll;
  template <class M>
  Properties& PutAll(const M& config, const Text& prefix) {
    for (const auto& entry : config) Put(prefix.value_or("") + std::string(entry.Key), entry.Value);
    return *this;
  }
  void PutSub(std::string_view prefix, const Properties& sub);
  // Fails at the first key that is present already; the entries before it stay.
  void AddSub(std::string_view prefix, const Properties& sub);
  // The entries whose keys start with the prefix, without it.
  Properties SubProperties(std::string_view prefix) const;
  Properties SubProperties(std::string_view prefix, std::string_view split) const;
  // By the part of the key up to and including the first `split`. Keys without it are left out.
  HashMap<std::string, Properties> SplitSubProperties(std::string_view split) const;

  // ---- Typed values ----

  // An absent key gives 0, also from `GetAs`. A text that is no such number is a FormatError or OverflowError.
  bool GetAsBool(std::string_view key) const { return GetAs<bool>(key); }
  char16_t GetAsChar(std::string_view key) const;
  uint8_t GetAsByte(std::string_view key) const { return GetNumber<uint8_t>(key); }
  int8_t GetAsSByte(std::string_view key) const { return GetNumber<int8_t>(key); }
  int16_t GetAsShort(std::string_view key) const { return GetNumber<int16_t>(key); }
  uint16_t GetAsUShort(std::string_view key) const { return GetNumber<uint16_t>(key); }
  int32_t GetAsInt(std::string_view key) const { return GetNumber<int32_t>(key); }
  uint32_t GetAsUInt(std::string_view key) const { return GetNumber<uint32_t>(key); }
  int64_t GetAsLong(std::string_view key) const { return GetNumber<int64_t>(key); }
  uint64_t GetAsULong(std::string_view key) const { return GetNumber<uint64_t>(key); }
  float GetAsFloat(std::string_view key) const { return GetNumber<float>(key); }
  double GetAsDouble(std::string_view key) const { return GetNumber<double>(key); }

  // False, and 0, for an absent key and for a text that is no such value.
  bool TryGetAsBool(std::string_view key, bool& value) const { return TryGetAs(key, value); }
  bool TryGetAsChar(std::string_view key, char16_t& value) const;
  bool TryGetAsByte(std::string_view key, uint8_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsSByte(std::string_view key, int8_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsShort(std::string_view key, int16_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsUShort(std::string_view key, uint16_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsInt(std::string_view key, int32_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsUInt(std::string_view key, uint32_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsLong(std::string_view key, int64_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsULong(std::string_view key, uint64_t& value) const { return TryGetNumber(key, value); }
  bool TryGetAsFloat(std::string_view key, float& value) const { return TryGetNumber(key, value); }
  bool TryGetAsDouble(std::string_view key, double& value) const { return TryGetNumber(key, value); }

  // Any type that Parser reads.
  template <class T>
  T GetAs(std::string_view key) const {
    T value{};
    TryGetAs(key, value);
    return value;
  }
  template <class T>
  bool TryGetAs(std::string_view key, T& value) const {
    const Text* text = Find(key);
    if (text) return Parser::TryStringToObject(*text, value);
    value = T();
    return false;
  }
  // Names in any letter case, several joined by ",", or a number. 0 for any other text.
  template <class E>
  E GetAsEnum(std::string_view key) const {
    const Text* text = Find(key);
    Any value;
    return text && *text && CUtils::TryParseEnum(TypeOf<E>(), **text, true, value) ? value.As<E>() : E();
  }
  // True, and one call, when the key is present: with the default of T when its text is no T.
  template <class T, class Action>
  bool TryGetAction(std::string_view key, const Action& action) const {
    const Text* text = Find(key);
    if (text) action(Parser::StringToObject<T>(*text));
    return text != nullptr;
  }

  // ---- Fields of described classes, by their names ----

  // A text that is no value of the field sets its default.
  void LoadFields(Object& cfg, const NotExist& notExist = nullptr) const;
  void SaveFields(const Object& cfg);
  void LoadStaticFields(const Type& type, const NotExist& notExist = nullptr) const;
  void SaveStaticFields(const Type& type);
  template <class T>
  Ref<T> CreateInstance() const {
    auto instance = New<T>();
    LoadFields(*instance);
    return instance;
  }
  // None when there is no such file.
  static std::optional<Properties> LoadStaticFieldsFromFile(const std::string& file, const Type& type,
                                                            const NotExist& notExist = nullptr);
  static std::optional<Properties> LoadStaticFieldsFromFile(const std::string& file, const Type& type,
                                                            const PropertiesFormat& format, const NotExist& notExist);
  // Replaces the file. A value with a line break, which would read back as other entries, is an ArgumentError.
  static Properties SaveStaticFieldsToFile(const std::string& file, const Type& type);

  // ---- Binary form ----

  const Type& RuntimeType() const override { return TypeOf<Properties>(); }
  void WriteExternal(IO::IOutputStream& output) const override;
  // Adds to what the map holds.
  void ReadExternal(IO::IInputStream& input) override;

  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.Properties", Base<IO::IExternalizable>);
  }

 private:
  template <class T>
  T GetNumber(std::string_view key) const {
    const Text* text = Find(key);
    return text ? ParseNumber<T>(text->value_or("")) : 0;
  }
  template <class T>
  bool TryGetNumber(std::string_view key, T& value) const {
    const Text* text = Find(key);
    return ReadNumber(text ? text->value_or("") : "", value) == NumberReading::Done;
  }
};

}  // namespace QuarnCore
