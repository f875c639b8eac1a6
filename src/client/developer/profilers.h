#pragma once

#include <string>

namespace QuarnCore::Client {

// Named timings that may nest, written to the engine's log.
struct MProfiler {
  static constexpr const char* FLAG = "MPROFILER_";
  static constexpr const char* MACRO = "MPROFILER";

  static void BeginSample(const std::string& name);
  // An InvalidOperationError when none has begun.
  static void EndSample();
};

// The hook for the time it takes to make a window. This build has it switched off.
struct UIProfiler {
  static constexpr bool AlertEnable = false;
  static void Sample(const std::string& /*pkgName*/, const std::string& /*resName*/, float /*objectCreateTime*/,
                     float /*logicExecuteTime*/) {}
};

}  // namespace QuarnCore::Client
