/*
 * Publishes the state of the device, screen, input, application and region as named properties on
 * structs without data. Each property holds a function, not a value, so a reading is taken when it
 * is asked for and nothing is stored here. Existing functions are passed by address. The others
 * are lambdas without captures, which the "+" turns into plain function pointers; they read
 * settings or convert a result.
 */
#include "client/developer/engine_facts.h"

#include <unicode/locid.h>

#include "engine/assets/texture.h"
#include "engine/frame_loop.h"
#include "engine/input/input.h"
#include "engine/platform/application.h"
#include "engine/platform/device.h"
#include "engine/view/screen.h"
#include "reflection/type.h"

namespace QuarnCore::Client::DebugTool {

using Engine::Application;
using Engine::Device;
using Engine::Input;
using Engine::Screen;

// clang-format off
QUARN_DESCRIBE(DeviceFacts) {
  d.Struct("Reports.Device");
  d.Property("OperatingSystem", &Device::OperatingSystem);
  d.Property("MemoryMegabytes", &Device::MemoryMegabytes);
  d.Property("Processor", &Device::Processor);
  d.Property("ProcessorCount", &Device::ProcessorCount);
  d.Property("ProcessorMegahertz", &Device::ProcessorMegahertz);
  d.Property("Model", &Device::Model);
  d.Property("Name", &Device::Name);
  d.Property("UniqueId", +[] { return Device::UniqueId(); });
  // Comes from the engine's texture class, not from `Device` like the rest of this group.
  d.Property("LargestTexture", +[] { return Engine::Texture::MostPixelsASide; });
}

QUARN_DESCRIBE(ScreenFacts) {
  d.Struct("Reports.Screen");
  d.Property("Width", &Screen::Width);
  d.Property("Height", &Screen::Height);
  d.Property("SleepSeconds", +[] { return Screen::Settings().SleepSeconds; });
  d.Property("SafeArea", +[] { return Screen::Settings().SafeArea.ToString(); });
  // Derived from the size alone: 1920 by 1080 is "Landscape", while a square screen counts as
  // "Portrait" because its width is not greater.
  d.Property("Orientation", +[] { return std::string(Screen::Width() > Screen::Height() ? "Landscape" : "Portrait"); });
}

QUARN_DESCRIBE(InputFacts) {
  d.Struct("Reports.Input");
  d.Property("TouchCount", +[] { return static_cast<int32_t>(Input::Touches().size()); });
  d.Property("PointerPosition", +[] { return Input::PointerPosition().ToString(); });
  d.Property("CursorLocked", +[] { return Input::Cursor().Locked; });
  // This answer and the next two are fixed and do not depend on the hardware.
  d.Property("TakesTouches", +[] { return true; });
  d.Property("TakesSeveralTouches", +[] { return true; });
  d.Property("TakesPointer", +[] { return true; });
}

QUARN_DESCRIBE(ApplicationFacts) {
  d.Struct("Reports.Application");
  d.Property("Identifier", +[] { return Application::Settings().Identifier; });
  d.Property("Version", +[] { return Application::Settings().Version; });
  d.Property("DataFolder", +[] { return Application::Settings().DataFolder; });
  d.Property("StreamingFolder", +[] { return Application::Settings().StreamingFolder; });
  d.Property("PersistentFolder", +[] { return Application::Settings().PersistentFolder; });
  // Asks the frame loop, whereas the entries above read the application's settings.
  d.Property("TargetFrameRate", +[] { return Engine::FrameLoop::Current().TargetFrameRate; });
  d.Property("IsFocused", &Application::IsFocused);
  d.Property("IsPaused", &Application::IsPaused);
}

QUARN_DESCRIBE(QualityFacts) {
  d.Struct("Reports.Quality");
  // The group has no service of its own: all three values are kept in the screen's settings.
  d.Property("Level", +[] { return Screen::Settings().Quality; });
  d.Property("VerticalSync", +[] { return Screen::Settings().VerticalSync; });
  d.Property("Batching", +[] { return Screen::Settings().Batching; });
}

QUARN_DESCRIBE(RegionFacts) {
  d.Struct("Reports.Region");
  // The language comes from the engine's device settings, but the locale and country come from
  // ICU's default locale, so they need not agree.
  d.Property("Language", +[] { return Device::Settings().Language; });
  d.Property("Locale", +[] { return std::string(icu::Locale::getDefault().getName()); });
  // A locale without a region, such as "en", gives an empty text; "en_US" gives "US".
  d.Property("Country", +[] { return std::string(icu::Locale::getDefault().getCountry()); });
}
// clang-format on

}  // namespace QuarnCore::Client::DebugTool
