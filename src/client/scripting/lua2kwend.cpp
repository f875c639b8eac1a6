/*
 * Carries out those facade calls of the scripts that take several steps: the version line, bulk
 * work on windows and packages, emoji, loading, signed posts and the developers' displays. The
 * methods keep no state of their own and act on the managers' shared instances, so their effects
 * are visible to the whole client. Bad input and unreadable files are thrown to the calling
 * script, while a failed post arrives later, as a text in its callback.
 */
#include "client/scripting/lua2kwend.h"

#include <charconv>

#include "client/account/data_mgr.h"
#include "client/account/signed_post.h"
#include "client/config/app_version.h"
#include "client/config/data_path_helper.h"
#include "client/developer/fps_logic.h"
#include "client/developer/hollen_debug_gui.h"
#include "client/startup/tabrine_main.h"
#include "client/texts/illegal_word_detection.h"
#include "client/ui/pavo_ui_manager.h"
#include "core/text/utf16.h"
#include "engine/bundles/bundle.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/widgets/labels.h"
#include "files/resource.h"
#include "io/json/mini_json.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"

namespace QuarnCore::Client {

// For the product line "dev", a mini game abbreviated "mg" of type 3 and account 7, the first part
// grows from "dev_" over "dev_mg" and "dev_mg3" to "dev_mg3_a7". Other sources get no type number,
// and an account id below 1 leaves out the "_a" part.
std::string Lua2Kwend::GetGameVersionMessage() {
  const BuildParams& build = *TabrineMain::Instance()->BuildParams();
  std::string line = DataPathHelper::Current().ProductLine + "_";
  line += DataMgr::AbbreviationUseSourceState(build.userSourceState);
  if (build.userSourceState == UseSourceState::MiniGame) line += std::to_string(build.miniGameType);
  if (build.accountID >= 1) line += "_a" + std::to_string(build.accountID);
  return line + " App:" + App::GetAppVersion() + " Res:" + AssetMgr::AssetUtil::GetResVersion();
}

void Lua2Kwend::CloaeAllDLGUI() {
  PavoUIManager& pages = PavoUIManager::Instance();
  for (const Ref<PavoUI>& page : pages.GetAllUIs()) {
    const bool stays = page->pavoUIName() == "mainHud" || page->pavoUIName() == "topMoney";
    // The comparison relies on the order of the enumerators: pages on LOW itself stay open as
    // well. A page is spared by its page name but closed by its package name.
    if (page->pavoUIType > PavoUIType::LOW && !stays) pages.ClosePage(page->pavoPackage());
  }
}

void Lua2Kwend::ChangeLang(const std::string& langCode) {
  // The old packages go first, so that the reload starts from none; `TabrineMain` hears of the new
  // language last.
  Engine::Ui::Package::RemoveAll();
  PavoUIManager::Instance().ReloadPackages();
  TabrineMain::Instance()->ChangeLang(langCode);
}

void Lua2Kwend::SetTextEmoji(Engine::Ui::Label& text, const std::string& pkgName) {
  // Cleared first, so that a code point the new package has no item for does not keep the picture
  // of an earlier package.
  text.Emojis.Clear();
  for (uint32_t codePoint = 0x1F600; codePoint <= 0x1F637; ++codePoint) {
    char digits[8];
    const std::string name(digits, std::to_chars(digits, std::end(digits), codePoint, 16).ptr);
    const auto item = Engine::Ui::Package::FindItem("ui://" + pkgName + "/" + name);
    if (item) text.Emojis.Put(codePoint, item->Url());
  }
}

void Lua2Kwend::InputReplaceSelection(Engine::Ui::TextBox& input, std::string_view emojiName) {
  uint32_t codePoint = 0;
  const auto [end, error] = std::from_chars(emojiName.begin(), emojiName.end(), codePoint, 16);
  const bool isSurrogate = codePoint >= 0xD800 && codePoint <= 0xDFFF;
  // The whole name must be read: "1f600" passes, while "0x1f600" stops at the "x" and "" has no
  // digits. Surrogates and values above 0x10FFFF are refused because they are not characters of
  // Unicode.
  if (error != std::errc() || end != emojiName.end() || codePoint > 0x10FFFF || isSurrogate) {
    throw FormatError("No code point: " + std::string(emojiName));
  }
  input.ReplaceSelection(Utf16::TextOf(codePoint));
}

std::string Lua2Kwend::LoadStreamData(const std::string& path) {
  const Text text = IO::Resource::LoadAllText(path);
  // A failed load becomes an error, so that a script cannot take it for an empty file.
  if (!text) throw IOError("Cannot open " + path);
  return *text;
}

Ref<Engine::SceneObject> Lua2Kwend::GetGoByABName(const std::string& abName) {
  const std::string root = DataPathHelper::Current().GAME_EDITOR_ROOT.value_or("");
  // Exactly one slash joins the parts: root "/ed" with "a.ab" or "/a.ab" gives "/ed/a.ab".
  const auto bundle = Engine::Bundle::FromFile(root + (abName.starts_with('/') ? "" : "/") + abName);
  const std::vector<std::string> names = bundle->AssetNames();
  const auto original = names.empty() ? nullptr : bundle->Load<Engine::SceneObject>(names.front());
  // The copy is made only after this, so the unload must leave the loaded original usable; hence
  // `false`.
  bundle->Unload(false);
  const Ref<Engine::SceneObject> copy = original->Copy();
  copy->GetTransform()->SetPosition({});
  copy->GetTransform()->SetRotation(Engine::Quaternion::Identity);
  return copy;
}

void Lua2Kwend::AddSensitiveWords(const Ref<Lua::Table>& words, const Text& skipList) {
  std::vector<std::string> list;
  // Lua counts from 1, so the last index is the length itself.
  for (int64_t i = 1, count = words->Length(); i <= count; ++i) list.push_back(words->Get(i).ToString());
  IllegalWordDetection::Init(list, skipList);
}

void Lua2Kwend::RequestPost(const std::string& path, const Ref<TextMap>& paramDic, OnPosted onComplete) {
  RequireArgument(paramDic, "paramDic");
  const std::string json = Hollen3D::MiniJSON::Json::Serialize(paramDic);
  // The lambda holds its own copy of the callback, since the answer may come after this method has
  // returned. Without a callback the answer is dropped.
  PostSigned(path, json, SignedBody::Base64, 0, [onComplete](const HttpRequest::ResponseData& response) {
    if (!onComplete) return;
    const bool succeeded = response.Result == HttpRequest::ResultType::Success;
    // Scripts get a single text for both outcomes: a transport text "timeout" arrives as
    // "error:timeout".
    onComplete(succeeded ? WithoutByteOrderMarks(response.Content) : "error:" + response.Content);
  });
}

void Lua2Kwend::OpenFps() {
  // `GetOrAdd` keeps repeated calls from stacking several counters on the debug GUI's object.
  HollenDebugGUI::GetInstance()->Owner()->GetOrAdd<FpsLogic>();
}

void Lua2Kwend::CloseFps() {
  Engine::Destroy(HollenDebugGUI::GetInstance()->Owner()->Get<FpsLogic>());
}

void Lua2Kwend::OpenLog() {
  // The GUI comes up before log output is enabled; `CloseLog` goes in the same order, so output is
  // still on while the GUI closes.
  HollenDebugGUI::InitDebuger();
  GameLog::EnableLog();
}

void Lua2Kwend::CloseLog() {
  HollenDebugGUI::CloseDebuger();
  GameLog::DisableLog();
}

}  // namespace QuarnCore::Client
