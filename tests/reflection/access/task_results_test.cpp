#include "reflection/access/task_results.h"

#include <gtest/gtest.h>

namespace QuarnCore::Threading {
namespace {

TEST(TaskResultsTest, ConvertsOrCastsWhatIsThere) {
  EXPECT_EQ((TaskExt::GetResultAs<int64_t, int32_t>(Task<int64_t>::FromResult(7))), 7);
  EXPECT_EQ((TaskExt::GetResultAs<int64_t, int32_t>(Task<int64_t>::FromCanceled())), 0);
  EXPECT_EQ(TaskExt::GetResultAs<int32_t>(Task<Any>::FromResult(Any(7))), 7);
  EXPECT_THROW(TaskExt::GetResultAs<int32_t>(Task<Any>::FromResult(Any(std::string("7")))), InvalidCastError);
}

}  // namespace
}  // namespace QuarnCore::Threading
