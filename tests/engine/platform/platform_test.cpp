/*
 * Drives stored preferences, the opening of addresses, device figures and the Java helper through
 * a TestEngine that each test builds for itself. Restarting that engine separates what was written
 * to its folder from what was only held in memory, and a bridge that records calls stands in for
 * Java.
 */
#include <gtest/gtest.h>

#include "engine/assets/asset.h"
#include "engine/not_available.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/platform/www_helper.h"
#include "reflection/type.h"
#include "support/engine/probe.h"
#include "support/engine/recording_bridge.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

TEST(PreferencesTest, OutlastTheEngineWithTheDevicesId) {
  TestEngine engine;
  // A quote, a line break and the three-byte form of a lone surrogate, which is not valid UTF-8:
  // storage has to give back the exact bytes.
  const std::string id = Device::UniqueId(), text = "道\"\n\xED\xA0\xBD";
  Preferences::SetInt("firstClear", -1);
  Preferences::SetText("text", text);
  Preferences::SetText("gone", "");
  Preferences::Remove("gone");
  engine.Restart();
  EXPECT_EQ(Preferences::GetInt("firstClear"), -1);
  EXPECT_EQ(Preferences::GetText("text"), text);
  EXPECT_EQ(Preferences::GetInt("text", 4), 4);
  // 3,000,000,000 does not fit a signed 32-bit integer, and the refusal must leave the earlier -1
  // in place.
  EXPECT_THROW(Preferences::SetInt("firstClear", 3'000'000'000), OverflowError);
  EXPECT_EQ(Preferences::GetInt("firstClear"), -1);
  EXPECT_FALSE(Preferences::Has("gone"));

  // Cut-off JSON costs the preferences and one logged failure, but neither the start of the engine
  // nor the device's id.
  engine.Put("preferences/preferences.json", "{\"firstClear\":");
  engine.Restart();
  EXPECT_FALSE(Preferences::Has("firstClear"));
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
  EXPECT_EQ(Device::UniqueId(), id);
}

TEST(PreferencesTest, AChangeThatCannotBeWrittenIsNoChange) {
  TestEngine engine;
  // The folder cannot be made while a file has its name, so the write fails and the value must not
  // linger in memory.
  engine.Put("preferences", "a file in the folder's place");
  EXPECT_THROW(Preferences::SetInt("a", 1), IOError);
  EXPECT_FALSE(Preferences::Has("a"));
}

TEST(ApplicationTest, OpensOnlyAbsoluteAddresses) {
  TestEngine engine;
  for (const char* url : {"", "--help", "-x:y", "/bin/sh", "a b:c"})
    EXPECT_THROW(Application::OpenUrl(url), ArgumentError);
  Application::OpenUrl("mailto:a@b.c; rm x");
  EXPECT_EQ(engine.OpenedUrls, Texts{"mailto:a@b.c; rm x"});
}

TEST(DeviceTest, TellsWhatLinuxKnows) {
  TestEngine engine;
  EXPECT_GT(Device::MemoryMegabytes(), 0);
  EXPECT_GT(Device::UsedBytes(), 0);
  EXPECT_EQ(Device::TotalBytes(engine.Folder + "/not/made/yet"), Device::TotalBytes(engine.Folder));
}

TEST(WWWHelperTest, TellsJavaTheActivityOnceEvenWhenThatFails) {
  using Hollen3D_Android::WWWHelper;
  TestEngine engine;
  EXPECT_THROW(WWWHelper::isFileExists("a"), NotAvailableError);
  engine.Restart();

  const auto java = RecordingBridge::Install();
  java->Fail("com.corvata.WWWHelper.init", "no");
  EXPECT_THROW(WWWHelper::getJavaData("a"), IOError);
  // The call above stopped at the failing init and never reached getBytes; this one goes straight
  // to getBytes without a second init.
  EXPECT_FALSE(WWWHelper::getJavaData("missing"));
  EXPECT_EQ(java->TakeCalls(),
            (Texts{"com.quarncore.engine.Player.currentActivity", "com.corvata.WWWHelper.init(<Activity>)",
                   "com.corvata.WWWHelper.getBytes(missing)"}));
  java->Answer("com.corvata.WWWHelper.getBytes", ToBytes("{}"));
  EXPECT_EQ(AsText(*WWWHelper::getJavaData("config.json")), "{}");
}

}  // namespace
}  // namespace QuarnCore::Engine
