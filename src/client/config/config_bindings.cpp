#include "client/bindings/script_classes.h"
#include "client/config/app_version.h"
#include "client/config/build_params.h"
#include "client/config/data_path_helper.h"
#include "client/config/language_managers.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

// To scripts a member of the current paths is one of the class.
template <auto kMember>
auto GetPath() {
  return DataPathHelper::Current().*kMember;
}

template <auto kMember>
void BindPath(Lua::ClassBinder<DataPathHelper>& paths, std::string_view name) {
  using Value = decltype(GetPath<kMember>());
  paths.StaticProperty(name, &GetPath<kMember>, [](Value value) { DataPathHelper::Current().*kMember = value; });
}

void BindDataPaths(Lua::Binder& binder) {
  using Paths = DataPathHelper;
  auto paths = binder.Class<Paths>("DataPathHelper");
  paths.StaticProperty("VERSION_SERVER_URL", &GetPath<&Paths::VERSION_SERVER_URL>)
      .StaticProperty("ResRoot", &GetPath<&Paths::ResRoot>)
      .StaticProperty("IsChineseChannal", &Paths::IsChineseChannal)
      .StaticProperty("embedUserSourceState", &Paths::embedUserSourceState)
      .StaticProperty("UPDATE_FILE_NAME", &Paths::UPDATE_FILE_NAME)
      .StaticProperty("MPQ_SAVE_PATH", &Paths::MPQ_SAVE_PATH)
      .StaticProperty("MPQ_LOCAL_PATH", &Paths::MPQ_LOCAL_PATH)
      .Static("Init", &Paths::Init)
      .Static("SetStorageRootURL", &Paths::SetStorageRootURL)
      .Static("RedirectImage", &Paths::RedirectImage)
      .Static("GetPlatformForAssetBundles", &Paths::GetPlatformForAssetBundles);
  BindPath<&Paths::IsUseMPQ>(paths, "IsUseMPQ");
  BindPath<&Paths::IsUseAddressable>(paths, "IsUseAddressable");
  BindPath<&Paths::ProductLine>(paths, "ProductLine");
  BindPath<&Paths::server_list>(paths, "server_list");
  BindPath<&Paths::thinkAppid>(paths, "thinkAppid");
  BindPath<&Paths::imAppKey>(paths, "imAppKey");
  BindPath<&Paths::imSecretKey>(paths, "imSecretKey");
  BindPath<&Paths::StorageRootURL>(paths, "StorageRootURL");
  BindPath<&Paths::StorageRootURLWithVersion>(paths, "StorageRootURLWithVersion");
  BindPath<&Paths::GAME_EDITOR_DATA_ROOT>(paths, "GAME_EDITOR_DATA_ROOT");
  BindPath<&Paths::GAME_EDITOR_ROOT>(paths, "GAME_EDITOR_ROOT");
  BindPath<&Paths::STREAMING_ASSETS_ROOT>(paths, "STREAMING_ASSETS_ROOT");
  BindPath<&Paths::STREAMING_ASSETS_RELATIVE_ROOT>(paths, "STREAMING_ASSETS_RELATIVE_ROOT");
  BindPath<&Paths::UI_EDITOR_ROOT>(paths, "UI_EDITOR_ROOT");
  BindPath<&Paths::UI_EDITOR_RES_ROOT>(paths, "UI_EDITOR_RES_ROOT");
  BindPath<&Paths::UI_EDITOR_XML_ROOT>(paths, "UI_EDITOR_XML_ROOT");
  BindPath<&Paths::CLIENT_RESOURCEDATA_ROOT>(paths, "CLIENT_RESOURCEDATA_ROOT");
  BindPath<&Paths::HTTP_DOWNLOAD_MPQ_SUFFIX>(paths, "HTTP_DOWNLOAD_MPQ_SUFFIX");
  BindPath<&Paths::REDIRECT_IMAGE_SUFFIX>(paths, "REDIRECT_IMAGE_SUFFIX");
}

void BindLanguages(Lua::Binder& binder) {
  using Texts = ClientLanguageManager;
  binder.Class<Texts>("QuarnCore.LanguageManager")
      .Constant("DefaultLang", Texts::DefaultLang)
      .Constant("EnglishLang", Texts::EnglishLang)
      .ReadOnly("LangCode", &Texts::LangCode)
      .Method("InitLanguage", &Texts::InitLanguage)
      .Method("InitWithText", &Texts::InitWithText)
      .Method("InitWithPath", &Texts::InitWithPath)
      .Method("Clear", &Texts::Clear)
      .Method("ContainsKey", &Texts::ContainsKey)
      .Method("GetString", &Texts::GetString)
      .Method("GetFormatString", [](Texts& it, std::string_view key, const Lua::Rest& args) {
        const std::vector<TextArg> list(args.begin(), args.end());
        return it.GetFormatString(key, std::span<const TextArg>(list));
      });
  binder.Class<HotUpdateLanguageManager, Texts>("HotUpdateLanguageManager")
      .StaticProperty("Instance", &HotUpdateLanguageManager::Instance);
  binder.Class<XJLanguageManager, Texts>("XJLanguageManager")
      .StaticProperty("Instance", &XJLanguageManager::Instance)
      .Method("InitLanguageLoc", &XJLanguageManager::InitLanguageLoc);
}

}  // namespace

void BindConfiguration(Lua::Binder& binder) {
  binder.Class<App>("App")
      .Constant("csVersion", App::csVersion)
      .Static("GetAppVersion", &App::GetAppVersion)
      .Static("GetCsVersion", &App::GetCsVersion);
  binder.Described<BuildParams>().Constant("AssetPath", BuildParams::AssetPath);
  BindDataPaths(binder);
  BindLanguages(binder);
}

}  // namespace QuarnCore::Client
