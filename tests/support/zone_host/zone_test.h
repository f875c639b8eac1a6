#pragma once

#include <gtest/gtest.h>

#include "support/zone_host/test_zone.h"

namespace QuarnCore::Game3D::Host {

// The fixture of a test with one zone. It fails when an error was logged that the test did not take, or when anything
// of the zone outlives its disposal.
class ZoneTest : public testing::Test, public TestZone {
 protected:
  using TestZone::TestZone;

  void TearDown() override {
    EXPECT_TRUE(End()) << "an object of the zone is still alive";
    EXPECT_EQ(TakeErrors(), std::vector<std::string>());
  }
};

}  // namespace QuarnCore::Game3D::Host
