#include "client/sdk/device/pc_platform.h"

#include "client/sdk/device/platform_mgr.h"
#include "engine/pictures/capture.h"
#include "engine/platform/device.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(PcPlatform) {
  d.Class("PcPlatform", Base<Engine::Component>);
}

namespace {

std::vector<std::string> BareHardwareAddresses() {
  std::vector<std::string> addresses = Engine::Device::HardwareAddresses();
  for (std::string& address : addresses) std::erase(address, ':');
  return addresses;
}

}  // namespace

std::string PlatfomHelper::GetMacAddress() {
  const auto addresses = BareHardwareAddresses();
  return addresses.empty() ? "0" : addresses.front();
}

std::string PcPlatform::GetMacAddress() {
  if (macAdress.empty()) {
    const auto addresses = BareHardwareAddresses();
    if (!addresses.empty()) macAdress = addresses.back();
  }
  return macAdress;
}

double PcPlatform::GetAvailableMemory() {
  return Engine::Device::MemoryMegabytes();
}

int32_t PcPlatform::GetNetworkStatus() {
  return static_cast<int32_t>(PlatformMgr::NetworkStatus::WiFi);
}

std::string PcPlatform::GetUserAgent() {
  return "Mozilla/5.0 (compatible; MSIE 9.0; Windows NT 6.1; WOW64; Trident/5.0)";
}

void PcPlatform::CaptureScreenshot(const std::string& filename) {
  Engine::Capture::Save(*Engine::Capture::OfScreen(), filename);
}

std::string PcPlatform::GetPasteboard() {
  return Engine::Device::Settings().Clipboard;
}

void PcPlatform::SetPasteboard(const std::string& text) {
  Engine::Device::Settings().Clipboard = text;
}

void PcPlatform::OnStart() {
  Owner()->SurvivesSceneLoads = true;
}

}  // namespace QuarnCore::Client
