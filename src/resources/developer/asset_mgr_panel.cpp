/*
 * Draws rows of buttons and turns each click into a load or a release through the asset manager,
 * with the outcome going to the log. OnGui both draws the buttons and asks for their clicks, so
 * every button must be drawn on each pass. An effect is loaded under its own index as the mask,
 * which is why the load and unload buttons of one number belong together. The textures share one
 * fixed mask, and can also be released by path.
 */
#include "resources/developer/asset_mgr_panel.h"

#include "core/event.h"
#include "core/text/text_arg.h"
#include "engine/assets/texture.h"
#include "engine/canvas/canvas.h"
#include "engine/immediate_gui/gui.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"
#include "resources/assets/asset_mgr.h"

namespace AssetMgr {

QUARN_DESCRIBE(AssetMgrTest) {
  d.Class("AssetMgr.AssetMgrTest", Base<Engine::Component>);
  QUARN_FIELD(_rawImage1);
  QUARN_FIELD(_rawImage2);
}

namespace {

// Each number is both part of a prefab's name and the mask that holds it.
constexpr uint16_t kEffectIndices[] = {1, 12, 123, 1234, 2, 23, 234, 3, 34, 4};
// Effect 4 uses the same mask, so "UnloadEff 4" and "UnloadTextureMask" make the same call and
// release both kinds.
constexpr uint16_t kTextureMask = 4;
constexpr char kFirstTexture[] = "resourcedata/pavui/_public_icon/_public_icon_atlas0.png";
constexpr char kSecondTexture[] = "resourcedata/pavui/_public_icon/_public_icon_atlas0_1.png";
constexpr char kTestUserData[] = "helloworld";

// Buttons from left to right, row below row.
class ButtonRows {
 public:
  // The column moves on whether or not the button is clicked, which keeps the layout steady. The
  // third button of the second row lies at x = 2 * 108 = 216, y = 60.
  bool Button(const std::string& text) {
    return Engine::Gui::Button({kWidth * column_++, kHeight * row_, kWidth, kHeight}, text);
  }
  void NextRow() { column_ = 0, ++row_; }

 private:
  static constexpr float kWidth = 108;
  static constexpr float kHeight = 60;
  float column_ = 0;
  float row_ = 0;
};

void TellOutcome(const char* callback, const std::string& assetName, const Any& userData, const char* what,
                 const TextArg& outcome) {
  std::string data;
  userData.TryGet(data);
  Engine::EngineLog::Info(
      FormatText("{0} assetName={1}, userData={2}, {3}={4}", callback, assetName, data, what, outcome));
}

Loader::LoadAssetFailCallback TellFailureAs(const char* callback) {
  // The callback keeps the pointer and not a copy of the text, so the name must outlive the load.
  // String literals do.
  return [callback](const std::string& assetName, const Any& userData, const std::string& errorMessage) {
    TellOutcome(callback, assetName, userData, "errorMessage", errorMessage);
  };
}

// A renderer knows its shader by name alone, so a copy's shaders need no looking up again.
void ShowEffect(const Ref<Engine::EngineObject>& asset) {
  // Shows a copy at the local origin and leaves the loaded asset as it is. An asset that is no
  // scene object is passed over.
  if (const auto effect = As<Engine::SceneObject>(asset)) effect->Copy()->GetTransform()->SetLocalPosition({});
}

void TestLoadAssetAsyncSucc(const std::string& assetName, const Any& userData, const Ref<Engine::EngineObject>& asset) {
  TellOutcome("TestLoadAssetAsyncSucc", assetName, userData, "assetObject", asset);
  ShowEffect(asset);
}

}  // namespace

void AssetMgrTest::OnStart() {
  Engine::EngineLog::Info("AssetMgrTest");
  for (uint16_t* mask : {&mask1, &mask2, &mask3}) *mask = LoaderMaskUtil::GetMask();
}

void AssetMgrTest::OnGui() {
  ButtonRows rows;
  // Draws one button for each index and runs `clicked` at once, during this pass, so the lambdas
  // may capture by reference.
  const auto effectRow = [&](const char* action, auto clicked) {
    for (const uint16_t index : kEffectIndices) {
      if (rows.Button(action + std::to_string(index))) clicked(index);
    }
    rows.NextRow();
  };
  effectRow("LoadEff ", [&](uint16_t index) { LoadEff(index, false); });
  effectRow("LoadEffAsync ", [&](uint16_t index) { LoadEff(index, true); });
  effectRow("UnloadEff ", [&](uint16_t index) { UnloadMask(index); });

  if (rows.Button("GetMask")) _maskQ.push_back(LoaderMaskUtil::GetMask());
  // The button stands before the test of the queue, because && would otherwise skip drawing it
  // while no mask is held.
  if (rows.Button("ReleaseMask") && !_maskQ.empty()) {
    // The mask taken first is given back first.
    LoaderMaskUtil::ReleaseMask(_maskQ.front());
    _maskQ.pop_front();
  }
  rows.NextRow();
  if (rows.Button("LoadTexture1")) LoadTexture(kFirstTexture);
  if (rows.Button("UnloadTexturePath1")) AssetMgr::instance()->UnLoad(kFirstTexture);
  if (rows.Button("UnloadTextureMask")) UnloadMask(kTextureMask);
  rows.NextRow();
  if (rows.Button("LoadTexture2")) LoadTexture(kSecondTexture);
  if (rows.Button("UnloadTexturePath2")) AssetMgr::instance()->UnLoad(kSecondTexture);
}

void AssetMgrTest::UnloadMask(uint16_t mask) {
  AssetMgr::instance()->UnLoad(mask);
}

void AssetMgrTest::LoadEff(uint16_t index, bool isAsync) {
  const std::string subPath = FormatText("battle/effect/effect {0}.prefab", index);
  const Type& type = TypeOf<Engine::SceneObject>();
  // Both ways load under the same mask. The asynchronous one reports a failure through its
  // callback, the direct one by returning null.
  if (isAsync) {
    AssetMgr::instance()->LoadAssetAsync(subPath, type, index, 0, kTestUserData, TestLoadAssetAsyncSucc,
                                         TellFailureAs("TestLoadAssetAsyncFail"));
  } else if (const Ref<Engine::EngineObject> effect = AssetMgr::instance()->LoadAsset(subPath, type, index)) {
    ShowEffect(effect);
  } else {
    Engine::EngineLog::Error(FormatText("LoadEff error index={0}", index));
  }
}

void AssetMgrTest::LoadTexture(const std::string& subPath) {
  // Success goes to a method because it fills the panel's images; failure only needs a line in the
  // log.
  AssetMgr::instance()->LoadAssetAsync(subPath, TypeOf<Engine::Texture>(), kTextureMask, 0, kTestUserData,
                                       Bind(Engine::RefTo(this), &AssetMgrTest::LoadTextureSucc),
                                       TellFailureAs("LoadTextureFail"));
}

void AssetMgrTest::LoadTextureSucc(const std::string& assetName, const Any& userData,
                                   const Ref<Engine::EngineObject>& assetObject) {
  TellOutcome("LoadTextureSucc", assetName, userData, "assetObject", assetObject);
  const Ref<Engine::Texture> texture = As<Engine::Texture>(assetObject);
  if (!texture) return;
  // The texture goes to the first image that has no living picture. The first load thus fills
  // `_rawImage1` and the next `_rawImage2`; while both are in use, a further texture is only
  // logged.
  for (const Ref<Engine::CanvasImage>& image : {_rawImage1, _rawImage2}) {
    // An image that was not assigned is skipped.
    if (!image || Engine::Alive(image->Picture)) continue;
    image->Picture = texture;
    break;
  }
  Engine::EngineLog::Info("texture=" + texture->ToString());
}

}  // namespace AssetMgr
