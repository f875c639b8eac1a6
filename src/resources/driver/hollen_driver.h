#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/load_request.h"
#include "files/default_resource_loader.h"
#include "resources/driver/hollen_platform.h"
#include "resources/http/uri.h"

namespace QuarnCore::Engine {
class Bundle;
}

namespace QuarnCore::Hollen3D::Src::Core {
class Driver {};
}  // namespace QuarnCore::Hollen3D::Src::Core

namespace QuarnCore::Hollen3D::Impl {

// Binds the core library to the engine. The instance stands behind `Resource`, and the engine's log behind every
// logger made afterwards. Beside files and package archives it reads "res://" from the packaged resources, "jar://"
// from inside the Android package, and "http://" and "https://" through the engine's web request. A path without a
// prefix is tried in the test directory, an attached archive, the file system, and the packaged resources.
//
// It is set up on the main thread, and then reads on any. Web requests and asynchronous loads of packaged resources end
// only while the engine runs frames, so the main thread must not wait for their tasks.
class HollenDriver : public Src::Core::Driver, public IO::IResourceLoader {
 public:
  using IHollenPlatform = Hollen3D::Platform::IHollenPlatform;
  using RedirectImagePath = std::function<std::string(const std::string& path)>;
  class DummyHollenPlatform;
  class MPQAdapter;
  class MPQAdapterFactory;

  static constexpr std::string_view PREFIX_FILE = IO::DefaultResourceLoader::PREFIX_FILE;
  static constexpr std::string_view PREFIX_MPQ = IO::DefaultResourceLoader::PREFIX_MPQ;
  static constexpr std::string_view PREFIX_RES = IO::DefaultResourceLoader::PREFIX_RES;
  static constexpr std::string_view PREFIX_JAR = "jar://";
  static constexpr std::string_view PREFIX_HTTP = IO::DefaultResourceLoader::PREFIX_HTTP;
  static constexpr std::string_view PREFIX_HTTPS = IO::DefaultResourceLoader::PREFIX_HTTPS;

  // Logs what is read, and what is not found.
  static inline std::atomic<bool> IsDebug{false};
  static inline std::atomic<bool> LOAD_ASSETBUNDLE_USE_STREAM{true};

  // Package updaters get their drivers from it while it lives.
  HollenDriver();

  // ---- The driver and the platform service ----

  // Made and installed at its first use, unless a host has set its own.
  static const Ref<HollenDriver>& HollenInstance();
  // Installs this one, before the first use or in place of another. None lets the next use make a new one.
  static void SetHollenDriver(Ref<HollenDriver> driver);
  // The driver, and the service of the running platform, if the program has such a class.
  static void SetDirver();
  // By the full name of its class, or itself. Both act only while the service is still the dummy.
  static void SetDirver(const std::string& platformDriver);
  static void SetDirver(Ref<IHollenPlatform> platform);
  static const Ref<IHollenPlatform>& Platform();
  // Puts the facade's loader, the loggers, the platform service and the test directory back as they were at the start,
  // for a process that runs one engine after another.
  static void Uninstall();

  static bool IsIOS();
  static bool IsAndroid();
  static bool IsWin32();
  static void Assert(bool cond, const std::string& msg);
  static bool IsObjectExists(const Ref<Engine::EngineObject>& obj) { return Engine::Alive(obj); }

  static const std::string& TestDataPath();
  static void SetTestDataPath(std::string path);

  // ---- Package archives ----

  // Such as an MPQFileSystem.
  static void AddFileSystem(Ref<IO::IResourceSource> fs);
  // Initialised with these, and not started. Without an address the list lies under the first download root.
  static Ref<MPQ::Updater::MPQUpdater> CreateMPQUpdater(const std::optional<Http::Uri>& remote_version_url,
                                                        const std::vector<std::string>& remote_version_prefix,
                                                        const std::string& version_suffix,
                                                        const std::string& local_save_root,
                                                        const std::string& local_bundle_root, bool validate_md5,
                                                        Ref<MPQ::Updater::MPQUpdaterListener> listener);

  // ---- Packaged resources, by a path with its extension; one without gives none ----

  static Ref<Engine::EngineObject> LoadObjectFromResources(const std::string& path);
  // These give none after any error.
  static Ref<Engine::EngineObject> LoadFromResources(const std::string& path, const Type& type);
  static Ref<Engine::LoadRequest> LoadFromResourcesAsync(const std::string& path, const Type& type);
  template <class T>
  static Ref<T> LoadFromResources(const std::string& path) {
    return As<T>(LoadFromResources(path, TypeOf<T>()));
  }
  template <class T>
  static Ref<Engine::LoadRequest> LoadFromResourcesAsync(const std::string& path) {
    return LoadFromResourcesAsync(path, TypeOf<T>());
  }

  // ---- The loader ----

  std::string PathRoot() const override { return mDefaultLoader.PathRoot(); }
  void SetPathRoot(const std::string& root) override { mDefaultLoader.SetPathRoot(root); }
  bool ExistData(const std::string& path) override;
  bool TryOpenStream(const std::string& path, IO::OpenStream& stream) override;
  bool TryLoadData(const std::string& path, Ref<IO::ByteArray>& data) override;
  IO::LoadTask LoadDataAsync(const std::string& path) override;
  bool TryListFiles(const std::string& path, Ref<Array<std::string>>& names) override;

  // ---- Bundles from any of these paths; none when it is not found, and after an error, which is asserted ----

  virtual Ref<Engine::LoadRequest> LoadAssetBundle(const std::string& path, int64_t& size);
  virtual Ref<Engine::LoadRequest> LoadAssetBundle(const std::string& path);
  // The stream that it was read from, if any, is the caller's.
  virtual Ref<Engine::Bundle> LoadAssetBundleImmediate(const std::string& path, IO::OpenStream& stream);
  // A NotImplementedError.
  virtual void CreateAssetObject(const std::string& abpath, const std::string& name,
                                 std::function<void(const Ref<Engine::EngineObject>&)> onFinish);

  // ---- Each source by itself, with the path as that source takes it ----

  bool _TryLoadFromTest(const std::string& path, Ref<IO::ByteArray>& data);
  bool _TryLoadFromResources(const std::string& path, Ref<IO::ByteArray>& data);
  bool _TryLoadFromJAR(const std::string& path, Ref<IO::ByteArray>& data);
  bool _TryLoadFromHttp(const std::string& url, Ref<IO::ByteArray>& data);
  IO::LoadTask _TryLoadFromTestAsync(const std::string& path);
  IO::LoadTask _TryLoadFromResourcesAsync(const std::string& path);
  IO::LoadTask _TryLoadFromJARAsync(const std::string& path);
  IO::LoadTask _TryLoadFromHttpAsync(const std::string& url);
  bool _TryOpenFromTest(const std::string& path, IO::OpenStream& stream);
  bool _TryOpenFromResources(const std::string& path, IO::OpenStream& stream);
  bool _TryOpenFromJAR(const std::string& path, IO::OpenStream& stream);
  bool _TryOpenFromHttp(const std::string& url, IO::OpenStream& stream);
  bool _TryExistDataFromTestPath(const std::string& path);
  bool _TryExistDataFromJAR(const std::string& path);
  bool _TryExistDataFromHttp(const std::string& url) { return mDefaultLoader._TryExistWithHttp(url); }

  // Only kept.
  RedirectImagePath RedirectImage;

 private:
  enum class Source { None, Archive, File, Resources, Jar, Http, Test };

  // The source that the path's prefix names, which is taken off it.
  static Source Locate(std::string& path);
  static bool HasFileSystem();
  // The same for a load, which also finds a source for a path without a prefix.
  Source LocateForLoading(std::string& path);

  IO::DefaultResourceLoader mDefaultLoader;
  Ref<MPQAdapterFactory> mPackageDrivers;
};

// The service until the platform's own is set: endless space, and no native operation.
class HollenDriver::DummyHollenPlatform final : public Hollen3D::Platform::IHollenPlatform {
 public:
  bool IsNativeUnzip() const { return false; }

  void Assert(const std::string&) override {}
  int64_t GetAvaliableSpace(const std::string&) override { return INT64_MAX; }
  int64_t GetTotalSpace(const std::string&) override { return INT64_MAX; }
  bool NativeDecompressFile(MPQ::Updater::MPQUpdater&, MPQ::Updater::RemoteFileInfo&, MPQ::Updater::RemoteFileInfo&,
                            Concurrent::AtomicLong&) override;
  bool NativeDecompressMemory(std::span<const uint8_t>, std::span<uint8_t>) override;
  bool NativeGetFileMD5(const std::string&, std::string&) override;

  QUARN_DESCRIBED(DummyHollenPlatform);
};

}  // namespace QuarnCore::Hollen3D::Impl
