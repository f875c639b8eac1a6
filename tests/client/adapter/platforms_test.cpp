/*
 * Checks how the platform layer answers questions about storage, fonts, hashes and compression.
 * The Android tests replace the Java side with a recording bridge whose answers and failures they
 * set, and then compare the calls it took; the desktop test works on real files.
 */
#include <gtest/gtest.h>

#include "client/adapter/platforms/hollen_platform_android.h"
#include "client/client_types.h"
#include "reflection/access/reflection_util.h"
#include "support/engine/probe.h"
#include "support/engine/recording_bridge.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Hollen3D_Android {
namespace {

using Engine::Texts;

// Members are built in this order: the bridge is installed before the platform exists, so whatever
// the platform asks of Java goes to the recorder.
struct AndroidPlatformTest : testing::Test {
  Engine::TestEngine engine;
  Ref<Engine::RecordingBridge> java = Engine::RecordingBridge::Install();
  HollenPlatformAndroid platform;
};

TEST_F(AndroidPlatformTest, KeepsTheFirstSpaceAnswerAndTriesAgainAfterAFailure) {
  const std::string method = "com.corvata.SystemUtils.getDirFreeMemory";
  // A failing call is logged and answered with the largest number, so the caller sees unlimited
  // space. That answer is not kept, and the next question asks Java again.
  java->Fail(method, "no card");
  EXPECT_EQ(platform.GetAvaliableSpace("/a"), INT64_MAX);
  EXPECT_TRUE(engine.TakeFailures().at(0).starts_with("no card\n"));
  java->TakeCalls();
  java->Answer(method, int64_t{5});
  // Each of the two gives 5, but only "/b" appears among the calls: the first successful answer
  // also serves other paths.
  EXPECT_EQ(platform.GetAvaliableSpace("/b") + platform.GetAvaliableSpace("/c"), 10);
  EXPECT_EQ(java->TakeCalls(), (Texts{"new com.corvata.SystemUtils()", method + "(/b)"}));
}

TEST_F(AndroidPlatformTest, TheFontBridgeReadsSizesOnlyAfterSuccess) {
  int32_t width = -1, height = -1;
  // After a refusal the width and the height are not asked for, as the single call below shows.
  java->Answer("com.corvata.SysFont.sysFontTest", false);
  EXPECT_FALSE(platform.mSysFont.sysFontTest("a", 1, 2, 3, width, height));
  EXPECT_EQ(java->TakeCalls(), (Texts{"new com.corvata.SysFont()", "com.corvata.SysFont.sysFontTest(a, 1, 2, 3)"}));
  java->Answer("com.corvata.SysFont.sysFontTest", true);
  java->Answer("com.corvata.SysFont.sysFontTestW", 7);
  java->Answer("com.corvata.SysFont.sysFontTestH", 8);
  EXPECT_TRUE(platform.mSysFont.sysFontTest("a", 1, 2, 3, width, height) && width == 7 && height == 8);

  auto pixels = New<Array<uint8_t>>(4);
  java->Fail("com.corvata.SysFont.sysFontGetPixels", "no font");
  // On failure the result is false and the array passed in is replaced by null, so the caller
  // cannot mistake its old contents for pixels.
  EXPECT_FALSE(platform.mSysFont.sysFontGetPixels("a", 0, 0, 0, 1, 1, pixels) || pixels);
  EXPECT_EQ(engine.TakeLog(Engine::LogKind::Exception).size(), 1u);
}

TEST(DesktopPlatformTest, IsFoundByNameAndAsksTheFileSystem) {
  Engine::TestEngine engine;
  Reflection::ReflectionUtil::RegistAssembly(Client::ClientTypes());
  // The class is looked up by its name, which works because its types were registered just above.
  const auto platform = Reflection::ReflectionUtil::CreateInterface<Hollen3D::Platform::IHollenPlatform>(
      "QuarnCore.Hollen3D_Win32.HollenPlatformWin32");
  EXPECT_LE(platform->GetAvaliableSpace(engine.Folder), platform->GetTotalSpace(engine.Folder));
  std::string md5;
  // A file that is missing throws; false is not used for it.
  EXPECT_THROW(platform->NativeGetFileMD5(engine.Folder + "/none", md5), IOError);
  EXPECT_TRUE(platform->NativeGetFileMD5(engine.Put("a", "abc"), md5));
  EXPECT_EQ(md5, "900150983cd24fb0d6963f7d28e17f72");

  const uint8_t packed[] = {0x78, 0x9C, 0x4B, 0x04, 0x00, 0x00, 0x62, 0x00, 0x62};
  // Exactly as long as the unpacked data.
  uint8_t letter[1] = {};
  EXPECT_TRUE(platform->NativeDecompressMemory(packed, letter) && letter[0] == 'a');
}

}  // namespace
}  // namespace QuarnCore::Hollen3D_Android
