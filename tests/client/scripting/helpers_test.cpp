/*
 * Checks the number, text and file helpers offered to scripts, mostly at their edges.
 */
#include <gtest/gtest.h>

#include "client/scripting/lua_helper.h"
#include "client/scripting/util.h"
#include "client/texts/game_util.h"
#include "io/files/cfiles.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

TEST(ScriptHelpers, NumbersAndTexts) {
  const Engine::TestEngine engine;
  // Spaces are trimmed and the result wraps to 2^64 - 1.
  EXPECT_EQ(LuaHelper::SubUInt64Str("1", " 2 "), "18446744073709551615");
  // Joins two texts: "7" and, for the division by zero, "0".
  EXPECT_EQ(LuaHelper::ModUInt64Str("7", "-1") + LuaHelper::DivUInt64Str("7", "0"), "70");
  EXPECT_EQ(LuaHelper::SplitUInt(LuaHelper::MergeUInt(1, 2)), (std::array<uint32_t, 2>{1, 2}));
  // Ties go to the even digit: 0.125 gives 0.12, 0.375 gives 0.38.
  EXPECT_EQ(LuaHelper::DecimalDivUInt64Str("1", "8"), 0.12f);
  EXPECT_EQ(LuaHelper::DecimalDivUInt64Str("3", "8"), 0.38f);
  EXPECT_EQ(Util::Int(2.5) + Util::Long("40"), 42);
  EXPECT_EQ(Util::String2UTF8("a中\U0001F601"), "a%E4%B8%AD%F0%9F%98%81");
  // Characters outside ASCII are hashed as "?".
  EXPECT_EQ(GameUtil::MD5StringByString("a中"), Util::md5("a?"));
  EXPECT_EQ(GameUtil::RGB_To_ARGBString(0x0A0B0C), "ff0a0b0c");

  const auto taken = New<ArrayList<int32_t>>(ArrayList<int32_t>{1, 2, 2, 9});
  // The upper end is excluded, so 3 is the only free id; from 1 to 3 none is left.
  EXPECT_EQ(Util::RandomId(1, 4, taken), 3);
  EXPECT_THROW(Util::RandomId(1, 3, taken), ArgumentError);
}

TEST(ScriptHelpers, CapturesStayBelowThePersistentFolder) {
  const Engine::TestEngine engine;
  EXPECT_TRUE(LuaHelper::CaptureScreen("day/a.png", {0, 0, 8, 8}));
  EXPECT_TRUE(IO::CFiles::FileExists(engine.Folder + "/persistent/ScreenCapture/day/a.png"));
  EXPECT_THROW(LuaHelper::CapruerScreen("../a.png"), ArgumentError);
}

}  // namespace
}  // namespace QuarnCore::Client
