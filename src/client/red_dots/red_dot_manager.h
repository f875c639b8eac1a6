#pragma once

#include <string>
#include <vector>

#include "client/red_dots/new_reddot_module.h"
#include "client/red_dots/red_dot_module.h"

namespace QuarnCore::Client::RedDot {

// Ids of the main view's and the territory view's buttons.
struct RedDotConstants {
  static constexpr const char* MAIN_VIEW_BUTTOM_TERRITORY_BUTTON = "01";
  static constexpr const char* MAIN_VIEW_BUTTOM_FIELD_BUTTON = "02";
  static constexpr const char* MAIN_VIEW_BUTTOM_HERO_BUTTON = "03";
  static constexpr const char* TERRITORY_VIEW_LIBRARY_BUTTON = "01:1-01";
  static constexpr const char* TERRITORY_VIEW_LIBRARY_FETTERS_BUTTON = "01:1-01:1-01";
  static constexpr const char* TERRITORY_VIEW_LIBRARY_FETTERS_FOREIGNAID__BUTTON = "01:1-01:1-01:1-01";
};

// The scripts' red dots: both cores, fed from a preference and from the game server. Requests that fail change nothing
// and tell nobody.
class RedDotManager {
 public:
  // A JSON object from id to integer; above 0 is lit. It is only read, and a value that is no integer is an error.
  static constexpr const char* LOCAL_REDDOT_KEY = "reddot_key";

  static Ref<RedDotManager> INSTANCE();

  // Replaces both cores by configured ones; it needs the network client. Each core's set-up adds a push handler that
  // feeds both, and none is ever removed: after one call every push arrives twice.
  void InitConfig();

  // ---- Hierarchical ids ----
  void Subscrible(const std::string& id, const StatusAction& action) { mRedDotModule->Subscrible(id, action); }
  void Subscrible(const std::vector<std::string>& ids, const StatusAction& action);
  void UnSubscrible(const std::string& id) { mRedDotModule->UnSubscrible(id); }
  void UnSubscrible(const std::vector<std::string>& ids) { mRedDotModule->UnSubscrible(ids); }
  // Reported unless the preference says the same.
  void ChangeLocalRedDotStatus(const std::string& id, bool status);

  // ---- Event ids ----
  // Blank ones are left out.
  void NewSubscribleArray(EventIds eventIds, const Subscriber& action);
  void NewSubscribleStr(const std::string& eventId, const Subscriber& action);
  void NewUnSubscribleByAction(const Subscriber& action) { mNewReddotModule->UnSubscrible(action); }
  void NewUnSubscribleByActionId(const std::string& actionId) { mNewReddotModule->UnSubscribleByActionId(actionId); }

  // The only way by which the server's whole list arrives.
  void QueryAllReddotStatus();

  // ---- The cores' sources ----
  static void LocalQueryAllInfoAction(const StatesAction& callback);
  static void LocalQueryRedDotStatus(const std::string& Id, const StatusAction& callback);
  static void NewLocalQueryRedDotStatus(const std::string& Id, const LitAction& callback);
  static void RemoteQueryAllInfoAction(const StatesAction&) {}
  static void RemoteQueryRedDotStatus(const std::string& Id, const StatusAction& callback);
  static void NewRemoteQueryRedDotStatus(const std::string& Id, const LitAction& callback);
  static void ListenerRemoteStatusChange();

  // ---- For looking at states ----
  // 1 for lit, 0 for unlit.
  static HashMap<std::string, int32_t> DictionaryChange(const States& states);
  // They log a line for each state.
  static void SetTestService(const Ref<States>& states);
  static void SetTestService(const std::string& s2c_reddotId, bool s2c_status);

 private:
  Ref<RedDotModule> mRedDotModule = New<RedDotModule>();
  Ref<NewReddotModule> mNewReddotModule = New<NewReddotModule>();
};

// How compiled code uses the manager.
struct RedDotExample {
  static void Subscrible();
  static void ChangeStatusTemp();
  static void ChangeStatusTemp1();
};

}  // namespace QuarnCore::Client::RedDot
