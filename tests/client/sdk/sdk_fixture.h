/*
 * Gives SDK tests a known platform and login mode, and gathers what callbacks receive in one
 * string, so that order and content are compared together.
 */
#pragma once

#include <gtest/gtest.h>

#include "client/account/login_mgr.h"
#include "client/sdk/platform_values.h"
#include "engine/platform/device.h"
#include "support/client/screen_world.h"
#include "support/engine/recording_bridge.h"

namespace QuarnCore::Client {

// Android outside test mode, with a bridge that records.
class SdkTest : public testing::Test {
 protected:
  using Calls = std::vector<std::string>;

  SdkTest() {
    Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
    LoginMgr::SetIsDebug(false);
  }

  TextAction Noting(const std::string& word) {
    // Captures the fixture itself, so the callback must not run after the test has ended.
    return [this, word](const std::string& text) { heard += word + "(" + text + ") "; };
  }
  // Emptying the string limits the next comparison to newer texts.
  std::string Heard() { return std::exchange(heard, ""); }
  bool Logged(std::string_view text) const { return world.WholeLog().find(text) != std::string::npos; }

  Support::ScreenWorld world;
  const Ref<Engine::RecordingBridge> bridge = Engine::RecordingBridge::Install();
  std::string heard;
};

}  // namespace QuarnCore::Client
