/*
 * Checks the helpers around asset bundles: the scrambling of data, the manifest with its binary
 * and text forms, the mapping of sub-paths to local, remote and editor places, and the file and
 * version utilities. Most tests create a TestEngine first, whose folder stands for the device's
 * storage. AssetMgrBridge::Init sets the environment and version that later path and version calls
 * depend on, so it comes before them.
 */
#include <gtest/gtest.h>

#include "core/text/utf16.h"
#include "engine/assets/asset.h"
#include "engine/bundles/bundle_format.h"
#include "engine/platform/device.h"
#include "io/files/cfiles.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/m_encrypt.h"
#include "resources/assets/manifest_data.h"
#include "resources/expectations.h"
#include "support/resources/asset_world.h"

namespace AssetMgr {
namespace {

using Engine::AsText;
using Engine::ToBytes;
using namespace std::string_literals;

// A group of four takes the key byte at its first position, and each tail byte takes the one at
// its own. The tail is a plain XOR: 0x05 with 'E' (0x45) and 0x06 with 'F' (0x46) both give 0x40.
TEST(MEncryptTest, ScramblesGroupsOfFourWithAKeyOfSixteenUnits) {
  // The key bytes are 'A' (0x41) for the first group, and 'E', 'F' for the tail.
  EXPECT_EQ(AsText(*MEncrypt::Encrypt(ToBytes("\x01\x02\x03\x04\x05\x06"), "ABCDEFGH")), "\x45\x23\x43\x11\x40\x40");
  // One ideograph and 15 letters are 18 bytes: the sixth group takes byte 2, and the 17th unit never counts.
  const Ref<ByteArray> zeros = New<ByteArray>(27);
  const Ref<ByteArray> masks = MEncrypt::Encrypt(zeros, "中abcdefghijklmnoX");
  // Scrambled zeros show the key itself. The ideograph fills bytes 0 to 2 and 'a' is byte 3, so
  // byte 16 is 'n'. Position 20 wraps around the 18 bytes to 2, the ideograph's last byte, 0xAD.
  EXPECT_EQ((*masks)[16], 'n');
  EXPECT_EQ((*masks)[20], 0xAD);
  EXPECT_EQ(*MEncrypt::Decrypt(masks, "中abcdefghijklmnoY"), *zeros);

  const std::string key = AssetConfig::ENCRYPT_KEY();
  EXPECT_EQ(Utf16::Length(key), 25u);
  EXPECT_EQ(MEncrypt::Decrypt(MEncrypt::Encrypt("print('英雄')", key), key), "print('英雄')");
  // Seven ideographs are 21 bytes but only 7 units, and units decide; the 8 units of "ABCDEFGH"
  // were enough.
  EXPECT_THROW(MEncrypt::Encrypt(zeros, "中中中中中中中"), ArgumentError);
  EXPECT_EQ(MEncrypt::Encrypt(Ref<ByteArray>(), ""), nullptr);
  EXPECT_THROW(MEncrypt::Decrypt("no base64!", key), FormatError);
}

TEST(ManifestDataTest, HasItsOwnBinaryAndTextForms) {
  Engine::TestEngine engine;
  const std::string longName(200, 'x');
  ManifestData index;
  index.creatTime = "t";
  index.AddAB("a.ab");
  index.AddAsset(longName, "a.ab");
  // Strings carry their length in groups of seven bits, low group first: 200 is 0xC8 0x01, that is
  // 72 + 1 * 128. Counts and the bundle index take four bytes, lowest first.
  const std::string stored = "\x01t\x01\0\0\0\4a.ab\0\0\0\0\x01\0\0\0\xC8\x01"s + longName + "\0\0\0\0"s;
  const std::string written(AsText(*index.ToBytes()));
  // The written form may be longer than the stored one, but the rest must be zeros.
  EXPECT_EQ(written, stored + std::string(written.size() - stored.size(), '\0'));
  EXPECT_EQ(index.ToString(), "t\r\na.ab\r\n" + longName + ",a.ab\r\n");

  ManifestData read;
  ASSERT_TRUE(read.FromBytes(ToBytes(written)));
  EXPECT_EQ(read.ToString(), index.ToString());
  ASSERT_TRUE(read.FromString(index.ToString() + " \r\n"));
  EXPECT_EQ(read.GetABPathByAssetPath(longName), "a.ab");
  EXPECT_EQ(read.GetABPathByAssetPath("a.ab"), "a.ab");
  // An asset may refer only to a bundle listed before it.
  EXPECT_FALSE(read.FromString("t\r\nasset,unlisted.ab"));

  for (size_t length = 1; length < stored.size(); length += 3)
    EXPECT_FALSE(read.FromBytes(ToBytes(stored.substr(0, length))));
  EXPECT_TRUE(read.ContainsAB("a.ab")) << "what came before the fault stays";
  // The count claims 2,147,483,647 assets with no bytes behind it, so reserving memory for it up
  // front would be ruinous.
  EXPECT_FALSE(read.FromBytes(ToBytes("\x01t\0\0\0\0\xFF\xFF\xFF\x7F"s))) << "no room is made for a mere count";
}

TEST(AssetConfigTest, LeadsEachSubPathToItsPlace) {
  Engine::TestEngine engine;
  AssetMgrBridge::Init("Dev", false, "1.2.3");
  const std::string root = engine.Folder + "/persistent/1.2.3/dev/ab";
  EXPECT_EQ(AssetConfig::GetLocalFullPath("ui/a.ab"), root + "/ui/a.ab");
  // Of a full address just the last segment is kept, so the file lands directly in the root.
  EXPECT_EQ(AssetConfig::GetLocalFullPath("https://host/v2/a.zip"), root + "/a.zip");
  // These climb out of the root, are absolute or name no file, and each must throw instead of
  // giving a path.
  for (const char* outside : {"../a.zip", "/etc/a", "a/../../b", "http://host/..", ""}) {
    EXPECT_THROW(AssetConfig::GetLocalFullPath(outside), ArgumentError) << outside;
  }
  AssetConfig::SetRemoteRootPath("http://host/cdn/\\/");
  EXPECT_EQ(AssetConfig::GetRemoteFullPath("a.zip"), "http://host/cdn/a.zip");

  EXPECT_FALSE(AssetConfig::IsABMode("lua/a.lua"));
  EXPECT_TRUE(AssetConfig::IsABMode("battle/a.prefab"));
  // The second argument turns bundle mode on for lua files too. Those under HotUpdate stay outside
  // it, whatever the case and the kind of slash.
  AssetMgrBridge::Init("other", true, "2.0.0");
  EXPECT_TRUE(AssetConfig::IsABMode("lua/a.lua"));
  EXPECT_FALSE(AssetConfig::IsABMode("LUA\\HotUpdate\\a.lua"));
  EXPECT_EQ(AssetConfig::localRootPath(), root) << "it is fixed at its first use";

  EXPECT_EQ(AssetConfig::GetEditorFullPath("ui/a.png"), engine.Folder + "/streaming/ResourceData/ui/a.png");
  // On this platform lua files move to the client's script folder, while HotUpdate stays under
  // streaming.
  Engine::Device::Settings().Platform = Engine::PlatformKind::WindowsPlayer;
  EXPECT_EQ(AssetConfig::GetEditorFullPath("lua/a.lua"), engine.Folder + "/data/../../../data/ClientScript/a.lua");
  EXPECT_EQ(AssetConfig::GetEditorFullPath("lua/HotUpdate/a"), engine.Folder + "/streaming/ClientScript/HotUpdate/a");
}

TEST(AssetUtilTest, TellsSizesDigestsAndKindsOfBundles) {
  // 128 / 1024 is exactly 0.125 and is rounded to the even digit, 0.12. GB is the largest unit, so
  // 3 * 1024 GB is not written in a higher one.
  const std::pair<int64_t, const char*> sizes[] = {{0, "0kb"},      {1000, "0.98kb"}, {128, "0.12kb"},
                                                   {1536, "1.5kb"}, {1 << 20, "1MB"}, {int64_t{3} << 40, "3072GB"}};
  for (const auto& [size, text] : sizes) EXPECT_EQ(AssetUtil::ToBefittingByte(size), text);
  EXPECT_EQ(AssetUtil::GetMD5FromFile("/missing"), "");
  // "lua" must be a whole folder name; as the end of "xlua" it doesn't count.
  EXPECT_TRUE(AssetUtil::IsEncryptAB("x/lua/y.ab") && !AssetUtil::IsEncryptAB("xlua/y.ab"));
  const std::string signature(Engine::BundleSignature);
  // The signature alone is not enough: at least four more bytes must follow.
  EXPECT_TRUE(AssetUtil::IsAB(*ToBytes(signature + "1234")) && !AssetUtil::IsAB(*ToBytes(signature + "123")));

  Engine::TestEngine engine;
  EXPECT_EQ(AsText(*AssetUtil::Decompress(AssetUtil::Compress(IO::MemoryStream(ToBytes("text"))))->ToArray()), "text");
  EXPECT_EQ(AssetUtil::Decompress(ToBytes("no gzip")), nullptr);
}

TEST(AssetUtilTest, AFailedMoveKeepsTheDestination) {
  Engine::TestEngine engine;
  const std::string kept = engine.Put("files/kept", "old");
  EXPECT_FALSE(AssetUtil::MoveFile(engine.Folder + "/missing", kept));
  EXPECT_EQ(LinesWith(engine.TakeFailures(), "MoveTempToReal error"), 1u);
  // Reading the whole folder also shows that the failed move left no temporary file beside the old
  // one.
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/files"), (Support::FileTree{{"kept", "old"}}));
  EXPECT_TRUE(AssetUtil::MoveFile(engine.Put("files/new", "new"), kept));
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/files"), (Support::FileTree{{"kept", "new"}}));

  Support::WriteTree(engine.Folder + "/from", {{"kept", "copied"}, {"a/b", "b"}, {"a/b.meta", ""}, {"c.bak", ""}});
  // ".bak" is left out because it is in the list, ".meta" although it is not. A file that exists
  // already is overwritten.
  AssetUtil::CopyFolder(engine.Folder + "/from", engine.Folder + "/files", std::vector{".bak"s}, false);
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/files"), (Support::FileTree{{"kept", "copied"}, {"a/b", "b"}}));
}

TEST(AssetUtilTest, TheResourceVersionIsTheNewestKnown) {
  Engine::TestEngine engine;
  AssetMgrBridge::Init("dev", true, "1.2.3");
  EXPECT_EQ(AssetUtil::GetResVersion(), "1.2.3");
  engine.Put("streaming/ab/version.json", "\xEF\xBB\xBF{\"Version\": \"packaged\"}");
  // A version file on disk has no effect until UpdateResVersion reads it.
  EXPECT_EQ(AssetUtil::GetResVersion(), "1.2.3");
  AssetUtil::UpdateResVersion();
  EXPECT_EQ(AssetUtil::GetResVersion(), "packaged");
  // The local file takes precedence over the packaged one. The field name is matched without
  // regard to case, a number is taken as text, and other fields are ignored.
  AssetUtil::Save2Local("version.json", ToBytes(R"({"version": 7, "other": []})"));
  AssetUtil::UpdateResVersion();
  EXPECT_EQ(AssetUtil::GetResVersion(), "7");
  AssetUtil::Save2Local("version.json", ToBytes("{"));
  // Caught by hand, because the message has to name the faulty file.
  try {
    AssetUtil::UpdateResVersion();
    ADD_FAILURE();
  } catch (const FormatError& error) {
    EXPECT_HOLDS(error.Message(), AssetConfig::localVersionPath());
  }
}

}  // namespace
}  // namespace AssetMgr
