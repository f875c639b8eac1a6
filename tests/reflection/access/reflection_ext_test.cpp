/*
 * Tests the names of types in the form that source code uses, and the questions whether a type is
 * primitive data, a list or a map. The names are checked with a table that holds the type, its
 * short name and its full name.
 */
#include "reflection/access/reflection_ext.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/numbers/decimal.h"
#include "core/time/date_time.h"
#include "reflection/samples.h"

namespace QuarnCore {
namespace {

// The plus sign marks a nested type. The readable full name turns it into a dot, and the short
// name keeps only what follows it.
struct Inner {
  template <class D>
  static void Describe(D& d) {
    d.Struct("Test.Outer+Inner");
  }
};

TEST(ReflectionExtTest, ReadableNames) {
  using Map = HashMap<std::string, Ref<ArrayList<int32_t>>>;
  // Arrays keep the registry's spelling, so Int32[] does not become int[], and a list inside an
  // array keeps its `1.
  const std::tuple<const Type*, const char*, const char*> cases[] = {
      {&TypeOf<int32_t>(), "int", "int"},
      {&TypeOf<Any>(), "object", "object"},
      {&TypeOf<Decimal>(), "decimal", "decimal"},
      {&TypeOf<DateTime>(), "DateTime", "System.DateTime"},
      {&TypeOf<Map>(), "HashMap<string, ArrayList<int>>", "QuarnCore.HashMap<string, QuarnCore.ArrayList<int>>"},
      {&TypeOf<Inner>(), "Inner", "Test.Outer.Inner"},
      {&TypeOf<Array<int32_t>>(), "Int32[]", "System.Int32[]"},
      {&TypeOf<Array<Ref<ArrayList<int32_t>>>>(), "ArrayList`1[]", "QuarnCore.ArrayList`1[[System.Int32]][]"},
  };
  for (auto [type, name, fullName] : cases) {
    EXPECT_EQ(ReflectionExt::ToTypeDefineName(*type), name);
    EXPECT_EQ(ReflectionExt::ToTypeDefineFullName(*type), fullName);
  }
}

TEST(ReflectionExtTest, Tests) {
  for (const Type* type : {&TypeOf<Samples::Mood>(), &TypeOf<char16_t>(), &TypeOf<std::string>(), &TypeOf<TimeSpan>()})
    EXPECT_TRUE(ReflectionExt::IsPrimitiveData(*type));
  // Decimal is not primitive data, although it has a keyword for a name like int.
  for (const Type* type : {&TypeOf<Any>(), &TypeOf<Decimal>(), &TypeOf<Inner>(), &TypeOf<Array<int32_t>>()})
    EXPECT_FALSE(ReflectionExt::IsPrimitiveData(*type));

  // Both are filled by the calls below, so they are read only after a call that returned true.
  const Type *key, *value;
  EXPECT_TRUE(ReflectionExt::IsGenericList(TypeOf<ArrayList<float>>(), value));
  EXPECT_EQ(value, &TypeOf<float>());
  EXPECT_FALSE(ReflectionExt::IsGenericList(TypeOf<Array<float>>(), value));
  EXPECT_TRUE(ReflectionExt::IsGenericMap(TypeOf<HashMap<int32_t, Text>>(), key, value));
  // Text and std::string share one type record, so the map's value type compares equal.
  EXPECT_TRUE(key == &TypeOf<int32_t>() && value == &TypeOf<std::string>());
}

}  // namespace
}  // namespace QuarnCore
