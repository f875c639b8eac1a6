/*
 * Registers the desktop platform under its full name and passes questions about space, with the
 * caller's path, to the engine's device.
 */
#include "client/adapter/platforms/hollen_platform_win32.h"

#include "engine/platform/device.h"
#include "reflection/type.h"

namespace QuarnCore::Hollen3D_Win32 {

QUARN_DESCRIBE(HollenPlatformWin32) {
  // The base named here is the interface, not CommonPlatform.
  d.Class("QuarnCore.Hollen3D_Win32.HollenPlatformWin32", Base<IHollenPlatform>);
}

int64_t HollenPlatformWin32::GetAvaliableSpace(const std::string& path) {
  return Engine::Device::FreeBytes(path);
}

int64_t HollenPlatformWin32::GetTotalSpace(const std::string& path) {
  return Engine::Device::TotalBytes(path);
}

}  // namespace QuarnCore::Hollen3D_Win32
