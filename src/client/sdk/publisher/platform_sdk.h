#pragma once

#include <string>

#include "client/sdk/publisher/hollen_extension.h"
#include "client/sdk/publisher/platform_sdk_listener.h"

namespace QuarnCore::Client::HBSdk {

// Picks the executor's results out of the extension's messages, for one listener.
class PlatformSdk final : public IHollenCallback {
 public:
  static constexpr const char* PLATFORM_CLASSNAME = "com.hobrana.platform.HBPlatformExecutor";

  static const Ref<PlatformSdk>& getInstance();

  void setListener(Ref<PlatformSdkListener> listener) { mListener = std::move(listener); }
  // Subscribes to the extension.
  void init();
  // A "code" that is no decimal integer is an error.
  void onCallback(const TextMap& dict) override;

 private:
  WeakRef<HollenExtension> proxy;
  Ref<PlatformSdkListener> mListener;
};

}  // namespace QuarnCore::Client::HBSdk
