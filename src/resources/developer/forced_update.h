#pragma once

#include <string>

#include "engine/scene/component.h"
#include "reflection/described.h"
#include "resources/assets/names.h"

namespace AssetMgr {

// For developers: runs a forced update of the test package when it starts, and logs every callback.
class HotUpdateTest final : public Engine::Component {
 public:
  void ForceActionStart();

  // The download server, which has the folder "test_hot_update", and what it publishes there as "ab_all.zip".
  std::string serverAddress;
  std::string packageMD5;
  int64_t packageSize = 395506399;

  QUARN_DESCRIBED(HotUpdateTest);

 private:
  void OnStart() override;
};

}  // namespace AssetMgr
