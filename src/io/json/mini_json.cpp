#include "io/json/mini_json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/nesting.h"
#include "core/text/number_text.h"
#include "core/text/utf16.h"
#include "reflection/primitives.h"
#include "reflection/records/container_ops.h"
#include "reflection/records/type_builder.h"
#include "reflection/text/leaf_text.h"

namespace QuarnCore::Hollen3D::MiniJSON {
namespace {

using Map = HashMap<std::string, Any>;
using List = ArrayList<Any>;

// The parser refuses the escape of an unpaired surrogate, which a text may hold and the writer writes. So such a unit
// passes it as an escaped zero and the unit's four digits; so does a true zero, which has no other way in.
constexpr std::string_view kEscapedZero = "\\u0000";

// Of the escape "\uXXXX" at the start of the text; -1 when there is none.
int32_t EscapedUnit(std::string_view text) {
  if (text.size() < 6 || !text.starts_with("\\u")) return -1;
  uint16_t unit = 0;
  return std::from_chars(text.data() + 2, text.data() + 6, unit, 16).ptr == text.data() + 6 ? unit : -1;
}

std::string HideUnpairedSurrogates(std::string_view json) {
  std::string hidden;
  for (size_t at = json.find('\\'); at != std::string_view::npos; at = json.find('\\')) {
    const int32_t unit = EscapedUnit(json.substr(at));
    const bool isPair = unit >> 10 == 0xD800 >> 10 && EscapedUnit(json.substr(at + 6)) >> 10 == 0xDC00 >> 10;
    const size_t taken = std::min(at + (isPair ? 12 : 2), json.size());
    if (!isPair && (unit == 0 || unit >> 11 == 0xD800 >> 11)) {
      hidden.append(json.substr(0, at)).append(kEscapedZero);
    } else {
      hidden.append(json.substr(0, taken));
    }
    json.remove_prefix(taken);
  }
  return hidden.append(json);
}

std::string WithHiddenUnits(std::string text) {
  if (text.find('\0') == std::string::npos) return text;
  std::string whole;
  for (size_t at = 0; at < text.size(); ++at) {
    if (text[at] != '\0') {
      whole += text[at];
      continue;
    }
    whole += Utf16::TextOf(static_cast<char16_t>(EscapedUnit("\\u" + text.substr(at + 1, 4))));
    at += 4;
  }
  return whole;
}

// Puts each value where the parser stands. The parser itself doesn't recurse.
class Reader : public nlohmann::json_sax<nlohmann::json> {
 public:
  Any Result;

  bool null() override { return Put({}); }
  bool boolean(bool value) override { return Put(value); }
  bool number_integer(int64_t value) override { return Put(value); }
  bool number_unsigned(uint64_t value) override {
    if (value > INT64_MAX) throw FormatError("Number out of range : " + ToText(value));
    return Put(static_cast<int64_t>(value));
  }
  bool number_float(double value, const std::string& text) override {
    if (text.find_first_of(".eE") == std::string::npos) throw FormatError("Number out of range : " + text);
    return Put(value);
  }
  bool string(std::string& value) override { return Put(WithHiddenUnits(std::move(value))); }
  bool binary(binary_t&) override { return false; }
  bool key(std::string& name) override {
    open_.back().key = WithHiddenUnits(std::move(name));
    return true;
  }
  bool start_object(size_t) override { return Open({New<Map>(), nullptr, {}}); }
  bool start_array(size_t) override { return Open({nullptr, New<List>(), {}}); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
    throw FormatError(error.what());
  }

 private:
  struct Container {
    Ref<Map> map;
    Ref<List> list;
    std::string key;
  };

  bool Put(Any value) {
    if (open_.empty()) {
      Result = std::move(value);
    } else if (open_.back().map) {
      open_.back().map->Put(open_.back().key, std::move(value));
    } else {
      open_.back().list->Add(std::move(value));
    }
    return true;
  }
  bool Open(Container container) {
    CheckNesting<FormatError>(static_cast<int32_t>(open_.size()));
    Put(container.map ? Any(container.map) : Any(container.list));
    open_.push_back(std::move(container));
    return true;
  }
  bool Close() {
    open_.pop_back();
    return true;
  }

  std::vector<Container> open_;
};

class Writer {
 public:
  std::string Text;

  void Value(const Any& value) {
    const Type* type = value.GetType();
    if (!type) {
      Text += "null";
    } else if (const MapOps* map = type->Map()) {
      const auto level = Begin('{');
      map->ForEach(value.Address(), [&](const Any& key, const Any& item) {
        Next('{');
        Quoted(TextOf(key));
        Text += ':';
        Value(item);
      });
      End('}');
    } else if (const ListOps* list = type->List()) {
      const auto level = Begin('[');
      for (int32_t i = 0; i < list->count(value.Address()); ++i) {
        Next('[');
        Value(list->get(value.Address(), i));
      }
      End(']');
    } else {
      Single(value);
    }
  }

 private:
  NestingLevel<ArgumentError> Begin(char mark) {
    Text += mark;
    return NestingLevel<ArgumentError>(depth_);
  }
  void Next(char begin) {
    if (Text.back() != begin) Text += ',';
  }
  void End(char mark) { Text += mark; }

  void Single(const Any& value) {
    bool written = false;
    if (bool flag = false; value.TryGet(flag)) {
      Text += flag ? "true" : "false";
      return;
    }
    VisitNumberType(*value.GetType(), [&]<class T>(std::type_identity<T>) {
      const T number = value.As<T>();
      if constexpr (std::is_floating_point_v<T>) {
        if (!std::isfinite(number)) return;
        Text += ToExactText(number);
      } else {
        Text += std::to_string(number);
      }
      written = true;
    });
    if (!written) Quoted(TextOf(value));
  }

  static std::string TextOf(const Any& value) {
    std::string text;
    if (value.IsNull() || value.TryGet(text)) return text;
    return IsLeaf(*value.GetType()) ? EncodeLeaf(value).value_or("") : value.GetType()->FullName();
  }

  void Quoted(const std::string& text) {
    static constexpr char kHex[] = "0123456789abcdef";
    Text += '"';
    for (const char16_t unit : Utf16::ToUnits(text)) {
      const size_t escape = std::u16string_view(u"\"\\\b\f\n\r\t").find(unit);
      if (escape != std::u16string_view::npos) {
        Text += {'\\', "\"\\bfnrt"[escape]};
      } else if (unit >= 32 && unit <= 126) {
        Text += static_cast<char>(unit);
      } else {
        Text += {'\\', 'u', kHex[unit >> 12], kHex[unit >> 8 & 15], kHex[unit >> 4 & 15], kHex[unit & 15]};
      }
    }
    Text += '"';
  }

  int32_t depth_ = 0;
};

}  // namespace

Any Json::Deserialize(const Text& json) {
  if (!json) return {};
  Reader reader;
  nlohmann::json::sax_parse(HideUnpairedSurrogates(*json), &reader);
  return std::move(reader.Result);
}

std::string Json::Serialize(const Any& value) {
  Writer writer;
  writer.Value(value);
  return std::move(writer.Text);
}

}  // namespace QuarnCore::Hollen3D::MiniJSON
