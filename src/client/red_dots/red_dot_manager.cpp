/*
 * Joins the two red-dot cores to their sources: local states come from a JSON preference, remote
 * ones from requests and pushes over the network connector. InitConfig has to run first, as it
 * hands the static source functions to both cores. Subscriptions go to one core by the kind of id,
 * whereas the server's list and pushes go to both. Those two callbacks look the manager up when
 * they run, so they reach the cores that are current then.
 */
#include "client/red_dots/red_dot_manager.h"

#include "client/network/vq_net_manage.h"
#include "core/text/number_text.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/platform/preferences.h"
#include "io/json/mini_json.h"
#include "net/connector/gate_connector.h"
#include "protocol/client/chat.h"

namespace QuarnCore::Client::RedDot {

namespace Messages = Tabrine::Core::Protocol::Client;
using Engine::EngineLog;

namespace {

// Parses the preference anew on each call. Text that yields no JSON object gives an empty map, not
// null.
Ref<States> ReadLocalStates() {
  Ref<HashMap<std::string, Any>> members;
  try {
    Hollen3D::MiniJSON::Json::Deserialize(Engine::Preferences::GetText(RedDotManager::LOCAL_REDDOT_KEY))
        .TryGet(members);
  } catch (const FormatError&) {  // what is no JSON holds no states
  }
  const auto states = New<States>();
  if (!members) return states;
  // {"01": 1, "02": 0, "03": -1} makes only "01" lit. The loop stands outside the try, so the
  // error for a value that is no integer reaches the caller.
  for (const auto& [id, value] : *members) states->Add(id, ParseNumber<int32_t>(value.ToString()) > 0);
  return states;
}

template <class Response, class Take>
void AskServer(const Ref<IO::ISerializable>& request, Take take) {
  VQNetManage::Instance().Connector()->Request<Response>(request, [take](const auto&, const Ref<Response>& response) {
    // A refused response ends here: the callback behind `take` is not called, and a core's query
    // that waits for it stays unanswered.
    if (Protocol::Response::CheckSuccess(response)) take(*response);
  });
}

}  // namespace

Ref<RedDotManager> RedDotManager::INSTANCE() {
  struct Holder {
    Ref<RedDotManager> mInstance = New<RedDotManager>();
  };
  return Engine::PerEngine<Holder>().mInstance;
}

void RedDotManager::InitConfig() {
  // The cores differ only in how one id is asked for. The remote whole-list function does nothing
  // but has to be given, since Flaw refuses a configuration without one.
  const auto configWith = [](QueryRedDotStatus local, QueryRedDotStatus remote) {
    return RedPointCoreConfig::RedPointCoreConfigBuilder()
        .SetSupportType(SupportType::ALL)
        .SetRelateType(RelateType::PARENTS)
        .SetLocalModuleCoreRequestEntity(LocalQueryAllInfoAction, std::move(local))
        .SetRemoteModuleCoreRequestEntity(RemoteQueryAllInfoAction, std::move(remote))
        .SetListenerRemoteStatusChange(ListenerRemoteStatusChange)
        .Build();
  };
  // The new cores hold no states, and none are fetched here.
  mRedDotModule = New<RedDotModule>();
  mRedDotModule->InitConfig(configWith(LocalQueryRedDotStatus, RemoteQueryRedDotStatus));
  mNewReddotModule = New<NewReddotModule>();
  mNewReddotModule->InitConfig(
      configWith(NamingTheId(NewLocalQueryRedDotStatus), NamingTheId(NewRemoteQueryRedDotStatus)));
}

void RedDotManager::Subscrible(const std::vector<std::string>& ids, const StatusAction& action) {
  mRedDotModule->Subscrible(ids, action);
}

void RedDotManager::ChangeLocalRedDotStatus(const std::string& id, bool status) {
  const Ref<States> stored = ReadLocalStates();
  // An id that the preference lacks is reported even when unlit.
  if (stored->ContainsKey(id) && stored->Get(id) == status) return;
  const StatusAction notify = mRedDotModule->LocalRedDotNotify();
  // Empty only before InitConfig, as SupportType::ALL gives the core a local handler.
  if (!notify) FailNullReference();
  notify(id, status);
}

void RedDotManager::NewSubscribleArray(EventIds eventIds, const Subscriber& action) {
  // Works on its own copy of the list: a blank and "A" subscribe "A" alone. NewSubscribleStr
  // instead hands a blank on to the core.
  std::erase_if(eventIds, [](const std::string& id) { return CUtils::Trim(id).empty(); });
  mNewReddotModule->Subscrible(eventIds, action);
}

void RedDotManager::NewSubscribleStr(const std::string& eventId, const Subscriber& action) {
  mNewReddotModule->Subscrible(eventId, action);
}

void RedDotManager::QueryAllReddotStatus() {
  AskServer<Messages::ClientQueryAlLRedDotInfoResponse>(
      New<Messages::ClientQueryAlLRedDotInfoRequest>(), [](const auto& answer) {
        INSTANCE()->mRedDotModule->SetRemoteReddotData(answer.s2c_info);
        INSTANCE()->mNewReddotModule->SetRemoteReddotData(answer.s2c_info);
      });
}

void RedDotManager::LocalQueryAllInfoAction(const StatesAction& callback) {
  const Ref<States> states = ReadLocalStates();
  if (callback) callback(states);
}

void RedDotManager::LocalQueryRedDotStatus(const std::string& Id, const StatusAction& callback) {
  // NamingTheId calls the callback without a check, so an empty one has to be stopped here.
  if (callback) NamingTheId(NewLocalQueryRedDotStatus)(Id, callback);
}

void RedDotManager::NewLocalQueryRedDotStatus(const std::string& Id, const LitAction& callback) {
  const bool lit = ReadLocalStates()->Get(Id);
  if (callback) callback(lit);
}

void RedDotManager::RemoteQueryRedDotStatus(const std::string& Id, const StatusAction& callback) {
  NewRemoteQueryRedDotStatus(Id, [Id, callback](bool lit) {
    if (callback) callback(Id, lit);
  });
}

void RedDotManager::NewRemoteQueryRedDotStatus(const std::string& Id, const LitAction& callback) {
  const auto request = New<Messages::ClientIsShowRedDotRequest>();
  request->c2s_reddotId = Id;
  AskServer<Messages::ClientIsShowRedDotResponse>(request, [callback](const auto& answer) {
    if (callback) callback(answer.s2c_isShow);
  });
}

void RedDotManager::ListenerRemoteStatusChange() {
  const auto feed = [](const Ref<Messages::ClientRedDotNotify>& push) {
    if (!push->s2c_reddotId) return;
    const auto feedCore = [&](RedDotCore& core) {
      // Empty for a core that is not yet configured: the listener is added while the first core is
      // set up, before the second is. The action reports the state even when unchanged, and it
      // holds its core, so a subscriber may replace the cores while it runs.
      if (const StatusAction notify = core.RemoteRedDotNotify()) notify(*push->s2c_reddotId, push->s2c_status);
    };
    feedCore(*INSTANCE()->mRedDotModule);
    feedCore(*INSTANCE()->mNewReddotModule);
  };
  VQNetManage::Instance().Connector()->Listen<Messages::ClientRedDotNotify>(feed, true);
}

HashMap<std::string, int32_t> RedDotManager::DictionaryChange(const States& states) {
  HashMap<std::string, int32_t> numbers;
  for (const auto& [id, lit] : states) numbers.Add(id, lit ? 1 : 0);
  return numbers;
}

void RedDotManager::SetTestService(const Ref<States>& states) {
  if (!states) return;
  for (const auto& [id, lit] : *states) EngineLog::Info("ReddotLog ID :" + id + ",状态：" + ToText(lit));
}

void RedDotManager::SetTestService(const std::string& s2c_reddotId, bool s2c_status) {
  EngineLog::Info("ReddotLog ID Notify:" + s2c_reddotId + ",状态：" + ToText(s2c_status));
}

void RedDotExample::Subscrible() {
  const auto logAs = [](const std::string& dot) {
    // The text is copied into the lambda, which outlives this call; the id handed in is ignored.
    return Subscriber([dot](const std::string&, bool lit) { EngineLog::Info(dot + " received " + ToText(lit)); });
  };
  const auto manager = RedDotManager::INSTANCE();
  manager->NewSubscribleStr("HISTORY_ENTER_EVENT_1001_20004", logAs("The library's dot of one hero"));
  manager->NewSubscribleStr("HISTORY_ENTER_EVENT_WAIPAI", logAs("The library's dot of the dispatch button"));
}

void RedDotExample::ChangeStatusTemp() {
  RedDotManager::INSTANCE()->ChangeLocalRedDotStatus(RedDotConstants::MAIN_VIEW_BUTTOM_TERRITORY_BUTTON, true);
}

// A subscriber of "01" still hears lit while the local states have a lit child such as "01:1-02".
void RedDotExample::ChangeStatusTemp1() {
  RedDotManager::INSTANCE()->ChangeLocalRedDotStatus(RedDotConstants::MAIN_VIEW_BUTTOM_TERRITORY_BUTTON, false);
}

}  // namespace QuarnCore::Client::RedDot
