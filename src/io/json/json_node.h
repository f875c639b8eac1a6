#pragma once

#include <string>
#include <string_view>

#include "core/collections/hash_map.h"
#include "io/json/json_reader.h"

namespace QuarnCore::Json {

// The tree of a text, without its types.
class JsonNode {
 public:
  using Childs = HashMap<std::string, Ref<JsonNode>>;

  explicit JsonNode(std::string name = {}) : Name(std::move(name)) {}

  // From the start of a text, or from where a reader stands.
  static Ref<JsonNode> DecodeJsonNode(std::string_view text);
  static Ref<JsonNode> DecodeJsonNode(JsonReader& reader);
  // Passes over one value and gives its text.
  static std::string DumpJsonNode(JsonReader& reader);

  const std::string Name;
  Text Value;  // of a quoted text: all between its quotes, the length of a string included

  // The child with that key, made when there is none. Elements of an array have the keys "0", "1", ...
  Ref<JsonNode> Add(const std::string& key);

  int32_t Count() const { return childs.Count(); }
  auto Keys() const { return childs.Keys(); }
  auto Values() const { return childs.Values(); }
  bool ContainsKey(std::string_view key) const { return childs.ContainsKey(key); }
  bool TryGetValue(std::string_view key, Ref<JsonNode>& child) const { return childs.TryGetValue(key, child); }
  // An absent key is a KeyNotFoundError.
  const Ref<JsonNode>& operator[](std::string_view key) const { return childs.At(key); }
  auto begin() const { return childs.begin(); }
  auto end() const { return childs.end(); }
  const std::string& ToString() const { return Name; }

 private:
  static void Decode(JsonReader& reader, JsonNode& node, int32_t depth);

  Childs childs;
};

}  // namespace QuarnCore::Json
