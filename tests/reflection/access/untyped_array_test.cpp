#include "reflection/access/untyped_array.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "reflection/type.h"

namespace QuarnCore {
namespace {

TEST(UntypedArray, HoldsTheElementsOfAnyListAsTheWantedType) {
  const Any list = New<ArrayList<Any>>(ArrayList<Any>{1, 2});
  const Any array = CUtils::ToArray(list, TypeOf<int32_t>());
  EXPECT_EQ(*array.As<Ref<Array<int32_t>>>(), (Array<int32_t>{1, 2}));
  EXPECT_THROW(CUtils::ToArray(list, TypeOf<std::string>()), InvalidCastError);
  EXPECT_THROW(CUtils::ToArray(5, TypeOf<int32_t>()), InvalidCastError);
  EXPECT_THROW(CUtils::ToArray(nullptr, TypeOf<int32_t>()), NullReferenceError);
}

enum class Season { Spring };
template <class D>
void Describe(D& d, Season*) {
  d.Enum("Test.Season");
  d.Value("Spring", Season::Spring);
}

TEST(UntypedArray, IsTheProgramsOwnArrayOnceThereIsOne) {
  const Any list = New<ArrayList<Any>>(ArrayList<Any>{Season::Spring});
  EXPECT_EQ(CUtils::ToArray(list, TypeOf<Season>()).GetType()->FullName(), "Test.Season[]");
  const Type& own = TypeOf<Array<Season>>();
  EXPECT_EQ(CUtils::ToArray(list, TypeOf<Season>()).GetType(), &own);
}

}  // namespace
}  // namespace QuarnCore
