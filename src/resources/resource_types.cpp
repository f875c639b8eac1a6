/*
 * Gathers the types of six components into one module, built on the first call and shared by every
 * later one.
 */
#include "resources/resource_types.h"

#include "reflection/type.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_pool.h"
#include "resources/developer/asset_mgr_panel.h"
#include "resources/developer/forced_update.h"
#include "resources/hotupdate/downloads/download_mgr.h"
#include "resources/hotupdate/hot_update_mgr.h"

namespace AssetMgr {

const Module& ResourceTypes() {
  // The entries are addresses of functions, so listing a type here doesn't yet call its TypeOf.
  // The module lives until the program ends, and callers may keep the reference.
  static const Module module{"AssetMgr",
                             {
                                 &TypeOf<AssetMgr>,
                                 &TypeOf<LoaderPool>,
                                 &TypeOf<HotUpdate::HotUpdateMgr>,
                                 &TypeOf<HotUpdate::DownloadMgr>,
                                 &TypeOf<AssetMgrTest>,
                                 &TypeOf<HotUpdateTest>,
                             }};
  return module;
}

}  // namespace AssetMgr
