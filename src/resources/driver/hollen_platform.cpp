/*
 * Describes the abstract platform service to reflection, as the base that the platform classes
 * name.
 */
#include "resources/driver/hollen_platform.h"

#include "reflection/type.h"

namespace QuarnCore::Hollen3D::Platform {

QUARN_DESCRIBE(IHollenPlatform) {
  d.Class("QuarnCore.Hollen3D.Platform.IHollenPlatform", Base<Object>, Mark::Abstract);
}

}  // namespace QuarnCore::Hollen3D::Platform
