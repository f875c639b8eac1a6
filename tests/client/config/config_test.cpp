/*
 * Checks how the client finds its settings: the asset mode in a Lua file, the values of an
 * installed JSON file with a scheme laid over them, and the paths for storage, images and logs.
 * Real files are written into the folder of a test engine or world and read back through the code
 * under test.
 */
#include <gtest/gtest.h>

#include "client/config/game_config.h"
#include "client/config/game_path.h"
#include "client/config/server_config_asset_mode.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

TEST(Configuration, TheAssetModeIsFoundOutsideStringsAndComments) {
  const Engine::TestEngine engine;
  const auto read = [&](const char* text) -> std::string {
    const std::string file = engine.Put("server_config.lua", text);
    try {
      return ServerConfigAssetMode::Read(engine.Folder + "/a/data", true, false) ? "bundles" : "source";
    } catch (const FormatError& error) {
      // The message starts with the file's name and a fixed phrase. sizeof counts the phrase's
      // closing null as well, and that one extra character skips the blank behind the phrase.
      return error.Message().substr(file.size() + sizeof ": asset_mode must be");
    }
  };
  // A name counts when it stands by itself outside comments and strings: the third case hides
  // asset_mode in a long comment, a long string and a quoted string before the real one. A
  // mismatched quote, a value with no separator before the next name, and a second declaration are
  // errors.
  const std::pair<const char*, const char*> kCases[] = {
      {"return {asset_mode = \"bundles\"\n}", "bundles"},
      {"-- asset_mode = 'bundles'", "source"},
      {"--[=[ ]]\n asset_mode = 1 ]=] s = [[asset_mode =]], t = 'it\\'s asset_mode = ', asset_mode='bundles'",
       "bundles"},
      {"my_asset_mode = 'bundles'", "source"},
      {"asset_mode = 'bundles'\nother = 1", "a quoted source or bundles literal"},
      {"asset_mode = 'bundles\"", "a quoted source or bundles literal"},
      {"asset_mode = 'source'; asset_mode = 'source'", "declared once"},
      {"asset_mode = 'zip'", "source or bundles"}};
  for (const auto& [text, outcome] : kCases) EXPECT_EQ(read(text), outcome) << text;

  engine.Put("a/b/c/server_config.lua", "asset_mode = 'bundles'");
  EXPECT_TRUE(ServerConfigAssetMode::Read(engine.Folder + "/a/b/c/data", false, false));
  EXPECT_TRUE(ServerConfigAssetMode::Read("/data", false, true));
}

TEST(Configuration, TheInstalledValuesBecomeActiveWithAScheme) {
  const Engine::TestEngine engine;
  EXPECT_FALSE(GameConfig().orignData);
  for (const char* broken : {"\xEF\xBB\xBF", "{\"host\":", "[]", ""}) {
    engine.Put("streaming/config.json", broken);
    EXPECT_FALSE(GameConfig().orignData) << broken;
  }
  engine.Put("streaming/config.json", "\xEF\xBB\xBF{\"host\":\"a\",\"port\":1}");
  GameConfig config;
  EXPECT_EQ(config.GetString("host"), std::nullopt);
  // An unknown target throws, yet the installed values are active afterwards and host is "a". The
  // scheme named "test" then replaces it with "b".
  EXPECT_THROW(config.ApplyTarget("test"), ArgumentError);
  EXPECT_EQ(config.GetString("host"), "a");
  config.scheme.Add(New<GameConfig::Values>(GameConfig::Values{{"name", "test"}, {"host", "b"}}));
  config.ApplyTarget("test");
  EXPECT_EQ(config.GetString("host"), "b");
  EXPECT_EQ(config.GetString("port"), std::nullopt);
}

TEST(Configuration, PathsFollowThePlatformTheVersionAndTheRootFile) {
  Support::ShellWorld world;
  world.Launch();
  world.Run("P = DataPathHelper P.SetStorageRootURL('root')");
  EXPECT_EQ(
      world.Eval("P.StorageRootURLWithVersion, P.RedirectImage('ui/a.png'), P.UPDATE_FILE_NAME, P.IsChineseChannal"),
      "root/1.0 ui/a.etc.m3z updates_etc/update_version.txt true");
  IO::CFiles::CreateDir(world.Folder + "/data");
  world.Put("resroot.txt", " /moved/\n");
  EXPECT_EQ(GamePath::Instance().LogPath, world.Folder + "/data/../moved/Log/");
}

}  // namespace
}  // namespace QuarnCore::Client
