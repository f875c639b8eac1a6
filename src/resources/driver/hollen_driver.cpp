/*
 * Keeps the process-wide state behind the driver: the installed instance, the platform service,
 * the attached archive and the test directory. Installing an instance replaces the loader behind
 * Resource and the log factory, and remembers the former ones so that Uninstall can put them back.
 * SetDirver then exchanges the dummy service for a real one, after which further calls change
 * nothing. Bundle loads go through the instance's own TryOpenStream or TryLoadData and hand the
 * result to the engine. The state is read and written without a lock, so setup has to be finished
 * before other threads read.
 */
#include "resources/driver/hollen_driver.h"

#include "engine/bundles/bundle.h"
#include "engine/frame_loop.h"
#include "engine/log/debugger.h"
#include "engine/log/engine_log.h"
#include "engine/platform/device.h"
#include "files/resource.h"
#include "reflection/access/reflection_util.h"
#include "reflection/type.h"
#include "resources/driver/driver_logger.h"
#include "resources/driver/mpq_adapter.h"
#include "resources/http/http_source.h"

namespace QuarnCore::Hollen3D::Impl {

using Engine::EngineLog;

QUARN_DESCRIBE(HollenDriver::DummyHollenPlatform) {
  // The plus sign joins the outer and the nested class, as .NET writes full names.
  d.Class("QuarnCore.Hollen3D.Impl.HollenDriver+DummyHollenPlatform", Base<IHollenPlatform>);
}

namespace {

// The member initialisers matter: a fresh state already holds a dummy service, and Uninstall
// relies on that when it puts one in.
struct DriverState {
  Ref<HollenDriver> sInstance;
  Ref<HollenDriver::IHollenPlatform> sPlatform = New<HollenDriver::DummyHollenPlatform>();
  Ref<IO::IResourceSource> mFileSystem;
  std::string TestDataPath;
  // What the instance has taken the place of.
  Ref<IO::IResourceLoader> formerLoader;
  Ref<Log::LoggerFactory> formerLoggers;
};

DriverState& TheDriver() {
  static DriverState& state = *new DriverState;  // background loads may still run when the process ends
  return state;
}

bool PlatformIsDummy() {
  return As<HollenDriver::DummyHollenPlatform>(TheDriver().sPlatform) != nullptr;
}

// The frame loop is checked first, so without a running engine the device is not asked and every
// platform test is false.
bool RunsOn(Engine::PlatformKind platform) {
  return Engine::FrameLoop::Exists() && Engine::Device::Settings().Platform == platform;
}

// The dummy's native operations throw, so a caller can tell a service that was not set from an
// operation that returned false.
[[noreturn]] void FailNotImplemented() {
  throw NotImplementedError("The method or operation is not implemented.");
}

}  // namespace

bool HollenDriver::DummyHollenPlatform::NativeDecompressFile(MPQ::Updater::MPQUpdater&, MPQ::Updater::RemoteFileInfo&,
                                                             MPQ::Updater::RemoteFileInfo&, Concurrent::AtomicLong&) {
  FailNotImplemented();
}
bool HollenDriver::DummyHollenPlatform::NativeDecompressMemory(std::span<const uint8_t>, std::span<uint8_t>) {
  FailNotImplemented();
}
bool HollenDriver::DummyHollenPlatform::NativeGetFileMD5(const std::string&, std::string&) {
  FailNotImplemented();
}

HollenDriver::HollenDriver() : mPackageDrivers(New<InForce<MPQAdapterFactory>>()) {}

const Ref<HollenDriver>& HollenDriver::HollenInstance() {
  // Goes through SetHollenDriver, so the first use also replaces the loader and the log factory,
  // not just the pointer.
  if (!TheDriver().sInstance) SetHollenDriver(New<HollenDriver>());
  return TheDriver().sInstance;
}

void HollenDriver::SetHollenDriver(Ref<HollenDriver> driver) {
  DriverState& state = TheDriver();
  state.sInstance = std::move(driver);
  // With null the method ends here, and Resource keeps the loader it has until the next
  // HollenInstance call installs a new driver.
  if (!state.sInstance) return;
  const std::string dataFolder = Engine::Application::Settings().DataFolder;
  // Recorded at the first installation only. A second driver would otherwise record the first one
  // as the former loader, and Uninstall would bring that back.
  if (!state.formerLoader) {
    state.formerLoader = IO::Resource::CurrentLoader();
    state.formerLoggers = Log::LoggerFactory::CurrentFactory();
  }
  Log::LoggerFactory::SetFactory(New<HollenLoggerFactory>());
  // The root is set before the instance becomes the loader, so no load through Resource meets it
  // without one.
  state.sInstance->SetPathRoot(dataFolder);
  IO::Resource::SetLoader(state.sInstance);
  Http::InstallHttpSource();
}

void HollenDriver::Uninstall() {
  // A fresh state goes in first, so Platform() gives a new dummy and the test path is empty from
  // here on. The old state lives to the end of the method, which keeps the former loader and
  // loggers at hand.
  const DriverState old = std::exchange(TheDriver(), {});
  // Detaches the archive only if one was attached through AddFileSystem.
  if (old.mFileSystem) IO::DefaultResourceLoader::SetMPQ(nullptr);
  // Null when no driver was installed since the start or the last Uninstall; there is then nothing
  // to put back.
  if (!old.formerLoader) return;
  IO::Resource::SetLoader(old.formerLoader);
  Log::LoggerFactory::SetFactory(old.formerLoggers);
}

void HollenDriver::SetDirver() {
  HollenInstance();
  // Whatever is neither iOS nor Android gets the Win32 name, which includes a call made while no
  // frame loop exists.
  SetDirver(IsIOS()       ? "QuarnCore.Hollen3D_IOS.HollenPlatformIOS"
            : IsAndroid() ? "QuarnCore.Hollen3D_Android.HollenPlatformAndroid"
                          : "QuarnCore.Hollen3D_Win32.HollenPlatformWin32");
}

void HollenDriver::SetDirver(const std::string& platformDriver) {
  if (!PlatformIsDummy()) return;
  const Type* type = Reflection::ReflectionUtil::GetType(platformDriver);
  // The dummy stays in place here, as it does when the creation below throws, so a later call can
  // still set a service.
  if (!type) return EngineLog::Error("- Can Not Create Platform Driver : " + platformDriver);
  try {
    TheDriver().sPlatform = Reflection::ReflectionUtil::CreateInstance(*type).As<Ref<IHollenPlatform>>();
  } catch (const std::exception& error) {
    Debugger::LogException(error);
  }
}

void HollenDriver::SetDirver(Ref<IHollenPlatform> platform) {
  if (!PlatformIsDummy()) return;
  // Logged before the move below, which would leave the pointer empty.
  EngineLog::Info("- Set Platform Driver : " + (platform ? platform->RuntimeType().FullName() : ""));
  TheDriver().sPlatform = std::move(platform);
}

const Ref<HollenDriver::IHollenPlatform>& HollenDriver::Platform() {
  return TheDriver().sPlatform;
}

bool HollenDriver::IsIOS() {
  return RunsOn(Engine::PlatformKind::IPhone);
}

bool HollenDriver::IsAndroid() {
  return RunsOn(Engine::PlatformKind::Android);
}

bool HollenDriver::IsWin32() {
  // The Windows editor counts as well as the player.
  return RunsOn(Engine::PlatformKind::WindowsEditor) || RunsOn(Engine::PlatformKind::WindowsPlayer);
}

void HollenDriver::Assert(bool cond, const std::string& msg) {
  if (cond) return;
  EngineLog::Error("Assert: " + msg);
  // The service is checked because SetDirver also accepts a null one.
  if (Platform()) Platform()->Assert("Assert: " + msg);
}

const std::string& HollenDriver::TestDataPath() {
  return TheDriver().TestDataPath;
}

void HollenDriver::SetTestDataPath(std::string path) {
  TheDriver().TestDataPath = std::move(path);
}

// The state and the default loader must get the same archive: HasFileSystem answers from the
// state, while the reading is done by the loader.
void HollenDriver::AddFileSystem(Ref<IO::IResourceSource> fs) {
  TheDriver().mFileSystem = fs;
  IO::DefaultResourceLoader::SetMPQ(std::move(fs));
}

bool HollenDriver::HasFileSystem() {
  return TheDriver().mFileSystem != nullptr;
}

Ref<Engine::LoadRequest> HollenDriver::LoadAssetBundle(const std::string& path, int64_t& size) {
  // Stays 0 when nothing is found; otherwise it becomes the length of the bundle's data in bytes.
  size = 0;
  try {
    if (LOAD_ASSETBUNDLE_USE_STREAM) {
      IO::OpenStream stream;
      if (!TryOpenStream(path, stream)) return nullptr;
      size = stream->Length();
      return Engine::Bundle::FromStreamAsync(*stream);  // which has read it by now
    }
    Ref<IO::ByteArray> data;
    if (!TryLoadData(path, data)) return nullptr;
    size = data->Length();
    return Engine::Bundle::FromMemoryAsync(data);
  } catch (const std::exception& error) {
    Assert(false, "LoadAssetBundle : Error " + path + "\n" + error.what());
    return nullptr;
  }
}

Ref<Engine::LoadRequest> HollenDriver::LoadAssetBundle(const std::string& path) {
  int64_t size = 0;
  return LoadAssetBundle(path, size);
}

Ref<Engine::Bundle> HollenDriver::LoadAssetBundleImmediate(const std::string& path, IO::OpenStream& stream) {
  // In memory mode the stream stays null. In stream mode it goes out to the caller and outlives
  // this call, unlike the local one in LoadAssetBundle.
  stream = nullptr;
  try {
    if (LOAD_ASSETBUNDLE_USE_STREAM) return TryOpenStream(path, stream) ? Engine::Bundle::FromStream(*stream) : nullptr;
    Ref<IO::ByteArray> data;
    return TryLoadData(path, data) ? Engine::Bundle::FromMemory(data) : nullptr;
  } catch (const std::exception& error) {
    Assert(false, "LoadAssetBundleImmediate : Error " + path + "\n" + error.what());
    return nullptr;
  }
}

void HollenDriver::CreateAssetObject(const std::string&, const std::string&,
                                     std::function<void(const Ref<Engine::EngineObject>&)>) {
  FailNotImplemented();
}

}  // namespace QuarnCore::Hollen3D::Impl
