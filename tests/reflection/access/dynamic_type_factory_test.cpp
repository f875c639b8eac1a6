/*
 * Tests the factory that wraps the records of types, fields, properties and methods in infos,
 * through which a caller creates objects and reads or writes members without knowing the class.
 * The tests go from a described class over types that get no info and arrays to single methods
 * that carry a mark. The last one puts another factory in force for the length of a block and
 * checks that the former one returns.
 */
#include "reflection/access/dynamic_type_factory.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "reflection/access/default_dynamic_types.h"
#include "reflection/samples.h"

namespace QuarnCore::Reflection {
namespace {

using namespace Samples;

TEST(DynamicTypeFactoryTest, InfosOfClasses) {
  DynamicTypeFactory& factory = DynamicTypeFactory::Instance();
  auto info = factory.GetTypeInfo(TypeOf<Hero>());
  // A described class has one shared info, while an array type gets a new one for each request, as
  // the next test shows.
  EXPECT_EQ(info, factory.GetTypeInfo(TypeOf<Hero>()));
  std::string names;
  for (const auto& field : info->GetFields()) names += std::string(field->Name()) + " ";
  EXPECT_EQ(names, "famous gold bag friendly hp name power children ");
  ASSERT_EQ(info->GetProperties().Count(), 1);
  EXPECT_FALSE(info->GetProperty("Level")->CanWrite());
  EXPECT_EQ(info->GetMethods().Count(), 0);
  EXPECT_EQ(info->GetField("none"), nullptr);

  // The value holds a reference to the object, so what the info writes is seen through As as well.
  Any hero = info->CreateInstance();
  auto power = info->GetField("power");
  power->SetValue(hero, 3);
  EXPECT_EQ(hero.As<Ref<Hero>>()->power, 3);
  EXPECT_EQ(power->GetValue(hero), Any(3));
  EXPECT_EQ(info->GetProperty("Level")->GetValue(hero), Any(2));
  EXPECT_EQ(power->DynamicType(), nullptr);
  EXPECT_FALSE(power->IsDynamicFieldType() || info->GetField("children")->IsDynamicFieldType());
  EXPECT_TRUE(info->GetField("friendly")->IsDynamicFieldType());
}

TEST(DynamicTypeFactoryTest, OtherTypes) {
  DynamicTypeFactory& factory = DynamicTypeFactory::Instance();
  // For texts, numbers, containers and enums the answer is null, so a caller has to check it.
  for (const Type* type : {&TypeOf<std::string>(), &TypeOf<int32_t>(), &TypeOf<ArrayList<int32_t>>(),
                           &TypeOf<HashMap<int32_t, Any>>(), &TypeOf<Mood>()}) {
    EXPECT_EQ(factory.GetTypeInfo(*type), nullptr) << type->FullName();
  }
  auto array = factory.GetTypeInfo(TypeOf<Array<int32_t>>());
  EXPECT_NE(array, factory.GetTypeInfo(TypeOf<Array<int32_t>>()));
  EXPECT_THROW(array->GetFields(), NotImplementedError);
  // The span of one gives a plain array of length 2; both lengths give a grid of 2 * 3 = 6 cells,
  // whose rank shows in the comma of its name.
  Any lengths[] = {2, 3};
  EXPECT_EQ(array->CreateInstance(std::span(lengths, 1)).As<Ref<Array<int32_t>>>()->Length(), 2);
  Any grid = array->CreateInstance(lengths);
  EXPECT_EQ(grid.GetType()->FullName(), "System.Int32[,]");
  EXPECT_EQ(grid.GetType()->List()->count(grid.Address()), 6);
}

TEST(DynamicTypeFactoryTest, AGetterOnlyReadsAndASetterOnlyWrites) {
  const auto hero = New<Hero>();
  // Relies on the order in which Hero describes its methods: the getter is the first, the setter
  // the second.
  const auto getter = NewDefaultMethodInfo(TypeOf<Hero>().OwnMethods()[0]);
  const auto setter = NewDefaultMethodInfo(TypeOf<Hero>().OwnMethods()[1]);
  EXPECT_EQ(&setter->MemberType(), &TypeOf<int32_t>());
  setter->SetValue(hero, 7);
  // Writing through a getter is passed over without an error, so secret keeps the 7. Reading
  // through a setter gives an empty value.
  getter->SetValue(hero, 8);
  EXPECT_EQ(hero->secret, 7);
  EXPECT_EQ(getter->GetValue(hero).As<int32_t>(), 30);
  EXPECT_EQ(setter->GetValue(hero).GetType(), nullptr);
}

TEST(DynamicTypeFactoryTest, AGameMayPutItsOwnInPlace) {
  struct Own : DynamicTypeFactory {
    Ref<IDynamicTypeInfo> GetTypeInfo(const Type&) override { return nullptr; }
    Ref<IDynamicFieldInfo> CreateFieldInfo(const FieldInfo&) override { return nullptr; }
    Ref<IDynamicPropertyInfo> CreatePropertyInfo(const PropertyInfo&) override { return nullptr; }
    Ref<IDynamicMethodInfo> CreateMethodInfo(const MethodInfo&) override { return nullptr; }
  };
  DynamicTypeFactory& before = DynamicTypeFactory::Instance();
  {
    InForce<Own> own;
    EXPECT_EQ(&DynamicTypeFactory::Instance(), &own);
    // CreateFieldInfo gives null for each field here, and the list stays empty instead of holding
    // nulls.
    EXPECT_EQ(own.GetFields(TypeOf<Hero>()).Count(), 0);
    EXPECT_TRUE(own.IsDynamicMember(TypeOf<Hero>().OwnMethods()[0]));   // a marked getter
    EXPECT_TRUE(own.IsDynamicMember(TypeOf<Hero>().OwnMethods()[1]));   // a marked setter
    EXPECT_FALSE(own.IsDynamicMember(TypeOf<Unit>().OwnMethods()[0]));  // unmarked
    EXPECT_FALSE(own.IsDynamicMember(TypeOf<Unit>().OwnFields()[0]));   // a constant
  }
  EXPECT_EQ(&DynamicTypeFactory::Instance(), &before);
}

}  // namespace
}  // namespace QuarnCore::Reflection
