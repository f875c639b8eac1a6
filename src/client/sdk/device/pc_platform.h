#pragma once

#include <string>

#include "client/sdk/device/platform.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Hardware addresses read "0A1B2C3D4E5F".
struct PlatfomHelper {
  // That of the first interface that has one, or "0".
  static std::string GetMacAddress();
};

// The device of desktop builds, with fixed answers for most questions.
class PcPlatform final : public Engine::Component, public IPlatform {
 public:
  // That of the last interface that has one; kept once it is known.
  std::string GetMacAddress() override;
  double GetUsedMemory() override { return 0; }
  // In megabytes.
  double GetAvailableMemory() override;
  std::string GetDeviceType() override { return "PC"; }
  int32_t GetNetworkStatus() override;
  int32_t GetSignalStrength() override { return 0; }
  int32_t GetScreenNotch() override { return 0; }
  int64_t GetFreeSpace(const std::string&) override { return Unlimited; }
  int64_t GetHardDiskSpace(const std::string&) override { return Unlimited; }
  std::string GetUserAgent() override;
  void DoUpdate(const std::string&) override {}
  void CaptureScreenshot(const std::string& filename) override;
  std::string GetPasteboard() override;
  void SetPasteboard(const std::string& text) override;
  int32_t GetBatteryLeftQuantity() override { return 100; }
  void SetBrightness(int32_t) override {}

  int32_t GetBrightness() const { return -1; }
  void SetAutoBrightness(bool) {}
  bool IsAutoBrightness() const { return false; }

  QUARN_DESCRIBED(PcPlatform);

 private:
  void OnStart() override;

  std::string macAdress;
};

}  // namespace QuarnCore::Client
