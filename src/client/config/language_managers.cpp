/*
 * Feeds language files from the asset loader into the base class, which keeps and looks up the
 * texts. The lookups here first make sure that `LangCode` is set, loading the default language if
 * it is not, and then pass the key on.
 */
#include "client/config/language_managers.h"

#include "engine/assets/asset.h"
#include "engine/assets/packaged_resources.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/device.h"
#include "reflection/type.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/loaders/loader_mask_util.h"

namespace QuarnCore::Client {

void ClientLanguageManager::InitLanguage(const Text& lang) {
  if (!lang || lang->empty()) return;
  // Set before the load, so that a missing asset does not make every later lookup try again.
  LangCode = lang;
  const auto file = As<Engine::TextFile>(AssetMgr::AssetMgr::instance()->LoadAsset(
      "lua/data/lang/" + *lang + "/" + fileName_, TypeOf<Engine::TextFile>(), AssetMgr::LoaderMaskUtil::SCRIPT));
  if (file) InitWithText(file->Content());
}

std::string ClientLanguageManager::GetString(std::string_view key) const {
  LoadDefaultIfNone();
  return LanguageManager::GetString(key);
}

std::string ClientLanguageManager::GetFormatString(std::string_view key, std::span<const TextArg> args) const {
  LoadDefaultIfNone();
  return LanguageManager::GetFormatString(key, args);
}

void ClientLanguageManager::LoadDefaultIfNone() const {
  // The lookups are const, yet the first may have to load. The cast is valid as long as the
  // manager itself is not a const object.
  if (LangCode.value_or("").empty()) const_cast<ClientLanguageManager*>(this)->InitLanguage(DefaultLang);
}

HotUpdateLanguageManager& HotUpdateLanguageManager::Instance() {
  return Engine::PerEngine<HotUpdateLanguageManager>();
}

XJLanguageManager& XJLanguageManager::Instance() {
  return Engine::PerEngine<XJLanguageManager>();
}

void XJLanguageManager::InitLanguageLoc() {
  // A language name, not a code such as "zh_CN". Unless empty, it also stops the default from
  // loading.
  LangCode = Engine::Device::Settings().Language;
  const char* name = LangCode == "ChineseSimplified" ? "lang/CHS/LocalizedText" : "lang/EN/LocalizedText";
  InitWithText(Engine::PackagedResources::Load<Engine::TextFile>(name)->Content());
}

}  // namespace QuarnCore::Client
