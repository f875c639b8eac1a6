/*
 * Lists the reflected component and manager types of the client's windows, sound, SDKs and
 * developer tools as one module under the name "Client.Screens". A caller of `ScreenTypes` gets a
 * reference to that one module; nothing here creates a component or starts a manager. A type has
 * to stand in this list to be part of the module.
 */
#include "client/screen_types.h"

#include "client/developer/fps_quelt.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/sdk/device/android_interfaces.h"
#include "client/sdk/device/android_plugin.h"
#include "client/sdk/device/pc_platform.h"
#include "client/sdk/device/platform_mgr.h"
#include "client/sdk/publisher/hollen_extension.h"
#include "client/sdk/sdk_helper.h"
#include "client/sound/sound_manager.h"
#include "client/ui/relays/bus_relays.h"
#include "client/ui/relays/event_trigger_listener.h"
#include "client/ui/relays/screen_adapters.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

const Module& ScreenTypes() {
  // Static and local, so the list is built on the first call, once even if threads race for it,
  // and does not depend on the initialisation order of other source files.
  static const Module module{"Client.Screens",
                             {
                                 &TypeOf<EventTriggerListener>,
                                 &TypeOf<EventFirer>,
                                 &TypeOf<EventFunction>,
                                 &TypeOf<CanvasScalerAdapter>,
                                 &TypeOf<ImageScaleAdapter>,
                                 &TypeOf<SoundManager>,
                                 &TypeOf<PlatformMgr>,
                                 &TypeOf<AndroidPlugin>,
                                 &TypeOf<PcPlatform>,
                                 &TypeOf<AndroidCallbackInterfaces>,
                                 &TypeOf<sdkHelper::SdkHelper>,
                                 &TypeOf<HBSdk::HollenExtension>,
                                 &TypeOf<HollenDebugGUI>,
                                 &TypeOf<Tools::FPSQuelt>,
                             }};
  return module;
}

}  // namespace QuarnCore::Client
