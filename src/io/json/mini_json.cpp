#include "io/json/mini_json.h"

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
  bool string(std::string& value) override { return Put(std::move(value)); }
  bool binary(binary_t&) override { return false; }
  bool key(std::string& name) override {
    open_.back().key = std::move(name);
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
    if (open_.size() == size_t{kMostNested}) throw FormatError("JSON nested too deep");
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
      Begin('{');
      map->ForEach(value.Address(), [&](const Any& key, const Any& item) {
        Next('{');
        Quoted(TextOf(key));
        Text += ':';
        Value(item);
      });
      End('}');
    } else if (const ListOps* list = type->List()) {
      Begin('[');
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
  void Begin(char mark) {
    const NestingLevel<ArgumentError> level(depth_);
    Text += mark;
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
  nlohmann::json::sax_parse(*json, &reader);
  return std::move(reader.Result);
}

std::string Json::Serialize(const Any& value) {
  Writer writer;
  writer.Value(value);
  return std::move(writer.Text);
}

}  // namespace QuarnCore::Hollen3D::MiniJSON
