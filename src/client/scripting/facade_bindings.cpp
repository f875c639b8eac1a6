/*
 * Registers what scripts reach as "GameFramework.Lua2Kwend", together with the two forwarding
 * components of `LuaBridge`. `BindFacade` opens the facade class once and passes it by reference
 * through four groups, each of which chains its entries onto it; the forwarders get the plain
 * binder, as they are classes of their own. An entry is either the address of a static function or
 * variable, or a lambda that fetches its manager when a script calls it. Binding therefore touches
 * no manager instance and can run before the managers are set up.
 */
#include "client/bindings/script_classes.h"
#include "client/config/data_path_helper.h"
#include "client/scripting/lua2kwend.h"
#include "client/scripting/lua_bridge.h"
#include "client/scripting/lua_helper.h"
#include "client/sdk/super_welfare_browser.h"
#include "client/startup/tabrine_main.h"
#include "client/texts/illegal_word_detection.h"
#include "client/ui/pavo_ui_manager.h"
#include "engine/motion/clip_player.h"
#include "engine/platform/preferences.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/widgets/labels.h"
#include "engine/view/camera.h"
#include "lua/binder.h"
#include "resources/assets/asset_mgr.h"
#include "resources/assets/asset_util.h"

namespace QuarnCore::Client {
namespace {

using Facade = Lua::ClassBinder<Lua2Kwend>;
using Name = const std::string&;

// Asked anew at each script call; the entries below capture no manager, so none of them can hold
// on to an old one.
PavoUIManager& Pages() {
  return PavoUIManager::Instance();
}

// The axis is a template argument, so that each instance is a plain function of three parameters
// whose address can be bound: `SetPosOn<&Vector3::X>` becomes "SetPosX".
template <float Engine::Vector3::*kAxis>
void SetPosOn(const Lua2Kwend::Place& transform, float value, bool local) {
  Lua2Kwend::SetPos(transform, kAxis, value, local);
}

// Sets the angle and does not add to it: with angles (10, 20, 30), "RotateY" with 90 gives (10,
// 90, 30), and a second such call changes nothing.
template <float Engine::Vector3::*kAxis>
void RotateAbout(const Lua2Kwend::Place& transform, float angle, bool local) {
  Lua2Kwend::Rotate(transform, kAxis, angle, local);
}

// "Global" means screen coordinates here. The point goes through `root` as a whole, and the two
// references receive its position in the space of that widget.
void GlobalToLocal(Engine::Ui::Widget& root, float x, float y, float& retX, float& retY) {
  const Engine::Vector2 point = root.FromScreen({x, y});
  retX = point.X;
  retY = point.Y;
}

// clang-format off
void BindBuildFacts(Facade& facade) {
  // Build parameters are read through `TabrineMain` at each access, so scripts see what it holds
  // at that moment and must not ask before it has an instance. The device type is the same text on
  // each platform; what depends on the platform is the global "IsWindows", which `LuaMgr` sets.
  // The battle editor counts as on for a stored preference of exactly 1.
  facade.Static("StartGameContinue", [] { TabrineMain::Instance()->StartGameContinue(); })
      .StaticProperty("BuildParams", [] { return TabrineMain::Instance()->BuildParams(); })
      .StaticProperty("embedUserSourceState", &DataPathHelper::embedUserSourceState)
      .Static("GetCurrentMiniGameType", [] { return TabrineMain::Instance()->BuildParams()->miniGameType; })
      .Static("GetDeviceType", [] { return "android"; })
      .Static("GetResVersion", &AssetMgr::AssetUtil::GetResVersion)
      .Static("ToBefittingByte", &AssetMgr::AssetUtil::ToBefittingByte)
      .Static("GetGameVersionMessage", &Lua2Kwend::GetGameVersionMessage)
      .Static("GetBattleEditorStatus", [] { return Engine::Preferences::GetInt("startBattleEditor") == 1; });
}

// Pages are addressed by the name of their package. `Lua::Rest` takes the arguments a script adds
// after the named ones and hands them on to the new page; "OpenFUI" lets the script choose the
// layer, while "CreateFUI" passes `PavoUIType::None`.
void BindPages(Facade& facade) {
  using Made = Engine::Ui::Factory::Made;
  // "CloseFUI" is registered twice, with different parameters: without an argument it hides the
  // current page and returns the manager's answer, with a package name it closes that page and
  // returns nothing. "FindUI" and "FindFUI" are two names for one lookup, so a change to one
  // belongs in the other too.
  facade.Static("OnInitPAVUIPackage", &PavoUIManager::InitPackage)
      .Static("OpenFUI", [](Name pkg, Name page, PavoUIType type, const Lua::Rest& args) { return Pages().CreateFUI(pkg, page, type, args); })
      .Static("CreateFUI", [](Name pkg, Name page, const Lua::Rest& args) { return Pages().CreateFUI(pkg, page, PavoUIType::None, args); })
      .Static("GetCurrentFUI", [] { return Pages().GetCurrentUI(); })
      .Static("FindUI", [](Name pkg) { return Pages().FindUI(pkg); })
      .Static("FindFUI", [](Name pkg) { return Pages().FindUI(pkg); })
      .Static("GetFUI", [](Name pkg) { return Pages().GetUI(pkg); })
      .Static("LoadGObject", [](Name pkg) { Pages().LoadGObject(pkg); })
      .Static("UnloadPackge", [](Name pkg) { Pages().UnloadPackge(pkg); })
      .Static("CreateGObject", [](Name pkg, Name item, const Made& made, bool async) { Pages().CreateGObject(pkg, item, made, async); })
      .Static("CloseFUI", [] { return Pages().HideCurrPage(); })
      .Static("CloseFUI", [](Name pkg) { Pages().ClosePage(pkg); })
      .Static("CloseAllFUI", [] { Pages().CloseAllPages(true); })
      .Static("CloaeAllDLGUI", &Lua2Kwend::CloaeAllDLGUI)
      .Static("ChangeLang", &Lua2Kwend::ChangeLang)
      .Static("OpenSuperWelfare", &SuperWelfareBrowser::Show)
      .Static("CloseSuperWelfare", &SuperWelfareBrowser::Close)
      .Static("SetTextEmoji", &Lua2Kwend::SetTextEmoji)
      .Static("InputReplaceSelection", &Lua2Kwend::InputReplaceSelection)
      .Static("IsUrlExist", [](Name url) { return Engine::Ui::Package::FindItem(url) != nullptr; })
      .Static("GlobalToLocal", &GlobalToLocal);
}

// The three "Contains" entries only ask the asset manager and load nothing. The word checks depend
// on the list that "AddSensitiveWords" hands over, so a script calls that one first.
void BindData(Facade& facade) {
  using Assets = AssetMgr::AssetMgr;
  // "RequestPost" has two forms, one for a Lua table and one for a `TextMap`; both end in
  // `Lua2Kwend::RequestPost`, so signing and error texts are the same for either.
  facade.Static("LoadStreamData", &Lua2Kwend::LoadStreamData)
      .Static("GetGoByABName", &Lua2Kwend::GetGoByABName)
      .Static("ContainsAsset", [](Name key) { return Assets::instance()->ContainsAsset(key); })
      .Static("ContainsSound", [](Name key) { return Assets::instance()->ContainsSound(key); })
      .Static("ContainsPrefab", [](Name key) { return Assets::instance()->ContainsPrefab(key); })
      .Static("RequestPost", [](Name path, const Ref<Lua::Table>& table, Lua2Kwend::OnPosted done) {
        // Keys and values become texts before anything is sent. A table with both the number 1 and
        // the text "1" as keys therefore fails with a DuplicateKeyError here, and no request
        // leaves.
        Lua2Kwend::RequestPost(path, LuaHelper::Table2DictionaryStringPair(table), std::move(done));
      })
      .Static("RequestPost", &Lua2Kwend::RequestPost)
      .Static("AddSensitiveWords", &Lua2Kwend::AddSensitiveWords)
      .Static("HasSensitiveWords", &IllegalWordDetection::Check)
      .Static("FilterSensitiveWords", [](std::string_view msg) { return IllegalWordDetection::Filter(msg, "*"); })
      .Static("OpenFps", &Lua2Kwend::OpenFps)
      .Static("CloseFps", &Lua2Kwend::CloseFps)
      .Static("OpenLog", &Lua2Kwend::OpenLog)
      .Static("CloseLog", &Lua2Kwend::CloseLog);
}
// clang-format on

void BindTransformChores(Facade& facade) {
  using Engine::Vector3;
  // `Lua2Kwend::SetPos` and `Lua2Kwend::Rotate` take a pointer to a member, which a script has no
  // value for; they are offered through one template instance for each axis instead. A new axis
  // entry needs only another instance, with no new function.
  facade.Static("SetPosition", &Lua2Kwend::SetPosition)
      .Static("SetRotation", &Lua2Kwend::SetRotation)
      .Static("SetPosX", &SetPosOn<&Vector3::X>)
      .Static("SetPosY", &SetPosOn<&Vector3::Y>)
      .Static("SetPosZ", &SetPosOn<&Vector3::Z>)
      .Static("RotateX", &RotateAbout<&Vector3::X>)
      .Static("RotateY", &RotateAbout<&Vector3::Y>)
      .Static("RotateZ", &RotateAbout<&Vector3::Z>)
      .Static("MoveToTarget", &Lua2Kwend::MoveToTarget)
      .Static("GetSqrDistance", &Lua2Kwend::GetSqrDistance)
      .Static("AtForward", &Lua2Kwend::AtForward)
      .Static("SetScaleRatio", &Lua2Kwend::SetScaleRatio)
      .Static("WorldToScreenPoint", &Lua2Kwend::WorldToScreenPoint)
      .Static("SetAnimationWithCompleteCallback", &Lua2Kwend::SetAnimationWithCompleteCallback);
}

// No constructor is registered for either class: scripts get a component through `Attach`, which
// returns the object's existing one or adds it, and gives null for an object that is no longer
// alive. Attaching twice thus yields the same component, and assigning an action again replaces
// the earlier one.
void BindForwarders(Lua::Binder& binder) {
  using LuaBridge::QueltSimple, LuaBridge::QueltUpdate;
  // The fields are what scripts write their functions to. One left empty is skipped, and the
  // component clears them all when it is destroyed, so a script should not expect `data` or an
  // action to outlive the object.
  binder.Class<QueltSimple>("LuaBridge.QueltSimple")
      .Static("Attach", &QueltSimple::Attach)
      .Field("data", &QueltSimple::data)
      .Field("actionCreated", &QueltSimple::actionCreated)
      .Field("actionStarted", &QueltSimple::actionStarted)
      .Field("actionEnabled", &QueltSimple::actionEnabled)
      .Field("actionDisabled", &QueltSimple::actionDisabled)
      .Field("actionDestroyed", &QueltSimple::actionDestroyed)
      .Field("actionPaused", &QueltSimple::actionPaused)
      .Field("actionFocused", &QueltSimple::actionFocused)
      .Field("actionQuitting", &QueltSimple::actionQuitting);
  // Handles the frame update alone, which `QueltSimple` does not forward. A script that wants both
  // attaches both; each has its own `data`.
  binder.Class<QueltUpdate>("LuaBridge.QueltUpdate")
      .Static("Attach", &QueltUpdate::Attach)
      .Field("data", &QueltUpdate::data)
      .Field("actionUpdate", &QueltUpdate::actionUpdate);
}

}  // namespace

void BindFacade(Lua::Binder& binder) {
  // A named local, since the groups take the class by reference and add to this same binder.
  Facade facade = binder.Class<Lua2Kwend>("GameFramework.Lua2Kwend");
  BindBuildFacts(facade);
  BindPages(facade);
  BindData(facade);
  BindTransformChores(facade);
  BindForwarders(binder);
}

}  // namespace QuarnCore::Client
