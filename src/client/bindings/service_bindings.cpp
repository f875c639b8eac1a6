/*
 * Binds events, time and configuration for scripts. Subscribing wraps a script's function so that
 * it receives an event's data as an Array, and firing copies the script's table into a map before
 * it goes to EventManager. Path settings pass through small templates that look up the current
 * DataPathHelper at each access. The remaining functions mostly pair a member with the name that
 * scripts use for it.
 */
#include "client/bindings/service_bindings.h"

#include "client/config/app_version.h"
#include "client/config/build_params.h"
#include "client/config/data_path_helper.h"
#include "client/config/language_managers.h"
#include "client/events/event_manager.h"
#include "client/time/time_manager.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

using ScriptHandler = std::function<void(const std::string& eventName, const Ref<Array<Any>>& data)>;

bool SubscribeScript(const std::string& eventName, ScriptHandler handler) {
  // Checked before subscribing, as an empty std::function would throw only later, when the event
  // is fired.
  RequireArgument(handler, "fn");
  // The handler is copied into the lambda, since the parameter is gone by the time an event fires.
  // The new Array copies `data`, so a script may keep the array after the call.
  EventManager::SubscribeLua(eventName, [handler](const std::string& name, const std::vector<Any>& data) {
    handler(name, New<Array<Any>>(data));
  });
  return true;
}

// Takes the raw arguments so that the number of results can vary: true when EventManager reports
// success, and no result otherwise, which a script sees as nil when it assigns it.
void UnsubscribeScript(Lua::Arguments& arguments) {
  if (EventManager::UnsubscribeLua(arguments.Get<std::string>(0))) arguments.Return(true);
}

bool FireFromScript(const std::string& eventName, const Ref<Lua::Table>& tbl) {
  RequireArgument(tbl, "tbl");
  // The table's pairs are copied one level deep, so entries that the script later adds or replaces
  // in its table do not show in the map.
  const auto payload = New<HashMap<Any, Any>>();
  for (const auto& [key, value] : tbl->Pairs()) payload->Put(key, value);
  // The map is the single item of the event's data: `Fire("x", {id = 7})` gives a list of length 1
  // whose item maps "id" to 7.
  EventManager::Fire(eventName, {payload});
  return true;
}

// To scripts a member of the current paths is one of the class.
template <auto kMember>
auto GetPath() {
  // A return type of `auto` drops the reference, so the value is copied and Value in BindPath is
  // the plain type. Current() is asked at each call, so the result follows a change of the current
  // helper.
  return DataPathHelper::Current().*kMember;
}

// Binds one member for reading and writing. As the member is a template argument, getter and
// setter need to capture nothing, and a write goes to the helper that is current at that moment.
template <auto kMember>
void BindPath(Lua::ClassBinder<DataPathHelper>& paths, std::string_view name) {
  using Value = decltype(GetPath<kMember>());
  paths.StaticProperty(name, &GetPath<kMember>, [](Value value) { DataPathHelper::Current().*kMember = value; });
}

void BindDataPaths(Lua::Binder& binder) {
  using Paths = DataPathHelper;
  auto paths = binder.Class<Paths>("DataPathHelper");
  // VERSION_SERVER_URL and ResRoot use GetPath without a setter, so scripts are given no way to
  // assign them here. Members that scripts may also set go through BindPath below.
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
        // A span owns nothing, so the script's arguments are first turned into TextArg values in a
        // local vector that lives until the formatting is done. Two arguments after the key make a
        // span of 2, none an empty one.
        const std::vector<TextArg> list(args.begin(), args.end());
        return it.GetFormatString(key, std::span<const TextArg>(list));
      });
  // Texts is named as the base class, so the text methods bound above are not listed again; this
  // class and the next add just what is their own.
  binder.Class<HotUpdateLanguageManager, Texts>("HotUpdateLanguageManager")
      .StaticProperty("Instance", &HotUpdateLanguageManager::Instance);
  binder.Class<XJLanguageManager, Texts>("XJLanguageManager")
      .StaticProperty("Instance", &XJLanguageManager::Instance)
      .Method("InitLanguageLoc", &XJLanguageManager::InitLanguageLoc);
}

}  // namespace

void BindEventBus(Lua::Binder& binder) {
  // Subscribe, Unsubscribe and Fire go to the wrappers above, which translate between a script's
  // functions and tables and the callbacks and vectors of EventManager.
  binder.Class<EventManager>("EventManager")
      .Static("Subscribe", &SubscribeScript)
      .Static("Unsubscribe", &UnsubscribeScript)
      .Static("Fire", &FireFromScript)
      .StaticProperty("defaultParam", &EventManager::defaultParam);
  binder.Class<GameEvent>("GameEvent")
      .StaticField("SYS_GAME_START", &GameEvent::SYS_GAME_START)
      .StaticField("SYS_NOTWORK_DISCONNECTED", &GameEvent::SYS_NOTWORK_DISCONNECTED)
      .StaticField("EVENT_SYS_NOTWORK_KICKED", &GameEvent::EVENT_SYS_NOTWORK_KICKED)
      .StaticField("SYS_ON_APPLICATION_PAUSE", &GameEvent::SYS_ON_APPLICATION_PAUSE)
      .StaticField("SYS_ON_APPLICATION_FOCUS", &GameEvent::SYS_ON_APPLICATION_FOCUS)
      .StaticField("SYS_ON_APPLICATION_QUIT", &GameEvent::SYS_ON_APPLICATION_QUIT);
}

void BindTimeManager(Lua::Binder& binder) {
  using Time = TimeManager;
  // What is bound with Method needs the object from Instance, as in
  // `TimeManager.Instance:Remove(...)`, while what is bound with Static is called on the class
  // itself. The quoted names are what scripts look up, so their spelling must stay even where it
  // is odd.
  binder.Class<Time>("GameFramework.TimeManager")
      .StaticProperty("Instance", &Time::Instance)
      .Method("AddDeadLine", &Time::AddDeadLine)
      .Method("AddDeadLineStr", &Time::AddDeadLineStr)
      .Method("AddCoundDown", &Time::AddCoundDown)
      .Method("AddCoundDown2", &Time::AddCoundDown2)
      .Method("AddSecond", &Time::AddSecond)
      .Method("AddSecondInt", &Time::AddSecondInt)
      .Method("AddMillisecond", &Time::AddMillisecond)
      .Method("AddMinute", &Time::AddMinute)
      .Method("Remove", &Time::Remove)
      .Method("Check", &Time::Check)
      .Method("ClearAll", &Time::ClearAll)
      .Static("GetNowTime", &Time::GetNowTime)
      .Static("GetNowUtcTimeStamp", &Time::GetNowUtcTimeStamp)
      .Static("GetNowUtcDataTime", &Time::GetNowUtcDataTime)
      .Static("RealtimeSinceStartup", &Time::RealtimeSinceStartup)
      .Static("SetServerTime", &Time::SetServerTime)
      .Static("GetServerDate", &Time::GetServerDate)
      .Static("GetNextDayOfWeekStartTime", &Time::GetNextDayOfWeekStartTime)
      .Static("TimeData2Timestamp", &Time::TimeData2Timestamp)
      .Static("ConvertToDateTime", &Time::ConvertToDateTime)
      .Static("ConvertSecondsToUtcTime", &Time::ConvertSecondsToUtcTime)
      .Static("ConvertMSToUtcDateTime", &Time::ConvertMSToUtcDateTime)
      .Static("CheckTime", &Time::CheckTime)
      .Static("SetDeadLine", &Time::SetDeadLine)
      .Static("SetDeadLineStr", &Time::SetDeadLineStr)
      .Static("SetDeadLineMs", &Time::SetDeadLineMs)
      .Static("SetCountDown", &Time::SetCountDown)
      .Static("SetCountDownByMillisecond", &Time::SetCountDownByMillisecond)
      .Static("SetEveryMilliSecond", &Time::SetEveryMilliSecond)
      .Static("SetEverySecond", &Time::SetEverySecond)
      .Static("SetEverySecondInt", &Time::SetEverySecondInt)
      .Static("SetEveryMinute", &Time::SetEveryMinute)
      .Static("RemoveTime", &Time::RemoveTime)
      .Static("SetStartTime", &Time::SetStartTime)
      .Static("GetSystemTime", &Time::GetSystemTime)
      .Static("OnDispose", &Time::OnDispose)
      .Static("SetPauseState", &Time::SetPauseState);
}

void BindConfiguration(Lua::Binder& binder) {
  binder.Class<App>("App")
      .Constant("csVersion", App::csVersion)
      .Static("GetAppVersion", &App::GetAppVersion)
      .Static("GetCsVersion", &App::GetCsVersion);
  // BuildParams goes by its description, and the constant AssetPath is added to it by hand.
  binder.Described<BuildParams>().Constant("AssetPath", BuildParams::AssetPath);
  BindDataPaths(binder);
  BindLanguages(binder);
}

}  // namespace QuarnCore::Client
