#include <gtest/gtest.h>

#include "io/binary_message.h"
#include "io/memory_streams.h"
#include "io/samples.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;

Ref<Hero> MakeHero() {
  auto hero = New<Hero>();
  hero->id = 7;
  hero->name = "Ütz";
  hero->race = Race::Orc;
  hero->skills = New<ArrayList<int32_t>>(ArrayList<int32_t>{3, 4});
  auto bag = New<ArrayList<Ref<Record>>>();
  bag->Add(New<Record>());
  bag->Add(nullptr);
  hero->bags = New<HashMap<int32_t, Ref<ArrayList<Ref<Record>>>>>();
  hero->bags->Put(9, bag);
  hero->bags->Put(8, nullptr);
  hero->friendRecord = New<Hero>();
  hero->born = DateTime(2020, 1, 2);
  hero->cached = 5;
  return hero;
}

TEST(Objects, TravelWithTheirRegisteredId) {
  Registry registry;
  MemoryOutputStream output(&registry);
  output.PutObj(MakeHero());
  output.SetPosition(0);
  MemoryInputStream input(output.Buffer(), &registry);
  auto hero = std::dynamic_pointer_cast<Hero>(input.GetObj<Record>());
  ASSERT_TRUE(hero);
  EXPECT_EQ(input.Position(), input.Length());
  EXPECT_EQ(hero->name, "Ütz");
  EXPECT_EQ(hero->race, Race::Orc);
  EXPECT_EQ((*hero->skills)[1], 4);
  EXPECT_EQ((*hero->bags->At(9))[1], nullptr);
  EXPECT_EQ(hero->bags->At(8), nullptr);
  EXPECT_EQ(&hero->friendRecord->RuntimeType(), &TypeOf<Hero>());
  EXPECT_EQ(hero->born, DateTime(2020, 1, 2));
  EXPECT_EQ(hero->cached, 0);
}

}  // namespace
}  // namespace QuarnCore::IO
