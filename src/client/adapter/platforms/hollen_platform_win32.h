#pragma once

#include "client/adapter/platforms/common_platform.h"

namespace QuarnCore::Hollen3D_Win32 {

// The platform of every desktop, Linux too, under the name that the driver asks for. It asks the file system each time.
class HollenPlatformWin32 final : public Hollen3D::Platform::CommonPlatform {
 public:
  int64_t GetAvaliableSpace(const std::string& path) override;
  int64_t GetTotalSpace(const std::string& path) override;

  QUARN_DESCRIBED(HollenPlatformWin32);
};

}  // namespace QuarnCore::Hollen3D_Win32
