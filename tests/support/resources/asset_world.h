#pragma once

#include <map>
#include <string>
#include <vector>

#include "resources/assets/asset_mgr.h"
#include "resources/hotupdate/hot_update_mgr.h"
#include "support/engine/test_engine.h"

namespace Support {

// Contents by their paths below a folder.
using FileTree = std::map<std::string, std::string>;
FileTree ReadTree(const std::string& folder);
void WriteTree(const std::string& folder, const FileTree& files);

// An engine with the components of the asset layer and the hot update, and no shell.
class AssetWorld : public QuarnCore::Engine::TestEngine {
 public:
  using TestEngine::TestEngine;

  // Packs these sources into the streaming folder, as resource version "1".
  void Install(const FileTree& sources);
  // Adds the components and runs frames until the first background job has ended.
  void Start(bool bundleMode = true);

  AssetMgr::AssetMgr& Assets() const { return *AssetMgr::AssetMgr::instance(); }
  AssetMgr::HotUpdate::HotUpdateMgr& Updates() const { return *AssetMgr::HotUpdate::HotUpdateMgr::instance(); }
  // The content of a text asset, or "none".
  std::string LoadText(const std::string& subPath, uint16_t mask = 1) const;

  // These start what the update script would, and run frames until it has an outcome.
  std::string Recover();
  std::string Update(const std::string& packageList);
  void BeginUpdate(const std::string& packageList);
  // The next one: "complete", "error: " and the text, or "download error: " and the text.
  std::string AwaitOutcome();

  std::vector<std::string> Outcomes;  // that nobody has awaited
  int ExtractionsBegun = 0;
  std::pair<int64_t, int64_t> LastProgress;
};

}  // namespace Support
