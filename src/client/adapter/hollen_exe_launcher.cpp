/*
 * Starts the application from a class name: OnStart calls Launch, which installs the logger
 * factory, parses the arguments, resolves the name by reflection and adds that type to the
 * launcher's object. The parsed arguments are kept per engine, so they can be read without the
 * launcher at hand.
 */
#include "client/adapter/hollen_exe_launcher.h"

#include "client/adapter/log/launcher_logger.h"
#include "core/text/text_arg.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/application.h"
#include "engine/scene/scene_object.h"
#include "files/properties.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::Hollen3D {

QUARN_DESCRIBE(HollenExeLauncher) {
  d.Class("QuarnCore.Hollen3D.HollenExeLauncher", Base<Component>);
  QUARN_FIELD(MainClass);
}

Ref<Properties>& HollenExeLauncher::CommandLineArgs() {
  struct Parsed {
    Ref<Properties> arguments;
  };
  return Engine::PerEngine<Parsed>().arguments;
}

void HollenExeLauncher::OnStart() {
  try {
    if (Launch()) return;
    Engine::EngineLog::Error("No Main Class");
  } catch (const std::exception& error) {
    Engine::EngineLog::Error(TextArg(error).ToString());
  }
  Engine::Application::Quit(-1);
}

bool HollenExeLauncher::Launch() {
  Log::LoggerFactory::SetFactory(New<HollenLoggerFactory>());
  CommandLineArgs() = New<Properties>(Properties::ParseArgs(Engine::Application::Settings().Arguments, "="));
  if (const Text* named = CommandLineArgs()->Find("MainClass")) MainClass = *named;
  if (!MainClass) return false;
  MainType = Reflection::ReflectionUtil::GetType(*MainClass);
  // Thrown rather than returned as false, so that OnStart logs the name that wasn't found instead
  // of "No Main Class".
  if (!MainType) throw ArgumentError("Can not find type : " + *MainClass);
  Owner()->Add(*MainType);
  return true;
}

}  // namespace QuarnCore::Hollen3D
