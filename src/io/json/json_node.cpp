#include "io/json/json_node.h"

#include "io/json/json_marks.h"

namespace QuarnCore::Json {

Ref<JsonNode> JsonNode::Add(const std::string& key) {
  Ref<JsonNode> child;
  childs.TryGetOrCreate(key, child, [](const std::string& name) { return New<JsonNode>(name); });
  return child;
}

Ref<JsonNode> JsonNode::DecodeJsonNode(std::string_view text) {
  JsonReader reader(text);
  return DecodeJsonNode(reader);
}

Ref<JsonNode> JsonNode::DecodeJsonNode(JsonReader& reader) {
  auto node = New<JsonNode>();
  Decode(reader, *node, 0);
  return node;
}

std::string JsonNode::DumpJsonNode(JsonReader& reader) {
  const int32_t begin = reader.Position();
  DecodeJsonNode(reader);
  return reader.Dump(begin, reader.Position() - begin);
}

void JsonNode::Decode(JsonReader& reader, JsonNode& node, int32_t depth) {
  CheckNesting<Exception>(depth);
  char16_t found;
  reader.MoveToAny(REGION_BEGIN, found);
  if (found == u'"') {
    const int32_t begin = reader.Position();
    std::string text;
    reader.TryReadCounted(text);
    node.Value = reader.Dump(begin, reader.Position() - 1 - begin);
  } else if (found == u'[') {
    int32_t index = 0;
    do {
      Decode(reader, *node.Add(std::to_string(index++)), depth + 1);
    } while (!reader.TryEndRegion(END_OF_ARRAY));
  } else {
    std::string key;
    while (reader.TryReadFieldKey(key)) {
      Decode(reader, *node.Add(key), depth + 1);
      if (reader.TryEndRegion(END_OF_OBJECT)) break;
    }
  }
}

}  // namespace QuarnCore::Json
