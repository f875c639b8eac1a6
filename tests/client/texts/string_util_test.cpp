/*
 * Checks version comparison, formatting and searching in texts, including what is logged when a
 * text is null.
 */
#include "client/texts/string_util.h"

#include <gtest/gtest.h>

#include "client/adapter/log/game_log.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

using Engine::LogKind;
using Engine::Texts;

TEST(StringUtilTest, ComparesVersions) {
  // Parts are compared as numbers and empty parts are skipped, so "1..2" equals "1.2". "2.x" does
  // not throw, because 2 against 1 decides before the "x" is read.
  const std::tuple<Text, Text, int> cases[] = {
      {"1.10.0", "1.9.9", 1}, {"1.2", "1.2.0", -1},   {"1..2", "1.2", 0},
      {"", "1", 0},           {"1", std::nullopt, 0}, {"2.x", "1.0", 1},
  };
  for (const auto& [a, b, order] : cases) EXPECT_EQ(StringUtil::CompareVersion(a, b), order) << *a;
  EXPECT_THROW(StringUtil::CompareVersion("1a", "1"), FormatError);
}

TEST(StringUtilTest, AnArgumentsTextMayFormatToo) {
  struct Nested {
    // This runs while the outer Format is still at work, so formatting must not share a buffer
    // between nested calls. The null adds nothing: "5" and "<5>" are joined.
    std::string ToString() const {
      const TextArg args[] = {std::nullopt, 5};
      return StringUtil::Concat(args) + StringUtil::Format("<{1}>", args);
    }
  } nested;
  const TextArg args[] = {"a", nested};
  EXPECT_EQ(StringUtil::Format("{0}-{1}-{0}", args), "a-5<5>-a");
  EXPECT_EQ(StringUtil::Concat(args), "a5<5>");
}

TEST(StringUtilTest, SearchesByUnitsAndLogsMissingTexts) {
  Engine::TestEngine engine;
  GameLog::Init(ELogLevel::All, false);
  // The emoji takes two UTF-16 units, which puts "é" at 2 and "É" at 3.
  EXPECT_EQ(StringUtil::MIndexOf("😀éÉ", "É", true), 2);
  EXPECT_EQ(StringUtil::MLastIndexOf("😀éÉ", "é", true), 3);
  EXPECT_TRUE(StringUtil::MEndWith("aB", "b", true) && !StringUtil::MEndWith("aB", "b") &&
              StringUtil::MStartWith("", ""));
  // Two pairs of backslash and zero are removed in one pass. The pair that comes together through
  // this is left.
  EXPECT_EQ(StringUtil::TrimString(R"(a\0\\00)"), R"(a\0)");
  EXPECT_FALSE(StringUtil::MEquals(std::nullopt, std::nullopt) || StringUtil::MStartWith("a", std::nullopt));
  EXPECT_EQ(StringUtil::MIndexOf("a", ""), -1);
  EXPECT_EQ(engine.TakeLog(LogKind::Warning), Texts{"cannot compare string which is null"});
  EXPECT_EQ(engine.TakeFailures(), (Texts{"cannot compare string which is null", "cannot find index which is null"}));
}

}  // namespace
}  // namespace QuarnCore::Client
