#pragma once

#include <cstdint>
#include <string>

namespace QuarnCore::Client::HBSdk {

class PlatformSdkListener {
 public:
  virtual ~PlatformSdkListener() = default;
  // The codes are those of wrappers.h.
  virtual void onCallBack(int32_t code, const std::string& msg) = 0;
};

}  // namespace QuarnCore::Client::HBSdk
