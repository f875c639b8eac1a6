/*
 * Checks the driver that stands behind resource reading, bundle opening, platform services and
 * logging. The fixture installs it before each test and removes it afterwards, and the tests reach
 * it through the static Resource, HollenDriver and LoggerFactory entry points. Because driver,
 * platform and settings are shared by the whole program, a test that changes one depends on
 * TearDown or on its own restoring. The engine has to be stepped for asynchronous loads to
 * complete.
 */
#include "resources/driver/hollen_driver.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/bundles/bundle.h"
#include "engine/bundles/bundle_packer.h"
#include "engine/log/debugger.h"
#include "engine/platform/device.h"
#include "files/resource.h"
#include "io/io_util.h"
#include "reflection/access/reflection_util.h"
#include "resources/driver/driver_logger.h"
#include "resources/expectations.h"
#include "servers/http_server.h"
#include "support/engine/recording_bridge.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Hollen3D::Impl {

// A platform with recognisable answers: 5 bytes of space, where the dummy reports INT64_MAX, and a
// record of the asserts that reach it.
struct SmallPlatform final : Platform::IHollenPlatform {
  void Assert(const std::string& msg) override { asserted += msg; }
  int64_t GetAvaliableSpace(const std::string&) override { return 5; }
  int64_t GetTotalSpace(const std::string&) override { return 5; }
  bool NativeDecompressFile(MPQ::Updater::MPQUpdater&, MPQ::Updater::RemoteFileInfo&, MPQ::Updater::RemoteFileInfo&,
                            Concurrent::AtomicLong&) override {
    return false;
  }
  bool NativeDecompressMemory(std::span<const uint8_t>, std::span<uint8_t>) override { return false; }
  bool NativeGetFileMD5(const std::string&, std::string&) override { return false; }

  std::string asserted;
  QUARN_DESCRIBED(SmallPlatform);
};

QUARN_DESCRIBE(SmallPlatform) {
  // The driver finds the class by this registered name, not by its C++ name.
  d.Class("Tests.SmallPlatform", Base<Platform::IHollenPlatform>);
}

namespace {

using IO::Resource;
using Lines = std::vector<std::string>;

struct HollenDriverTest : testing::Test {
  void SetUp() override { HollenDriver::SetDirver(); }
  void TearDown() override {
    HollenDriver::Uninstall();
    // These two are static and would carry a test's changes over into the next one.
    HollenDriver::LOAD_ASSETBUNDLE_USE_STREAM = true;
    Debugger::LogLevel = Debugger::LogType::LOG_ERROR;
  }

  // What all three ways of reading agree on.
  Text Read(const std::string& path) {
    // Missing data becomes an empty optional, which keeps it apart from a file that exists with no
    // content.
    const auto text = [](const Ref<IO::ByteArray>& bytes) { return bytes ? Text(Engine::AsText(*bytes)) : Text(); };
    const Text loaded = text(Resource::LoadData(path));
    const IO::OpenStream stream = Resource::LoadDataAsStream(path);
    EXPECT_EQ(text(stream ? IO::IOUtil::ReadToEnd(*stream) : nullptr), loaded) << path;
    const IO::LoadTask task = Resource::LoadDataAsync(path);
    // The result is read only after the task has completed, since && stops at a failed wait.
    EXPECT_TRUE(engine.StepUntil([&] { return task.IsCompleted(); }) && text(task.Result()) == loaded) << path;
    return loaded;
  }

  Engine::TestEngine engine;
};

TEST_F(HollenDriverTest, ReadsEverySourceAndAgreesOnWhatExists) {
  // Bytes that are not valid UTF-8 have to arrive unchanged by all three ways.
  const std::string binary = "\xFF\xFE not a text";
  Support::HttpServer server;
  server.Handle("/a", [&](auto&) { return Support::HttpServer::Reply::Ok(binary); });
  engine.Put("data/Resources/ui/icon.bytes", "packaged");
  const std::string file = engine.Put("file.txt", "file");
  const auto java = Engine::RecordingBridge::Install();
  // The bridge knows a single packaged file; for any other path getBytes answers with an empty
  // value, which must read as missing.
  const auto inPackage = [](const Engine::BridgeCall& call) { return call.Arguments.at(0) == Any("/in.txt"); };
  java->AnswerWith("com.corvata.WWWHelper.isFileExists", inPackage);
  java->AnswerWith("com.corvata.WWWHelper.getBytes",
                   [&](const auto& call) { return inPackage(call) ? Any(Engine::ToBytes("jar")) : Any(); });
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;

  const std::pair<std::string, Text> cases[] = {
      {file, "file"},
      {"file://" + file, "file"},
      {"FILE://" + file, {}},
      {"res:///ui/icon.png", "packaged"},
      {"res://ui/icon", {}},
      {"res://ui/missing.png", {}},
      {"jar:///in.txt", "jar"},
      {engine.Folder + "/streaming/in.txt", "jar"},
      {"jar:///out.txt", {}},
      {server.Url("/a"), binary},
      {server.Url("/missing"), {}},
      {"mpq://a.txt", {}},
  };
  for (const auto& [path, content] : cases) {
    EXPECT_EQ(Read(path), content) << path;
    EXPECT_EQ(Resource::ExistData(path), content.has_value()) << path;
  }

  // A path without a scheme comes from the packaged resources until a test data folder is set,
  // whose file then goes first.
  EXPECT_EQ(Read("ui/icon.png"), "packaged");
  engine.Put("test/ui/icon.png", "developer's");
  HollenDriver::SetTestDataPath(engine.Folder + "/test");
  EXPECT_EQ(Read("ui/icon.png"), "developer's");
  // An error on the Java side gives null data and not an exception.
  java->Fail("com.corvata.WWWHelper.getBytes", "broken");
  EXPECT_FALSE(Resource::LoadData("jar:///in.txt"));
}

TEST_F(HollenDriverTest, OpensBundlesFromStreamsAndFromBytes) {
  const Ref<IO::ByteArray> bytes = Engine::PackBundle({{"a.txt", Engine::ToBytes("A")}});
  engine.Put("data/Resources/b.bytes", Engine::AsText(*bytes));
  HollenDriver& driver = *HollenDriver::HollenInstance();
  for (const bool streams : {true, false}) {
    HollenDriver::LOAD_ASSETBUNDLE_USE_STREAM = streams;
    int64_t size = 0;
    EXPECT_TRUE(driver.LoadAssetBundle("res://b.ab", size)->Result<Engine::Bundle>()->Contains("a.txt"));
    EXPECT_EQ(size, bytes->Length());
    IO::OpenStream stream;
    EXPECT_TRUE(driver.LoadAssetBundleImmediate("res://b.ab", stream)->Contains("a.txt"));
    // The caller receives the open stream only when the bundle is read from one; opened from
    // bytes, it leaves the stream null.
    EXPECT_EQ(stream != nullptr, streams);
    EXPECT_FALSE(driver.LoadAssetBundle("res://missing.ab"));
  }
}

TEST_F(HollenDriverTest, ADriverOfAHostsOwnStandsBehindTheResources) {
  struct Own final : HollenDriver {
    bool ExistData(const std::string& path) override { return path == "own" || HollenDriver::ExistData(path); }
  };
  // The first round sets the own driver where none is installed, the second where one already is.
  // Setting null removes it, and HollenInstance then supplies a standard driver that does not know
  // "own".
  for (const bool first : {true, false}) {
    if (first) HollenDriver::Uninstall();
    HollenDriver::SetHollenDriver(New<Own>());
    EXPECT_TRUE(Resource::ExistData("own"));
    EXPECT_EQ(Log::LoggerFactory::GetLogger("anybody")->Name(), "client");
    HollenDriver::SetHollenDriver(nullptr);
    HollenDriver::HollenInstance();
    EXPECT_FALSE(Resource::ExistData("own"));
  }
}

TEST_F(HollenDriverTest, TakesOnePlatformServiceInPlaceOfTheDummy) {
  // SetUp asked for the default platform class, which this program does not contain, so one
  // failure is already logged.
  EXPECT_EQ(engine.TakeFailures(),
            Lines{"- Can Not Create Platform Driver : QuarnCore.Hollen3D_Win32.HollenPlatformWin32"});
  // This class exists but is no platform, so it is refused and the dummy stays, as its INT64_MAX
  // shows.
  HollenDriver::SetDirver("QuarnCore.Engine.Camera");
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
  EXPECT_EQ(HollenDriver::Platform()->GetAvaliableSpace("/"), INT64_MAX);

  static const Module module{"DriverTests", {&TypeOf<SmallPlatform>}};
  Reflection::ReflectionUtil::RegistAssembly(module);
  HollenDriver::SetDirver("Tests.SmallPlatform");
  // A dummy offered later must not displace the real service; the assert below still reaches
  // SmallPlatform.
  HollenDriver::SetDirver(New<HollenDriver::DummyHollenPlatform>());
  HollenDriver::Assert(false, "broken");
  EXPECT_EQ(Cast<SmallPlatform>(HollenDriver::Platform())->asserted, "Assert: broken");
}

TEST_F(HollenDriverTest, CarriesWholeLogLinesFromAnyThread) {
  Debugger::LogLevel = Debugger::LogType::ALL;
  engine.Lines.clear();
  const Ref<Log::Logger> log = Log::LoggerFactory::GetLogger("anybody");
  log->Info("plain");
  log->Error("failed", IOError("cause"));
  EXPECT_EQ(engine.TakeLog(Engine::LogKind::Log), Lines{"plain"});
  const std::string error = engine.TakeFailures().back();
  // The text begins with the message and the exception's type and ends with the tagged message,
  // whatever trace lies between.
  EXPECT_TRUE(error.starts_with("failed : QuarnCore.IOError\n") && error.ends_with("[client]failed")) << error;

  // Two threads write 500 lines each at the same time. Only whole lines match in the count, so a
  // torn or lost one makes it less than 1000.
  const auto warn = [&](const char* text) {
    for (int i = 0; i < 500; ++i) log->Warn(text);
  };
  std::thread other(warn, "other");
  warn("main");
  // The thread uses the logger by reference and has to end before the lines are counted.
  other.join();
  engine.Step();
  const Lines warnings = engine.TakeLog(Engine::LogKind::Warning);
  EXPECT_EQ(std::ranges::count(warnings, "[client]other") + std::ranges::count(warnings, "[client]main"), 1000);
}

}  // namespace
}  // namespace QuarnCore::Hollen3D::Impl
