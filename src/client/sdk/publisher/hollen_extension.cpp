#include "client/sdk/publisher/hollen_extension.h"

#include <algorithm>

#include "client/sdk/publisher/platform_sdk.h"
#include "reflection/text/parser.h"

namespace QuarnCore::Client::HBSdk {

using Engine::Bridge;
using Engine::EngineLog;

QUARN_DESCRIBE(HollenExtension) {
  d.Class("HBSdk.HollenExtension", Base<Engine::Component>);
  d.Method("CCCallback", &HollenExtension::CCCallback);
}

void HollenExtension::Init() {
  EngineLog::Info("HollenExtension Init");
}

void HollenExtension::addCallback(Ref<IHollenCallback> cb) {
  EngineLog::Info("HollenExtension addCallback Called");
  mCallbacks.push_back(std::move(cb));
}

void HollenExtension::removeCallback(const Ref<IHollenCallback>& cb) {
  EngineLog::Info("HollenExtension removeCallback Called");
  const auto found = std::ranges::find(mCallbacks, cb);
  if (found != mCallbacks.end()) mCallbacks.erase(found);
}

void HollenExtension::setCallback(const Ref<IHollenCallback>&) {
  EngineLog::Info("HollenExtension setCallback Called");
}

void HollenExtension::CCCallback(const Text& msg) {
  const Ref<TextMap> dict = stringToDictionary(msg);
  for (const auto& subscriber : std::vector(mCallbacks)) subscriber->onCallback(*dict);
}

Text HollenExtension::CsHollenCallAndroid(const std::string& className, const std::string& methodName,
                                          const std::vector<Any>& args) {
  EngineLog::Info("invoke Start " + std::to_string(args.size()));
  const auto list = Bridge::Construct("java.util.ArrayList");
  for (const Any& argument : args) Bridge::Call(list, "add", {toAndroidObject(argument)});
  if (!proxy) FailNullReference();
  const Text result = Bridge::CallStatic(*proxy, "invoke", {className, methodName, list}).As<Text>();
  EngineLog::Info("invoke End");
  return result;
}

void HollenExtension::CsHollenCallAndroidCallFunction(const std::string& functionName, std::vector<Any> args) {
  args.insert(args.begin(), functionName);
  Instance()->CsHollenCallAndroid(PlatformSdk::PLATFORM_CLASSNAME, "callFunction", args);
}

Ref<Engine::BridgeObject> HollenExtension::toAndroidObject(const Any& obj) {
  if (!obj.Is<Ref<TextMap>>()) {
    return Bridge::Construct("java.lang.String", {obj ? Parser::ObjectToString(obj).value_or("") : ""});
  }
  const auto entries = obj.As<Ref<TextMap>>();
  EngineLog::Info("obj is Dictionary");
  for (const auto& [key, value] : *entries)
    EngineLog::Info("key:" + key + " value:" + LengthInPlaceOf(value.value_or("")));
  return ToJavaMap(*entries, "java/lang/String");
}

std::string HollenExtension::dictionaryToString(const Ref<TextMap>& maps) {
  std::string text;
  if (!maps) return text;
  for (const auto& [key, value] : *maps) text += (text.empty() ? "" : "&&") + key + "==" + value.value_or("");
  return text;
}

Ref<TextMap> HollenExtension::stringToDictionary(const Text& message) {
  const auto dict = New<TextMap>();
  const auto takeUpTo = [](std::string_view& rest, std::string_view separator) {
    const std::string_view taken = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(rest.size(), taken.size() + separator.size()));
    return taken;
  };
  for (std::string_view rest = message ? std::string_view(*message) : ""; !rest.empty();) {
    std::string_view piece = takeUpTo(rest, "&&");
    const std::string key(takeUpTo(piece, "=="));
    dict->Add(key, std::string(piece));
  }
  return dict;
}

}  // namespace QuarnCore::Client::HBSdk
