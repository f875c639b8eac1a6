#include "client/sdk/platform_values.h"

#include "core/text/utf16.h"

namespace QuarnCore::Client {

using Engine::Bridge;

std::string LengthInPlaceOf(std::string_view secret) {
  return "<" + std::to_string(Utf16::Length(secret)) + " characters>";
}

Ref<Engine::BridgeObject> ToJavaMap(const TextMap& entries, const std::string& stringClass) {
  const auto map = Bridge::Construct("java.util.HashMap");
  for (const auto& [key, value] : entries) {
    const std::string text = value.value_or("");
    Bridge::Call(map, "put", {Bridge::Construct(stringClass, {key}), Bridge::Construct(stringClass, {text})});
  }
  return map;
}

}  // namespace QuarnCore::Client
