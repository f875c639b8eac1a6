#include "client/sdk/device/platform_mgr.h"

#include "client/sdk/device/android_plugin.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(PlatformMgr) {
  d.Class("PlatformMgr", Base<Engine::Component>);
}

namespace {

struct LastPlatformMgr {
  Ref<PlatformMgr> mPlatformMgr;
};

Ref<IPlatform> PlatformInUse() {
  const auto& manager = Engine::PerEngine<LastPlatformMgr>().mPlatformMgr;
  return Alive(manager) ? manager->mIPlatform : nullptr;
}

template <class R, class... Parameters, class... Arguments>
R AskPlatform(R (IPlatform::*question)(Parameters...), std::type_identity_t<R> otherwise, const Arguments&... given) {
  const Ref<IPlatform> platform = PlatformInUse();
  return platform ? (*platform.*question)(given...) : otherwise;
}

std::string RootOfPath(const std::string& path) {
  return path.starts_with('/') ? "/" : "";
}

}  // namespace

double PlatformMgr::PluginGetUsedMemory() {
  return AskPlatform(&IPlatform::GetUsedMemory, 0);
}

double PlatformMgr::PluginGetAvailableMemory() {
  return AskPlatform(&IPlatform::GetAvailableMemory, 0);
}

std::string PlatformMgr::PluginGetDeviceType() {
  return AskPlatform(&IPlatform::GetDeviceType, "");
}

std::string PlatformMgr::PluginGetUUID() {
  return AskPlatform(&IPlatform::GetMacAddress, "000000");
}

std::string PlatformMgr::PluginGetNetworkStatus() {
  static constexpr const char* kNames[] = {NOT_CONNECT, WIFI, NETWORK_2G, NETWORK_3G, NETWORK_4G};
  const int32_t status = AskPlatform(&IPlatform::GetNetworkStatus, -1);
  return status >= 0 && status < std::ssize(kNames) ? kNames[status] : "";
}

std::string PlatformMgr::PluginGetSignalStrength() {
  return PlatformInUse() ? std::to_string(PlatformInUse()->GetSignalStrength()) : "";
}

std::string PlatformMgr::PluginGetUserAgent() {
  return AskPlatform(&IPlatform::GetUserAgent, "");
}

int32_t PlatformMgr::PluginGetScreenNotch() {
  return AskPlatform(&IPlatform::GetScreenNotch, 0);
}

int64_t PlatformMgr::GetFreeSpace(const std::string& driveDirectoryName) {
  return AskPlatform(&IPlatform::GetFreeSpace, IPlatform::Unlimited, RootOfPath(driveDirectoryName));
}

int64_t PlatformMgr::GetHardDiskSpace(const std::string& driveDirectoryName) {
  return AskPlatform(&IPlatform::GetHardDiskSpace, IPlatform::Unlimited, RootOfPath(driveDirectoryName));
}

void PlatformMgr::DoUpdate(const std::string& url) {
  if (const auto platform = PlatformInUse()) platform->DoUpdate(url);
}

void PlatformMgr::CaptureScreenshot(const std::string& fullPathName) {
  if (const auto platform = PlatformInUse()) platform->CaptureScreenshot(fullPathName);
}

std::string PlatformMgr::GetPasteboard() {
  return AskPlatform(&IPlatform::GetPasteboard, "");
}

void PlatformMgr::SetPasteboard(const std::string& text) {
  if (const auto platform = PlatformInUse()) platform->SetPasteboard(text);
}

int32_t PlatformMgr::GetBatteryLeftQuantity() {
  return AskPlatform(&IPlatform::GetBatteryLeftQuantity, 100);
}

void PlatformMgr::SetBrightness(int32_t value) {
  if (const auto platform = PlatformInUse()) platform->SetBrightness(value);
}

void PlatformMgr::OnCreate() {
  Engine::PerEngine<LastPlatformMgr>().mPlatformMgr = RefTo(this);
  mIPlatform = Owner()->Add<AndroidPlugin>();
}

void PlatformMgr::OnStart() {
  Owner()->SurvivesSceneLoads = true;
  const auto platform = As<Engine::EngineObject>(mIPlatform);
  Hollen3D::Debugger::Log("mIPlatform =" + (platform ? platform->ToString() : ""));
}

}  // namespace QuarnCore::Client
