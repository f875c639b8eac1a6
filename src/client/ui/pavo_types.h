#pragma once

#include <cstdint>

#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Where a window is put: on one of five layers, as a popup, or wherever its caller puts it.
enum class PavoUIType : int32_t { LOWEST = 0, LOW = 1, HUD = 2, WINDOWS = 3, TOP = 4, POP = 5, None = 6 };
QUARN_DESCRIBED_ENUM(PavoUIType);

// What opening a page does to the others. Both kinds of hiding do the same.
enum class PavoUIMode : int32_t { DoNothing = 0, HideOtherOnly = 1, HideOtherAndNeedBack = 2 };
QUARN_DESCRIBED_ENUM(PavoUIMode);

// No window enters CLOSE: a closed one is dropped.
enum class PavoUIState : int32_t { NONE = 0, OPEN = 1, HIDE = 2, CLOSE = 3 };
QUARN_DESCRIBED_ENUM(PavoUIState);

}  // namespace QuarnCore::Client
