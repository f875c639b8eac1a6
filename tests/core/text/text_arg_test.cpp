#include "core/text/text_arg.h"

#include <gtest/gtest.h>

#include <limits>

namespace QuarnCore {
namespace {

enum class Colour : std::uint8_t { Red = 3 };
struct Named {
  std::string ToString() const { return "named"; }
};

TEST(TextArg, GivesTheTextFormOfItsValue) {
  const auto named = std::make_shared<Named>();
  const std::pair<TextArg, const char*> cases[] = {
      {"text", "text"},
      {static_cast<const char*>(nullptr), ""},
      {false, "False"},
      {'c', "c"},
      {std::numeric_limits<std::int64_t>::min(), "-9223372036854775808"},
      {std::numeric_limits<std::uint64_t>::max(), "18446744073709551615"},
      {Colour::Red, "3"},
      {0.1f, "0.1"},
      {16777216.0f, "1.677722E+07"},
      {1.0 / 3, "0.333333333333333"},
      {-0.0, "0"},
      {-std::numeric_limits<double>::infinity(), "-Infinity"},
      {named, "named"},
      {std::shared_ptr<Named>(), ""},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(value.ToString(), text);
}

}  // namespace
}  // namespace QuarnCore
