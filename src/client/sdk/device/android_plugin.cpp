/*
 * Gives the game access to Android system, network and album helpers. OnCreate takes the current
 * activity, starts the network and battery broadcasts and reads the device's values into a
 * per-engine record; OnStart keeps the owner across scene loads and names it. The other methods
 * pass the activity on where the Java side takes it, so they depend on OnCreate having run.
 */
#include "client/sdk/device/android_plugin.h"

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/pictures/capture.h"
#include "engine/platform/application.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(AndroidPlugin) {
  d.Class("AndroidPlugin", Base<Engine::Component>);
  d.Method("AndroidReceive", &AndroidPlugin::AndroidReceive);
}

namespace {

constexpr const char* kSystemUtils = "com.corvata.SystemUtils";
constexpr const char* kNetWorkUtil = "com.corvata.NetWorkUtil";
constexpr const char* kAlbumManager = "com.corvata.AlbumManager";

}  // namespace

Any AndroidPlugin::NativeCall(const std::string& javaClass, const std::string& method, Arguments args) {
  try {
    return Engine::Bridge::CallStatic(javaClass, method, std::move(args));
  } catch (const std::exception& error) {
    Engine::EngineLog::Error(error.what());
    // A failed call is logged and yields an empty value, so callers can't tell it from a Java
    // method that returned nothing.
    return {};
  }
}

void AndroidPlugin::AndroidReceive(const std::string& data) {
  Engine::EngineLog::Info("AndroidPlugin AndroidReceive:" + data);
}

void AndroidPlugin::DestroyNetworkBroadcast() {
  // Java finds the method by this text, so changing the spelling on this side alone would ask for
  // a different method.
  NativeCall(kNetWorkUtil, "destoryNetWorkBroadcast", {jo});
}

int32_t AndroidPlugin::GetScreenNotch() {
  return NativeCall<int32_t>(kSystemUtils, "getScreenNotch", {});
}

void AndroidPlugin::DoUpdate(const std::string& url) {
  Engine::Application::OpenUrl(url);
}

void AndroidPlugin::CaptureScreenshot(const std::string& fullPathName) {
  // For "/a/b.png" this is 3, giving the name "b.png" and the folder "/a/". Without a slash, npos
  // plus 1 wraps to 0, so the whole text is the name and the folder is empty.
  const size_t name = fullPathName.rfind('/') + 1;
  // The picture is written before the album manager is told of it. An error in capturing or saving
  // leaves this method, as only the Java call is guarded by NativeCall.
  Engine::Capture::Save(*Engine::Capture::OfScreen(), fullPathName);
  NativeCall(kAlbumManager, "saveScreenToAlbums", {fullPathName.substr(name), fullPathName.substr(0, name), jo});
}

std::string AndroidPlugin::GetPasteboard() {
  return NativeCall<std::string>(kSystemUtils, "getPasteboard", {jo});
}

void AndroidPlugin::SetPasteboard(const std::string& text) {
  NativeCall(kSystemUtils, "setPasteboard", {jo, text});
}

void AndroidPlugin::SetBrightness(int32_t value) {
  NativeCall(kSystemUtils, "setBrightness", {jo, value});
}

// Returns a reference into the engine's storage, so what OnCreate writes is what later readers
// get.
auto AndroidPlugin::Known() -> Values& {
  return Engine::PerEngine<Values>();
}

void AndroidPlugin::OnCreate() {
  try {
    jo = Engine::Bridge::CurrentActivity();
  } catch (const std::exception&) {
    // Start-up goes on without the activity: the calls below are still made, with jo as it was.
    Engine::EngineLog::Error("Init JavaClass Object == false");
  }
  const auto read = [](auto& value, const char* javaClass, const char* method, Arguments args) {
    value = NativeCall(javaClass, method, std::move(args), value);
  };
  Values& known = Known();
  NativeCall(kNetWorkUtil, "crateNetWorkBroadcast", {jo});
  NativeCall(kSystemUtils, "crateBatteryBroadcast", {jo});
  read(known._networktype, kNetWorkUtil, "getNetWorkType", {jo});
  read(known._batteryLife, kSystemUtils, "getBatteryLeftQuantity", {jo});
  read(known._storagePath, kSystemUtils, "getStoragePath", {jo});
  read(known._macAddress, kNetWorkUtil, "getLocalMacAddress", {jo});
  read(known._deviceModel, kSystemUtils, "getProductModel", {});
  read(known._userAgent, kSystemUtils, "getUserAgent", {jo});
  // Both space queries take the storage path as their argument, so _storagePath has to be read
  // before them.
  read(known._freeStorageSpace, kSystemUtils, "getDirFreeMemory", {known._storagePath});
  read(known._totalStorageSpace, kSystemUtils, "getDirTotalMemory", {known._storagePath});
  NativeCall(kSystemUtils, "detectScreenNotch", {jo});
}

void AndroidPlugin::OnStart() {
  Owner()->SurvivesSceneLoads = true;
  SetName(PLUGIN_NAME);
}

}  // namespace QuarnCore::Client
