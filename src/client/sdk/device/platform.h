#pragma once

#include <cstdint>
#include <limits>
#include <string>

namespace QuarnCore::Client {

// The services of a device.
class IPlatform {
 public:
  // The space of a volume that can't be asked.
  static constexpr int64_t Unlimited = std::numeric_limits<int64_t>::max();

  virtual ~IPlatform() = default;

  virtual std::string GetMacAddress() = 0;
  virtual double GetUsedMemory() = 0;
  virtual double GetAvailableMemory() = 0;
  virtual std::string GetDeviceType() = 0;
  // A `PlatformMgr::NetworkStatus`.
  virtual int32_t GetNetworkStatus() = 0;
  virtual int32_t GetSignalStrength() = 0;
  virtual int32_t GetScreenNotch() = 0;
  // In bytes.
  virtual int64_t GetFreeSpace(const std::string& driveDirectoryName) = 0;
  virtual int64_t GetHardDiskSpace(const std::string& driveDirectoryName) = 0;
  virtual std::string GetUserAgent() = 0;
  virtual void DoUpdate(const std::string& url) = 0;
  // The whole screen as a PNG file, at once.
  virtual void CaptureScreenshot(const std::string& fullPathName) = 0;
  virtual std::string GetPasteboard() = 0;
  virtual void SetPasteboard(const std::string& text) = 0;
  // In percent.
  virtual int32_t GetBatteryLeftQuantity() = 0;
  virtual void SetBrightness(int32_t value) = 0;
};

}  // namespace QuarnCore::Client
