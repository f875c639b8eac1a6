/*
 * Sets up the asset layer with fixed test values, points it at a folder below the server address,
 * and starts a forced update of a single package. The update reports back through callbacks, which
 * do nothing but log.
 */
#include "resources/developer/forced_update.h"

#include "core/text/text_arg.h"
#include "engine/log/engine_log.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/hotupdate/hot_update_mgr.h"

namespace AssetMgr {

QUARN_DESCRIBE(HotUpdateTest) {
  d.Class("AssetMgr.HotUpdateTest", Base<Engine::Component>);
  QUARN_FIELD(serverAddress);
  QUARN_FIELD(packageMD5);
  QUARN_FIELD(packageSize);
}

void HotUpdateTest::OnStart() {
  AssetMgrBridge::Init("dev", false, "0.6.28");
  // The address is read here once. After a later change to it, ForceActionStart alone would not
  // pass on the new one.
  AssetConfig::SetRemoteRootPath(serverAddress + "/test_hot_update");
  ForceActionStart();
}

void HotUpdateTest::ForceActionStart() {
  using Engine::EngineLog;
  // Size and MD5 are read anew at each call. The callbacks capture nothing, so they do not depend
  // on this component staying alive.
  HotUpdate::HotUpdateMgr::instance()->DoActionForce(
      {HotUpdate::AssetData("ab_all.zip", packageSize, packageMD5, 0)}, [] { EngineLog::Info("强更测试结束"); },
      [](int64_t loadedSize, int64_t totalSize, int64_t downloadSpeed) {
        EngineLog::Info(FormatText("OnProgress loadedSize={0}, totalSize={1}, downloadSpeed={2}/s", loadedSize,
                                   totalSize, AssetUtil::ToBefittingByte(downloadSpeed)));
      },
      [] { EngineLog::Info("下载完成解压中..."); },
      [](const std::string& errorMsg) { EngineLog::Info("ForceActionOnDecompressError errorMsg=" + errorMsg); },
      [](const std::string& subPath, const std::string&) {
        EngineLog::Info("有一个文件下载失败，尝试重新下载subPath=" + subPath);
      });
}

}  // namespace AssetMgr
