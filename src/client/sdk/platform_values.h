#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/collections/text_map.h"
#include "engine/platform/bridge.h"

// What the wrappers of the SDKs share.
namespace QuarnCore::Client {

using TextAction = std::function<void(const std::string& text)>;

// Nothing happens for an empty one. It is a copy, since a callback may start the request that replaces it.
inline void CallIfSet(TextAction action, const std::string& text) {
  if (action) action(text);
}

// Stands in the log for a session, a receipt or anything else that may be one: "<12 characters>".
std::string LengthInPlaceOf(std::string_view secret);

// A "java.util.HashMap" of strings.
Ref<Engine::BridgeObject> ToJavaMap(const TextMap& entries, const std::string& stringClass = "java.lang.String");

}  // namespace QuarnCore::Client
