#pragma once

#include "engine/scene/component.h"

namespace QuarnCore {
class Properties;
}

namespace QuarnCore::Hollen3D {

// At its start it sends the core's loggers to the engine's log, and adds the application's main component to its own
// object. Whatever fails is logged, and the application quits with -1.
class HollenExeLauncher final : public Engine::Component {
 public:
  // The key=value pairs of the command line; none until a launcher has started.
  static Ref<Properties>& CommandLineArgs();

  // A full class name; the argument "MainClass" takes its place.
  Text MainClass;
  const Type* MainType = nullptr;

  QUARN_DESCRIBED(HollenExeLauncher);

 private:
  void OnStart() override;
  // False when no class is named.
  bool Launch();
};

}  // namespace QuarnCore::Hollen3D
