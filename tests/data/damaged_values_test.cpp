/*
 * Feeds damaged copies of valid data to two readers, the binary one for dynamic values and the
 * typed JSON one. Each test encodes the value from Mixed, and ReadDamaged alters the bytes many
 * times and counts how many inputs were refused.
 */
#include <gtest/gtest.h>

#include "data/union_value/union_value_containers.h"
#include "data/union_value/union_value_serializer.h"
#include "io/helpers.h"
#include "io/json/json_parser.h"
#include "support/io/damage.h"

namespace QuarnCore {
namespace {

// Only errors of the system may come out; any other, such as a lack of memory, fails the test.
template <class Read>
void ReadDamaged(std::span<const uint8_t> sound, const Read& read) {
  // The fixed seed yields the same sequence of damage in each run, so a failure can be repeated.
  std::mt19937 random(99);
  const int64_t inputs = IO::DamagedInputCount(2000);
  int64_t refused = 0;
  for (int64_t i = 0; i < inputs; ++i) {
    refused += !IO::FailureOf([&] { read(IO::Damaged({sound.begin(), sound.end()}, random)); }).empty();
  }
  // More than a tenth must be refused, which shows that the damage reaches the reader, and at
  // least one input must still be read.
  EXPECT_GT(refused, inputs / 10);
  EXPECT_LT(refused, inputs);
}

Any Mixed() {
  // The value nests a map in a list and mixes a typed array, non-ASCII text and plain numbers, so
  // damage can strike many kinds of encoding.
  const auto map = New<HashMap<std::string, Any>>();
  map->Put("numbers", New<Array<int32_t>>(Array<int32_t>{1, 2, 3}));
  map->Put("text", "剑士");
  return New<ArrayList<Any>>(ArrayList<Any>{int64_t{5}, 1.5, true, map});
}

TEST(DamagedValues, DynamicValuesEndWellOrWithAnError) {
  IO::Wires sound;
  UnionValueSerializer::WriteToStream(sound.output, UnionValueSerializer::Serialize(Mixed()));
  ReadDamaged(sound.buffer.Bytes(), [](const std::vector<uint8_t>& bytes) {
    IO::Wires wires;
    wires.buffer.Write(bytes);
    UnionValueSerializer::ReadFromStream(wires.Rewound());
  });
}

TEST(DamagedValues, TypedJsonEndsWellOrWithAnError) {
  Json::JsonParser parser;
  const std::string text = parser.EncodeObject(Mixed(), nullptr);
  ReadDamaged(std::vector<uint8_t>(text.begin(), text.end()), [&](const std::vector<uint8_t>& bytes) {
    parser.DecodeObject(std::string(bytes.begin(), bytes.end()), &TypeOf<Any>());
  });
}

}  // namespace
}  // namespace QuarnCore
