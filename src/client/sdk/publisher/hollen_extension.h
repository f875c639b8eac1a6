#pragma once

#include <string>
#include <vector>

#include "client/sdk/platform_values.h"
#include "client/sdk/publisher/quelt_singleton.h"

namespace QuarnCore::Client::HBSdk {

class IHollenCallback {
 public:
  virtual ~IHollenCallback() = default;
  virtual void onCallback(const TextMap& dict) = 0;
};

// The way to the publisher's executor: arguments go as Java lists and maps, results come back as "k==v&&k==v" in the
// message "CCCallback". Errors of the bridge are the caller's.
class HollenExtension final : public QueltSingleton<HollenExtension> {
 public:
  // The deployment's to set: the activity, and the Java class whose static "invoke" takes the calls.
  Ref<Engine::BridgeObject> mActivity;
  Text proxy;

  void Init() override;

  // Subscribers hear of results in this order, once for each time they were added.
  void addCallback(Ref<IHollenCallback> cb);
  void removeCallback(const Ref<IHollenCallback>& cb);
  // Only logs.
  void setCallback(const Ref<IHollenCallback>& cb);
  void CCCallback(const Text& msg);

  // A NullReferenceError without a proxy.
  Text CsHollenCallAndroid(const std::string& className, const std::string& methodName, const std::vector<Any>& args);
  void CsHollenCallAndroidCallFunction(const std::string& functionName, std::vector<Any> args);
  // There is no such platform.
  std::string CsHollenCallIOS(const std::string&, const std::string&) { return ""; }
  std::string CsHollenCallIOS(const std::string&, const TextMap&) { return ""; }

  // A TextMap becomes a Java map, anything else a Java string.
  static Ref<Engine::BridgeObject> toAndroidObject(const Any& obj);
  static std::string dictionaryToString(const Ref<TextMap>& maps);
  // A value may hold "==" itself; a piece without one is a key with an empty value. A DuplicateKeyError for a repeat.
  static Ref<TextMap> stringToDictionary(const Text& message);

  QUARN_DESCRIBED(HollenExtension);

 private:
  std::vector<Ref<IHollenCallback>> mCallbacks;
};

}  // namespace QuarnCore::Client::HBSdk
