#pragma once

#include "reflection/any.h"
#include "reflection/described.h"

// The engine's services are plain functions. These describe what each of them knows, as static properties, so that the
// reports can list it and ask for it by name.
namespace QuarnCore::Client::DebugTool {

struct DeviceFacts {
  QUARN_DESCRIBED(DeviceFacts);
};

struct ScreenFacts {
  QUARN_DESCRIBED(ScreenFacts);
};

struct InputFacts {
  QUARN_DESCRIBED(InputFacts);
};

struct ApplicationFacts {
  QUARN_DESCRIBED(ApplicationFacts);
};

struct QualityFacts {
  QUARN_DESCRIBED(QualityFacts);
};

struct RegionFacts {
  QUARN_DESCRIBED(RegionFacts);
};

}  // namespace QuarnCore::Client::DebugTool
