/*
 * Gives the text meshes under a transform the default font of the current UI language.
 */
#include "client/ui/ui_util.h"

#include "client/ui/window_assets.h"
#include "engine/assets/asset.h"
#include "engine/log/engine_log.h"
#include "engine/pictures/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/language.h"
#include "resources/assets/asset_mgr.h"

namespace QuarnCore::Client {

void UIUtil::ReplaceTextMeshFont(const Ref<Engine::Transform>& root) {
  if (!Alive(root)) return Engine::EngineLog::Error("ReplaceTextMeshFont error root=");
  const std::string path = AssetMgr::KUMAssetUtil::GetFontPath(Engine::Ui::Language::Current().DefaultFont);
  const auto font = As<Engine::Font>(
      AssetMgr::AssetMgr::instance()->LoadAsset(path, TypeOf<Engine::Font>(), AssetMgr::LoaderMaskUtil::FONT));
  // The font is loaded once and checked before any mesh is touched, so after a failed load they
  // all keep the face they had.
  if (!font) return Engine::EngineLog::Error("ReplaceTextMeshFont error LoadFont fail fontPath=" + path);
  for (const auto& mesh : root->Owner()->AllInTree<Engine::TextMesh>()) mesh->Face = font;
}

}  // namespace QuarnCore::Client
