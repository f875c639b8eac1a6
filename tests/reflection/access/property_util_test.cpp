/*
 * Tests the helpers that list, find, read, write, copy and collect members by their descriptions.
 * The first tests need only the types; the others share the graph of GraphTest, in which each unit
 * has its own power: 1 for the root, 2 for friendly, 3 and 4 for the children, 5 in the bag. A
 * text of these digits therefore shows which units a walk has met and in which order.
 */
#include "reflection/access/property_util.h"

#include <gtest/gtest.h>

#include "reflection/samples.h"

namespace QuarnCore::Reflection {
namespace {

using namespace Samples;

template <class List>
std::string Names(const List& members) {
  // A space follows the last name too, so the expected texts end in one.
  std::string names;
  for (const auto* member : members) names += std::string(member->Name) + " ";
  return names;
}

TEST(PropertyUtilTest, ListsMembersInTheirOrders) {
  const Type& hero = TypeOf<Hero>();
  EXPECT_EQ(Names(PropertyUtil::GetFields(hero, false)), "famous gold bag friendly hp name power children ");
  auto fields = PropertyUtil::GetFields(hero, true);
  // With true the static kMax joins the list, and the fields from hp to children come before those
  // from famous to friendly instead of after them.
  EXPECT_EQ(Names(fields), "kMax hp name power children famous gold bag friendly ");
  PropertyUtil::GetFields(TypeOf<Unit>(), fields, true);
  // The list already holds the fields of Unit, so appending them adds nothing and it stays at 9.
  EXPECT_EQ(fields.Count(), 9);
  EXPECT_EQ(Names(PropertyUtil::SortFields(fields)), "bag children famous friendly gold hp kMax name power ");

  ASSERT_EQ(PropertyUtil::GetProperties(hero).Count(), 1);
  EXPECT_EQ(PropertyUtil::GetProperties(hero)[0]->DeclaringType, &hero);
  EXPECT_EQ(Names(PropertyUtil::GetMethods(hero)), "Age SetSecret Sum ");
  EXPECT_EQ(PropertyUtil::GetField(hero, "kMax")->GetValue(nullptr), Any(9));
  EXPECT_EQ(PropertyUtil::GetField(hero, "KMAX"), nullptr);
}

TEST(PropertyUtilTest, FindsMarks) {
  const Type& hero = TypeOf<Hero>();
  const PropertyInfo& level = *PropertyUtil::GetProperty(hero, "Level");
  EXPECT_EQ(PropertyUtil::GetDesc(hero)->Desc, "a unit");
  // The mark that was found above is inherited; with false only marks of the type itself count.
  EXPECT_EQ(PropertyUtil::GetAttribute<DescAttribute>(hero, false), nullptr);
  EXPECT_EQ(PropertyUtil::GetDesc(level)->Desc, "rank");
  EXPECT_EQ(PropertyUtil::GetAttribute<DescAttribute>(level, false), nullptr);
  EXPECT_NE(PropertyUtil::GetAttributeByName(level, "DescAttribute"), nullptr);
  // A search by name needs the whole class name of the mark.
  EXPECT_EQ(PropertyUtil::GetAttributeByName(hero, "Desc"), nullptr);

  EXPECT_EQ(PropertyUtil::GetEnumDescriptionText(Mood::Calm), "quiet");
  // A value without a description falls back to its name, and one that the enum does not define to
  // its number.
  EXPECT_EQ(PropertyUtil::GetEnumDescriptionText(Mood::Angry), "Angry");
  EXPECT_EQ(PropertyUtil::GetEnumDescriptionText(static_cast<Mood>(5)), "5");
  EXPECT_EQ(PropertyUtil::GetEnumFromDescription(TypeOf<Mood>(), "somewhere"), Any(Mood::Lost));
  EXPECT_EQ(PropertyUtil::GetEnumFromDescription(TypeOf<Mood>(), "ANGRY"), Any(Mood::Angry));
  EXPECT_THROW(PropertyUtil::GetEnumFromDescription(TypeOf<Mood>(), "glad"), ArgumentError);
  EXPECT_EQ(PropertyUtil::GetEnumFromDescription<Mood>("quiet"), Mood::Calm);
  // The form that takes a type also accepts the name of a value, in any case; this form refuses
  // it.
  EXPECT_THROW(PropertyUtil::GetEnumFromDescription<Mood>("Angry"), Exception);
}

class GraphTest : public testing::Test {
 protected:
  static Ref<Unit> NewUnit(int32_t power) {
    auto unit = New<Unit>();
    unit->power = power;
    return unit;
  }
  void SetUp() override {
    root->power = 1;
    root->friendly = NewUnit(2);
    // The null between the children, like the text in the bag, checks that a walk steps over what
    // is no unit.
    root->children = New<ArrayList<Ref<Unit>>>(ArrayList<Ref<Unit>>{NewUnit(3), nullptr, NewUnit(4)});
    root->bag = New<HashMap<int32_t, Any>>();
    root->bag->Add(7, NewUnit(5));
    root->bag->Add(8, "text");
  }
  std::string Powers() const {
    ArrayList<Ref<Unit>> units;
    PropertyUtil::CollectFieldTypeValues(root, units);
    std::string powers;
    for (const auto& unit : units) powers += std::to_string(unit->power);
    return powers;
  }

  Ref<Hero> root = New<Hero>();
};

TEST_F(GraphTest, CollectsValuesByType) {
  // The root comes first, then its fields in their order: bag gives 5, friendly 2, children 3 and
  // 4.
  EXPECT_EQ(Powers(), "15234");
  root->children->Add((*root->children)[0]);  // a second way to the same unit
  // A unit that can be reached in two ways is listed twice, hence the second 3.
  EXPECT_EQ(Powers(), "152343");
  (*root->children)[0]->children = root->children;  // and back to its own list
  // A way back into a list that is still being walked adds nothing, so a ring does not keep the
  // walk going.
  EXPECT_EQ(Powers(), "152343");
  (*root->children)[0]->children = nullptr;

  // The unit with power 4; the chain of 100000 units is hung below it.
  Ref<Unit> last = (*root->children)[2];
  for (int i = 0; i < 100000; ++i) {  // logged, not followed to the end of the stack
    last->children = New<ArrayList<Ref<Unit>>>(ArrayList<Ref<Unit>>{NewUnit(0)});
    last = (*last->children)[0];
  }
  // Each unit adds one digit, so fewer than 2000 digits mean that the walk gave up long before the
  // end of the chain.
  EXPECT_LT(Powers().size(), 2000u);
  while (root->children) {  // unlinked one by one, for destructors nest too
    // The root's first list has several entries and the chain goes on at index 2; each later list
    // has just one. The exchange empties the unit's own list before the old one is released, so no
    // destructor finds a chain below it.
    Ref<Unit> next = root->children->Count() > 1 ? (*root->children)[2] : (*root->children)[0];
    root->children = std::exchange(next->children, nullptr);
  }
}

TEST_F(GraphTest, CollectsMarkedFieldsWithoutLookingInside) {
  std::string found;
  for (const auto& each : PropertyUtil::CollectFieldAttributeValues<Tag, int32_t>(root)) {
    found += std::to_string(each.FieldValue);
    // FieldOwner is the object from which the field was read, so the value can be written back in
    // place.
    each.Field->SetValue(each.FieldOwner.Address(), 0);
  }
  // The bag is walked before the root's own power, so 5 comes before 1.
  EXPECT_EQ(found, "5134");  // not 2, which lies in a marked field
  EXPECT_EQ(root->power, 0);
  // Without a value type the marked friendly counts too, beside the four numbers.
  EXPECT_EQ(PropertyUtil::CollectFieldAttributeValues<Tag>(root).Count(), 5);
}

TEST_F(GraphTest, ReportsEveryFieldUntilOneIsEnough) {
  std::string seen;
  PropertyUtil::CollectFieldValues(root, [&](const Any&, const FieldInfo* field, const Any& key, const Any&) {
    // For an entry of a map there is no field, and the key tells which entry it is. The result
    // true ends the walk through the current object.
    seen += field ? std::string(field->Name) + " " : std::to_string(key.As<int32_t>()) + " ";
    return field && field->Name == "hp";
  });
  // Each unit ends at hp, its neighbours are walked all the same.
  EXPECT_EQ(seen, "famous gold bag 7 hp 8 friendly hp hp ");
}

TEST_F(GraphTest, CopiesFieldsOfOneType) {
  auto copy = New<Hero>();
  copy->secret = 6;
  root->secret = 5;
  PropertyUtil::CopyFieldsTo(*root, *copy);
  EXPECT_EQ(copy->power, 1);
  // The copy shares the list with the root; the elements are not copied.
  EXPECT_EQ(copy->children, root->children);
  // The listed fields do not include secret, so the target keeps its own value.
  EXPECT_EQ(copy->secret, 6);
  root->power = 8;
  PropertyUtil::CopyFieldTo("power", root, copy);
  EXPECT_EQ(copy->power, 8);
  try {
    PropertyUtil::CopyFieldsTo(Any(root), Any(New<Unit>()));
    FAIL();
  } catch (const Exception& error) {
    EXPECT_EQ(error.Message(), "Type not same !!!");
  }
}

TEST_F(GraphTest, ReadsAndWritesMembersByName) {
  auto read = [&](const char* name) { return PropertyUtil::GetFieldOrPropertyOrMethodValue<int32_t>(root, name); };
  EXPECT_EQ(read("power"), 1);
  EXPECT_EQ(read("Level"), 2);
  EXPECT_EQ(read("Age"), 30);
  // Both this and an unknown name give 0 without an error, so a caller can not tell a miss from a
  // real 0.
  EXPECT_EQ(read("name"), 0);
  EXPECT_EQ(read("None"), 0);

  const MemberInfo* power = PropertyUtil::GetField(TypeOf<Hero>(), "power");
  PropertyUtil::SetMemberValue(power, root, 12);
  EXPECT_EQ(PropertyUtil::GetMemberValue(power, root), Any(12));
  // Level has no setter; writing to it is passed over and does not throw.
  PropertyUtil::SetMemberValue(PropertyUtil::GetProperty(TypeOf<Hero>(), "Level"), root, 12);
  EXPECT_EQ(PropertyUtil::GetMemberValue(nullptr, root), Any());
  EXPECT_THROW(PropertyUtil::GetMemberValue(power, New<Pit>()), InvalidCastError);
  EXPECT_THROW(PropertyUtil::SetMemberValue(power, root, "12"), InvalidCastError);
}

}  // namespace
}  // namespace QuarnCore::Reflection
