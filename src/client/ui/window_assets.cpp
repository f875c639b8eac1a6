/*
 * Builds the font path from the current language, and keeps a table of masks by window name:
 * opening fills an entry, lookups read it, and closing takes it out and unloads by it.
 */
#include "client/ui/window_assets.h"

#include "engine/log/engine_log.h"
#include "engine/ui/packages/language.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_mask_util.h"

namespace AssetMgr {

std::string KUMAssetUtil::GetFontPath(std::string_view fontName) {
  return "font/" + Engine::Ui::Language::Current().DefaultFont + (fontName == "zh_CNT" ? ".otf" : ".ttf");
}

void PavoUIMask::OnOpenUI(const std::string& uiName) {
  if (_maskDic.ContainsKey(uiName)) return;
  _maskDic.Add(uiName, _persistentUIHashSet.contains(uiName) ? LoaderMaskUtil::PERSISTENT : LoaderMaskUtil::GetMask());
}

void PavoUIMask::OnCloseUI(const std::string& uiName) {
  uint16_t mask = 0;
  // The name is tested first, so a persistent window keeps its entry and unloads nothing.
  // TryRemove fails for a window without an entry, so a second close does nothing.
  if (!_persistentUIHashSet.contains(uiName) && _maskDic.TryRemove(uiName, mask)) AssetMgr::instance()->UnLoad(mask);
}

uint16_t PavoUIMask::GetUIMask(std::string_view uiName) const {
  constexpr std::string_view kSuffix = "_res";
  if (uiName.ends_with(kSuffix)) uiName.remove_suffix(kSuffix.size());
  if (const uint16_t* mask = _maskDic.Find(uiName)) return *mask;
  Engine::EngineLog::Error("can't find mask uiName=" + std::string(uiName));
  return LoaderMaskUtil::PERSISTENT;
}

}  // namespace AssetMgr
