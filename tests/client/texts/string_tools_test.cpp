/*
 * Checks the text helpers on small inputs, chosen for the borders of each rule: empty matches,
 * missing groups, missing arguments and characters outside the basic plane.
 */
#include "client/texts/string_tools.h"

#include <gtest/gtest.h>

#include "core/errors.h"

namespace QuarnCore::Client::Tools {
namespace {

TEST(StringTools, MatchesSplitsAndReplaces) {
  EXPECT_EQ(StringTools::GetExName("归档.tar.gz"), "gz");
  EXPECT_EQ(StringTools::RemoveExName("归档.tar.gz"), "归档.tar");
  EXPECT_EQ(StringTools::RemoveExName("README"), "README");
  // The pattern already matches nothing at all before the "a", and such an empty first match
  // counts as none.
  EXPECT_EQ(StringTools::GetFirstMatch("ab", "b*"), std::nullopt);
  EXPECT_EQ(StringTools::GetAllMatchs("1国22", "[0-9]+"), (Texts{"1", "22"}));
  EXPECT_EQ(StringTools::GetAllMatchs("a", "b"), std::nullopt);
  // A separator in a capturing group is kept as a piece of its own, so ";" appears and "," does
  // not. The leading comma yields an empty first piece.
  EXPECT_EQ(StringTools::Split(",a;b", ",|(;)"), (Texts{"", "a", ";", "b"}));
  EXPECT_EQ(StringTools::Replace("a=1", "(.)=(.)", R"($2\$1$$ $7$)"), R"(1\a$ $7$)");
  EXPECT_EQ(StringTools::RemoveReturn("a\r\nb\n"), "ab");
  EXPECT_EQ(StringTools::RemoveReturn(""), std::nullopt);
  EXPECT_THROW(StringTools::Split("a", "("), ArgumentError);
}

TEST(StringTools, FormatsOnlyAsManyNumbersAsThereArePlaceholders) {
  const TextArg args[] = {"{0}", 7};
  // An inserted "{0}" is not formatted again. One placeholder admits one argument, which is why
  // "{1}" alone stays as it is.
  EXPECT_EQ(StringTools::Format("{0}-{1}-{0}", args), "{0}-7-{0}");
  EXPECT_EQ(StringTools::Format("{1}", args), "{1}");
}

TEST(StringTools, ReadsAndPrintsNumbers) {
  const std::tuple<const char*, const char*, bool> versions[] = {
      {"1.2.10", "1.2.9", true}, {"1.2", "1.2.0", false}, {"1.3", "1.10", false}, {"1", "", true}};
  for (const auto& [remote, local, needed] : versions)
    EXPECT_EQ(StringTools::isNeedUpdata(remote, local), needed) << local;
  EXPECT_THROW(StringTools::isNeedUpdata("1.x", "1.0"), FormatError);
  for (const char* number : {"-12", "3.5", "3."}) EXPECT_TRUE(StringTools::IsNumber(number)) << number;
  for (const char* other : {".5", "1e3", "+1", ""}) EXPECT_FALSE(StringTools::IsNumber(other)) << other;
  // 1152 / 1024 is 1.125, which pins the rounding of a half upwards.
  for (const auto& [size, text] : {std::pair(1023, "1023b"), {1536, "1.50kb"}, {1152, "1.13kb"}, {1048576, "1.00mb"}}) {
    EXPECT_EQ(StringTools::GetSizeStr(size), text);
  }
  EXPECT_EQ(StringTools::String2Unicode("国"), 0x56FD);
  EXPECT_EQ(StringTools::String2Unicodes("a😀"), (std::vector<int32_t>{'a', 0xD83D, 0xDE00}));
}

}  // namespace
}  // namespace QuarnCore::Client::Tools
