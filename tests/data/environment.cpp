#include <gtest/gtest.h>

#include "data/data_types.h"
#include "data/samples.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore {
namespace {

// What the program does at start-up, for every test alike, whichever of them run.
struct Started : testing::Environment {
  void SetUp() override {
    Reflection::ReflectionUtil::RegistAssembly(DataTypes());
    Reflection::ReflectionUtil::RegistAssembly(Samples::kModule);
  }
};
[[maybe_unused]] const auto* const kStarted = testing::AddGlobalTestEnvironment(new Started);

}  // namespace
}  // namespace QuarnCore
