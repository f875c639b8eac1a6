/*
 * Pins down the behaviour of UnionValue, which holds a null, a number, text, enum, time, binary,
 * map, array or foreign object, and of the array class behind it. The tests go from identity and
 * kind through texts, conversions and comparison to element access and the change between maps and
 * arrays. MapOf and Elements build and print containers for the later tests. Many expectations
 * mark a border where a near neighbour behaves differently, such as null and false or a hole and
 * the end.
 */
#include "data/union_value/union_value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "core/numbers/decimal.h"
#include "core/time/date_time.h"
#include "data/samples.h"
#include "data/union_value/union_value_containers.h"

namespace QuarnCore {
namespace {

using Samples::Element;
using Value = UnionValue;

// Entries are set in the order given, which matters to DeepEquals below.
Value MapOf(std::initializer_list<std::pair<Value, Value>> entries) {
  Value map = Value::NewMap();
  for (const auto& [key, value] : entries) map.SetElement(key, value);
  return map;
}

// "1,null,x" for an array.
std::string Elements(const Value& array) {
  std::string text;
  // The comma is left out before index 0, so the keys must arrive as integers counted from zero.
  array.ForEachElement(
      [&](const Value& key, const Value& value) { text += (key == Value(0) ? "" : ",") + value.ToString(); });
  return array.IsArray() ? text : "no array";
}

TEST(UnionValueTest, ContentKeepsItsKind) {
  EXPECT_EQ(Value(5), Value(int64_t{5}));
  EXPECT_EQ(Value(5).GetHashCode(), Value::Create(Value::PrimitiveData(5)).GetHashCode());
  // Equality looks at the stored type: 5 as a 64-bit integer, as a boxed int and as a double are
  // three different values. The description counts as well, so a described null is not Null.
  EXPECT_FALSE(Value(5) == Value::Create(Any(5)));
  EXPECT_FALSE(Value(5) == Value(5.0));
  EXPECT_FALSE(Value::Null == Value(Any(), "described"));
  EXPECT_EQ(Value(Any(1), "a"), Value(Any(1), "a"));
  EXPECT_EQ(Value(Any(1), "a").GetHashCode(), Value(Any(1), "a").GetHashCode());
  const Value map = MapOf({{5, "five"}, {Value::Null, "none"}, {"n", Value::Null}});
  EXPECT_EQ(map[5], "five");
  EXPECT_EQ(map[Value::Null], "none");
  // Keys follow the same equality, so neither 5.0 nor "5" finds the entry of 5.
  EXPECT_TRUE(map[5.0].IsNull() && map["5"].IsNull());
  // A key set to null does not count as contained.
  EXPECT_FALSE(map.ContainsKey("n"));

  const struct {
    Value value;
    Value::InnerType kind;
  } cases[] = {{Value(), Value::InnerType::Null},
               {true, Value::InnerType::Boolean},
               {1, Value::InnerType::Integer},
               {1.5f, Value::InnerType::Float},
               {"a", Value::InnerType::String},
               {Element::Ice, Value::InnerType::Enum},
               {DateTime(), Value::InnerType::DateTime},
               {TimeSpan(), Value::InnerType::TimeSpan},
               {New<Array<uint8_t>>(2), Value::InnerType::Binary},
               {Value::NewMap(), Value::InnerType::UnionValueMap},
               {Value::NewArray(), Value::InnerType::UnionValueArray},
               {Value::Create(Any(New<Samples::Skill>())), Value::InnerType::External},
               {Value::Create(Any(Decimal(1))), Value::InnerType::External}};
  for (const auto& [value, kind] : cases) EXPECT_EQ(value.InnerTypeCode(), kind) << value.ToString();
  // A boxed UTF-16 character has no kind and throws, although it can be printed.
  EXPECT_THROW(Value::Create(Any(u'a')).InnerTypeCode(), Exception);
  // ToUnionValue gives null for an object, where Create holds it as External.
  EXPECT_TRUE(Value::ToUnionValue(Any(New<Samples::Skill>())).IsNull());
}

TEST(UnionValueTest, Texts) {
  // Floats print in their shortest form, without the digits that widening 0.1f would add. Enum
  // bits are joined by name, 6 being 2 + 4, and an unknown bit stays a number. 26 hours and
  // 35,000,000 ticks are 1 day, 2 hours and 3.5 seconds.
  const std::pair<Value, const char*> cases[] = {
      {Value(), "null"},
      {-12, "-12"},
      {true, "True"},
      {0.1, "0.1"},
      {1e20, "1E+20"},
      {Value::Create(Any(0.1f)), "0.1"},
      {Value::Create(Any(uint64_t(-1))), "18446744073709551615"},
      {Element::Ice, "Ice"},
      {Element(6), "Ice, Storm"},
      {Element(8), "8"},
      {TimeSpan(TimeSpan::TicksPerHour * 26 + 35'000'000), "1.02:00:03.5000000"},
      {Value::Create(Any(u'ü')), "ü"},
      {Value::Create(Any(Decimal(2.5))), "2.5"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(value.ToString(), text);
}

TEST(UnionValueTest, Conversions) {
  // Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
  EXPECT_EQ(Value(2.5).ToInt64(), 2);
  EXPECT_EQ(Value(3.5).ToInt64(), 4);
  EXPECT_EQ(Value(" -12 ").ToInt64(), -12);
  // ToInt32 keeps the low 32 bits, so 2^32 + 7 gives 7 without an error.
  EXPECT_EQ(Value((int64_t{1} << 32) + 7).ToInt32(), 7);
  // 2^53 + 1 is the first whole number a double cannot hold; passing through one would lose the 1.
  EXPECT_EQ(Value((int64_t{1} << 53) + 1).ToUInt64(), (uint64_t{1} << 53) + 1);
  EXPECT_EQ(Value(-1).ToUInt64(), UINT64_MAX);
  EXPECT_EQ(Value(1e19).ToUInt64(), 9999999980506447872u);
  EXPECT_EQ(Value("1,000.5").ToDouble(), 1000.5);
  EXPECT_EQ(Value(Element::Ice).ToDouble(), 2);
  EXPECT_EQ(Value(1).ToDateTime(), DateTime());
  // Hour is given while minute and second are missing and count as 0. An empty map, tested below,
  // is an error.
  EXPECT_EQ(MapOf({{"Year", 2020}, {"Month", 2}, {"Day", 29}, {"Hour", 5}}).ToDateTime(),
            DateTime(2020, 2, 29, 5, 0, 0));
  EXPECT_EQ(Value().ToInt32(), 0);
  EXPECT_EQ(Value().ToBinary(), nullptr);

  // Text must be a whole number for an integer target; unlike the number 2.5 it is not rounded.
  EXPECT_THROW(Value("1.5").ToInt64(), FormatError);
  EXPECT_THROW(Value("0x10").ToDouble(), FormatError);
  EXPECT_THROW(Value("99999999999999999999").ToInt64(), OverflowError);
  EXPECT_THROW(Value("1e999").ToDouble(), OverflowError);
  // 1e99 fits a double but not a float, so the range is checked against the target type.
  EXPECT_THROW(Value("1e99").ToSingle(), OverflowError);
  EXPECT_THROW(Value(std::nan("")).ToInt64(), OverflowError);
  EXPECT_THROW(Value::Create(Any(UINT64_MAX)).ToInt64(), OverflowError);
  EXPECT_THROW(Value(1).ToBoolean(), InvalidCastError);
  // Null gives 0 as a number but has no truth value, and its error differs from the one for a
  // number.
  EXPECT_THROW(Value().ToBoolean(), InvalidOperationError);
  EXPECT_THROW(Value(DateTime()).ToInt64(), InvalidCastError);
  EXPECT_THROW(Value::NewMap().ToDateTime(), ArgumentError);

  // The description names the enum type that the text belongs to: Fire and Ice give 1 + 2 = 3.
  // Names are case-sensitive, and without a type name the text cannot be converted.
  EXPECT_EQ(Value(Any("Fire,Ice"), "Samples.Element").ToEnum(), Any(Element(3)));
  EXPECT_THROW(Value(Any("fire"), "Samples.Element").ToEnum(), ArgumentError);
  EXPECT_THROW(Value(Any("Fire"), "Samples.Nothing").ToEnum(), ArgumentError);
  EXPECT_THROW(Value("Fire").ToEnum(), InvalidCastError);
  const Value decimal = Value::Create(Any(Decimal(2.5)));
  // A decimal counts as an integer even with a fraction, yet is not native.
  EXPECT_TRUE(decimal.IsInteger() && !decimal.IsNative());
  EXPECT_EQ(decimal.ToInt64(), 2);
  EXPECT_EQ(decimal.ToUInt64(), 2u);
  EXPECT_EQ(decimal.ToDouble(), 2.5);
  EXPECT_EQ(decimal.CompareTo(Value(3)), -1);
  EXPECT_EQ(Value("7").ToType(&TypeOf<Decimal>()), Any(Decimal(7)));
  EXPECT_EQ(Value("Ice").ToType(&TypeOf<Element>()), Any(Element::Ice));
  EXPECT_EQ(Value(5).ToType(&TypeOf<int16_t>()), Any(int16_t{5}));
  EXPECT_THROW(Value(5).ToType(nullptr), ArgumentNullError);
}

TEST(UnionValueTest, Comparing) {
  EXPECT_EQ(Value(1).CompareTo(Value(true)), 0);
  // Two texts compare character by character, so "10" comes before "9". A number against text is
  // compared as text too: "2" comes after "10".
  EXPECT_LT(Value("10").CompareTo(Value("9")), 0);
  EXPECT_GT(Value(2).CompareTo(Value("10")), 0);
  // NaN gets a fixed place below the other numbers and equals itself, unlike in plain
  // floating-point comparison.
  EXPECT_LT(Value(std::nan("")).CompareTo(Value(-1e300)), 0);
  EXPECT_EQ(Value(std::nan("")).CompareTo(Value(std::nan(""))), 0);
  // The order is by UTF-16 units: U+10000 starts with the surrogate D800, which is below FFFF,
  // although its code point is higher.
  EXPECT_LT(Value("\U00010000").CompareTo(Value("\uFFFF")), 0);
  EXPECT_EQ(Value(1).CompareTo(Any()), -1);

  const Value ab = MapOf({{"a", 1}, {"b", MapOf({{"c", 2}})}});
  EXPECT_TRUE(ab.DeepEquals(MapOf({{"a", 1}, {"b", MapOf({{"c", 2}})}})));
  // The same entries in another order are not deeply equal.
  EXPECT_FALSE(ab.DeepEquals(MapOf({{"b", MapOf({{"c", 2}})}, {"a", 1}})));
  // Plain equality of maps does not look at their entries; two maps built alike differ.
  EXPECT_FALSE(ab == MapOf({{"a", 1}, {"b", MapOf({{"c", 2}})}}));
  Value ring = Value::NewMap(), other = Value::NewMap();
  ring.SetElement("self", ring);
  other.SetElement("self", other);
  // A ring compared with itself is equal, but two separate rings would be followed without end, so
  // that throws.
  EXPECT_TRUE(ring.DeepEquals(ring));
  EXPECT_THROW(ring.DeepEquals(other), InvalidOperationError);
  // Overwrites the entries that make the maps hold themselves.
  ring.SetElement("self", 0);
  other.SetElement("self", 0);
}

TEST(UnionValueTest, Elements) {
  Value array = Value::NewArray();
  array.SetElement(3, "x");
  // Setting index 3 in an empty array fills 0 to 2 with nulls.
  EXPECT_EQ(Elements(array), "null,null,null,x");
  array.SetElement(1, "y");
  // Text is no index and is ignored. So is 2^32, which would hit index 0 if it were cut to 32
  // bits.
  array.SetElement("1", "z");
  array.SetElement(int64_t{1} << 32, "far");
  EXPECT_EQ(Elements(array), "null,y,null,x");
  EXPECT_EQ(array.GetElement(1.0, "default"), "default");
  EXPECT_EQ(array.GetElement(4, "default"), "default");
  // An index past the end gives the default, but a negative one throws.
  EXPECT_THROW(array[-1], ArgumentOutOfRangeError);
  EXPECT_TRUE(array.ContainsValue("y"));
  // The keys start at 1, so "y" at index 1 gets the key 2.
  EXPECT_EQ(array.TryArrayToMap(1)[2], "y");

  Value map = MapOf({{1, 1}});
  // Changing an ordinary map during the walk throws; the concurrent map below allows it.
  EXPECT_THROW(map.ForEachElement([&](const Value&, const Value&) { map.SetElement(2, 2); }), InvalidOperationError);
  Value shared = Value::NewConcurrentMap();
  shared.SetElement(1, 1);
  shared.ForEachElement([&](const Value&, const Value&) { shared.SetElement(2, 2); });
  EXPECT_EQ(shared.ElementCount(), 2);
}

TEST(UnionValueTest, MapsBecomeArrays) {
  // The second column is the strict result, the third the forced one. Strict needs keys that run
  // from 1 without a gap, in whatever order. Forced drops keys it cannot use, such as 0, 70000,
  // 1.5, text or 2^32 + 2, and fills holes with null: 1 and 3 give "a,null,c".
  const struct {
    Value map;
    const char* array;
    const char* forced;
  } cases[] = {
      {MapOf({}), "", ""},
      {MapOf({{1, "a"}, {2, "b"}}), "a,b", "a,b"},
      {MapOf({{2, "b"}, {1, "a"}}), "a,b", "a,b"},
      {MapOf({{1, "a"}, {3, "c"}}), "no array", "a,null,c"},
      {MapOf({{3, "c"}, {1, "a"}, {0, "below"}, {70000, "above"}, {"k", "text"}}), "no array", "a,null,c"},
      {MapOf({{1, "a"}, {(int64_t{1} << 32) + 2, "far"}}), "no array", "a"},
      {MapOf({{1, "a"}, {2, Value::Null}}), "a", "a"},
      {MapOf({{1, "a"}, {1.5, "b"}}), "no array", "a"},
      {1, "no array", "no array"},
  };
  for (const auto& [map, array, forced] : cases) {
    EXPECT_EQ(Elements(map.TryMapToArray(false, 1, true)), array);
    EXPECT_EQ(Elements(map.TryMapToArray(true, 1, true)), forced);
  }
  // With the last argument false a null entry is kept; with true, above, the null at key 2 was
  // left out.
  EXPECT_EQ(Elements(MapOf({{0, Value::Null}}).TryMapToArray(false, 0, false)), "null");
}

TEST(UnionValueTest, WholeFloatsBecomeIntegers) {
  const double infinity = std::numeric_limits<double>::infinity();
  Value integer;
  // A tiny excess over a whole number is accepted, but 2.999999 just below one is not, and neither
  // is 3e9, which exceeds 32 bits.
  EXPECT_TRUE(Value(3.000001).TryFloatToInt(integer));
  EXPECT_EQ(integer, Value(3));
  for (const Value& value : {Value(2.5), Value(2.999999), Value(3e9), Value(infinity), Value("3"), Value(3)}) {
    EXPECT_FALSE(value.TryFloatToInt(integer)) << value.ToString();
    // A failed call sets the result to null, so the 3 from the success above must be gone.
    EXPECT_TRUE(integer.IsNull());
  }
  // NaN throws, whereas infinity merely fails.
  EXPECT_THROW(Value(std::nan("")).TryFloatToInt(integer), OverflowError);
}

TEST(UnionValueTest, ArraysGrowAndShrink) {
  UnionValueArray array;
  EXPECT_EQ(array.Capacity(), 4);
  // The capacity does not fall below 4, even when 0 is asked for.
  array.SetCapacity(0);
  EXPECT_EQ(array.Capacity(), 4);
  for (int32_t i = 0; i < 5; ++i) EXPECT_EQ(array.Add(i), i);
  // The fifth element doubles the store from 4 to 8.
  EXPECT_EQ(array.Capacity(), 8);
  array.RemoveAt(0);
  EXPECT_EQ(array[0], Value(1));
  // Four elements remain, so index 4 is past the end: reading it gives null, but writing throws. A
  // capacity of 3 would be less than the count.
  EXPECT_TRUE(array[4].IsNull());
  EXPECT_THROW(array.Set(4, 0), ArgumentOutOfRangeError);
  EXPECT_THROW(array.SetCapacity(3), ArgumentOutOfRangeError);
  array.Clear();
  EXPECT_EQ(array.Count(), 0);

  const auto store = New<Array<Value>>(2);
  // An array built over a given store counts its slots as elements, empty ones included.
  EXPECT_EQ(UnionValueArray(store).Count(), 2);
}

}  // namespace
}  // namespace QuarnCore
