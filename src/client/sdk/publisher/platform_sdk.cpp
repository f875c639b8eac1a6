#include "client/sdk/publisher/platform_sdk.h"

#include "core/text/strict_numbers.h"

namespace QuarnCore::Client::HBSdk {

const Ref<PlatformSdk>& PlatformSdk::getInstance() {
  struct Holder {
    Ref<PlatformSdk> mInstance = New<PlatformSdk>();
  };
  return Engine::PerEngine<Holder>().mInstance;
}

void PlatformSdk::init() {
  proxy = HollenExtension::Instance();
  proxy.lock()->addCallback(getInstance());
}

void PlatformSdk::onCallback(const TextMap& dict) {
  if (dict.Get("class") != PLATFORM_CLASSNAME) return;
  const int32_t code = dict.ContainsKey("code") ? ParseNumber<int32_t>(dict.Get("code").value_or("")) : 0;
  const std::string msg = dict.Get(dict.ContainsKey("massage") ? "massage" : "msg").value_or("");
  if (const auto listener = mListener) listener->onCallBack(code, msg);
}

}  // namespace QuarnCore::Client::HBSdk
