#include "engine/motion/particles.h"

#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Particles) {
  d.Class("QuarnCore.Engine.Particles", Base<Component>);
}

}  // namespace QuarnCore::Engine
