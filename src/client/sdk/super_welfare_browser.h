#pragma once

#include <string>

#include "engine/platform/bridge.h"

namespace QuarnCore::Client {

// The publisher's welfare web view. Errors of the bridge are the caller's.
struct SuperWelfareBrowser {
  static constexpr const char* JavaClass = "cn.polduri.welfare.SuperWelfareBrowser";

  static void Show(const std::string& url) {
    Engine::Bridge::CallStatic(JavaClass, "show", {Engine::Bridge::CurrentActivity(), url});
  }
  static void Close() { Engine::Bridge::CallStatic(JavaClass, "close"); }
};

}  // namespace QuarnCore::Client
