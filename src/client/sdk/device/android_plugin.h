#pragma once

#include <string>

#include "client/sdk/device/platform.h"
#include "engine/platform/bridge.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// The device as the application's Java utility classes tell it. Most values are read once, at creation. A Java call
// that fails is logged, and its value stays what it was.
class AndroidPlugin final : public Engine::Component, public IPlatform {
 public:
  using Arguments = Engine::Bridge::Arguments;

  static constexpr const char* PLUGIN_NAME = "AndroidPlugin";
  static constexpr int32_t BROADCAST_TYPE_NETWORK = 1;
  static constexpr int32_t BROADCAST_TYPE_BATTERY = 2;

  static std::string GetStoragePath() { return Known()._storagePath; }
  // None after a failure; the typed form then gives `otherwise`.
  static Any NativeCall(const std::string& javaClass, const std::string& method, Arguments args);
  template <class T>
  static T NativeCall(const std::string& javaClass, const std::string& method, Arguments args, T otherwise = {}) {
    T value{};
    return NativeCall(javaClass, method, std::move(args)).TryGet(value) ? value : otherwise;
  }

  // The message of the Java side's broadcasts. It is only logged.
  void AndroidReceive(const std::string& data);
  void DestroyNetworkBroadcast();

  std::string GetMacAddress() override { return Known()._macAddress; }
  double GetUsedMemory() override { return -1; }
  // Memory and space are those of the storage folder, whatever the path.
  double GetAvailableMemory() override { return static_cast<double>(Known()._freeStorageSpace); }
  int64_t GetFreeSpace(const std::string&) override { return Known()._freeStorageSpace; }
  int64_t GetHardDiskSpace(const std::string&) override { return Known()._totalStorageSpace; }
  std::string GetDeviceType() override { return Known()._deviceModel; }
  int32_t GetNetworkStatus() override { return Known()._networktype; }
  int32_t GetSignalStrength() override { return 0; }
  int32_t GetScreenNotch() override;
  std::string GetUserAgent() override { return Known()._userAgent; }
  void DoUpdate(const std::string& url) override;
  // The picture also goes into the album.
  void CaptureScreenshot(const std::string& fullPathName) override;
  std::string GetPasteboard() override;
  void SetPasteboard(const std::string& text) override;
  int32_t GetBatteryLeftQuantity() override { return Known()._batteryLife; }
  void SetBrightness(int32_t value) override;

  QUARN_DESCRIBED(AndroidPlugin);

 private:
  struct Values {
    std::string _storagePath, _macAddress, _deviceModel, _userAgent;
    int64_t _freeStorageSpace = Unlimited;
    int64_t _totalStorageSpace = Unlimited;
    int32_t _networktype = 0;
    int32_t _batteryLife = 100;
  };

  static Values& Known();
  void OnCreate() override;
  void OnStart() override;

  Ref<Engine::BridgeObject> jo;  // the activity
};

}  // namespace QuarnCore::Client
