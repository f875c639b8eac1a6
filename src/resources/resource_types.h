#pragma once

namespace QuarnCore {
struct Module;
}

namespace AssetMgr {

// The components of the asset layer and the hot update that a scene's template may name. The program registers them.
const QuarnCore::Module& ResourceTypes();

}  // namespace AssetMgr
