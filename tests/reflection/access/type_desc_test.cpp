#include "reflection/access/type_desc.h"

#include <gtest/gtest.h>

#include "reflection/access/fields_map.h"
#include "reflection/access/property_util.h"
#include "reflection/samples.h"

namespace QuarnCore::Reflection {
namespace {

using namespace Samples;

class TypeDescTest : public testing::Test {
 protected:
  void SetUp() override { ReflectionUtil::RegistAssembly(SampleTypes()); }
};

TEST_F(TypeDescTest, AttributeForms) {
  constexpr DescAttribute none, plain("a"), shown("a", true), grouped("a", "b"), full("a", "b", false, "c");
  EXPECT_EQ(none.Detail, "");
  EXPECT_TRUE(plain.Desc == "a" && plain.Category.empty() && plain.Editable && !plain.Detail);
  EXPECT_TRUE(shown.Category.empty() && shown.Editable);
  EXPECT_EQ(grouped.Category, "b");
  EXPECT_TRUE(!full.Editable && full.Detail == "c");
  EXPECT_EQ(OptionalValueAttribute(1, "x").Values()[1], Any("x"));
}

TEST_F(TypeDescTest, DescribedTypesByCategory) {
  std::string names;
  for (const auto& each : ReflectionUtil::GetNoneVirtualSubDescTypes(TypeOf<Any>(), SampleTypes(), true)) {
    names += each.ToString() + "/" + std::string(each.DataType->Name()) + " ";
  }
  EXPECT_EQ(names, "a pit/Pit a pit/Abyss a unit/Hero a unit/Unit ");
  EXPECT_EQ(TypeDescAttribute(TypeOf<Net>()).ToString(), "Net");

  const Catgorys& traps = Catgorys::GetCatgory(TypeOf<Trap>());
  EXPECT_EQ(&traps, &Catgorys::GetCatgory(TypeOf<Trap>()));
  EXPECT_EQ(traps.CatgoryNames(), ArrayList<std::string>{"traps"});
  ASSERT_EQ(traps.GetCatgoryTypes("traps")->Count(), 2);
  EXPECT_EQ(traps.GetCatgoryTypes("none"), nullptr);
  EXPECT_EQ(traps.GetTypeDescAttribute(TypeOf<Abyss>())->DataType, &TypeOf<Abyss>());
  EXPECT_EQ(traps.GetTypeDescAttribute(TypeOf<Hero>()), nullptr);
  EXPECT_EQ(traps.GetTypeDescAttribute(TypeOf<Net>()), nullptr);
}

TEST_F(TypeDescTest, ListElementsAndDependencies) {
  using Types = ArrayList<const Type*>;
  EXPECT_EQ(PropertyUtil::GetListDesc(*PropertyUtil::GetField(TypeOf<Unit>(), "children"))->ElementTypes(),
            Types{&TypeOf<Unit>()});
  const Types traps{&TypeOf<Pit>(), &TypeOf<Net>(), &TypeOf<Abyss>()};
  EXPECT_EQ(ListAttribute(QuarnCore::Types<Trap>).ElementTypes(), traps);
  EXPECT_THROW(ListAttribute(QuarnCore::Types<Net, Trap>).ElementTypes(), DuplicateKeyError);

  auto hero = New<Hero>();
  const FieldInfo& gold = *PropertyUtil::GetField(TypeOf<Hero>(), "gold");
  EXPECT_FALSE(DependOnPropertyAttribute::IsDepend(gold, hero));
  hero->famous = true;
  EXPECT_TRUE(DependOnPropertyAttribute::IsDepend(gold, hero));
  EXPECT_TRUE(DependOnPropertyAttribute::IsDepend(*PropertyUtil::GetField(TypeOf<Hero>(), "hp"), hero));
}

TEST_F(TypeDescTest, FieldsMapTakesMembersOfItsTypes) {
  auto hero = New<Hero>();
  auto map = New<FieldsMap>(TypeOf<Hero>(), TypeOf<int32_t>());
  std::string names;
  for (const auto& each : map->Fields()) names += std::string(each->Name()) + " ";
  EXPECT_EQ(names, "Age hp Level power ");
  EXPECT_EQ(map->GetFieldDesc("hp")->ToString(), "Unit -> hp;  - health");
  EXPECT_EQ(map->GetFieldDesc("Age")->ToString(), "Hero -> Age(); ");

  map->SetValue(hero, "hp", 77);
  EXPECT_EQ(map->GetValueAs<int32_t>(hero, "hp"), 77);
  EXPECT_EQ(map->GetValue(hero, "Age"), Any(30));
  EXPECT_TRUE(map->GetValue(hero, "gold").IsNull());
  EXPECT_FALSE(map->GetValueAs<bool>(hero, "gold"));
  EXPECT_THROW(map->GetValueAs<bool>(hero, "hp"), InvalidCastError);
  map->SetValue(hero, "hp", "text");  // logged
  EXPECT_EQ(hero->hp, 77);
  EXPECT_EQ(FieldsMap(TypeOf<Hero>(), TypeOf<int32_t>(), {&TypeOf<int64_t>()}).Fields().Count(), 5);

  FieldManager manager;
  manager.AddFieldsType(New<FieldsType>(TypeOf<Hero>(), std::initializer_list<Ref<const FieldsMap>>{map}));
  EXPECT_EQ(manager.GetFields(TypeOf<Hero>(), TypeOf<int32_t>()), map);
  EXPECT_EQ(manager.GetFields(TypeOf<Unit>(), TypeOf<int32_t>()), nullptr);
  EXPECT_THROW(manager.AddFieldsType(New<FieldsType>(TypeOf<Hero>(), std::initializer_list<Ref<const FieldsMap>>{})),
               DuplicateKeyError);
}

}  // namespace
}  // namespace QuarnCore::Reflection
