/*
 * Gathers the adapter's reflected types into one module, which a caller registers so that they can
 * be found by name. The entries are the TypeOf functions themselves, not the results of calling
 * them, so making the list needs no finished type description.
 */
#include "client/adapter/adapter_types.h"

#include "client/adapter/helper_components.h"
#include "client/adapter/hollen_exe_launcher.h"
#include "client/adapter/platforms/hollen_platform_android.h"
#include "client/adapter/platforms/hollen_platform_win32.h"
#include "client/developer/console_log_output.h"
#include "client/developer/free_camera.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

const Module& AdapterTypes() {
  // Built on the first call and shared by later ones. Initialisation of a local static happens
  // once even if threads arrive together.
  static const Module module{"QuarnCore.Hollen3D.Adapter",
                             {
                                 &TypeOf<Hollen3D_Android::HollenPlatformAndroid>,
                                 &TypeOf<Hollen3D_Win32::HollenPlatformWin32>,
                                 &TypeOf<Hollen3D::HollenDelayInvoke>,
                                 &TypeOf<Hollen3D::HollenMainThreadDispatcher>,
                                 &TypeOf<Hollen3D::HollenTotalComponent>,
                                 &TypeOf<Hollen3D::HollenExeLauncher>,
                                 &TypeOf<ConsoleLogOutput>,
                                 &TypeOf<FreeCamera>,
                             }};
  return module;
}

}  // namespace QuarnCore::Client
