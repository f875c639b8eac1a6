#pragma once

#include <string>

#include "client/sdk/device/platform.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// The device's services for everyone, through the platform of the instance that was created last. While no scene
// carries one, questions get neutral answers and orders are dropped.
class PlatformMgr final : public Engine::Component {
 public:
  enum class NetworkStatus : int32_t { NotConnect = 0, WiFi = 1, Network2G = 2, Network3G = 3, Network4G = 4 };
  static constexpr const char* NOT_CONNECT = "未连接网络";
  static constexpr const char* WIFI = "WiFi";
  static constexpr const char* NETWORK_2G = "2G";
  static constexpr const char* NETWORK_3G = "3G";
  static constexpr const char* NETWORK_4G = "4G";

  // An AndroidPlugin on the same object, on every system.
  Ref<IPlatform> mIPlatform;

  static double PluginGetUsedMemory();
  static double PluginGetAvailableMemory();
  static std::string PluginGetDeviceType();
  static std::string PluginGetUUID();
  // One of the texts above; empty for an unknown status.
  static std::string PluginGetNetworkStatus();
  static std::string PluginGetSignalStrength();
  static std::string PluginGetUserAgent();
  static int32_t PluginGetScreenNotch();
  // Of the path's root.
  static int64_t GetFreeSpace(const std::string& driveDirectoryName);
  static int64_t GetHardDiskSpace(const std::string& driveDirectoryName);
  static void DoUpdate(const std::string& url);
  static void CaptureScreenshot(const std::string& fullPathName);
  static std::string GetPasteboard();
  static void SetPasteboard(const std::string& text);
  static int32_t GetBatteryLeftQuantity();
  static void SetBrightness(int32_t value);

  QUARN_DESCRIBED(PlatformMgr);

 private:
  void OnCreate() override;
  void OnStart() override;
};

}  // namespace QuarnCore::Client
