/*
 * Tests how random values are made from the descriptions of types: how deep a class is followed
 * that holds its own kind, how long containers become, and which types give nothing. Every test
 * seeds its own generator, so its result repeats. Link, Chain and Particular are described here
 * for this purpose.
 */
#include "reflection/access/random_values.h"

#include <gtest/gtest.h>

#include <set>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/numbers/decimal.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Test::Drawn {

namespace {

// Abstract, so a value for a field of this type has to be an object of a derived class; the module
// below offers Chain.
struct Link : Object {
  QUARN_DESCRIBED(Link);
};

struct Chain : Link {
  Text name;
  char16_t digit = 0;
  Ref<HashMap<int32_t, float>> weights;
  Ref<Link> next;
  QUARN_DESCRIBED(Chain);
};

struct Particular : Object {
  // This takes away the default constructor and is not described itself, so no object can be made
  // from the description.
  explicit Particular(int) {}
  QUARN_DESCRIBED(Particular);
};

QUARN_DESCRIBE(Link) {
  d.Class("Drawn.Link", Base<Object>, Mark::Abstract);
}
QUARN_DESCRIBE(Particular) {
  d.Class("Drawn.Particular", Base<Object>);
}
QUARN_DESCRIBE(Chain) {
  d.Class("Drawn.Chain", Base<Link>);
  QUARN_FIELD(name);
  QUARN_FIELD(digit);
  QUARN_FIELD(weights);
  QUARN_FIELD(next);
}

TEST(RandomValuesTest, AClassThatHoldsItsOwnKindEndsAtTheDepthLimit) {
  // Static, because the registry still refers to the module after the test.
  static const Module module{"Drawn", {&TypeOf<Link>, &TypeOf<Chain>}};
  Reflection::ReflectionUtil::RegistAssembly(module);
  PseudoRandom random(1);
  const auto first = New<Chain>();
  EXPECT_EQ(FillRandomValue(random, first, 2, 2), Any(first));
  int32_t length = 0;
  for (auto link = first; link; link = Cast<Chain>(link->next), ++length) {
    EXPECT_EQ(link->name.value().find_first_not_of("0123456789"), std::string::npos);
    EXPECT_TRUE(link->digit >= u'0' && link->digit <= u'9');
    EXPECT_EQ(link->weights->Count(), 2);
  }
  // The count includes the object that was passed in.
  EXPECT_EQ(length, RandomValues::kDepthLimit);
}

TEST(RandomValuesTest, LengthsAndWhatCanNotBeMade) {
  PseudoRandom random(2);
  EXPECT_EQ(GetRandomValue<Ref<Array<uint8_t>>>(random, 3, 1)->Length(), 3);
  EXPECT_EQ(GetRandomValue<Ref<ArrayList<Text>>>(random, 2, 2)->Count(), 2);
  // Gives null here and not an empty list.
  EXPECT_EQ(GetRandomValue<Ref<ArrayList<Text>>>(random, -3, 0), nullptr);
  EXPECT_TRUE(GetRandomValue(random, TypeOf<Decimal>(), 0, 1).IsNull());
  EXPECT_TRUE(GetRandomValue(random, TypeOf<Particular>(), 0, 1).IsNull());
  EXPECT_TRUE(FillRandomValue(random, nullptr, 0, 1).IsNull());
}

TEST(RandomValuesTest, AnyObjectIsOneOfEighteenKinds) {
  PseudoRandom random(3);
  std::set<const Type*> kinds;
  // With 500 draws an even choice among 18 kinds meets each about 28 times. An empty value would
  // count as a kind as well, for its type is a null pointer.
  for (int i = 0; i < 500; ++i) kinds.insert(GetRandomValue(random, TypeOf<Any>(), 1, 2).GetType());
  EXPECT_EQ(kinds.size(), 18u);
}

}  // namespace

}  // namespace QuarnCore::Test::Drawn
