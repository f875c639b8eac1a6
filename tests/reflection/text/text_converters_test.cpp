#include "reflection/text/text_converters.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/time/date_time.h"
#include "reflection/samples.h"

namespace QuarnCore {
namespace {

using Samples::Mood;

TEST(TextConvertersTest, Values) {
  const TextConverters converters;
  const std::pair<Any, const char*> cases[] = {
      {Any(-42), "-42"},
      {Any(UINT64_MAX), "18446744073709551615"},
      {Any(uint8_t{200}), "200"},
      {Any(u'A'), "65"},
      {Any(true), "True"},
      {Any(0.1f), "0.1"},
      {Any(1e20), "1E+20"},
      {Any("text"), "text"},
      {Any(Mood::Lost), "Lost"},
      {Any(TimeSpan(5)), "5"},
      {Any(DateTime(2020, 1, 2)), "20200102_000000_000"},
  };
  for (const auto& [value, text] : cases) {
    EXPECT_EQ(converters.Encode(TypeOf<Any>(), value), text);
    EXPECT_EQ(converters.Decode(*value.GetType(), text), value) << text;
  }
  EXPECT_EQ(converters.Encode(TypeOf<Any>(), Any(New<Array<uint8_t>>(2))), "0000");
  EXPECT_EQ(converters.Encode(TypeOf<Any>(), Any(New<ArrayList<int32_t>>())), "");
  EXPECT_EQ(converters.Encode(TypeOf<Mood>(), Any(static_cast<Mood>(99))), std::nullopt);
  EXPECT_THROW(converters.Encode(TypeOf<Any>(), Any()), NullReferenceError);
  EXPECT_EQ(converters.Decode(TypeOf<int32_t>(), " 42 "), Any(42));
  EXPECT_EQ(converters.Decode(TypeOf<Mood>(), "angry"), Any(Mood::Angry));
  const ITextConverter* converter = nullptr;
  EXPECT_FALSE(converters.TryGetConverter(TypeOf<ArrayList<int32_t>>(), converter));
}

TEST(TextConvertersTest, RefusesOtherForms) {
  const TextConverters converters;
  const std::pair<const Type*, const char*> cases[] = {
      {&TypeOf<int32_t>(), "42.5"}, {&TypeOf<uint8_t>(), "300"},    {&TypeOf<uint8_t>(), "-1"},
      {&TypeOf<bool>(), "0"},       {&TypeOf<char16_t>(), "65536"}, {&TypeOf<DateTime>(), "2020-01-02"},
      {&TypeOf<Mood>(), "Happy"},   {&TypeOf<double>(), "1e999"},   {&TypeOf<float>(), ""},
  };
  for (const auto& [type, text] : cases) EXPECT_THROW(converters.Decode(*type, text), Exception) << text;
}

}  // namespace
}  // namespace QuarnCore
